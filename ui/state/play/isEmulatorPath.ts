/** Whether a game has the window there, and with it the keys: one of the player's own, or that of a challenge. */
export const isEmulatorPath = (pathname: string): boolean => pathname.startsWith('/webEmulator/')

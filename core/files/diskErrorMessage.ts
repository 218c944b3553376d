/** Why a file could not be written, for the player to read. */
export const diskErrorMessage = (error: unknown): string =>
  (error as NodeJS.ErrnoException).code === 'ENOSPC' ? 'The disk is full.' : (error as Error).message

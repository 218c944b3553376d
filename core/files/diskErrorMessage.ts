export const DISK_FULL = 'The disk is full.'

export const isDiskFull = (error: unknown): boolean => (error as NodeJS.ErrnoException).code === 'ENOSPC'

/** Why a file could not be written, for the player to read. */
export const diskErrorMessage = (error: unknown): string => (isDiskFull(error) ? DISK_FULL : (error as Error).message)

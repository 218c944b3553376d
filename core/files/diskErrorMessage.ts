import { statfs } from 'node:fs/promises'

export const DISK_FULL = 'The disk is full.'

export const isDiskFull = (error: unknown): boolean =>
  ['ENOSPC', 'SQLITE_FULL'].includes((error as NodeJS.ErrnoException).code ?? '')

/** Programs that unpack archives fill the disk up to its last blocks before they give up. */
const SPACE_LEAST = 1024 * 1024

/** For a program that has failed to write into the folder, and whose message does not say why. */
export async function isSpaceGone(folder: string): Promise<boolean> {
  const { bavail, bsize } = await statfs(folder)
  return bavail * bsize < SPACE_LEAST
}

/** Why a file could not be written, for the player to read. */
export const diskErrorMessage = (error: unknown): string => (isDiskFull(error) ? DISK_FULL : (error as Error).message)

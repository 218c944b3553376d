/*
 * Writes the given files into a temporary folder, runs the given scanner class on it and returns
 * what it found along with its warnings. While the scan runs, `logger.warn` is replaced by a
 * function that collects the texts. Paths lose the temporary folder's part, so tests can compare
 * them with fixed values.
 */
import { join, sep } from 'node:path'
import { vi } from 'vitest'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import { fileWrite, folderTemporary, pathBelow } from '../../tests/support/temporaryFiles'
import { logger } from '../protocol/logger'

type Scanner = new (
  system: Pick<System, 'code' | 'validExtensions'>,
  folders: Pick<UserFolder, 'id' | 'path'>[],
) => { filesScan(): Promise<ScannedUserFile[]> }

/** Scans a library folder with these files. Returns the games and warnings, with all paths as given, on any system. */
export async function libraryScan(
  ScannerOfSystem: Scanner,
  system: Pick<System, 'code' | 'validExtensions'>,
  files: Record<string, string | Buffer>,
) {
  const library = folderTemporary()
  const warnings: string[] = []
  const warningKeep = (text: string) => void warnings.push(text.replace(library, '').replaceAll(sep, '/'))
  const warn = vi.spyOn(logger, 'warn').mockImplementation(warningKeep)
  try {
    for (const [name, content] of Object.entries(files)) fileWrite(join(library, name), content)
    const found = await new ScannerOfSystem(system, [{ id: 'f', path: library }]).filesScan()
    return { found: found.map((file) => ({ ...file, path: pathBelow(library, file.path) })), warnings }
  } finally {
    // Runs even if the scan throws, or later tests would still have the replaced `logger.warn`.
    warn.mockRestore()
  }
}

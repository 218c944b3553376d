import { join } from 'node:path'
import { vi } from 'vitest'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { logger } from '../protocol/logger'

type Scanner = new (
  system: Pick<System, 'code' | 'validExtensions'>,
  folders: Pick<UserFolder, 'id' | 'path'>[],
) => { filesScan(): Promise<ScannedUserFile[]> }

/** Scans a library folder with these files. Returns the games, with paths as given, and the warnings. */
export async function libraryScan(
  ScannerOfSystem: Scanner,
  system: Pick<System, 'code' | 'validExtensions'>,
  files: Record<string, string | Buffer>,
) {
  const library = folderTemporary()
  const warnings: string[] = []
  const warn = vi.spyOn(logger, 'warn').mockImplementation((text) => void warnings.push(text.replace(library, '')))
  try {
    for (const [name, content] of Object.entries(files)) fileWrite(join(library, name), content)
    const found = await new ScannerOfSystem(system, [{ id: 'f', path: library }]).filesScan()
    return { found: found.map((file) => ({ ...file, path: file.path.slice(library.length + 1) })), warnings }
  } finally {
    warn.mockRestore()
  }
}

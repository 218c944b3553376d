import { parse } from 'node:path'
import { ZipArchive } from './ZipArchive'

/** The code of the MAME set after which an archive is named. */
export function mameSetCodeOf(archivePath: string): string {
  return parse(archivePath).name
}

/**
 * The codes of the sets in an archive: its own first, then those of the clones that a merged set holds in folders of
 * their own. Fails when the archive cannot be read: which clones it holds is then unknown, not "none".
 */
export async function mameSetCodesGet(archivePath: string): Promise<string[]> {
  return ZipArchive.use(archivePath, async (archive) => {
    const codes = new Set([mameSetCodeOf(archivePath)])
    for await (const { fileName } of archive.entries()) {
      const parts = fileName.split('/')
      if (parts.length === 2) codes.add(parts[0])
    }
    return [...codes]
  })
}

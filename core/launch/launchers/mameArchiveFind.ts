// A merged MAME set holds its clones in folders of its own archive. The library's record of a clone names the file that
// the clone would have on its own, which does not exist.
import { readdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { mameSetCodeOf, mameSetCodesGet } from '../../../workers/readers/mameSetCodes'

const ARCHIVES_AT_ONCE = 50

/** The archive of the same folder that holds the set after which a file is named. */
export async function mameArchiveFind(gamePath: string): Promise<string | null> {
  const folder = dirname(gamePath)
  const code = mameSetCodeOf(gamePath)
  const names = (await readdir(folder).catch(() => [])).filter((name) => /\.(zip|7z)$/i.test(name))
  // Most clones are called like their parent but for the last letters, so it is found at once among thousands.
  const archives = names.sort((a, b) => startShared(b, code) - startShared(a, code)).map((name) => join(folder, name))
  for (let start = 0; start < archives.length; start += ARCHIVES_AT_ONCE) {
    const some = archives.slice(start, start + ARCHIVES_AT_ONCE)
    const codes = await Promise.all(some.map(codesGet))
    const found = some.find((_, index) => codes[index]!.includes(code))
    if (found) return found
  }
  return null
}

/** An archive that cannot be read counts as the one set that its file name names, as in the scan. */
const codesGet = (path: string) => mameSetCodesGet(path).catch(() => [mameSetCodeOf(path)])

function startShared(name: string, code: string): number {
  let length = 0
  while (length < code.length && name[length] === code[length]) length++
  return length
}

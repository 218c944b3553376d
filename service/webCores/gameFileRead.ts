import { unzipSync } from 'fflate'
import type { GameFile } from './Machine'

const fileNameOf = (path: string) => path.split('/').at(-1) ?? ''
const hasEnding = (name: string, endings: string[]) => endings.some((ending) => name.toLowerCase().endsWith(ending))

/** The first file of an archive with one of these endings; null if there is none, or if the archive is damaged. */
export function archiveRead(archive: Uint8Array<ArrayBuffer>, endings: string[]) {
  try {
    const [file] = Object.entries(unzipSync(archive, { filter: ({ name }) => hasEnding(name, endings) }))
    return file ? { name: fileNameOf(file[0]), bytes: file[1] } : null
  } catch {
    return null
  }
}

/** A game as the console gets it: out of its archive, or with the discs that its list names. */
export async function gameFileRead(
  path: string,
  bytes: Uint8Array<ArrayBuffer>,
  endings: string[] | undefined,
): Promise<Omit<GameFile, 'save'>> {
  const name = fileNameOf(path)
  if (endings && /\.zip$/i.test(name)) {
    const found = archiveRead(bytes, endings)
    if (!found) throw new Error(`${name} holds no game of this console, or is damaged.`)
    return { ...found, discs: [] }
  }
  const lines = /\.m3u$/i.test(name) ? new TextDecoder().decode(bytes).split('\n') : []
  return { name, bytes, discs: lines.map((line) => line.trim()).filter((line) => line && !line.startsWith('#')) }
}

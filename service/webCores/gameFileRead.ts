import type { GameFile } from './Machine'

const [ENTRY, ENTRY_LENGTH, END, END_LENGTH, LOCAL_LENGTH] = [0x02014b50, 46, 0x06054b50, 22, 30]
const DEFLATED = 8

const fileNameOf = (path: string) => path.split('/').at(-1) ?? ''
const hasEnding = (name: string, endings: string[]) => endings.some((ending) => name.toLowerCase().endsWith(ending))

/** The first file of an archive with one of these endings. */
async function archiveRead(archive: Uint8Array<ArrayBuffer>, endings: string[]) {
  const view = new DataView(archive.buffer, archive.byteOffset, archive.length)
  let end = archive.length - END_LENGTH
  while (end >= 0 && view.getUint32(end, true) !== END) end--
  if (end < 0) return null
  let at = view.getUint32(end + 16, true)
  for (let count = view.getUint16(end + 10, true); count > 0; count--) {
    if (view.getUint32(at, true) !== ENTRY) return null
    const nameEnd = at + ENTRY_LENGTH + view.getUint16(at + 28, true)
    const name = new TextDecoder().decode(archive.subarray(at + ENTRY_LENGTH, nameEnd))
    if (hasEnding(name, endings)) {
      const local = view.getUint32(at + 42, true)
      const start = local + LOCAL_LENGTH + view.getUint16(local + 26, true) + view.getUint16(local + 28, true)
      const packed = archive.slice(start, start + view.getUint32(at + 20, true))
      if (view.getUint16(at + 10, true) !== DEFLATED) return { name: fileNameOf(name), bytes: packed }
      const bytes = new Blob([packed]).stream().pipeThrough(new DecompressionStream('deflate-raw'))
      return { name: fileNameOf(name), bytes: new Uint8Array(await new Response(bytes).arrayBuffer()) }
    }
    at = nameEnd + view.getUint16(at + 30, true) + view.getUint16(at + 32, true)
  }
  return null
}

/** A game as the console gets it: out of its archive, or with the discs that its list names. */
export async function gameFileRead(
  path: string,
  bytes: Uint8Array<ArrayBuffer>,
  endings: string[] | undefined,
): Promise<Omit<GameFile, 'save'>> {
  const name = fileNameOf(path)
  if (endings && /\.zip$/i.test(name)) {
    const found = await archiveRead(bytes, endings).catch(() => null)
    if (!found) throw new Error(`${name} holds no game of this console, or is damaged.`)
    return { ...found, discs: [] }
  }
  const lines = /\.m3u$/i.test(name) ? new TextDecoder().decode(bytes).split('\n') : []
  return { name, bytes, discs: lines.map((line) => line.trim()).filter((line) => line && !line.startsWith('#')) }
}

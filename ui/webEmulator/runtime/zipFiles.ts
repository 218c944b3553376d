// Reads ZIP archives in the page.
const [ENTRY, ENTRY_LENGTH, END, END_LENGTH, LOCAL_LENGTH] = [0x02014b50, 46, 0x06054b50, 22, 30]
const DEFLATED = 8

export interface ZipFile {
  /** With "/" between its parts. */
  path: string
  read(): Promise<Uint8Array<ArrayBuffer>>
}

/** The files of an archive, without its folders; null for bytes that are none. */
export function zipFilesGet(archive: Uint8Array<ArrayBuffer>): ZipFile[] | null {
  const view = new DataView(archive.buffer, archive.byteOffset, archive.length)
  let end = archive.length - END_LENGTH
  // Searched from the back, since a comment of any length may follow the end record. Fewer than 22
  // bytes make `end` negative at once, which gives null.
  while (end >= 0 && view.getUint32(end, true) !== END) end--
  if (end < 0) return null
  const files: ZipFile[] = []
  let at = view.getUint32(end + 16, true)
  for (let count = view.getUint16(end + 10, true); count > 0; count--) {
    // One broken entry makes the whole archive count as none.
    if (at + ENTRY_LENGTH > archive.length || view.getUint32(at, true) !== ENTRY) return null
    const entry = at
    const nameEnd = at + ENTRY_LENGTH + view.getUint16(at + 28, true)
    const name = new TextDecoder().decode(archive.subarray(at + ENTRY_LENGTH, nameEnd))
    // '\saves\\a.srm' becomes 'saves/a.srm'.
    const path = name.replaceAll('\\', '/').replace(/\/+/g, '/').replace(/^\//, '')
    // Only the position is kept; nothing is unpacked before `read` is called.
    if (path && !path.endsWith('/')) files.push({ path, read: () => entryRead(archive, view, entry) })
    // The name, the extra field and the comment vary in length, and the next entry follows them.
    at = nameEnd + view.getUint16(at + 30, true) + view.getUint16(at + 32, true)
  }
  return files
}

async function entryRead(archive: Uint8Array<ArrayBuffer>, view: DataView, entry: number) {
  const local = view.getUint32(entry + 42, true)
  // The local header has its own lengths for name and extra field, which may differ from those in
  // the directory.
  const start = local + LOCAL_LENGTH + view.getUint16(local + 26, true) + view.getUint16(local + 28, true)
  const packed = archive.slice(start, start + view.getUint32(entry + 20, true))
  if (view.getUint16(entry + 10, true) !== DEFLATED) return packed
  // Entries hold bare deflate data without a zlib header, hence 'deflate-raw'.
  const bytes = new Blob([packed]).stream().pipeThrough(new DecompressionStream('deflate-raw'))
  return new Uint8Array(await new Response(bytes).arrayBuffer())
}

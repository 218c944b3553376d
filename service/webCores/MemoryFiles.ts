// The files of a running core: a tree in memory with the calls that the program makes.
interface Entry {
  bytes: Uint8Array<ArrayBuffer> | null
  changedAt: Date
}

const FOLDER_MODE = 0o040777
const FILE_MODE = 0o100666

const tidy = (path: string) => `/${path.split('/').filter(Boolean).join('/')}`
const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/')) || '/'

export class MemoryFiles {
  private readonly entries = new Map<string, Entry>([['/', { bytes: null, changedAt: new Date() }]])

  /** Standard input is read through this, one byte a call. */
  stdin: (() => number | null) | null = null

  init(stdin?: () => number | null) {
    this.stdin = stdin ?? null
  }

  mkdirTree(path: string) {
    const parts = path.split('/').filter(Boolean)
    for (let count = 1; count <= parts.length; count++) {
      const folder = `/${parts.slice(0, count).join('/')}`
      if (!this.entries.has(folder)) this.entries.set(folder, { bytes: null, changedAt: new Date() })
    }
  }

  readdir(path: string): string[] {
    if (this.entryGet(path).bytes) throw new Error(`Not a folder: ${path}`)
    const folder = tidy(path)
    const start = folder === '/' ? '/' : `${folder}/`
    const below = [...this.entries.keys()].filter((key) => key.startsWith(start) && key !== folder)
    return ['.', '..', ...below.map((key) => key.slice(start.length)).filter((name) => !name.includes('/'))]
  }

  readFile(path: string, { encoding = 'binary' }: { encoding?: 'utf8' | 'binary' } = {}): Uint8Array | string {
    const bytes = this.bytesView(path)
    return encoding === 'utf8' ? new TextDecoder().decode(bytes) : bytes.slice()
  }

  /** The bytes without a copy, for callers that only read them: a disc image can have hundreds of megabytes. */
  bytesView(path: string): Uint8Array<ArrayBuffer> {
    const { bytes } = this.entryGet(path)
    if (!bytes) throw new Error(`Not a file: ${path}`)
    return bytes
  }

  /** With `canOwn` the file keeps the caller's array, and nothing is copied. */
  writeFile(path: string, content: Uint8Array | string, { canOwn = false }: { canOwn?: boolean } = {}) {
    const place = tidy(path)
    if (!this.entries.has(parentOf(place))) throw new Error(`There is no folder for ${path}`)
    const given = typeof content === 'string' ? new TextEncoder().encode(content) : content
    const bytes = canOwn ? (given as Uint8Array<ArrayBuffer>) : new Uint8Array(given)
    this.entries.set(place, { bytes, changedAt: new Date() })
  }

  createDataFile(parent: string, name: string, content: Uint8Array | string) {
    this.writeFile(`${parent}/${name}`, content)
  }

  stat(path: string) {
    const { bytes, changedAt } = this.entryGet(path)
    return { mode: bytes ? FILE_MODE : FOLDER_MODE, size: bytes?.length ?? 0, mtime: changedAt }
  }

  isDir = (mode: number) => (mode & 0o170000) === 0o040000

  unlink(path: string) {
    this.entryGet(path)
    this.entries.delete(tidy(path))
  }

  syncfs(_isFilling: boolean, callback: (error: Error | null) => void) {
    callback(null)
  }

  has = (path: string) => this.entries.has(tidy(path))
  textRead = (path: string) => this.readFile(path, { encoding: 'utf8' }) as string
  bytesRead = (path: string) => this.readFile(path) as Uint8Array<ArrayBuffer>

  private entryGet(path: string): Entry {
    const entry = this.entries.get(tidy(path))
    if (!entry) throw new Error(`No such file or folder: ${path}`)
    return entry
  }
}

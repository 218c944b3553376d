// A file for the core's file system, given as bytes, text, a URL to fetch, or a function that returns one of these.
export type Loadable = string | Response | Uint8Array | URL | Request | FileSystemFileHandle | Blob
export interface NamedContent {
  fileName?: Resolvable<string>
  fileContent: Resolvable<FileContent>
}
export type FileContent = Loadable | ArrayBuffer | NamedContent | LaunchFile
export type Resolvable<Value> = Value | Promise<Value> | (() => Resolvable<Value>)

interface LaunchFileOptions {
  raw: Resolvable<FileContent | null | undefined>
  name?: string
  blobType?: string
  signal?: AbortSignal
}

export async function valueResolve<Value>(value: Resolvable<Value>): Promise<Value> {
  const awaited = await value
  return typeof awaited === 'function' ? valueResolve((awaited as () => Resolvable<Value>)()) : (awaited as Value)
}

export const isLoadable = (value: unknown): value is Loadable =>
  typeof value === 'string' ||
  [Response, Uint8Array, URL, Request, Blob].some((kind) => value instanceof kind) ||
  (typeof FileSystemFileHandle !== 'undefined' && value instanceof FileSystemFileHandle)

const isNamed = (value: unknown): value is NamedContent =>
  typeof value === 'object' && value !== null && 'fileContent' in value

/** A text that looks like a URL or path is fetched. One with line breaks, comments or JSON is the file's content. */
function isUrlLike(text: string): boolean {
  if (/^(https?:|data:|blob:|\.{1,2}\/)/.test(text)) return true
  if (/^[#{]|\n/.test(text)) return false
  const parts = text.split(/[?/#]/)
  return parts.length > 1 && parts.every((part) => part.length < 100)
}

let namesMade = 0
const nameCreate = (bytes: Uint8Array) => {
  const isZip = bytes[0] === 0x50 && bytes[1] === 0x4b && [3, 5, 7].includes(bytes[2] ?? 0)
  return `data${++namesMade}.${isZip ? 'zip' : 'bin'}`
}

/** The file's name in the core's file system. */
export const nameTidy = (name: string) => name.replace(/["%*/:<>?\\|]/g, '-')

/** As `nameTidy`, for a file that may lie in folders of its own, as some BIOS files do. */
const pathTidy = (path: string) =>
  path
    .split('/')
    .filter((name) => !/^\.{0,2}$/.test(name))
    .map(nameTidy)
    .join('/')

/** Empty when the URL does not end in a file name. */
function fileNameFromUrl(url: string): string {
  const path = URL.canParse(url) ? new URL(url).pathname : url
  const last = path.split('/').at(-1) ?? ''
  let name = last
  try {
    name = decodeURIComponent(last)
  } catch {} // The name contains a percent sign that is no encoding.
  return name.includes('.') ? nameTidy(name) : ''
}

export class LaunchFile {
  name: string
  private readonly blobType: string
  private bytes = new Uint8Array()
  private url: string | null = null

  private constructor(private readonly options: LaunchFileOptions) {
    this.name = options.name ? nameTidy(options.name) : ''
    this.blobType = options.blobType ?? 'application/octet-stream'
  }

  static async create(input: LaunchFile | LaunchFileOptions | FileContent | null | undefined): Promise<LaunchFile> {
    if (input === null || input === undefined) throw new Error('parameter is not valid')
    if (input instanceof LaunchFile) return input
    const isOptions = typeof input === 'object' && 'raw' in input
    const file = new LaunchFile(isOptions ? (input as LaunchFileOptions) : { raw: input as FileContent })
    await file.load()
    return file
  }

  get baseName(): string {
    return this.name.replace(/\.[^.]*$/, '')
  }
  get extension(): string {
    return /\.[^.]*$/.exec(this.name)?.[0] ?? ''
  }

  getUint8Array = (): Uint8Array<ArrayBuffer> => this.bytes
  /** Returns the bytes and empties this file, so that memory holds them only once. */
  bytesTake(): Uint8Array<ArrayBuffer> {
    const { bytes } = this
    this.bytes = new Uint8Array()
    return bytes
  }
  getText = (): string => new TextDecoder().decode(this.bytes)
  getBlob = (): Blob => new Blob([this.bytes], { type: this.blobType })
  getObjectUrl(): string {
    this.url ??= URL.createObjectURL(this.getBlob())
    return this.url
  }
  dispose() {
    if (this.url) URL.revokeObjectURL(this.url)
    this.url = null
  }

  private async load() {
    this.bytes = await this.contentRead(await valueResolve(this.options.raw))
    if (!this.name) this.name = nameCreate(this.bytes)
  }

  private async contentRead(content: FileContent | null | undefined): Promise<Uint8Array<ArrayBuffer>> {
    if (content instanceof LaunchFile) {
      this.name ||= content.name
      return content.getUint8Array()
    }
    if (content instanceof ArrayBuffer) return new Uint8Array(content)
    if (content instanceof Uint8Array) return content as Uint8Array<ArrayBuffer>
    if (content instanceof Blob) {
      if (content instanceof File) this.name ||= nameTidy(content.name)
      return new Uint8Array(await content.arrayBuffer())
    }
    if (isNamed(content)) {
      this.name ||= pathTidy((await valueResolve(content.fileName)) ?? '')
      return this.contentRead(await valueResolve(content.fileContent))
    }
    if (content instanceof Response) return this.responseRead(content)
    if (typeof content === 'string' && !isUrlLike(content)) return new TextEncoder().encode(content)
    if (typeof content === 'string' || content instanceof URL || content instanceof Request) {
      this.name ||= fileNameFromUrl(content instanceof Request ? content.url : String(content))
      return this.responseRead(await fetch(content, { signal: this.options.signal }))
    }
    if (isLoadable(content)) return this.contentRead(await content.getFile())
    throw new Error(`failed to resolve the file, file content: ${String(content)}`)
  }

  private async responseRead(response: Response): Promise<Uint8Array<ArrayBuffer>> {
    if (!response.ok) throw new Error('Failed to load response', { cause: response })
    const [, given = ''] = /filename=("[^"]*"|[^;]*)/.exec(response.headers.get('Content-Disposition') ?? '') ?? []
    this.name ||= nameTidy(given.replace(/["']/g, '').trim()) || fileNameFromUrl(response.url)
    return new Uint8Array(await response.arrayBuffer())
  }
}

// The core's file system, with the folders that RetroArch uses.
import type { CoreModule } from './CoreModule'
import { delay } from './delay'
import { type FileContent, LaunchFile } from './LaunchFile'
import { launchAbortCheck, type RetroarchConfig } from './launchOptions'

const ROOT = '/home/web_user/retroarch'
const POLLS_MAX = 121
const POLL_PAUSE_MAX_MS = 500
const ASM_CHECKS = 20

export const GAME_ENDED = 'The game has ended'

export class RuntimeFileSystem {
  static readonly rootDirectory = ROOT
  static readonly userdataDirectory = `${ROOT}/userdata`
  static readonly bundleDirectory = `${ROOT}/bundle`
  static readonly contentDirectory = `${ROOT}/userdata/content`
  static readonly systemDirectory = `${ROOT}/userdata/system`
  static readonly configDirectory = `${ROOT}/userdata/config`
  static readonly screenshotsDirectory = `${ROOT}/userdata/screenshots`
  static readonly replaysDirectory = `${ROOT}/userdata/replays`
  static readonly shaderDirectory = `${ROOT}/bundle/shaders/shaders_glsl`
  static readonly configPath = `${ROOT}/userdata/retroarch.cfg`
  static readonly coreConfigPath = `${ROOT}/userdata/retroarch-core-options.cfg`

  private constructor(
    private readonly module: CoreModule,
    private readonly signal: AbortSignal | undefined,
  ) {}

  static async create(module: CoreModule, signal?: AbortSignal): Promise<RuntimeFileSystem> {
    const files = new RuntimeFileSystem(module, signal)
    const { configDirectory, contentDirectory, replaysDirectory, shaderDirectory, systemDirectory } = RuntimeFileSystem
    for (const folder of [
      configDirectory,
      contentDirectory,
      replaysDirectory,
      `${shaderDirectory}/shaders`,
      systemDirectory,
    ])
      files.mkdirTree(folder)
    for (let check = 0; check < ASM_CHECKS && !module.asm; check++) {
      await delay(10)
      launchAbortCheck(signal)
    }
    return files
  }

  /** The core has ended and writes no more files. */
  isEnded = false

  get FS() {
    return this.module.FS
  }

  mkdirTree = (path: string) => this.FS.mkdirTree(path)
  readdir = (path: string) => this.FS.readdir(path)
  readText = (path: string) => this.FS.readFile(path, { encoding: 'utf8' }) as string
  readBytes = (path: string) => new Uint8Array(this.FS.readFile(path, { encoding: 'binary' }) as Uint8Array)

  stat(path: string) {
    try {
      return this.FS.stat(path)
    } catch {
      return undefined
    }
  }

  unlink(path: string) {
    try {
      this.FS.unlink(path)
    } catch {} // The file did not exist.
  }

  async writeFile(path: string, content: FileContent) {
    const file = await LaunchFile.create({ raw: content, name: path.split('/').at(-1) })
    this.mkdirTree(path.slice(0, path.lastIndexOf('/')))
    this.FS.writeFile(path, file.getUint8Array(), { encoding: 'binary' })
  }

  /** Moves the file's bytes without a copy and leaves the file empty: a disc can have hundreds of megabytes. */
  fileMove(path: string, file: LaunchFile) {
    this.mkdirTree(path.slice(0, path.lastIndexOf('/')))
    this.FS.writeFile(path, file.bytesTake(), { encoding: 'binary', canOwn: true })
  }

  /**
   * Waits for a file that the core is writing, under one of the names. It is complete when two checks in a row find the
   * same size.
   */
  async waitForFile(...paths: [string, ...string[]]): Promise<Uint8Array<ArrayBuffer>> {
    let sizeBefore = 0
    for (let poll = 0; poll < POLLS_MAX; poll++) {
      await delay(Math.min(50 * 2 ** poll, POLL_PAUSE_MAX_MS))
      launchAbortCheck(this.signal)
      const path = paths.find((path) => this.stat(path)) ?? paths[0]
      const size = this.stat(path)?.size
      if (size === undefined && this.isEnded) throw new Error(GAME_ENDED)
      if (size === undefined) continue
      if (size > 0 && size === sizeBefore) return this.readBytes(path)
      sizeBefore = size
    }
    throw new Error('fs timeout')
  }

  /** RetroArch's configuration format cannot hold quotes or line breaks in a value, so they are removed. */
  async writeIni(path: string, record: RetroarchConfig | undefined) {
    if (!record) return
    const lines = Object.entries(record).filter(([, value]) => value !== undefined)
    const text = lines.map(([key, value]) => `${key} = "${String(value).replace(/["\r\n]/g, '')}"\n`).join('')
    await this.writeFile(path, new TextEncoder().encode(text))
  }

  /** All files below a folder whose names match. Unreadable entries are skipped. */
  walkFiles(root: string, name: RegExp, maxDepth = 8): { path: string; size?: number }[] {
    const found: { path: string; size?: number }[] = []
    const walk = (folder: string, depth: number) => {
      let names: string[] = []
      try {
        names = depth > maxDepth ? [] : this.readdir(folder)
      } catch {} // The folder cannot be listed.
      for (const entry of names.filter((entry) => entry !== '.' && entry !== '..')) {
        const path = `${folder.replace(/\/$/, '')}/${entry}`
        const stat = this.stat(path)
        if (!stat) continue
        const isFolder = this.FS.isDir?.(stat.mode) ?? (stat.mode & 0o170000) === 0o040000
        if (isFolder) walk(path, depth + 1)
        else if (name.test(entry)) found.push({ path, size: stat.size })
      }
    }
    walk(root, 0)
    return found
  }
}

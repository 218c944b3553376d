// Reads what the Steam client keeps on this computer: where its libraries are, and which games they hold. The scan
// and the core's own service are both built on it.
import { access, readdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, join, relative, sep } from 'node:path'
import type { SteamInstalledGame, SteamLibrary } from '../../../common/channel/steam'
import { BinaryFile } from '../BinaryFile'
import { blockGet, parseVdf, textGet, type VdfBlock } from './parseVdf'

export interface SteamEnvironment {
  /** The player's home folder. */
  home?: string
  platform?: NodeJS.Platform
}

type Log = Record<'info' | 'warn' | 'error', (message: string) => void>

export class SteamReader {
  constructor(
    protected readonly tag: string,
    protected readonly log: Log,
    private readonly environment: SteamEnvironment = {},
  ) {}

  getSteamDefaultPaths(): string[] {
    const { home = homedir(), platform = process.platform } = this.environment
    if (platform === 'win32') return ['C:\\Program Files (x86)\\Steam', 'C:\\Program Files\\Steam', join(home, 'Steam')]
    if (platform === 'darwin') return [join(home, 'Library', 'Application Support', 'Steam')]
    return [
      join(home, '.steam', 'steam'),
      join(home, '.local', 'share', 'Steam'),
      join(home, '.steam', 'debian-installation'),
    ]
  }

  async findSteamPath(): Promise<string | null> {
    for (const folder of this.getSteamDefaultPaths()) {
      if (!(await isThere(librariesFileOf(folder)))) continue
      this.log.info(`${this.tag} Found Steam at: ${folder}`)
      return folder
    }
    this.log.info(`${this.tag} Steam not found in default paths`)
    return null
  }

  async parseLibraryFolders(steamPath: string): Promise<SteamLibrary[]> {
    const content = await this.fileParse(librariesFileOf(steamPath), 'Error parsing libraryfolders.vdf')
    if (!content) return []
    const entries = Object.values(blockGet(content, 'libraryfolders', 'LibraryFolders') ?? content)
    const libraries = entries
      .filter((entry) => typeof entry === 'object')
      .map((entry) => ({ path: textGet(entry, 'path'), apps: blockGet(entry, 'apps') ?? {} }))
      .filter(({ path }) => path)
    this.log.info(`${this.tag} Found ${libraries.length} Steam libraries`)
    return libraries
  }

  /** The games that are installed in a library. A damaged manifest costs its own game only. */
  async parseLibraryGames(library: Pick<SteamLibrary, 'path'>): Promise<SteamInstalledGame[]> {
    const folder = join(library.path, 'steamapps')
    const games: SteamInstalledGame[] = []
    for (const name of await this.manifestNamesGet(folder)) {
      const path = join(folder, name)
      try {
        const content = await fileRead(path)
        const game = installedGameGet(blockGet(content, 'AppState') ?? content, library.path)
        if (game && (await isThere(game.fullPath))) games.push(game)
      } catch (error) {
        this.log.error(`${this.tag} Error parsing library games: ${path}: ${error}`)
      }
    }
    return games
  }

  /** Parses a file of the Steam client. Null when it is missing or cannot be read, which is logged. */
  protected async fileParse(path: string, failureText: string): Promise<VdfBlock | null> {
    try {
      return await fileRead(path)
    } catch (error) {
      if (isMissing(error)) this.log.warn(`${this.tag} ${basename(path)} not found at: ${path}`)
      else this.log.error(`${this.tag} ${failureText}: ${error}`)
      return null
    }
  }

  private async manifestNamesGet(folder: string): Promise<string[]> {
    try {
      const names = await readdir(folder)
      return names.filter((name) => name.startsWith('appmanifest_') && name.endsWith('.acf'))
    } catch (error) {
      if (isMissing(error)) this.log.warn(`${this.tag} steamapps folder not found at: ${folder}`)
      else this.log.error(`${this.tag} Error parsing library games: ${error}`)
      return []
    }
  }
}

function installedGameGet(manifest: VdfBlock, libraryPath: string): SteamInstalledGame | null {
  const [appId, name, installDir] = ['appid', 'name', 'installdir'].map((key) => textGet(manifest, key))
  if (!appId || !name || !installDir) return null
  const gamesFolder = join(libraryPath, 'steamapps', 'common')
  const fullPath = join(gamesFolder, installDir)
  const isInside = !['', '..'].includes(relative(gamesFolder, fullPath).split(sep)[0])
  if (!isInside) throw new Error(`The game's folder lies outside its library: ${installDir}`)
  const sizeOnDisk = Number.parseInt(textGet(manifest, 'SizeOnDisk'), 10) || 0
  return { appId, name, installDir, fullPath, sizeOnDisk, libraryPath }
}

const librariesFileOf = (steamPath: string) => join(steamPath, 'steamapps', 'libraryfolders.vdf')

const fileRead = (path: string) =>
  BinaryFile.use(path, async (file) => parseVdf((await file.bytesRead(0, file.size)).toString('utf8')))

const isMissing = (error: unknown) => (error as NodeJS.ErrnoException).code === 'ENOENT'

const isThere = (path: string) =>
  access(path).then(
    () => true,
    () => false,
  )

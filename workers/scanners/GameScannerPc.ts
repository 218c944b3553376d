// Finds installed PC games: folders with executables in them, up to four levels below a library folder. A game is
// called after the most telling folder on the way to it.
import { basename, dirname, parse, resolve } from 'node:path'
import { folderKeyOf } from '../../common/library/libraryFolders'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { type FolderEntry, folderEntriesRead } from './FolderEntry'
import type { ScannerOptions } from './GameScannerBase'
import {
  DEFAULT_GAME_EXTENSIONS,
  EXECUTABLE_FOLDERS,
  GENERIC_FOLDER_NAMES,
  SKIP_EXECUTABLE_PATTERNS,
  SKIP_EXECUTABLES,
  SKIP_FOLDERS,
  VERSION_NUMBER,
} from './pcNames'

/**
 * Folders directly below the library are level 1. A game folder on level 4 can still have its
 * executable one step deeper, in one of the EXECUTABLE_FOLDERS.
 */
const MAX_SCAN_DEPTH = 4
/**
 * Must stay above any score that a usable name can reach. The worst is a two-letter name four
 * steps above the file: 50 * 4 + 200 = 400.
 */
const SCORE_DISQUALIFIED = 1000

/**
 * Control runs from filesScan to folderGamesScan for each library folder, then down through
 * scanSubfoldersForGames, which asks findGameExecutables whether a folder is a game. Both ways end
 * in fileCreate, which picks the title. The two sets are built once in the constructor and not
 * changed afterwards, so a scan leaves no state behind.
 */
export class GameScannerPc {
  private readonly extensions: ReadonlySet<string>
  /**
   * Keys of all library folders, by which a scan recognises another library folder on its way
   * down.
   */
  private readonly libraryFolderKeys: ReadonlySet<string>

  constructor(
    private readonly system: Pick<System, 'code' | 'validExtensions'>,
    private readonly folders: readonly Pick<UserFolder, 'id' | 'path'>[],
    private readonly options: ScannerOptions = {},
  ) {
    // This reads this.system, which is already set: TypeScript assigns parameter properties before
    // the constructor's body runs.
    this.extensions = this.allowedGameExtensions()
    this.libraryFolderKeys = new Set(folders.map(({ path }) => folderKeyOf(path)))
  }

  allowedGameExtensions(): Set<string> {
    // Spaces go first, or the pattern for the leading dot would miss it: " .Bat " becomes "bat".
    // Blank entries are dropped, so a list of nothing but blanks counts as no list and gives the
    // defaults.
    const extensions = (this.system.validExtensions ?? [])
      .map((extension) => extension.trim().toLowerCase().replace(/^\./, ''))
      .filter(Boolean)
    return new Set(extensions.length ? extensions : DEFAULT_GAME_EXTENSIONS)
  }

  isAllowedGameFile(entry: FolderEntry): boolean {
    return this.extensions.has(entry.extension ?? '')
  }

  /**
   * Takes the name with its extension. It is compared in lower case, so the listed names have to
   * be in lower case too.
   */
  shouldSkipByInstallerList(fileName: string): boolean {
    const name = fileName.toLowerCase()
    return SKIP_EXECUTABLES.has(name) || SKIP_EXECUTABLE_PATTERNS.some((pattern) => pattern.test(name))
  }

  shouldSkipFolder(folderName: string): boolean {
    const name = folderName.toLowerCase()
    // A word counts anywhere in the name, and a match drops the folder with everything below it. A
    // short word added to SKIP_FOLDERS can therefore hide many games.
    return SKIP_FOLDERS.some((word) => name.includes(word))
  }

  /** Library folders are stored with or without a separator at the end. */
  pathsEqualDir(one: string, other: string): boolean {
    // Resolving removes the separator at the end. Case is ignored on every platform.
    return resolve(one).toLowerCase() === resolve(other).toLowerCase()
  }

  /**
   * A file directly in the library is called after itself, since the library's name says nothing
   * about the game. If trimming leaves nothing of the file name, the folder search takes over.
   */
  titleForScannedGameFile(filePath: string, libraryPath: string): string {
    const isLoose = this.pathsEqualDir(dirname(filePath), libraryPath)
    return (isLoose && parse(filePath).name.trim()) || this.findBestFolderName(filePath, libraryPath)
  }

  async folderFilesGet(folderPath: string): Promise<FolderEntry[]> {
    try {
      return await folderEntriesRead(folderPath)
    } catch (error) {
      // An unreadable folder counts as an empty one, so that it costs its own games and the scan
      // goes on.
      logger.warn(`[WindowsScanner] Error reading folder ${folderPath}: ${error}`)
      return []
    }
  }

  /** How well a folder names the game in it; lower is better. */
  scoreFolderNameQuality(folderName: string, distance: number): number {
    const name = folderName.toLowerCase()
    // For Makers/Star Quest/Game/sq.exe, Game is generic and gets 1000, Star Quest gets 50 - 5 =
    // 45 and Makers 100, so Star Quest wins. A name of one or two letters loses to a longer one up
    // to three steps further out, but still beats a generic one.
    if (GENERIC_FOLDER_NAMES.has(name) || VERSION_NUMBER.test(name)) return SCORE_DISQUALIFIED
    return 50 * distance + (name.length <= 2 ? 200 : 0) - (name.length >= 10 ? 5 : 0)
  }

  findBestFolderName(filePath: string, libraryPath: string): string {
    const fileFolder = dirname(filePath)
    const names: string[] = []
    let folder = fileFolder
    // The second condition ends the walk at the root of the drive, where dirname returns its own
    // argument. Without it a file outside the library would loop forever.
    while (!this.pathsEqualDir(folder, libraryPath) && folder !== dirname(folder)) {
      names.push(basename(folder))
      folder = dirname(folder)
    }
    const scored = names.map((name, distance) => ({ name, score: this.scoreFolderNameQuality(name, distance) }))
    // The sort is stable and the names run from the inside out, so the nearest folder wins a tie,
    // also when all are disqualified. With no folder between file and library, the file's own
    // folder gives the name.
    return scored.sort((one, other) => one.score - other.score)[0]?.name ?? basename(fileFolder)
  }

  /** The executables of a game's folder, the likeliest to start the game first. */
  async findGameExecutables(gameFolderPath: string, gameFolderName: string): Promise<FolderEntry[]> {
    const entries = await this.folderFilesGet(gameFolderPath)
    const key = lettersOf(gameFolderName)
    const found = this.executablesOf(entries)
    // Files of equal rank keep the order in which the folder was read. Sorting in place is
    // harmless because executablesOf returns a new array.
    if (found.length) return found.sort((one, other) => rankOf(one.name, key) - rankOf(other.name, key))
    // Reached when the game folder itself holds no executable. The order of EXECUTABLE_FOLDERS
    // decides, and the first folder with a result ends the search, so builds for two architectures
    // do not both become games.
    for (const name of EXECUTABLE_FOLDERS) {
      const folder = entries.find((entry) => entry.isDirectory && entry.name.toLowerCase() === name)
      const below = folder ? this.executablesOf(await this.folderFilesGet(folder.path)) : []
      if (below.length) return below.sort((one, other) => compareIgnoringCase(one.name, other.name))
    }
    return []
  }

  async scanSubfoldersForGames(
    folderPath: string,
    folderId: UserFolder['id'],
    libraryPath: string,
    depth = 1,
  ): Promise<ScannedUserFile[]> {
    // Ends the recursion before the folder is read.
    if (depth > MAX_SCAN_DEPTH) return []
    const files: ScannedUserFile[] = []
    for (const folder of await this.folderFilesGet(folderPath)) {
      if (!folder.isDirectory || this.shouldSkipFolder(folder.name)) continue
      // A library folder inside of another is scanned by itself.
      if (this.libraryFolderKeys.has(folderKeyOf(folder.path))) continue
      const executables = await this.findGameExecutables(folder.path, folder.name)
      // Each executable becomes a record of its own, so one game folder can give several with the
      // same title.
      for (const { path } of executables) {
        const file = this.fileCreate(folderId, path, libraryPath)
        files.push(file)
        logger.info(`[WindowsScanner] Subfolder game (depth=${depth}): title="${file.title}", path="${path}"`)
      }
      // A folder with executables is a game, and nothing below it is searched. Otherwise the tools
      // in its subfolders would turn up as games.
      if (executables.length) continue
      for (const file of await this.scanSubfoldersForGames(folder.path, folderId, libraryPath, depth + 1))
        files.push(file)
    }
    return files
  }

  async folderGamesScan({ id, path: libraryPath }: Pick<UserFolder, 'id' | 'path'>): Promise<ScannedUserFile[]> {
    const files = await this.scanSubfoldersForGames(libraryPath, id, libraryPath)
    // Loose executables follow the games from subfolders and keep the order of the folder, without
    // ranking.
    for (const { name, path } of this.executablesOf(await this.folderFilesGet(libraryPath))) {
      const file = this.fileCreate(id, path, libraryPath)
      files.push(file)
      logger.info(
        `[WindowsScanner] Root exe: title="${file.title}", exeName="${name}", folderPath="${libraryPath}", path="${path}"`,
      )
    }
    return files
  }

  async filesScan(): Promise<ScannedUserFile[]> {
    logger.info(`[PcScanner] Starting scan of ${this.folders.length} folders`)
    const found: ScannedUserFile[] = []
    for (const [at, folder] of this.folders.entries()) {
      // Called before the folder is scanned, so 2/2 means that the last one has begun.
      this.options.onProgress?.(at + 1, this.folders.length)
      logger.info(`[PcScanner] Scanning folder: ${folder.path}`)
      const files = await this.folderGamesScan(folder)
      for (const file of files) found.push(file)
      logger.info(`[PcScanner] Found ${files.length} games in ${folder.path}`)
    }
    logger.info(`[PcScanner] Scan complete: ${found.length} total games found`)
    return found
  }

  private executablesOf(entries: readonly FolderEntry[]): FolderEntry[] {
    // The first test keeps out folders whose names look like files, such as one called game.exe.
    return entries.filter(
      (entry) => !entry.isDirectory && this.isAllowedGameFile(entry) && !this.shouldSkipByInstallerList(entry.name),
    )
  }

  private fileCreate(folderId: UserFolder['id'], path: string, libraryPath: string): ScannedUserFile {
    const title = this.titleForScannedGameFile(path, libraryPath)
    return { folderId, path, systemCode: this.system.code, title, catalogId: null }
  }
}

/**
 * Makes spellings comparable: "Star Quest" and "Star-Quest" both become "starquest".
 */
const lettersOf = (name: string) => name.toLowerCase().replace(/[^a-z0-9]/g, '')

/**
 * Lower is better. For the folder Star Quest, Star-Quest.exe gets 0, starquesthd.exe 1, mygame.exe
 * 2, player.exe 3, restart.exe 4 and editor.exe 5.
 */
function rankOf(fileName: string, folderKey: string): number {
  const name = fileName.toLowerCase()
  const stem = parse(name).name
  if (lettersOf(stem) === folderKey) return 0
  if (stem.includes(folderKey) || folderKey.includes(stem)) return 1
  // The position in this list is part of the rank, so reordering the words changes which
  // executable comes first. They match inside of longer words, too.
  const at = ['game', 'play', 'start'].findIndex((word) => name.includes(word))
  return at < 0 ? 5 : at + 2
}

function compareIgnoringCase(one: string, other: string): number {
  return one.toLowerCase().localeCompare(other.toLowerCase())
}

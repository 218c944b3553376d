// Replaces the program's own folder by a new version. The package is unpacked beside it while the program runs; once
// it has ended, a small process of its own exchanges the two folders by renaming them (see updateHandOver.ts).
// That process starts the new version and puts the old one back when it fails. An update that was not installed by
// "Restart now" is therefore installed by the next start, not at the quit: nobody would watch the new version then.
// This has been tried on Linux. macOS and Windows have the same `tar` and go the same way, untried.
import { execFile, spawn } from 'node:child_process'
import { accessSync, constants, copyFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { basename, dirname, join, relative, sep } from 'node:path'
import { promisify } from 'node:util'
import { DISK_FULL, isSpaceGone } from '../files/diskErrorMessage'
import { pathRemove, pathRemoveSync, pathRename } from '../files/heldPaths'
import type { LoggerApi } from '../system/LoggerApi'
import { HIDDEN_OPTION } from '../system/launchOptions'
import type { ProgramPaths } from '../system/programPaths'
import type { HandOverPlan } from './updateHandOver'
import { versionCompare } from './versionCompare'
import { waitingVersionFileOf } from './waitingUpdate'

const run = promisify(execFile)

const START_LIMIT_MS = 120_000
// In a Git shell on Windows, another `tar` comes first, which takes "C:" for the name of a computer.
const TAR = process.platform === 'win32' ? join(process.env.SystemRoot || 'C:\\Windows', 'System32', 'tar.exe') : 'tar'

export class ProgramInstall {
  private readonly nextFolder: string
  private readonly previousFolder: string
  /** The previous version while it is deleted: half of it must never be taken back. */
  private readonly discardedFolder: string
  private readonly logFile: string
  /** Names the version in `nextFolder` that is to be installed. */
  private readonly waitingVersionFile: string
  /** Names the version that could not start on this computer. */
  private readonly failedVersionFile: string
  private preparedVersion: string | null = null
  private isRestartWanted = false

  constructor(
    private readonly paths: Pick<ProgramPaths, 'main' | 'program'>,
    /** Holds the packages and what an install needs for a while. */
    private readonly updatesFolder: string,
    private readonly logger: Pick<LoggerApi, 'info' | 'warn'>,
    private readonly program: Pick<NodeJS.Process, 'once' | 'pid' | 'argv' | 'execPath'> = process,
    private readonly startLimitMs = START_LIMIT_MS,
  ) {
    const beside = (name: string) => join(dirname(paths.program), `.${basename(paths.program)}-${name}`)
    this.nextFolder = beside('next')
    this.previousFolder = beside('previous')
    this.discardedFolder = beside('discarded')
    this.logFile = join(updatesFolder, 'install.log')
    this.waitingVersionFile = waitingVersionFileOf(updatesFolder)
    this.failedVersionFile = join(updatesFolder, 'failed-version')
  }

  /** Why this program cannot be replaced, or null. */
  refusalGet(): string | null {
    if (isSourceFolder(this.paths.program))
      return 'Vantor runs from its source folder, which an update does not replace'
    try {
      accessSync(dirname(this.paths.program), constants.W_OK)
      return null
    } catch {
      return `Vantor may not change the folder ${dirname(this.paths.program)}, in which it is installed`
    }
  }

  /** Whether this version was installed before and taken back because it could not start. */
  hasFailed(version: string): boolean {
    return fileTextGet(this.failedVersionFile) === version
  }

  /** Gets a verified package ready to be installed by a restart or by the next start. */
  async prepare(packagePath: string, version: string): Promise<void> {
    const refusal = this.refusalGet()
    if (refusal) {
      this.logger.warn(`Auto-updater: The update will not be installed: ${refusal}`)
      return
    }
    await pathRemove(this.waitingVersionFile, { force: true })
    await pathRemove(this.nextFolder, { recursive: true, force: true })
    await mkdir(this.nextFolder)
    await this.unpack(packagePath)
    if (!existsSync(join(this.nextFolder, relative(this.paths.program, this.paths.main))))
      throw new Error('The downloaded update does not hold the program.')
    await writeFile(this.waitingVersionFile, version)
    this.preparedVersion = version
  }

  private async unpack(packagePath: string) {
    try {
      await run(TAR, ['-xzf', packagePath, '-C', this.nextFolder], { windowsHide: true })
    } catch (error) {
      this.logger.warn(`Auto-updater: The package cannot be unpacked: ${(error as Error).message}`)
      const text = (await isSpaceGone(this.nextFolder)) ? DISK_FULL : 'The downloaded update is damaged.'
      await pathRemove(this.nextFolder, { recursive: true, force: true })
      throw new Error(text, { cause: error })
    }
  }

  /** Installs the prepared version once the program has ended, and starts it; fails when there is none. */
  installAndRestartAtExit() {
    const refusal = this.refusalGet()
    if (refusal) throw new Error(refusal)
    const version = this.preparedVersion
    if (version === null) throw new Error('No update has been downloaded')
    if (this.isRestartWanted) return
    this.isRestartWanted = true
    // The player who asked for the restart waits for the window, also when the program had started hidden.
    const values = this.program.argv.slice(2).filter((value) => value !== HIDDEN_OPTION)
    this.program.once('exit', () => this.handOver(version, values))
  }

  /** Installs the version that an earlier run has prepared. True when the program must end at once for it. */
  waitingInstall(ownVersion: string): boolean {
    const version = fileTextGet(this.waitingVersionFile)
    if (!version) return false
    const isWanted = versionCompare(version, ownVersion) > 0 && existsSync(this.nextFolder) && !this.refusalGet()
    if (isWanted) this.handOver(version, this.program.argv.slice(2))
    else pathRemoveSync(this.waitingVersionFile)
    return isWanted
  }

  /** Called once the program has started: deletes what the last install left behind, such as the old version. */
  async startConfirm(): Promise<void> {
    if (existsSync(this.logFile)) {
      this.logger.warn(`Auto-updater: The last install failed: ${(await readFile(this.logFile, 'utf8')).trim()}`)
      await pathRemove(this.logFile)
    }
    if (isSourceFolder(this.paths.program)) return
    await pathRemove(this.discardedFolder, { recursive: true, force: true })
    if (!existsSync(this.previousFolder)) return
    await pathRename(this.previousFolder, this.discardedFolder)
    await pathRemove(this.discardedFolder, { recursive: true, force: true })
    await pathRemove(this.updatesFolder, { recursive: true, force: true })
  }

  /** Called when the program could not start: once it has ended, the version before it comes back if it is still there. */
  startFail(ownVersion: string) {
    if (isSourceFolder(this.paths.program) || !existsSync(this.previousFolder)) return
    mkdirSync(this.updatesFolder, { recursive: true })
    this.handOver(ownVersion, this.program.argv.slice(2), true)
  }

  private handOver(version: string, values: string[], isFailedStart = false) {
    // Deleted first, so that the install is tried only once: if it always failed, the program could never start.
    pathRemoveSync(this.waitingVersionFile, { force: true })
    const { execPath, pid } = this.program
    const plan: HandOverPlan = {
      processId: pid,
      programFolder: this.paths.program,
      nextFolder: this.nextFolder,
      previousFolder: this.previousFolder,
      version,
      isFailedStart,
      startLimitMs: this.startLimitMs,
      restart: [execPath, this.paths.main, ...values],
      logFile: this.logFile,
      failedVersionFile: this.failedVersionFile,
    }
    const script = join(dirname(this.paths.main), 'updateHandOver.js')
    spawn(this.runtimeOutside(execPath), [script, JSON.stringify(plan)], {
      // The new program inherits it. The folder of updates is soon deleted, and on Windows could not be while it is in use.
      cwd: dirname(this.paths.program),
      detached: true,
      stdio: 'ignore',
    }).unref()
  }

  // Windows does not rename a folder from which a program runs.
  private runtimeOutside(execPath: string): string {
    if (!execPath.startsWith(this.paths.program + sep)) return execPath
    const copy = join(this.updatesFolder, basename(execPath))
    copyFileSync(execPath, copy)
    return copy
  }
}

function fileTextGet(path: string): string | null {
  return existsSync(path) ? readFileSync(path, 'utf8') : null
}

/** A developer's working tree, which must never be touched. An installed program has no scripts to run. */
function isSourceFolder(folder: string): boolean {
  if (existsSync(join(folder, '.git'))) return true
  const packageFile = join(folder, 'package.json')
  return existsSync(packageFile) && 'scripts' in JSON.parse(readFileSync(packageFile, 'utf8'))
}

// Replaces the program's own folder by a new version. The package is unpacked beside it while the program runs; once
// it has ended, a small process of its own exchanges the two folders by renaming them (see updateHandOver.ts).
// This has been tried on Linux. macOS and Windows have the same `tar` and go the same way, untried.
import { execFile, spawn } from 'node:child_process'
import { accessSync, constants, copyFileSync, existsSync, readFileSync } from 'node:fs'
import { mkdir, readFile, rm } from 'node:fs/promises'
import { basename, dirname, join, relative, sep } from 'node:path'
import { promisify } from 'node:util'
import type { LoggerApi } from '../system/LoggerApi'
import { HIDDEN_OPTION } from '../system/launchOptions'
import type { ProgramPaths } from '../system/programPaths'
import type { HandOverPlan } from './updateHandOver'

const run = promisify(execFile)

export class ProgramInstall {
  private readonly nextFolder: string
  private readonly previousFolder: string
  private readonly logFile: string
  private isPrepared = false
  private isRestartWanted = false

  constructor(
    private readonly paths: Pick<ProgramPaths, 'main' | 'program'>,
    /** Holds the packages and what an install needs for a while. */
    private readonly updatesFolder: string,
    private readonly logger: Pick<LoggerApi, 'info' | 'warn'>,
    private readonly program: Pick<NodeJS.Process, 'once' | 'pid' | 'argv' | 'execPath'> = process,
  ) {
    const beside = (name: string) => join(dirname(paths.program), `.${basename(paths.program)}-${name}`)
    this.nextFolder = beside('next')
    this.previousFolder = beside('previous')
    this.logFile = join(updatesFolder, 'install.log')
  }

  /** Why this program cannot be replaced, or null. */
  refusalGet(): string | null {
    if (sourceFolderIs(this.paths.program))
      return 'Vantor runs from its source folder, which an update does not replace'
    try {
      accessSync(dirname(this.paths.program), constants.W_OK)
      return null
    } catch {
      return `Vantor may not change the folder ${dirname(this.paths.program)}, in which it is installed`
    }
  }

  /** Gets a verified package ready; it is installed when the program ends. */
  async prepare(packagePath: string): Promise<void> {
    const refusal = this.refusalGet()
    if (refusal) {
      this.logger.warn(`Auto-updater: The update will not be installed: ${refusal}`)
      return
    }
    await rm(this.nextFolder, { recursive: true, force: true })
    await mkdir(this.nextFolder)
    await run('tar', ['-xzf', packagePath, '-C', this.nextFolder])
    if (!existsSync(join(this.nextFolder, relative(this.paths.program, this.paths.main))))
      throw new Error('The package does not hold the program')
    if (!this.isPrepared) this.program.once('exit', () => this.handOver())
    this.isPrepared = true
  }

  /** Lets the program start again after the install; fails when there is nothing to install. */
  restartWant() {
    const refusal = this.refusalGet()
    if (refusal) throw new Error(refusal)
    if (!this.isPrepared) throw new Error('No update has been downloaded')
    this.isRestartWanted = true
  }

  /** The program stands: what the last install left behind can go. */
  async startConfirm(): Promise<void> {
    if (existsSync(this.logFile)) {
      this.logger.warn(`Auto-updater: The last install failed: ${(await readFile(this.logFile, 'utf8')).trim()}`)
      await rm(this.logFile)
    }
    if (sourceFolderIs(this.paths.program) || !existsSync(this.previousFolder)) return
    await rm(this.previousFolder, { recursive: true, force: true })
    await rm(this.updatesFolder, { recursive: true, force: true, maxRetries: 10 })
  }

  private handOver() {
    const { execPath, argv, pid } = this.program
    // What the player did not see at the start, he waits for now.
    const values = argv.slice(2).filter((value) => value !== HIDDEN_OPTION)
    const plan: HandOverPlan = {
      processId: pid,
      programFolder: this.paths.program,
      nextFolder: this.nextFolder,
      previousFolder: this.previousFolder,
      restart: this.isRestartWanted ? [execPath, this.paths.main, ...values] : null,
      logFile: this.logFile,
    }
    const script = join(dirname(this.paths.main), 'updateHandOver.js')
    spawn(this.runtimeOutside(execPath), [script, JSON.stringify(plan)], {
      cwd: this.updatesFolder,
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

/** A developer's working tree, which must never be touched. An installed program has no scripts to run. */
function sourceFolderIs(folder: string): boolean {
  if (existsSync(join(folder, '.git'))) return true
  const packageFile = join(folder, 'package.json')
  return existsSync(packageFile) && 'scripts' in JSON.parse(readFileSync(packageFile, 'utf8'))
}

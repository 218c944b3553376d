// What every way of starting a game has in common. The emulator service makes a new launcher for each call.
import type { SpawnOptions } from 'node:child_process'
import { existsSync } from 'node:fs'
import type { LauncherDescriptor, LaunchSession, System, UsageEvent, UserFile } from '../../../common/records'
import type { AccountNames } from '../../api/AccountNames'
import type { BaseApi } from '../../api/BaseApi'
import type { VantorApi } from '../../api/VantorApi'
import type { ArchiveApi } from '../../files/archives/ArchiveApi'
import type { FileSystemApi } from '../../files/FileSystemApi'
import type { LocalStorageApi } from '../../stores/LocalStorageApi'
import { loggerGet } from '../../system/LoggerApi'
import type { SettingsNotes } from '../overrides/SettingsNotes'
import { programFileGet } from '../process/programFileGet'
import { programSpawn } from '../process/programSpawn'
import type { KnownPrograms } from '../programs/KnownPrograms'
import type { SavesExchange } from '../saves/SavesExchange'

/** What launchers work with. */
export interface LauncherServices {
  apiBase: BaseApi
  apiVantor: VantorApi
  apiFileSystem: FileSystemApi
  apiLocalStorage: LocalStorageApi
  archives: ArchiveApi
  settingsNotes: SettingsNotes
  accounts: AccountNames
  saves: SavesExchange
  programs: KnownPrograms
  /** Opens a URL such as `steam://…` with the program that the system has for it. */
  externalOpen(url: string): Promise<void>
  /** The folder of the program's own data; emulators that it installs lie below it. */
  userDataFolder: string
  /** The folder of the program's own pictures, overlays and catalogues. */
  resourcesFolder: string
}

export type LaunchMode = 'PROCESS' | 'WEB'

export interface LaunchCommand {
  /** The emulator's options. */
  clFlags: string[]
  /** What it opens, usually the game file. */
  clArgs: string[]
  execCommand: string
  /** The game's own file, where `execCommand` only starts it and waits for its end. */
  target?: string
  spawnArgs: Pick<SpawnOptions, 'cwd' | 'windowsHide' | 'env' | 'windowsVerbatimArguments'>
}

export abstract class LauncherBase {
  userFile: UserFile | null = null
  userEmulator: LauncherDescriptor | null = null
  system: System | null = null
  /** The account of the player who has started the game: he may sign out before it ends. */
  player: string | null = null

  constructor(protected readonly services: LauncherServices) {}

  get os() {
    return this.services.apiBase.os
  }
  get supportsStateSync(): boolean {
    return false
  }
  get supportsBiosFiles(): boolean {
    return false
  }
  get supportsPlaytimeTracking(): boolean {
    return true
  }
  get launchMode(): LaunchMode {
    return 'PROCESS'
  }

  async webLaunchSessionPrepare(_userFile: UserFile, _userEmulator: LauncherDescriptor): Promise<LaunchSession> {
    throw new Error(`${this.constructor.name} does not support WEB launch session preparation`)
  }

  async init(system: System | null, userFile: UserFile | null, userEmulator: LauncherDescriptor) {
    this.system = system
    this.userFile = userFile
    this.userEmulator = userEmulator
  }

  eventCreate(event: UsageEvent) {
    return this.services.apiBase.eventCreate(event)
  }

  /** What a launch would start: paths of programs, and the options that the service's records give them. */
  programUsesGet(_userFile: UserFile | null, _userEmulator: LauncherDescriptor): string[] {
    return []
  }

  /** Throws an error whose text the player can read when the game cannot be started. */
  abstract execArgsGet(userFile: UserFile, userEmulator: LauncherDescriptor): LaunchCommand | Promise<LaunchCommand>

  /** Folders, settings and saves, before the process starts. A failure keeps the game from starting. */
  async gamePlayBefore(_userFile: UserFile, _userEmulator: LauncherDescriptor): Promise<void> {}

  /** Sends what the game has saved, after the process has ended. */
  async gamePlayAfter(_userFile: UserFile): Promise<void> {}

  /** Runs an outside program to its end. Its exit code says nothing about success. */
  externalProgramExec(
    program: string,
    values: string[] = [],
    options: SpawnOptions = { windowsHide: false },
  ): Promise<void> {
    if (!existsSync(program)) {
      const message = `Program not found: ${program}`
      loggerGet().error(message)
      return Promise.reject(new Error(message))
    }
    return new Promise((resolve, reject) => {
      const child = programSpawn(programFileGet(program), values, { ...options, stdio: 'ignore' })
      child.on('close', (code) => {
        loggerGet().info(`External program exited with code ${code}`)
        resolve()
      })
      child.on('error', (error) => {
        loggerGet().error(`Error spawning program: ${error.message}`)
        reject(error)
      })
    })
  }
}

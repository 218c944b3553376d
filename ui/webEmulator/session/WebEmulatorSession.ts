// The game that runs inside the window, as the screens around it see it.
import { createContext, useContext } from 'react'
import type { LaunchSessionDiscs, UserFile } from '../../../common/records'
import type { Corvane } from '../runtime/Corvane'

export interface CheatEntry {
  /** As the core counts them. */
  index: number
  description: string
  code: string
  enabled: boolean
  /** Whether it is on after its file was loaded. */
  enabledDefault: boolean
  /** Some cores switch a cheat by an option of theirs. */
  coreOptionKey?: string
  coreOptionValueEnabled?: string
  coreOptionValueDisabled?: string
}

export interface CheatFile {
  id: string
  title: string
  /** In the core's file system; empty for cheats that are core options. */
  fsPath: string
  mode: 'retroarch_cht' | 'fbneo_core_option'
  entries: CheatEntry[]
}

/** A save state that the player can go on from. */
export type StateEntry =
  | { id: string; source: 'cloud'; urlState: string; createdAt: string }
  | { id: string; source: 'local'; statePath: string; timestamp: number }

export interface LaunchCore {
  key: string
  packageRevision: number
  catalogPackageRevision: number
  updateAvailable: boolean
}

export interface WebEmulatorSession {
  /** Null before the launch has finished and after the exit. */
  emulator: Corvane | null
  /** Whether the program's own HTTP server runs, without which no game can be loaded; null until it is known. */
  serverIsRunning: boolean | null
  /** The state that was saved or loaded last. */
  gameState: Blob | null
  /** The file that was launched. */
  userFile: UserFile | null
  systemAspectRatio: number
  /** A launch or an exit is under way. */
  loading: boolean
  /** From 0 to 100; null while there is nothing to count. */
  loadingProgress: number | null
  loadingLabel: string
  /** Why there is no game, for the player to read. */
  launchError: string | null
  launchCore: LaunchCore | null
  /** In hexadecimal, once it is computed. */
  coreWasmSha1: string | null
  retroAchievementsHardcore: boolean
  /** What the player has done himself; the screen calls it whenever it pauses or resumes the game. */
  emulatorPaused: boolean
  setEmulatorPaused(isPaused: boolean): void
  /** The screen hands over where games are drawn, before the launch, and null when it is gone. */
  canvasSet(canvas: HTMLCanvasElement | null): void
  emulatorReset(): void
  /** Saves, ends the game and leaves the screen. It never fails, and a second call does nothing. */
  emulatorExit(): Promise<void>
  /** The exit waits for the player's answer, since progress would be lost. */
  exitQuestion: { reason: string; answer(isLeaving: boolean): void } | null

  /** Raises an error whose text the player can read. */
  gameStateSave(saved: { state: Blob; thumb: Blob | null }): Promise<void>
  /** These tell the player themselves when something went wrong, and answer whether they have worked. */
  gameStateSaveManual(): Promise<boolean>
  /**
   * Keeps the present moment on this computer first, so that the player can go back to it. Where that fails, `lossAsk`
   * gets the reason and returns whether he wants the state all the same.
   */
  gameStateLoad(entry: StateEntry, lossAsk: (reason: string) => Promise<boolean>): Promise<boolean>

  cheatFiles: CheatFile[]
  /** There are cheats, but achievements in hardcore mode rule them out. */
  cheatsUnavailableInHardcore: boolean
  selectedCheatFileId: string | null
  cheatsEnabledCount: number
  cheatsPaused: boolean
  cheatsPausedCount: number
  cheatFileSelect(fileId: string): Promise<boolean>
  cheatEntryToggle(fileId: string, index: number): Promise<boolean>
  cheatsPauseToggle(): Promise<boolean>

  multiDisc: LaunchSessionDiscs | null
  currentDiscIndex: number
  /** The disc that is being inserted. */
  discSwitchingIndex: number | null
  discSelect(index: number): Promise<boolean>
}

export const WebEmulatorContext = createContext<WebEmulatorSession | null>(null)

/** Null where no game can run. */
export const useWebEmulator = (): WebEmulatorSession | null => useContext(WebEmulatorContext)

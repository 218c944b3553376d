// The session of a game in the window: what screens and panels can read and do.
import { createContext, useContext } from 'react'
import type { LaunchSessionDiscs, UserFile } from '../../../common/records'
import type { Corvane } from '../runtime/Corvane'

export interface CheatEntry {
  /** The cheat's number in the core. */
  index: number
  description: string
  code: string
  enabled: boolean
  /** Whether the cheat is on right after its file was loaded. */
  enabledDefault: boolean
  /** Some cores switch a cheat with a core option. */
  coreOptionKey?: string
  coreOptionValueEnabled?: string
  coreOptionValueDisabled?: string
}

export interface CheatFile {
  id: string
  title: string
  /** The path in the core's file system; empty for cheats that are core options. */
  fsPath: string
  mode: 'retroarch_cht' | 'fbneo_core_option'
  entries: CheatEntry[]
}

/** A save state that `gameStateLoad` can load. */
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
  /** Null until the launch has finished, and after the exit. */
  emulator: Corvane | null
  /** Whether the local HTTP server runs, from which games are loaded; null until it is known. */
  serverIsRunning: boolean | null
  /** The last state that was saved or loaded. */
  gameState: Blob | null
  /** The launched game file. */
  userFile: UserFile | null
  systemAspectRatio: number
  /** Whether a launch or an exit is in progress. */
  loading: boolean
  /** From 0 to 100; null when the progress is unknown. */
  loadingProgress: number | null
  loadingLabel: string
  /** Why the launch failed, for the player to read. */
  launchError: string | null
  /** The emulator has crashed while the game was running. What the game had saved is kept. */
  hasCrashed: boolean
  launchCore: LaunchCore | null
  /** The SHA-1 hash of the core's .wasm file in hexadecimal; null until it is computed. */
  coreWasmSha1: string | null
  retroAchievementsHardcore: boolean
  /** Whether the player has paused the game. The player's screen sets it whenever it pauses or resumes. */
  emulatorPaused: boolean
  setEmulatorPaused(isPaused: boolean): void
  /**
   * The game is played for a challenge. It starts paused and silent, without the player's saves, states and cheats, and
   * nothing of it is saved. The challenge itself pauses and resumes the emulator.
   */
  challengeMode: boolean
  /** The player's screen hands over the canvas before the launch, and null when it unmounts. */
  canvasSet(canvas: HTMLCanvasElement | null): void
  emulatorReset(): void
  /** Saves, ends the game and leaves the screen. Never throws; a second call does nothing. */
  emulatorExit(): Promise<void>
  /**
   * Set while the exit waits for the player's decision, because his progress can be saved neither here nor in the
   * cloud.
   */
  exitQuestion: { reason: string; answer(isLeaving: boolean): void } | null

  /** Throws an error whose text the player can read. */
  gameStateSave(saved: { state: Blob; thumb: Blob | null }): Promise<void>
  /** The following actions show their errors themselves and return whether they succeeded. */
  gameStateSaveManual(): Promise<boolean>
  /**
   * Saves the present moment on this computer first, so that the player can return to it. If that fails, `lossAsk` gets
   * the reason and returns whether to load the state all the same.
   */
  gameStateLoad(entry: StateEntry, lossAsk: (reason: string) => Promise<boolean>): Promise<boolean>
  /** The present moment of the paused game with its picture. Throws an error whose text the player can read. */
  gameStateCapture(): Promise<{ state: Blob; thumb: Blob | null }>
  /**
   * Loads the state from which a challenge starts, given as its address or its bytes. In a game of the player's own,
   * nothing is saved from then on until he loads a state of his own. Returns false when it failed.
   */
  challengeStateLoad(state: Blob): Promise<boolean>

  cheatFiles: CheatFile[]
  /** The game has cheats, but hardcore mode does not allow them. */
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
  /** The index of the disc that is being inserted. */
  discSwitchingIndex: number | null
  discSelect(index: number): Promise<boolean>
}

export const WebEmulatorContext = createContext<WebEmulatorSession | null>(null)

/** Null outside of an emulator session. */
export const useWebEmulator = (): WebEmulatorSession | null => useContext(WebEmulatorContext)

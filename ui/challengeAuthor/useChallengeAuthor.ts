import { createContext, useContext } from 'react'
import type { ChallengeDraft, Id } from '../../common/records'
import type { PickerOption } from '../bigPictureKit/OptionPickerModal'
import type { AuthorControlId } from './authorFocus'
import type { ScoringField, ScoringTimes } from './authorScoring'
import type { FrameCommand } from './useFrameSteps'
import type { TestStatus } from './useTriggerTest'

/** What lies over the game while the author decides something. */
export type AuthorDialog = 'challenge' | 'states' | 'replace' | ScoringField

export interface ChallengeAuthor {
  /** The author's sidebar stands beside the game. Without it nothing here does anything. */
  active: boolean
  /** Keys and gamepad are for the sidebar. The game is paused meanwhile. */
  isFocused: boolean
  focusSet(isFocused: boolean): void
  /** The game stands still, because the author looks for a moment in it or something works on it. */
  isGameHeld: boolean

  /** The drafts that the service has for this game and ROM. */
  rows: ChallengeDraft[]
  rowsLoading: boolean
  /** Why the drafts could not be loaded. */
  rowsError: string | undefined
  rowsRetry(): void
  selected: ChallengeDraft | null
  setSelectedId(id: Id): void
  challengePickerOptions: PickerOption[]

  /** Something works on the game or waits for the service. */
  busy: boolean
  capturePending: boolean
  stateLoadPending: boolean

  times: ScoringTimes
  timeSet(field: ScoringField, seconds: number): void
  validTimeLimit: boolean
  publishValid: boolean
  testStatus: TestStatus

  /** How many frames the game was moved since it was paused; below 0 for back. */
  frameOffset: number
  frameCommandPending: boolean
  lastFrameDirection: 'forward' | 'back' | null
  lastFrameStepSize: number

  pauseToggle(): void
  frameStep(command: FrameCommand, count?: number): Promise<void>
  loadStartingPoint(): Promise<void>
  /** The author has loaded a save state of his own. */
  stateLoadedExternally(): Promise<void>
  /** Makes the present moment the starting point. Asks first when there is one already. */
  capture(): void
  captureConfirm(): void
  saveStage(): Promise<void>
  publish(): Promise<void>
  unpublish(): Promise<void>
  /** Starts a test of the triggers, or ends the one that runs or has a result. */
  testChallenge(): Promise<void>

  dialog: AuthorDialog | null
  dialogSet(dialog: AuthorDialog | null): void
  isFocusDisabled(id: AuthorControlId): boolean
}

export const ChallengeAuthorContext = createContext<ChallengeAuthor | null>(null)

export function useChallengeAuthor(): ChallengeAuthor {
  const author = useContext(ChallengeAuthorContext)
  if (!author) throw new Error('useChallengeAuthor must be used within ChallengeAuthorProvider')
  return author
}

// The running game as a challenge needs it: started from a given state, judged by the core, timed in frames, recorded.
import pLimit from 'p-limit'
import type { Challenge } from '../../../common/records'
import { CHALLENGE_RA_CONSOLE_ID } from '../../state/challenges/challengeRules'
import { animationFrameAwait } from '../../webEmulator/runtime/animationFrameAwait'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import {
  ChallengeTriggerState,
  challengeAdd,
  challengeRuntimeDestroy,
  challengeRuntimeInit,
  challengeRuntimeProbe,
  challengeRuntimeReset,
  challengeStateGet,
  frameCountGet,
} from '../../webEmulator/runtime/challengeRuntimeBridge'

export type ChallengeCore = Pick<
  Corvane,
  | 'getEmscriptenModule'
  | 'pause'
  | 'resume'
  | 'setVolume'
  | 'sendCommand'
  | 'prepareState'
  | 'loadPreparedState'
  | 'startReplayRecording'
  | 'haltReplayRecording'
  | 'readReplayRecording'
>

type Triggers = Pick<Challenge, 'successTrigger' | 'failTrigger'>

interface ChallengeStart {
  challenge: Triggers
  state: Blob
  isRecorded: boolean
}

const SUCCESS = 1
const FAIL = 2
const VOLUME_SILENT = -80
const VOLUME_FULL = 0

export class ChallengeEmulator {
  /** Recordings take time to end, and only then can the core start the next one. */
  private readonly oneByOne = pLimit(1)
  private isRecording = false
  private hasEnded = false
  /** Of the run that is prepared; null when this core cannot go back to its start at once. */
  private triggers: Triggers | null = null
  private startFrame: number | null = null
  private pauseFrame: number | null = null
  private pausedFrames = 0

  constructor(
    private readonly core: ChallengeCore,
    private readonly pausedSet: (isPaused: boolean) => void,
  ) {}

  /** Returns why the core cannot judge challenges, else null. */
  runtimeStart(): string | null {
    if (!challengeRuntimeProbe(this.core).available)
      return 'The installed NES core does not support challenge runtime evaluation.'
    return challengeRuntimeInit(this.core, CHALLENGE_RA_CONSOLE_ID) ? null : 'Challenge runtime initialization failed.'
  }

  pause() {
    if (this.hasEnded) return
    this.core.pause()
    this.pausedSet(true)
    this.pauseFrame = frameCountGet(this.core) ?? this.pauseFrame
  }

  /** Goes on with the run. */
  resume() {
    const frame = frameCountGet(this.core)
    if (frame !== null && this.pauseFrame !== null) this.pausedFrames += frame - this.pauseFrame
    this.pauseFrame = null
    this.core.setVolume(VOLUME_FULL)
    this.core.resume()
    this.pausedSet(false)
  }

  /** Sets the game to the challenge's start and pauses it. Throws an error whose text the player can read. */
  prepare({ challenge, state, isRecorded }: ChallengeStart): Promise<void> {
    return this.oneByOne(async () => {
      this.pause()
      this.core.setVolume(VOLUME_SILENT)
      this.triggers = null
      try {
        if (await this.stateLoad(state)) this.triggers = challenge
      } finally {
        this.pause()
      }
      this.triggersSet(challenge)
      // Some cores take the command for a recording only now, and not in the middle of a run.
      if (isRecorded) await this.core.startReplayRecording()
      this.isRecording = isRecorded
    })
  }

  runBegin() {
    // A few frames have passed since the state was loaded, and the game has heard the buttons that were held then.
    if (this.triggers) {
      this.stateTake()
      this.triggersSet(this.triggers)
    }
    this.startFrame = frameCountGet(this.core)
    this.pauseFrame = null
    this.pausedFrames = 0
    this.resume()
    // The recording begins anew with the run.
    if (this.isRecording) this.core.sendCommand('RECORD_REPLAY')
  }

  /** How long the run has lasted without its pauses; null when the core does not tell. */
  runFramesGet(): number | null {
    const frame = frameCountGet(this.core)
    if (frame === null || this.startFrame === null) return null
    return Math.max(0, Math.floor(frame - this.startFrame - this.pausedFrames))
  }

  runOutcomeGet(): 'success' | 'fail' | null {
    const [success, fail] = [SUCCESS, FAIL].map((index) => challengeStateGet(this.core, index))
    if (success === ChallengeTriggerState.TRIGGERED) return 'success'
    return fail === ChallengeTriggerState.TRIGGERED ? 'fail' : null
  }

  /**
   * Ends the recording of a run, for which the game has to go on for a moment, and pauses it again. Returns null when
   * nothing was recorded.
   */
  recordingEnd(): Promise<Blob | null> {
    return this.oneByOne(async () => {
      if (!this.isRecording || this.hasEnded) return null
      this.isRecording = false
      this.core.setVolume(VOLUME_SILENT)
      try {
        await this.core.haltReplayRecording()
        return await this.core.readReplayRecording()
      } catch (error) {
        if (!this.hasEnded) console.error('[challenge-replay] The recording was lost:', error)
        return null
      } finally {
        this.pause()
      }
    })
  }

  end() {
    this.hasEnded = true
    challengeRuntimeDestroy(this.core)
  }

  /** Returns whether the core has loaded the state at once. */
  private async stateLoad(state: Blob): Promise<boolean> {
    await this.core.prepareState(state)
    const isLoaded = this.stateTake()
    if (isLoaded) {
      // Draws the picture of the state.
      this.core.sendCommand('FRAMEADVANCE')
      await animationFrameAwait()
    } else {
      // This core loads the state with its next frame.
      this.core.resume()
      this.pausedSet(false)
    }
    await animationFrameAwait()
    return isLoaded
  }

  /** False when the core was only told to load the state. */
  private stateTake(): boolean {
    const isLoaded = this.core.loadPreparedState()
    if (isLoaded === false) throw new Error('The game does not take the starting state of this challenge.')
    return isLoaded === true
  }

  private triggersSet({ successTrigger, failTrigger }: Triggers) {
    challengeRuntimeReset(this.core)
    this.triggerAdd(SUCCESS, successTrigger, 'Success')
    if (failTrigger) this.triggerAdd(FAIL, failTrigger, 'Fail')
  }

  private triggerAdd(index: number, definition: string, name: string) {
    const added = challengeAdd(this.core, index, definition)
    if (!added?.ok) throw new Error(`${name} trigger could not be registered (${added?.code ?? 'unavailable'}).`)
  }
}

// Plays one stage of a challenge set: its challenges one after another, the lives, and the result.
import { createStore } from 'zustand'
import { LIVES_DEFAULT, stageGrade, stageStarFrames } from '../../../common/challenges/stageGrade'
import type { Id, UserFile } from '../../../common/records'
import { challengeProgressReload, challengeSetLoad } from '../../state/challenges/ChallengeSetsStore'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { animationFrameAwait } from '../../webEmulator/runtime/animationFrameAwait'
import { delay } from '../../webEmulator/runtime/delay'
import type { LaunchCore } from '../../webEmulator/session/WebEmulatorSession'
import { type ChallengeCore, ChallengeEmulator } from './ChallengeEmulator'
import { CHALLENGE_COUNTDOWN_MS, type ChallengeSession } from './ChallengeSession'
import { allReplayCores } from './challengeReplayUtils'
import { challengeLimitFrames, challengeScore } from './challengeScoring'
import { challengeSoundPlay, challengeSoundStop } from './challengeSounds'
import { StartingStates } from './StartingStates'
import { type BufferedReplay, stageReplayUpload } from './stageReplayUpload'
import { stageTroubleFind } from './stageTroubleFind'

/** The running game, as the emulator's session tells of it. */
interface StageGame {
  /**
   * A change of this object, not of the other fields, is what tells gameSet that another game
   * runs.
   */
  emulator: ChallengeCore
  challengeMode: boolean
  userFile: UserFile | null
  launchCore: LaunchCore | null
  coreWasmSha1: string | null
  setEmulatorPaused(isPaused: boolean): void
}

/** From the first challenge until the stage is cleared, or no life is left. */
interface Attempt {
  framesOfCleared: number[]
  replays: Map<Id, BufferedReplay>
}

const CLEARED_MS = 2000
const MISS_MS = 1000
const RETRY_MS = 600
const RETRY_READY_MS = 900
const STAGE_CLEARED_MS = 900
/** The player may still press the game's buttons when he loses the last life, which must not restart the stage. */
const GAME_OVER_MS = 1200
/** The next challenge waits for the service's answer, so a challenge's result must not hold it up for long. */
const CHALLENGE_RESULT_LIMIT_MS = 5000

/**
 * What a restart puts back. The state is missing here because intro sets it, and the lives because
 * restart refills them from maxLives.
 */
const attemptInitial = {
  challengeIndex: 0,
  elapsedFrames: 0,
  stars: 0,
  score: 0,
  isRainbow: false,
  newBest: false,
  error: null,
  paused: false,
} satisfies Partial<ChallengeSession>

const sessionInitial = {
  ...attemptInitial,
  state: 'loading',
  stage: null,
  lives: 0,
  maxLives: LIVES_DEFAULT,
  remainingFrames: 0,
  canRestartChallenge: false,
} satisfies Partial<ChallengeSession>

/**
 * Work runs as steps under one abort signal. open loads the stage, begin prepares the first
 * challenge once both stage and game are there, countdown starts a run and challengeRunLoop
 * watches it. A run ends in success, which leads to the next challenge or the stage's result, or
 * in challengeMissHandle, which costs a life and leads to a retry or to game over. What is shown
 * sits in the store, while game, emulator and attempt stay private.
 */
export class StageSession {
  readonly store = createStore<ChallengeSession>()(() => ({
    ...sessionInitial,
    startChallenge: () => {
      if (this.now.state === 'ready') this.countdown()
    },
    pause: () => this.pause(),
    resume: () => this.resume(),
    restartChallenge: () => {
      if (this.isRunOpen()) this.challengeMissHandle()
    },
    restart: () => this.restart(),
  }))
  private setId: Id | null = null
  private game: StageGame | null = null
  private emulator: ChallengeEmulator | null = null
  /**
   * Null while no time is known for the stage, in which case the next clear counts as a new best.
   */
  private bestFrames: number | null = null
  private attempt: Attempt | null = null
  /**
   * False from the start of a run until success, a miss or a restart. A game that ends mid-run
   * leaves it false, so isRunOpen asks for the state as well.
   */
  private isRunDecided = true
  private restartAllowedAt = 0
  private startingStates = new StartingStates(null)
  /** Ends the steps that are under way when others begin. */
  private steps = new AbortController()

  private get now(): ChallengeSession {
    return this.store.getState()
  }
  /**
   * Follows challengeIndex, so code that waits must take the challenge before the index moves on.
   */
  private get challenge() {
    return this.now.stage!.challenges[this.now.challengeIndex]!
  }
  private get isRecorded(): boolean {
    return allReplayCores(this.now.stage!.challenges.map(({ coreKey }) => coreKey))
  }

  /**
   * Derives two fields on every change: with a limit of 3600, 900 elapsed frames leave 2700, and
   * 3700 leave 0. isRunDecided is no part of the store, so it has to be changed before this call
   * for canRestartChallenge to come out right.
   */
  private set(changes: Partial<ChallengeSession>) {
    const next = { ...this.now, ...changes }
    const { stage, challengeIndex, elapsedFrames, state } = next
    const limit = challengeLimitFrames(stage?.challenges[challengeIndex], stage)
    this.store.setState({
      ...next,
      remainingFrames: Math.max(0, limit - elapsedFrames),
      canRestartChallenge: state === 'running' && !this.isRunDecided,
    })
  }

  /** Loads the stage. It begins when the game runs, too. */
  open(setId: Id | null, stageId: Id | null) {
    this.setId = setId
    // Without an attempt begin may go ahead again, also when the same game runs on.
    this.attempt = null
    this.startingStates = new StartingStates(setId)
    this.set(sessionInitial)
    this.stepsRun('Could not load challenge stage.', async (signal) => {
      if (!setId) throw new Error('Challenge set is missing from the launch URL.')
      const set = await challengeSetLoad(setId, { force: true })
      signal.throwIfAborted()
      const stage = set.stages?.find(({ id }) => id === stageId)
      if (!stage) throw new Error('This stage does not belong to the challenge set any more.')
      this.bestFrames = set.progressByStageId?.[stage.id]?.bestTimeFrames ?? null
      this.set({ stage, maxLives: set.maxLives ?? LIVES_DEFAULT })
      // The starting states are requested ahead: they arrive while the game is still loading.
      for (const challenge of stage.challenges) this.startingStates.get(challenge).catch(() => undefined)
      // Returns at once when no game is there yet; gameSet then calls it again.
      this.begin()
    })
  }

  /** Null when the game has ended. */
  gameSet(game: StageGame | null) {
    // The same emulator may come with new details, such as the user file. They are stored above,
    // and the run goes on undisturbed.
    const isSame = game?.emulator === this.game?.emulator
    this.game = game
    if (isSame) return
    this.emulator?.end()
    this.emulator = game && new ChallengeEmulator(game.emulator, game.setEmulatorPaused)
    if (this.attempt) {
      this.steps.abort()
      // The player reads that the emulator has crashed, and no card of the stage may cover it.
      this.set({ state: 'loading', paused: false })
    }
    // An attempt that was under way blocks this call, so a new game does not start the stage over
    // by itself.
    this.begin()
  }

  /**
   * A cleared stage whose result is on its way is still sent, since success looks at the signal
   * only after that branch.
   */
  close() {
    this.steps.abort()
    this.gameSet(null)
    challengeSoundStop()
  }

  private begin() {
    const { state, stage, maxLives } = this.now
    // Both open and gameSet come here, in either order, and the later one passes. The state rules
    // out a stage that has already failed.
    if (!this.game || !this.emulator || !stage || state !== 'loading' || this.attempt) return
    // The runtime is started only when the stage fits the game.
    const trouble = stageTroubleFind(stage, this.game) ?? this.emulator.runtimeStart()
    if (trouble) return this.fail(trouble)
    this.attemptBegin()
    this.set({ lives: maxLives })
    this.stepsRun('Could not prepare challenge.', async (signal) => {
      await this.challengePrepare(signal)
      challengeSoundPlay('stage-start')
      this.set({ state: 'ready' })
    })
  }

  private attemptBegin() {
    this.attempt = { framesOfCleared: [], replays: new Map() }
  }

  private fail(error: string) {
    this.set({ state: 'error', error })
  }

  /** Runs steps that end as soon as others begin. */
  private stepsRun(failure: string, run: (signal: AbortSignal) => Promise<void>) {
    // Only one sequence of steps is current: the older one ends at its next look at its signal.
    this.steps.abort()
    this.steps = new AbortController()
    const { signal } = this.steps
    run(signal).catch((error) => {
      // Whatever an ended sequence throws is dropped, or it would put an error over the steps that
      // replaced it.
      if (signal.aborted) return
      console.error('[ChallengeSession]', error)
      this.fail(ipcErrorMessage(error, failure))
    })
  }

  private async challengePrepare(signal: AbortSignal) {
    // Taken before the first wait, so state and challenge belong together.
    const { challenge, emulator, isRecorded } = this
    if (!emulator) throw new Error('Emulator is not ready.')
    emulator.pause()
    const state = await this.startingStates.get(challenge)
    signal.throwIfAborted()
    await emulator.prepare({ challenge, state, isRecorded })
    signal.throwIfAborted()
  }

  private async intro(signal: AbortSignal) {
    challengeSoundPlay('stage-start')
    this.set({ state: 'intro' })
    // The card has to cover the game before its picture changes.
    await animationFrameAwait()
    await animationFrameAwait()
    signal.throwIfAborted()
    await this.challengePrepare(signal)
    this.set({ state: 'ready' })
  }

  private countdown() {
    this.set({ state: 'countdown', elapsedFrames: 0 })
    // A retry runs on while paused and can arrive here. The state stays at countdown without a
    // timer, and resume calls this method again for the full countdown.
    if (this.now.paused) return
    this.stepsRun('Could not start challenge.', async (signal) => {
      await delayUnlessAborted(CHALLENGE_COUNTDOWN_MS, signal)
      // Comes before the change to running, from which set derives that the challenge can be
      // restarted.
      this.isRunDecided = false
      this.emulator!.runBegin()
      this.set({ state: 'running' })
      await this.challengeRunLoop(signal)
    })
  }

  private isRunOpen = () => this.now.state === 'running' && !this.isRunDecided

  /** Looks at the run with every picture until it is decided. */
  private async challengeRunLoop(signal: AbortSignal) {
    const limit = challengeLimitFrames(this.challenge, this.now.stage)
    const emulator = this.emulator!
    for (;;) {
      await animationFrameAwait()
      signal.throwIfAborted()
      const elapsedFrames = emulator.runFramesGet()
      if (elapsedFrames !== null) this.set({ elapsedFrames })
      // The limit is checked before the outcome: at frame 3600 of 3600 the run is a miss, even if
      // the game reports success with the same picture.
      if (elapsedFrames !== null && elapsedFrames >= limit) return this.challengeMissHandle()
      const outcome = emulator.runOutcomeGet()
      if (outcome === 'success') return this.success()
      if (outcome === 'fail') return this.challengeMissHandle()
    }
  }

  private pause() {
    if (this.now.paused) return
    this.set({ paused: true })
    if (this.isRunOpen()) this.emulator?.pause()
    // Only the countdown and an open run are stopped. Other steps, such as preparing a challenge,
    // continue behind the pause.
    if (this.isRunOpen() || this.now.state === 'countdown') this.steps.abort()
  }

  private resume() {
    if (!this.now.paused) return
    this.set({ paused: false })
    if (this.now.state === 'countdown') this.countdown()
    if (!this.isRunOpen()) return
    this.emulator?.resume()
    this.stepsRun('Could not continue challenge.', (signal) => this.challengeRunLoop(signal))
  }

  private success() {
    const { challenge, emulator } = this
    const { stage, challengeIndex, elapsedFrames } = this.now
    const attempt = this.attempt!
    // Closes the run first, so that a restart of the challenge can no longer cost a life.
    this.isRunDecided = true
    emulator!.pause()
    // With 100 points, 900 of 3600 frames leave a share of 0.75, which gives 250.
    const score = challengeScore(challenge.points, elapsedFrames, challengeLimitFrames(challenge, stage))
    this.set({ score: this.now.score + score })
    attempt.framesOfCleared.push(elapsedFrames)
    const isStageCleared = challengeIndex + 1 === stage!.challenges.length
    this.stepsRun('Challenge success handling failed.', async (signal) => {
      // The card comes first: the player must see that he has won, however long the service takes.
      const cleared = isStageCleared && this.stageClearedShow(attempt)
      if (!cleared) {
        challengeSoundPlay('stage-success')
        this.set({ state: 'challengeCleared' })
      }
      // All three start together, so the card stays for at least two seconds, and longer when an
      // answer or the recording takes more time. The last challenge skips the fixed wait.
      const [challengeAttemptId, movie] = await Promise.all([
        this.challengeResultPost(elapsedFrames, score),
        emulator!.recordingEnd(),
        isStageCleared || delay(CLEARED_MS),
      ])
      // Without a movie the map stays smaller than the stage, and stageResultSend then uploads no
      // replays.
      if (movie) attempt.replays.set(challenge.id, { movie, elapsedFrames, score, challengeAttemptId })
      // What the player has won counts, also when he has left since or the emulator has crashed.
      if (cleared) return this.stageResultSend(attempt, cleared, signal)
      signal.throwIfAborted()
      this.set({ challengeIndex: challengeIndex + 1, elapsedFrames: 0 })
      await this.intro(signal)
    })
  }

  /** The stage goes on without the result of a single challenge. */
  private async challengeResultPost(elapsedFrames: number, score: number): Promise<Id | undefined> {
    const post = ipc.apiChallenges.challengeResultPost(
      this.challenge.id,
      Math.max(1, elapsedFrames),
      score,
      this.now.stage!.id,
    )
    try {
      return (await answerWithin(post, CHALLENGE_RESULT_LIMIT_MS)).challengeAttemptId
    } catch (error) {
      console.error('[ChallengeSession] The result of a challenge was not stored:', error)
    }
  }

  /** Returns the result, which stays as it is when another stage is opened before it is sent. */
  private stageClearedShow({ framesOfCleared }: Attempt) {
    const { lives, maxLives } = this.now
    const stage = this.now.stage!
    const totalFrames = framesOfCleared.reduce((sum, frames) => sum + frames, 0)
    const starFrames = stageStarFrames(stage.challenges, stage.timeLimitFrames)
    const grade = stageGrade({ totalFrames, lives, maxLives, starFrames })
    // An equal time is no new best: against 5400 frames, 5399 is one and 5400 is not.
    const newBest = this.bestFrames === null || totalFrames < this.bestFrames
    challengeSoundPlay('stage-results')
    this.set({ state: 'stageCleared', elapsedFrames: totalFrames, ...grade, newBest, paused: false })
    // Read after the change above, so the copy holds the total time, the grade and newBest.
    return { ...this.now, stage, setId: this.setId! }
  }

  private async stageResultSend(
    { replays }: Attempt,
    { stage, setId, elapsedFrames, lives, score, stars, newBest }: ReturnType<StageSession['stageClearedShow']>,
    signal: AbortSignal,
  ) {
    const post = ipc.apiChallenges.stageResultPost(stage.id, Math.max(1, elapsedFrames), lives, score)
    // A late answer counts, too: `answerWithin` below only ends the wait for it.
    post.then(
      () => {
        challengeProgressReload(setId)
        // Takes back the failure shown when the wait ended before the answer came.
        if (!signal.aborted) this.set({ error: null })
      },
      () => undefined,
    )
    try {
      const { stageAttemptId } = await answerWithin(post)
      // Keeps the best time of a stage opened meanwhile from being overwritten below.
      signal.throwIfAborted()
      if (newBest) this.bestFrames = elapsedFrames
      if (stars === 3 && replays.size === stage.challenges.length)
        void stageReplayUpload({ stage, stageAttemptId, replays, game: this.game! })
      await delayUnlessAborted(STAGE_CLEARED_MS, signal)
      this.set({ state: 'results' })
    } catch (error) {
      // An abort lands here too. Thrown on, it is dropped by stepsRun instead of showing results
      // over another stage.
      signal.throwIfAborted()
      this.set({ state: 'results', error: ipcErrorMessage(error, 'Result submission failed.') })
    }
  }

  /**
   * Reached when time runs out, when the game reports a failure, and when the player restarts the
   * challenge.
   */
  private challengeMissHandle() {
    const emulator = this.emulator!
    this.isRunDecided = true
    emulator.pause()
    const lives = Math.max(0, this.now.lives - 1)
    void emulator.recordingEnd()
    if (lives === 0) {
      // No new steps begin here, so the run loop has to be ended directly when the player's
      // restart took the last life.
      this.steps.abort()
      this.restartAllowedAt = Date.now() + GAME_OVER_MS
      challengeSoundPlay('gameover')
      this.set({ state: 'gameOver', lives, paused: false })
      return
    }
    challengeSoundPlay('stage-fail')
    this.set({ state: 'miss', lives, paused: false })
    // The waits add up to 2500 ms besides the preparation. The index is unchanged, so the same
    // challenge is prepared, and its countdown follows without a stop at ready.
    this.stepsRun('Could not restart challenge.', async (signal) => {
      await delayUnlessAborted(MISS_MS, signal)
      challengeSoundPlay('stage-start')
      this.set({ state: 'retrying' })
      await delayUnlessAborted(RETRY_MS, signal)
      await this.challengePrepare(signal)
      await delayUnlessAborted(RETRY_READY_MS, signal)
      this.countdown()
    })
  }

  private restart() {
    if (!this.attempt || !this.emulator || Date.now() < this.restartAllowedAt) return
    this.isRunDecided = true
    // A new object rather than a cleared one: steps that still send an earlier result hold the old
    // replays.
    this.attemptBegin()
    this.set({ ...attemptInitial, lives: this.now.maxLives })
    this.stepsRun('Could not load challenge.', (signal) => this.intro(signal))
  }
}

/**
 * The timer runs to its end even after an abort, which is noticed only then.
 */
async function delayUnlessAborted(ms: number, signal: AbortSignal) {
  await delay(ms)
  signal.throwIfAborted()
}

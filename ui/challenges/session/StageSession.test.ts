/*
 * Plays whole stages with StageSession against a simulated core and service, under fake timers.
 * Time passes only through pass(), which moves the session's timers and the core's frames
 * together. A test opens the session, begins a run and sets core.fired to make a trigger fire. It
 * then checks the session's store, the core's log and the calls that reached the service.
 * beforeEach builds all of this anew, so tests may change the set, the core or the answers before
 * they call open().
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChallengeSet, UserFile } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { coreStandIn } from '../../testing/coreStandIn'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { StageSession } from './StageSession'

const MOVIE = new Blob(['movie'])
const SUCCESS = 'success'
const FAIL = 'fail'

/** A core whose frames pass with the clock while it is not paused, 60 in a second. */
function challengeCore() {
  // By index, as the session registers them. A trigger's definition is simply the text that
  // core.fired must equal.
  const triggers = new Map<number, string>()
  const core = {
    frames: 0,
    isPaused: true,
    volume: 0,
    fired: '',
    isRecording: false,
    /** How long the core needs to end a recording. */
    haltMs: 100,
    isStateTaken: true as boolean | null,
    codeOfTrigger: 0,
    log: [] as string[],
  }
  // Belongs to the fake clock only because beforeEach installs that clock before it calls this
  // function.
  setInterval(() => {
    if (!core.isPaused) core.frames++
  }, 1000 / 60)
  const { emulator } = coreStandIn({
    // push returns the new length, so the first text has address 1 and no text has address 0. The
    // lookup below therefore subtracts 1.
    stringToNewUTF8: (text: string) => texts.push(text),
    _free: () => undefined,
    _cmd_challenge_init: () => 1,
    _cmd_challenge_add(index: number, address: number) {
      triggers.set(index, texts[address - 1]!)
      return core.codeOfTrigger
    },
    // Also forgets what has fired, so an outcome set before the triggers are registered anew is
    // lost.
    _cmd_challenge_reset() {
      triggers.clear()
      core.fired = ''
    },
    // 5 makes the session see the trigger as fired. Two triggers with the same text fire together.
    _cmd_challenge_state: (index: number) => (triggers.has(index) && triggers.get(index) === core.fired ? 5 : 1),
    _cmd_challenge_measured: () => 0,
    _cmd_challenge_measured_target: () => 0,
    _cmd_challenge_destroy: () => core.log.push('destroy'),
    _cmd_get_frame_count: () => core.frames,
  })
  const texts: string[] = []
  // Assigned onto core itself, so the methods change the same object whose fields the tests read
  // and set.
  return Object.assign(core, {
    ...emulator,
    pause() {
      core.isPaused = true
    },
    resume() {
      core.isPaused = false
    },
    setVolume(volume: number) {
      core.volume = volume
    },
    sendCommand: (word: string) => void core.log.push(word),
    prepareState: async (state: Blob) => void core.log.push(`state ${state.size}`),
    // True means loaded at once, false refused, and null that the core was only told to load.
    loadPreparedState: () => core.isStateTaken,
    async startReplayRecording() {
      core.log.push('start')
      core.isRecording = true
    },
    // Ending a recording lets the game run on, and nothing here pauses it again. The session has
    // to do that, which the tests check through isPaused.
    async haltReplayRecording() {
      core.isPaused = false
      await new Promise((resolve) => setTimeout(resolve, core.haltMs))
      core.log.push('halt')
    },
    // Hands the movie out once; without a new start the next read gives null.
    async readReplayRecording() {
      const movie = core.isRecording ? MOVIE : null
      core.isRecording = false
      return movie
    },
  })
}

/**
 * Without times of its own a challenge takes the stage's limit, 1800 frames in these tests.
 */
const challenge = (id: string, changes = {}) => ({
  id,
  romHash: 'AB',
  coreKey: 'fceumm',
  corePackageRevision: 2,
  urlState: `https://states/${id}`,
  successTrigger: SUCCESS,
  failTrigger: FAIL,
  points: 100,
  timeLimitFrames: null,
  twoStarFrames: null,
  threeStarFrames: null,
  rainbowFrames: null,
  ...changes,
})

let set: ChallengeSet
let core: ReturnType<typeof challengeCore>
let ipc: IpcStandIn
let session: StageSession
const launchCore = { key: 'FCEUmm', packageRevision: 2, catalogPackageRevision: 2, updateAvailable: false }
/**
 * The hash differs from the challenge's 'AB' in case and blanks, and still has to match.
 */
const game = {
  challengeMode: true,
  userFile: { fileHash: ' ab ', path: '/games/a.nes' } as UserFile,
  launchCore,
  coreWasmSha1: 'c0de',
  setEmulatorPaused: () => undefined,
}

/**
 * Asked anew for each check, because an object taken earlier would keep showing the old state.
 */
const now = () => session.store.getState()
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
/**
 * Half a second is enough for the stage to load and reach "ready", or to fail. The changes replace
 * parts of the game, such as its ROM or core.
 */
function open(changes: Partial<typeof game> = {}) {
  session.open('set', 'stage')
  session.gameSet({ ...game, ...changes, emulator: core as never })
  return pass(500)
}
/**
 * After a miss the countdown begins by itself, so the start is pressed only in "ready". 2050 ms is
 * the countdown of 2000 and a little more.
 */
async function runBegin() {
  if (now().state === 'ready') now().startChallenge()
  await pass(2050)
  expect(now().state).toBe('running')
}
/**
 * 50 ms are about three frames, enough for the session to notice the trigger.
 */
async function runEnd(outcome: string) {
  core.fired = outcome
  await pass(50)
}

beforeEach(() => {
  // Has to come before the core and the session are made, or their timers would run on the real
  // clock.
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  set = {
    id: 'set',
    stages: [{ id: 'stage', index: 0, timeLimitFrames: 1800, challenges: [challenge('one'), challenge('two')] }],
    progressByStageId: {},
  } as unknown as ChallengeSet
  vi.stubGlobal('fetch', async (address: string) => new Response(address.slice(-3)))
  ipc = ipcStandIn({
    apiBase: { computerNameGet: () => 'PC' },
    apiChallenges: {
      setGet: () => set,
      setsGet: () => [],
      challengeResultPost: (id) => ({ challengeAttemptId: `${id}-attempt` }),
      stageResultPost: () => ({ stageAttemptId: 'attempt' }),
      stageReplaysPost: () => ({ id: 'replays' }),
    },
  })
  core = challengeCore()
  session = new StageSession()
})
afterEach(() => {
  // Closed while the clock is still fake, so that its timers do not reach the next test.
  session.close()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a starting state whose signed address has run out is fetched from a new one', async () => {
  const addresses = ['https://states/old', 'https://states/new']
  // The first call hands out the old address and the second the new one. The clone keeps the set
  // that was handed out first from changing with it.
  const setGet = () => {
    set.stages![0]!.challenges[0]!.urlState = addresses.shift()!
    return structuredClone(set)
  }
  ipc.answersAdd({ apiChallenges: { setGet } })
  vi.stubGlobal('fetch', async (address: string) =>
    address.endsWith('new') ? new Response('four') : new Response(null, { status: 403 }),
  )
  await open()
  // 'four' has four bytes, so 'state 4' shows that the state came from the second address.
  expect([now().error, core.log]).toEqual([null, expect.arrayContaining(['state 4'])])
})

test('a stage is played from its first card to its stars, and its replays are sent', async () => {
  await open()
  // The 1800 frames come from the stage, since the challenge has no limit of its own.
  expect(now()).toMatchObject({ state: 'ready', lives: 6, remainingFrames: 1800 })
  // The game is silent while it is prepared; its sound returns with the run.
  expect(core).toMatchObject({ isPaused: true, volume: -80 })
  await runBegin()
  expect(core).toMatchObject({ isPaused: false, volume: 0 })
  await pass(1000)
  await runEnd(SUCCESS)
  // While the result is being stored, the challenge cannot be restarted.
  expect(now()).toMatchObject({ state: 'challengeCleared', challengeIndex: 0, canRestartChallenge: false })
  // The recording needs 100 ms to end, and the game has to stand still afterwards.
  await pass(200)
  expect(core.isPaused).toBe(true)
  await pass(2300)
  expect(now()).toMatchObject({ state: 'ready', challengeIndex: 1, elapsedFrames: 0 })
  await runBegin()
  await runEnd(SUCCESS)
  await pass(200)
  expect(now()).toMatchObject({ state: 'stageCleared', stars: 3, isRainbow: true, newBest: true })
  await pass(1000)
  expect(now()).toMatchObject({ state: 'results', error: null })

  const [[, first, firstScore], [, second, secondScore]] = ipc.callsOf('apiChallenges', 'challengeResultPost') as [
    [string, number, number],
    [string, number, number],
  ]
  // The run lasted at least the 1000 ms passed above, which is about 60 frames.
  expect(first).toBeGreaterThan(59)
  // The stage's result carries the sums of both challenges' frames and scores, and the lives that
  // are left.
  expect(ipc.callsOf('apiChallenges', 'stageResultPost')).toEqual([
    ['stage', first + second, 6, firstScore + secondScore],
  ])
  // The recording travels as base64 text, together with the attempt id that the service gave for
  // its challenge.
  const replay = { replayBase64: btoa('movie') }
  const items = [
    { ...replay, challengeId: 'one', challengeAttemptId: 'one-attempt', elapsedFrames: first, score: firstScore },
    { ...replay, challengeId: 'two', challengeAttemptId: 'two-attempt', elapsedFrames: second, score: secondScore },
  ]
  expect(ipc.callsOf('apiChallenges', 'stageReplaysPost')).toEqual([
    ['stage', { stageAttemptId: 'attempt', items, coreWasmSha1: 'c0de', corePackageRevision: 2 }],
  ])
  // What other screens show of the set is loaded again.
  expect(ipc.callsOf('apiChallenges', 'setGet')).toHaveLength(2)

  now().restart()
  await pass(200)
  expect(now()).toMatchObject({ state: 'ready', challengeIndex: 0, lives: 6, stars: 0, score: 0, newBest: false })
})

test('nothing of the stage covers a game that has crashed, and nothing goes on behind it', async () => {
  await open()
  await runBegin()
  now().pause()
  // The game goes away during a pause, so the pause has to be lifted along with the run.
  session.gameSet(null)
  expect(now()).toMatchObject({ state: 'loading', paused: false })
  // Longer than a countdown, so a timer left over from the run would show itself.
  await pass(5000)
  expect(now()).toMatchObject({ state: 'loading', lives: 6, error: null })
})

test('a stage that is cleared counts, also when the emulator crashes as it ends its recording', async () => {
  // Leaves one challenge, so that clearing it clears the stage.
  set.stages![0]!.challenges.pop()
  // Long enough for the game to disappear while the recording is still being ended.
  core.haltMs = 1000
  await open()
  await runBegin()
  await runEnd(SUCCESS)
  expect(now().state).toBe('stageCleared')
  session.gameSet(null)
  await pass(5000)
  expect(now().state).toBe('loading')
  expect(ipc.callsOf('apiChallenges', 'stageResultPost')).toEqual([
    ['stage', expect.any(Number), 6, expect.any(Number)],
  ])
})

test('what the player presses while a run is prepared does not count in it', async () => {
  await open()
  // Set before the run begins. runBegin() is the check here: it expects "running", which a success
  // that counted would have ended.
  core.fired = SUCCESS
  await runBegin()
})

test('a miss costs a life, and the next run begins by itself when the old recording is gone', async () => {
  core.haltMs = 3000
  await open()
  await runBegin()
  await runEnd(FAIL)
  expect(now()).toMatchObject({ state: 'miss', lives: 5 })
  // Still short of the 3000 ms that the recording needs, so the next one must not have started.
  await pass(2900)
  expect(now().state).toBe('retrying')
  expect(core.log.filter((word) => word === 'start')).toHaveLength(1)
  await pass(300)
  // The order matters: the old recording ends, the state is loaded and drawn, and only then does
  // the new recording start.
  expect(core.log.slice(-4)).toEqual(['halt', 'state 3', 'FRAMEADVANCE', 'start'])
  expect(core).toMatchObject({ isPaused: true, isRecording: true })
  await pass(900)
  expect(now().state).toBe('countdown')
  await runBegin()
  // Pressed twice, it costs one life.
  now().restartChallenge()
  now().restartChallenge()
  expect(now()).toMatchObject({ state: 'miss', lives: 4 })
})

test('the last life ends the attempt, and the game stands still', async () => {
  set.maxLives = 1
  await open()
  await runBegin()
  // Nothing fires, so the run ends by its time limit: 1800 frames, about 30 seconds.
  while (now().state === 'running') await pass(100)
  expect(now()).toMatchObject({ state: 'gameOver', lives: 0 })
  await pass(500)
  expect(core.isPaused).toBe(true)
  // Comes too soon after the end and is ignored. The same call has an effect after a further 700
  // ms.
  now().restart()
  expect(now().state).toBe('gameOver')
  await pass(700)
  now().restart()
  await pass(500)
  expect(now()).toMatchObject({ state: 'ready', lives: 1 })
})

test('a pause costs no time, and the countdown begins again after one', async () => {
  await open()
  now().startChallenge()
  await pass(1500)
  now().pause()
  await pass(5000)
  expect(now().state).toBe('countdown')
  now().resume()
  // Together with the 1500 ms before the pause this would exceed the countdown's 2000 ms. It is
  // still counting, so it began again.
  await pass(1900)
  expect(now().state).toBe('countdown')
  // Now 3000 ms after the pause: 2000 for the countdown and about 1000 of running.
  await pass(1100)
  const { elapsedFrames } = now()
  expect(elapsedFrames).toBeGreaterThan(30)
  now().pause()
  await pass(10_000)
  // Something else may let the core go on meanwhile.
  core.frames += 100
  now().resume()
  await pass(100)
  // 100 ms are about 6 frames. The 100 frames added during the pause would push the difference far
  // beyond 12 if they counted.
  expect(now().elapsedFrames - elapsedFrames).toBeLessThan(12)
})

test.each([
  ['time', { limit: 0, fired: SUCCESS }, 'miss'],
  ['success', { limit: 1800, fired: SUCCESS, failTrigger: SUCCESS }, 'running'],
])('%s comes first when a run ends in several ways at once', async (_, { limit, fired, ...triggers }, state) => {
  set.stages![0]!.challenges = [challenge('one', { ...triggers, timeLimitFrames: limit }) as never]
  await open()
  now().startChallenge()
  await pass(1990)
  core.fired = fired
  await pass(60)
  expect(now().state).toBe(state)
})

/**
 * Three ways to fail: no answer at all, an error whose text the player gets to read, and the
 * general failure message, for which the session shows a text of its own.
 */
const silence = () => new Promise<never>(() => undefined)
const refusal = () => Promise.reject(new Error('Storage is down'))
const loss = () => Promise.reject(new Error(SERVICE_FAILURE_FALLBACK.message))
test.each([
  ['refuses', refusal, 'Storage is down', 200],
  ['is lost', loss, 'The online service does not answer.', 200],
  ['stays silent', silence, 'The online service does not answer.', 15_200],
])('the player gets on when the service %s', async (_, answer, error, ms) => {
  ipc.answersAdd({ apiChallenges: { challengeResultPost: answer, stageResultPost: answer } })
  set.stages![0]!.challenges.length = 1
  await open()
  await runBegin()
  await runEnd(SUCCESS)
  expect(now().state).toBe('stageCleared')
  // A silent service has to be waited out, so this case passes over 20 seconds in two steps; the
  // others need 300 ms.
  await pass(answer === silence ? 5100 : 100)
  await pass(ms)
  expect(now()).toMatchObject({ state: 'results', stars: 3, error })
  // Without a stored result there is no attempt to which replays could belong.
  expect(ipc.callsOf('apiChallenges', 'stageReplaysPost')).toEqual([])
})

test('a result that the service confirms late is not doubted any more', async () => {
  // Answers after 17 seconds, later than the session waits before it shows the results with an
  // error.
  const late = () =>
    new Promise<{ stageAttemptId: string }>((resolve) => setTimeout(resolve, 17_000, { stageAttemptId: 'late' }))
  ipc.answersAdd({ apiChallenges: { stageResultPost: late } })
  set.stages![0]!.challenges.length = 1
  await open()
  await runBegin()
  await runEnd(SUCCESS)
  await pass(15_300)
  expect(now()).toMatchObject({ state: 'results', error: expect.any(String) })
  // Brings the clock past the 17 seconds, so the late answer arrives and clears the error while
  // the results stay.
  await pass(2000)
  expect(now()).toMatchObject({ state: 'results', error: null })
})

const NEEDS_ROM = 'This challenge needs the exact ROM it was made with. Your copy is a different revision of the game.'
const NEEDS_UPDATE = /^A newer emulator core is available/
// Each row begins with a function, because the core and the session it uses are only made in
// beforeEach. A file without a hash is refused like one with a different hash. The update is asked
// for when the catalog has a newer core, and also when the installed core is older than the
// challenge's.
test.each([
  [() => open({ userFile: { fileHash: 'cd' } as UserFile }), NEEDS_ROM],
  [() => open({ userFile: {} as UserFile }), NEEDS_ROM],
  [() => open({ launchCore: { ...launchCore, key: 'nestopia' } }), /core does not match/],
  [() => open({ launchCore: { ...launchCore, catalogPackageRevision: 3 } }), NEEDS_UPDATE],
  [() => open({ launchCore: { ...launchCore, packageRevision: 1 } }), NEEDS_UPDATE],
  [
    () => {
      vi.stubGlobal('fetch', async () => new Response(null, { status: 404 }))
      return open()
    },
    /^Challenge state download failed \(404\)\.$/,
  ],
  [
    () => {
      // False is a refusal, unlike null, which means that the state will load later.
      core.isStateTaken = false
      return open()
    },
    /does not take the starting state/,
  ],
  [
    () => {
      // A code other than 0 is a refusal, and the player's message repeats it in brackets.
      core.codeOfTrigger = 1
      return open()
    },
    /^Success trigger could not be registered \(1\)\.$/,
  ],
])('a stage that cannot be played says why (%#)', async (begin, error) => {
  await begin()
  expect(now()).toMatchObject({ state: 'error', error: expect.stringMatching(error) })
})

test('nothing goes on after the player has left', async () => {
  await open()
  await runBegin()
  await runEnd(FAIL)
  session.close()
  // Taken after close(), so what closing itself logs is not counted.
  const { length } = core.log
  await pass(10_000)
  // The recording was already being ended when the player left, so its 'halt' still arrives. No
  // state is loaded after it and no recording starts.
  expect(core.log.slice(length)).toEqual(['halt'])
})

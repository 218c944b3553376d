import { act, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { type JobStatus, JobType } from '../../../common/enumerations'
import type { Job } from '../../../common/records'
import { answerLater } from '../../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { useJobQueueStore } from '../jobs/JobQueueStore'
import { GamePlayProvider, useGamePlay } from './GamePlayProvider'

let core: IpcStandIn
let jobs: Job[]
let isRunning: boolean

const job = (type: JobType, status: JobStatus): Job =>
  ({ id: `${type}_1`, type, status, titleFailed: 'Failed', toast: { failed: false } }) as Job
const preflight = (status: JobStatus) => job(JobType.LAUNCH_PREFLIGHT_STATE, status)
const exec = (status: JobStatus) => job(JobType.LAUNCH_EXEC, status)

function PlayButton() {
  const { isGamePlaying, gamePlayLabel, setIsGamePlaying } = useGamePlay()
  return (
    <button type="button" onClick={() => setIsGamePlaying(true)}>
      {isGamePlaying ? gamePlayLabel : 'PLAY'}
    </button>
  )
}

const open = (path = '/library/games/game') =>
  render(
    <MemoryRouter initialEntries={[path]}>
      <GamePlayProvider>
        <PlayButton />
      </GamePlayProvider>
    </MemoryRouter>,
  )

/** What the button says once the queue holds these jobs. */
async function queueHolds(...held: Job[]) {
  jobs = held
  await act(async () => core.emit('jobAdded', 'any', null))
}

beforeEach(() => {
  jobs = []
  isRunning = false
  useJobQueueStore.setState(useJobQueueStore.getInitialState(), true)
  core = ipcStandIn({
    apiEmulator: { gameIsRunning: () => isRunning },
    apiJobQueue: { queueInfo: () => ({ isRunning: jobs.length > 0, numJobs: jobs.length, jobs }) },
  })
  useJobQueueStore.getState().init()
})

test('a button follows a launch from its place behind a scan to the end of the game', async () => {
  open()
  screen.getByText('PLAY')
  await queueHolds(job(JobType.SYSTEM_GAMES_SCAN, 'RUNNING'), preflight('PENDING'), exec('PENDING'))
  await screen.findByText('Preparing game...')
  await queueHolds(preflight('RUNNING'), exec('BLOCKED'))
  await screen.findByText('Checking save states...')
  for (const [stage, text] of [
    ['download', 'Syncing save states...'],
    ['verify', 'Verifying save states...'],
  ] as const) {
    act(() => core.emit('workerProgress', preflight('RUNNING').id, stage, 50))
    await screen.findByText(text)
  }
  await queueHolds(exec('RUNNING'))
  await screen.findByText('Launching game...')
  isRunning = true
  act(() => core.emit('gamePlayStatusChanged', 'PLAYING', {} as never, null))
  await queueHolds()
  await screen.findByText('Game in progress ...')

  // The next launch is under way when the last game tells of its end.
  await queueHolds(exec('RUNNING'))
  act(() => core.emit('gamePlayStatusChanged', 'STOPPED', {} as never, null))
  screen.getByText('Launching game...')
  isRunning = false
  await queueHolds()
  await screen.findByText('PLAY')
})

test('a press counts at once, and an answer from before it changes nothing', async () => {
  const late = answerLater<boolean>()
  core.answersAdd({ apiEmulator: { gameIsRunning: late.answer } })
  open()
  act(() => screen.getByRole('button').click())
  screen.getByText('Game in progress ...')
  await act(async () => late.resolve(false))
  screen.getByText('Game in progress ...')

  // The launch fails, and no game tells of an end.
  core.answersAdd({ apiEmulator: { gameIsRunning: () => false } })
  act(() => core.emit('jobFailed', exec('FAILED'), 'No emulator'))
  await screen.findByText('PLAY')
})

test('a launch on its slow way to the queue leaves no chance for a second one', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  open()
  act(() => screen.getByRole('button').click())
  const asked = core.callsOf('apiEmulator', 'gameIsRunning').length
  await act(async () => vi.advanceTimersByTime(2000))
  vi.useRealTimers()
  await waitFor(() => expect(core.callsOf('apiEmulator', 'gameIsRunning').length).toBeGreaterThan(asked))
  await act(async () => undefined)
  screen.getByText('Game in progress ...')
})

test('a core that cannot tell counts as idle and is logged once; the player screen tells by itself', async () => {
  core.answersAdd({ apiEmulator: { gameIsRunning: () => Promise.reject(new Error('no core')) } })
  const { unmount } = open()
  act(() => core.emit('jobFailed', exec('FAILED'), undefined as never))
  await waitFor(() => expect(core.callsOf('apiEmulator', 'gameIsRunning')).toHaveLength(2))
  const failures = core.callsOf('apiLogger', 'logAdd').filter(([level]) => level === 'error')
  expect(failures).toEqual([['error', '[GamePlayProvider] Error checking initial game status: Error: no core']])
  unmount()
  open('/webEmulator/play?id=1')
  act(() => core.emit('jobFailed', exec('FAILED'), undefined as never))
  expect(core.callsOf('apiEmulator', 'gameIsRunning')).toHaveLength(2)
})

import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { GamePlayStatus } from '../../../common/enumerations'
import { useJobQueueStore } from '../jobs/JobQueueStore'
import { uiLogAdd } from '../log/uiLog'
import { isEmulatorPath } from './isEmulatorPath'
import { isLaunchJob, launchLabel } from './launchLabel'

export interface GamePlayState {
  /** A game runs, or is on its way. */
  isGamePlaying: boolean
  /** What a play button says meanwhile. */
  gamePlayLabel: string
  /** For a screen that starts a game, so that nothing else can start one until the core tells how it went. */
  setIsGamePlaying(isPlaying: boolean): void
}

const CHECK_EVERY_MS = 2000
/** How long a launch may take to reach the job queue. Before that, a second press would start another game. */
const LAUNCH_WAIT_MS = 10_000
const LABEL_PLAYING = 'Game in progress ...'

const GamePlayContext = createContext<GamePlayState>({
  isGamePlaying: false,
  gamePlayLabel: LABEL_PLAYING,
  setIsGamePlaying: () => undefined,
})

/** Knows whether a game is played, whoever started it. */
export function GamePlayProvider({ children }: { children: ReactNode }) {
  const label = useJobQueueStore(({ jobQueueInfo, jobProgress }) => launchLabel(jobQueueInfo.jobs, jobProgress))
  const isLaunching = label !== null
  const { isRunning, isRunningSet, launchSet, check } = useRunningCheck()
  // The in-app emulator tells by itself whether its game runs.
  const isFollowed = !isEmulatorPath(useLocation().pathname)

  useEffect(
    () => ipc.apiEmulator.onGamePlayStatusChanged((status) => isRunningSet(status === GamePlayStatus.PLAYING)),
    [isRunningSet],
  )
  useEffect(() => {
    if (!isFollowed) return
    void check()
    const timer = setInterval(() => check(), CHECK_EVERY_MS)
    // A failed launch starts no game, so no event of a game ends the waiting.
    const unsubscribe = ipc.apiJobQueue.onJobFailed((job) => isLaunchJob(job) && check({ hasLaunchEnded: true }))
    return () => {
      clearInterval(timer)
      unsubscribe()
    }
  }, [isFollowed, check])

  const value = useMemo(
    () => ({
      isGamePlaying: isRunning || isLaunching,
      gamePlayLabel: label ?? LABEL_PLAYING,
      setIsGamePlaying: launchSet,
    }),
    [isRunning, isLaunching, label, launchSet],
  )
  return <GamePlayContext value={value}>{children}</GamePlayContext>
}

/** Asks the core whether a game runs. An event that comes before the answer is newer than it. */
function useRunningCheck() {
  const [isRunning, setIsRunning] = useState(false)
  const toldCount = useRef(0)
  const hasFailed = useRef(false)
  const launchedAt = useRef(Number.NEGATIVE_INFINITY)

  const isRunningSet = useCallback((isRunningNow: boolean) => {
    toldCount.current++
    launchedAt.current = Number.NEGATIVE_INFINITY
    setIsRunning(isRunningNow)
  }, [])
  const launchSet = useCallback(
    (isPlaying: boolean) => {
      isRunningSet(isPlaying)
      if (isPlaying) launchedAt.current = performance.now()
    },
    [isRunningSet],
  )

  const check = useCallback(async ({ hasLaunchEnded = false } = {}) => {
    if (hasLaunchEnded) launchedAt.current = Number.NEGATIVE_INFINITY
    const count = toldCount.current
    const answerSet = (isRunningNow: boolean) => {
      const isStarting = performance.now() - launchedAt.current < LAUNCH_WAIT_MS
      if (count === toldCount.current && (isRunningNow || !isStarting)) setIsRunning(isRunningNow)
    }
    try {
      answerSet(await ipc.apiEmulator.gameIsRunning())
      hasFailed.current = false
    } catch (error) {
      // The core is asked every two seconds, and a failing one would fill the log.
      if (!hasFailed.current) uiLogAdd('error', `[GamePlayProvider] Error checking initial game status: ${error}`)
      hasFailed.current = true
      answerSet(false)
    }
  }, [])

  return { isRunning, isRunningSet, launchSet, check }
}

export const useGamePlay = (): GamePlayState => useContext(GamePlayContext)

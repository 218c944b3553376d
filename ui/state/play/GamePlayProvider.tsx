import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { GamePlayStatus } from '../../../common/enumerations'
import { useJobQueueStore } from '../jobs/JobQueueStore'
import { uiLogAdd } from '../log/uiLog'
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
  const { isRunning, isRunningSet, check } = useRunningCheck()
  // The in-app emulator tells by itself whether its game runs.
  const isFollowed = !useLocation().pathname.startsWith('/webEmulator/play')

  useEffect(
    () => ipc.apiEmulator.onGamePlayStatusChanged((status) => isRunningSet(status === GamePlayStatus.PLAYING)),
    [isRunningSet],
  )
  useEffect(() => {
    if (!isFollowed) return
    void check()
    const timer = setInterval(check, CHECK_EVERY_MS)
    // No game tells of the end of a launch that failed.
    const unsubscribe = ipc.apiJobQueue.onJobFailed((job) => isLaunchJob(job) && check())
    return () => {
      clearInterval(timer)
      unsubscribe()
    }
  }, [isFollowed, check])

  const value = useMemo(
    () => ({
      isGamePlaying: isRunning || isLaunching,
      gamePlayLabel: label ?? LABEL_PLAYING,
      setIsGamePlaying: isRunningSet,
    }),
    [isRunning, isLaunching, label, isRunningSet],
  )
  return <GamePlayContext value={value}>{children}</GamePlayContext>
}

/** Whether the core runs a game. What is told meanwhile is newer than the answer to a question. */
function useRunningCheck() {
  const [isRunning, setIsRunning] = useState(false)
  const toldCount = useRef(0)
  const hasFailed = useRef(false)

  const isRunningSet = useCallback((isRunningNow: boolean) => {
    toldCount.current++
    setIsRunning(isRunningNow)
  }, [])

  const check = useCallback(async () => {
    const count = toldCount.current
    const answerSet = (isRunningNow: boolean) => {
      if (count === toldCount.current) setIsRunning(isRunningNow)
    }
    try {
      answerSet(await ipc.apiEmulator.gameIsRunning())
      hasFailed.current = false
    } catch (error) {
      // Asked every two seconds, a core that fails would fill the log.
      if (!hasFailed.current) uiLogAdd('error', `[GamePlayProvider] Error checking initial game status: ${error}`)
      hasFailed.current = true
      answerSet(false)
    }
  }, [])

  return { isRunning, isRunningSet, check }
}

export const useGamePlay = (): GamePlayState => useContext(GamePlayContext)

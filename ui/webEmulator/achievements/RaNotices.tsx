import { useEffect, useRef } from 'react'
import type { Id } from '../../../common/records'
import { raGamePlayed } from '../../state/achievements/raChanges'
import { onRaLogin, onRaMediaFetched, onRaSessionStart, raObserverInstall } from '../session/RaRequestObserver'
import { useWebEmulator } from '../session/WebEmulatorSession'
import { raSessionStatusReset } from './RaSessionStatusStore'
import { raNoticesCreate } from './raNotices'
import { unsentUnlocksTell, unsentUnlocksWatch } from './unsentUnlocks'
import { useRaUnlockToasts } from './useRaUnlockToasts'
import { useRunningRaGame } from './useRunningRaGame'

interface RaNoticesProps {
  gameId: Id
  /** The player sees the game. */
  isGameShown: boolean
}

/** Tells the player of the running game's RetroAchievements: how the game is played for them, and which have fallen. */
export function RaNotices({ gameId, isGameShown }: RaNoticesProps) {
  const raGame = useRunningRaGame()
  const isHardcore = Boolean(useWebEmulator()?.retroAchievementsHardcore) && isGameShown
  const game = useRef({ gameId, isHardcore, ...raGame })
  game.current = { gameId, isHardcore, ...raGame }
  const notices = useRef<ReturnType<typeof raNoticesCreate>>(null)
  useRaUnlockToasts(raGame)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another game is told of anew.
  useEffect(() => {
    raSessionStatusReset()
    const told = raNoticesCreate(() => game.current)
    notices.current = told
    const subscriptions = [
      onRaSessionStart(told.sessionStarted),
      onRaLogin(told.signInAnswered),
      onRaMediaFetched(told.pictureFetched),
    ]
    return () => {
      for (const end of [...subscriptions, told.end]) end()
    }
  }, [gameId])

  // The core begins to speak with the site as soon as it runs.
  useEffect(() => {
    unsentUnlocksWatch()
    return raObserverInstall()
  }, [])
  useEffect(
    () => () => {
      if (game.current.raGameId) raGamePlayed()
      void unsentUnlocksTell(game.current)
    },
    [],
  )

  useEffect(() => {
    if (isHardcore) notices.current?.hardcoreChanged()
  }, [isHardcore])
  return null
}

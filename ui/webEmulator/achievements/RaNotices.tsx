import { useEffect, useRef } from 'react'
import type { Id } from '../../../common/records'
import { raGamePlayed } from '../../state/achievements/raChanges'
import { onRaLogin, onRaMediaFetched, onRaSessionStart, raObserverInstall } from '../session/RaRequestObserver'
import { useWebEmulator } from '../session/WebEmulatorSession'
import { raSessionStatusReset } from './RaSessionStatusStore'
import { raNoticesCreate } from './raNoticesCreate'
import { unsentUnlocksTell, unsentUnlocksWatch } from './unsentUnlocks'
import { useRaUnlockToasts } from './useRaUnlockToasts'
import { useRunningRaGame } from './useRunningRaGame'

interface RaNoticesProps {
  gameId: Id
  /** The game has started and is visible. */
  isGameShown: boolean
}

/** Shows toasts about the running game's RetroAchievements: the mode in which they count, and each unlock. */
export function RaNotices({ gameId, isGameShown }: RaNoticesProps) {
  const raGame = useRunningRaGame()
  const isHardcore = Boolean(useWebEmulator()?.retroAchievementsHardcore) && isGameShown
  const game = useRef({ gameId, isHardcore, ...raGame })
  game.current = { gameId, isHardcore, ...raGame }
  const notices = useRef<ReturnType<typeof raNoticesCreate>>(null)
  useRaUnlockToasts(raGame)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each game has notices of its own.
  useEffect(() => {
    raSessionStatusReset()
    const noticesOfGame = raNoticesCreate(() => game.current)
    notices.current = noticesOfGame
    const subscriptions = [
      onRaSessionStart(noticesOfGame.sessionStarted),
      onRaLogin(noticesOfGame.signInAnswered),
      onRaMediaFetched(noticesOfGame.pictureFetched),
    ]
    return () => {
      for (const end of [...subscriptions, noticesOfGame.end]) end()
    }
  }, [gameId])

  // Installed before the core starts, because its first request to the site comes at once.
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

import { useEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import { useArrivalFocus } from '../input/useArrivalFocus'
import { ActionButton } from '../kit/ComponentKit'
import { EmptyState } from '../kit/EmptyState'
import { PixelPicture } from '../kit/PixelPicture'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { SERVICE_SILENT } from '../state/loader/channelErrors'
import { useAnswerWait } from '../state/loader/useAnswerWait'
import { useBackGo } from '../state/navigation/useBackGo'
import { GameHero, GameHeroSkeleton } from './GameHero'
import './gamePage.css'

/** One game of the catalogue, from which the player starts it. */
export function DesktopGamePage() {
  const gameId = useSearchParams()[0].get('id')
  const { game, userGame, isLoading, error, retry } = useGameShown(gameId)
  const backGo = useBackGo()
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, gameId)

  if (game)
    return (
      <div ref={ref} className="game-page">
        <GameHero game={game} userGame={userGame} />
      </div>
    )
  if (isLoading) return <GameHeroSkeleton />
  return (
    <EmptyState
      className="h-full"
      picture={<PixelPicture name="cartridge" />}
      title="This game cannot be shown."
      text={error}
      action={
        <ActionButton onClick={error === null ? backGo : retry}>{error === null ? 'Back' : 'Try again'}</ActionButton>
      }
    />
  )
}

/** Loads the game into the store that the page's parts and dialogs share. */
function useGameShown(gameId: string | null) {
  const { game, userGame, error, fetchGameData, clearGameDetails } = useGameDetailsStore()
  useEffect(() => {
    if (gameId) void fetchGameData(gameId)
  }, [gameId, fetchGameData])
  useEffect(() => clearGameDetails, [clearGameDetails])

  const [attempt, setAttempt] = useState(0)
  const retry = () => {
    setAttempt(attempt + 1)
    if (gameId) void fetchGameData(gameId, { force: true })
  }
  const isWaiting = gameId !== null && !game && error === null
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting,
    hasFailed: error !== null,
    attempt: `${gameId} ${attempt}`,
    // An answer that was under way when the connection broke may never come.
    onBack: () => {
      if (error !== null || isLate) retry()
    },
  })
  return { game, userGame, isLoading: isWaiting && !isGivenUp, error: isGivenUp ? SERVICE_SILENT : error, retry }
}

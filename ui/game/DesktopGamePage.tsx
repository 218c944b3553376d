/*
 * Takes the game's id from the query string, loads the game through `useGameShown` and shows one
 * of three views: the hero, its skeleton or an empty state with a single button. `game` is tested
 * first, so a game at hand stays visible whatever `isLoading` and `error` say.
 */
import { useRef } from 'react'
import { useSearchParams } from 'react-router'
import { useArrivalFocus } from '../input/useArrivalFocus'
import { ActionButton } from '../kit/ComponentKit'
import { EmptyState } from '../kit/EmptyState'
import { PixelPicture } from '../kit/PixelPicture'
import { useGameShown } from '../state/gameDetails/useGameShown'
import { useBackGo } from '../state/navigation/useBackGo'
import { GameHero, GameHeroSkeleton } from './GameHero'
import './gamePage.css'

/** One game of the catalogue, from which the player starts it. */
export function DesktopGamePage() {
  const gameId = useSearchParams()[0].get('id')
  const { game, userGame, isLoading, error, retry } = useGameShown(gameId)
  const backGo = useBackGo()
  // Filled only in the branch that shows a game; beside the skeleton and the empty state it stays
  // null.
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, gameId)

  if (game)
    return (
      <div ref={ref} className="game-page">
        <GameHero game={game} userGame={userGame} />
      </div>
    )
  if (isLoading) return <GameHeroSkeleton />
  // Only an `error` of exactly null turns the button into the way back; any other value offers
  // another try.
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

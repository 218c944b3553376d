/*
 * Draws the head of a game's page from the details store: cover, title and event chips, or
 * skeletons in their place while the game is awaited. The arrows stand beside either, and are told
 * of the waiting too.
 */
import { GameCoverImage, UserGameCoverImage } from '../../game/GameCoverImage'
import { userGameDisplayTitle } from '../../game/gameTitles'
import { Skeleton } from '../../kit/Skeleton'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { cardAspectRatioForSystem } from '../../state/systems/cardLayouts'
import { GameEventChips } from './GameEventChips'
import { GameNavArrows } from './GameNavArrows'

export function GameHeadRow() {
  const { game, userGame, isLoading, error } = useGameDetailsStore()
  // A missing game counts as waiting, so the branch that shows the title can rely on having one.
  const isWaiting = isLoading || !game
  // The page below shows the error.
  if (isWaiting && error !== null) return null
  // Worked out while waiting as well, when there may be no game, hence the fallback. Both kinds of
  // cover take it, so they have the same shape.
  const cover = { aspectRatio: cardAspectRatioForSystem(game?.systemCode ?? ''), height: 'auto' }
  return (
    <header className="game-head" data-loading={isWaiting || undefined}>
      {isWaiting ? (
        <div className="game-head-name flex-1">
          <Skeleton className="game-head-cover aspect-5/7" />
          <Skeleton className="game-head-loading" />
        </div>
      ) : (
        <div className="game-head-name">
          <div className="game-head-cover">
            {userGame ? (
              <UserGameCoverImage userGame={userGame} {...cover} />
            ) : (
              <GameCoverImage game={game} {...cover} />
            )}
          </div>
          <h1 className="game-head-title">{userGameDisplayTitle(game, userGame)}</h1>
          <GameEventChips game={game} />
        </div>
      )}
      <GameNavArrows userGame={userGame} isLoading={isWaiting} />
    </header>
  )
}

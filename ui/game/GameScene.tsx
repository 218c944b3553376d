/*
 * Shows one picture for a game: the URL from userGameBackgroundUrl, or else the game's banner, or
 * nothing when both are empty.
 */
import type { Game, UserGame } from '../../common/records'
import { gameBannerUrl, userGameBackgroundUrl } from './GameAssetSelect'

interface GameSceneProps {
  userGame: Partial<Pick<UserGame, 'urlBackground'>> & { game?: Game | null }
  className?: string
}

/** The background picture of a game, behind everything on a screen. */
export function GameScene({ userGame, className = '' }: GameSceneProps) {
  // `||` also passes over an empty string, which `??` would keep.
  const url = userGameBackgroundUrl(userGame) || gameBannerUrl(userGame.game)
  return (
    url && (
      <div key={url} className={`game-scene ${className}`}>
        <img src={url} alt="" draggable={false} />
      </div>
    )
  )
}

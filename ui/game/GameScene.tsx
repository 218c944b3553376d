import type { Game, UserGame } from '../../common/records'
import { gameBannerUrl, userGameBackgroundUrl } from './GameAssetSelect'

interface GameSceneProps {
  userGame: Partial<Pick<UserGame, 'urlBackground'>> & { game?: Game | null }
  className?: string
}

/** The scenery of a game, far behind a screen that stands in front of it. */
export function GameScene({ userGame, className = '' }: GameSceneProps) {
  const url = userGameBackgroundUrl(userGame) || gameBannerUrl(userGame.game)
  return (
    url && (
      <div key={url} className={`game-scene ${className}`}>
        <img src={url} alt="" draggable={false} />
      </div>
    )
  )
}

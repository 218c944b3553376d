import { Star } from 'lucide-react'
import { useEffect } from 'react'
import type { Id } from '../../../common/records'
import { favoriteStarLabel, useFavoritesStore } from '../../game/FavoritesStore'
import { heroBannerPick } from '../../game/heroBannerPick'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'

/** The game's banner picture above the play button, with the star that makes the game a favourite. */
export function GameHeroBanner() {
  const game = useGameDetailsStore((state) => state.game)
  const userGame = useGameDetailsStore((state) => state.userGame)
  if (!game) return null
  const banner = heroBannerPick(game, userGame)
  return (
    <div className="game-banner" data-align={banner?.align}>
      <FallbackPicture url={banner?.picture} className="game-banner-picture">
        <img src="/images/no-asset-banner.png" alt="Vantor" className="game-banner-none" draggable={false} />
      </FallbackPicture>
      {banner?.logo && (
        <img key={banner.logo} src={banner.logo} alt="" className="game-banner-logo" draggable={false} />
      )}
      <FavoriteStar gameId={game.id} title={game.title} />
    </div>
  )
}

function FavoriteStar({ gameId, title }: { gameId: Id; title: string }) {
  const isFavorite = useFavoritesStore((state) => state.favorites[gameId] ?? false)
  const isPending = useFavoritesStore((state) => state.pending[gameId] ?? false)
  useEffect(() => void useFavoritesStore.getState().loadFavoriteStatus(gameId), [gameId])
  return (
    <button
      type="button"
      className="kit-disc game-banner-star"
      aria-label={favoriteStarLabel(title, isFavorite)}
      aria-pressed={isFavorite}
      disabled={isPending}
      onClick={() => useFavoritesStore.getState().toggleFavorite(gameId)}
    >
      <Star size={18} className={isFavorite ? 'fill-current' : ''} aria-hidden />
    </button>
  )
}

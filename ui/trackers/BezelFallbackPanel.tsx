import './trackers.css'
import { gameLogoUrl } from '../game/GameAssetSelect'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { useBezelArtUrl } from './bezelArtUrl'

interface BezelFallbackPanelProps {
  /** Left out or null, the current game's own. */
  bezelImageUrl?: string | null
  /** Left out, the current game's own; null shows none. */
  logoThumbUrl?: string | null
}

/** In the place of a tracker's view, as long as the game's memory tells nothing. */
export function BezelFallbackPanel({ bezelImageUrl, logoThumbUrl }: BezelFallbackPanelProps) {
  const art = useBezelArtUrl(bezelImageUrl)
  const gameLogo = useGameDetailsStore(({ game }) => (game ? gameLogoUrl(game) : null))
  const logo = logoThumbUrl === undefined ? gameLogo : logoThumbUrl
  return (
    <div className="bezel-fallback" data-art={art ? true : undefined} aria-hidden={art ? true : undefined}>
      {art && <img src={art} alt="" className="bezel-fallback-art" draggable={false} />}
      {logo && <img src={logo} alt="" className="bezel-fallback-logo" draggable={false} />}
      {!art && 'Coming soon'}
    </div>
  )
}

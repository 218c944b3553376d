import './events.css'
import { Play } from 'lucide-react'
import { countText } from '../../../common/countText'
import type { PlayJamHubGame } from '../../../common/records'
import { usePlayJamGameLauncher } from '../../game/useCardGameLauncher'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { Skeleton } from '../../kit/Skeleton'
import { raPercent } from '../../state/achievements/raProgress'

interface PlayJamGameTileProps {
  game: PlayJamHubGame
  onPlay: () => void
  onOpenGame: () => void
}

/** A game that everybody plays this week, with the player's progress in it. */
export function PlayJamGameTile({ game, onPlay, onOpenGame }: PlayJamGameTileProps) {
  const { title, appGameId, systemCode, numAwarded, maxPossible, userFileCount } = game
  const isLinked = Boolean(appGameId && systemCode)
  return (
    <article className="jam-card jam-tile">
      <div className="jam-card-picture">
        <CoverPicture
          source={game.coverImageUrl || game.imageIconUrl}
          placeholder={<span className="jam-card-name">{title}</span>}
        />
      </div>
      <div className="jam-card-texts">
        <div className="jam-card-chips">
          <span className="event-chip">Jam</span>
          <span className="event-chip" data-quiet>
            {systemCode || 'RA'}
          </span>
        </div>
        <h4 className="jam-tile-title">{title}</h4>
        <p className="basis-full text-2xs">
          {numAwarded} / {maxPossible ? countText(maxPossible, 'achievement') : '? achievements'}
        </p>
        <span className="jam-card-bar">
          <span style={{ width: `${raPercent(numAwarded, maxPossible)}%` }} />
        </span>
      </div>
      <button
        type="button"
        aria-label={isLinked ? `Open ${title} game page` : `View ${title}`}
        className="event-tile-open"
        onClick={onOpenGame}
      />
      {userFileCount > 0 && (
        <button type="button" aria-label={`Play ${title}`} className="jam-tile-play" onClick={onPlay}>
          <Play size={13} fill="currentColor" aria-hidden />
        </button>
      )}
    </article>
  )
}

export function PlayJamGrid({ games }: { games: readonly PlayJamHubGame[] }) {
  const { playGame, openGamePage } = usePlayJamGameLauncher()
  return (
    <div className="jam-tiles">
      {games.map((game) => (
        <PlayJamGameTile
          key={game.raGameId}
          game={game}
          onPlay={() => void playGame(game)}
          onOpenGame={() => openGamePage(game)}
        />
      ))}
    </div>
  )
}

export const PlayJamGridSkeleton = ({ count }: { count: number }) => (
  <div className="jam-tiles">
    {Array.from({ length: count }, (_, at) => `tile ${at}`).map((key) => (
      <Skeleton key={key} className="aspect-[5/7]" />
    ))}
  </div>
)

import { useState } from 'react'
import type { Game } from '../../../common/records'
import {
  gameRegion,
  regionLabel,
  searchAlternateCoverUrl,
  searchCoverUrl,
  systemCodeLabel,
} from '../../game/SearchResultHelpers'
import { CoverCard } from '../../kit/covers/CoverCard'
import { cardAspectRatioForSystem } from '../../state/systems/cardLayouts'
import type { PageRef } from './GameRelatedGames'
import { RelatedGamePreview } from './RelatedGamePreview'
import { useRelatedGameOpen } from './relatedGames'

interface RelatedGameCardProps {
  game: Game
  gamePageRef: PageRef
  /** The row, above which the preview stands. */
  sectionRef: PageRef
}

export function RelatedGameCard({ game, gamePageRef, sectionRef }: RelatedGameCardProps) {
  const gameOpen = useRelatedGameOpen(gamePageRef)
  const region = regionLabel(gameRegion(game))
  const covers = [searchCoverUrl(game), searchAlternateCoverUrl(game)].filter((url) => url !== null)
  // The preview has many event listeners, so it is mounted only for the card under the pointer or the focus.
  const [hasPreview, setHasPreview] = useState(false)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, the preview only comes into being.
    <div onPointerEnter={() => setHasPreview(true)} onFocus={() => setHasPreview(true)}>
      <CoverCard
        picture={covers}
        title={game.title || 'Unknown Game'}
        subtitle={region === '—' ? ' ' : region}
        aspectRatio={cardAspectRatioForSystem(game.systemCode)}
        onOpen={() => gameOpen(game)}
        overlay={
          <>
            {hasPreview && <RelatedGamePreview game={game} sectionRef={sectionRef} onSelect={() => gameOpen(game)} />}
            <span className="related-badges">
              {game.systemCode && <span className="related-badge">{systemCodeLabel(game.systemCode)}</span>}
              {game.year && <span className="related-badge ml-auto">{game.year}</span>}
            </span>
          </>
        }
      />
    </div>
  )
}

/*
 * Shows the related games of a game as a row of wide picture cards. The list comes from a loader
 * under the id of the page's game, and each entry becomes a card that opens its game. Until the
 * list is there, sixteen loading cards stand in for it; an error takes the place of the row just
 * when there is no list to show.
 */
import type { Game } from '../../../common/records'
import { assetThumbUrl, pickHeroAsset, pickLogoAsset } from '../../game/GameAssetSelect'
import { CoverCard } from '../../kit/covers/CoverCard'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { useLoaded } from '../../state/loader/useLoaded'
import type { GameRelatedGamesProps, PageRef } from './GameRelatedGames'
import { RelatedFailure } from './RelatedNotice'
import { relatedGamesLoader, useRelatedGameOpen } from './relatedGames'

const PICTURE_RATIO = '200/140'

/**
 * Built once for the module, so each render that waits for the list passes the same array and
 * elements.
 */
const PLACEHOLDERS = Array.from({ length: 16 }, (_, id) => ({
  id,
  content: <CoverCard picture={null} title="" aspectRatio={PICTURE_RATIO} onOpen={() => undefined} isLoading />,
}))

/** The plain row of wide cards, for players who have chosen it. */
export function GameRelatedGamesLegacy({ game, gamePageRef }: GameRelatedGamesProps) {
  const { value: games, error, retry } = useLoaded(relatedGamesLoader, game.id)
  if (games === undefined && error !== undefined) return <RelatedFailure text={error} onRetry={retry} />
  // An empty list stays an empty array here, so it gives a row without cards and not the
  // placeholders, which stand for undefined alone.
  const items = games?.map((related) => ({
    id: related.id,
    content: <RelatedGameWideCard game={related} gamePageRef={gamePageRef} />,
  }))
  // The key mounts the row anew for another game, so state held inside the row does not carry
  // over.
  return (
    <HorizontalScrollRow
      key={game.id}
      title="You might also like"
      items={items ?? PLACEHOLDERS}
      itemWidth={200}
      gap={20}
    />
  )
}

function RelatedGameWideCard({ game, gamePageRef }: { game: Game; gamePageRef: PageRef }) {
  const gameOpen = useRelatedGameOpen(gamePageRef)
  // Without a hero asset the logo is still looked up, and the picture falls back to the screenshot
  // and then to the front cover. The fallback uses ||, so an empty URL is passed over like a
  // missing one.
  const hero = pickHeroAsset(game.assets)
  // A title screen shows the title itself.
  const logoUrl = hero?.type === 'SCREENSHOT_GAME_TITLE' ? null : assetThumbUrl(pickLogoAsset(game.assets))
  const title = game.title || 'Unknown Game'
  return (
    <CoverCard
      picture={assetThumbUrl(hero) || game.urlScreenshot || game.urlFrontCover}
      title={title}
      aspectRatio={PICTURE_RATIO}
      placeholder={null}
      onOpen={() => gameOpen(game)}
      over={
        <FallbackPicture url={logoUrl} className="recent-card-logo" alt={title}>
          <span className="line-clamp-2">{title}</span>
        </FallbackPicture>
      }
      caption={
        <span className="mt-2 flex items-center gap-2 text-xs">
          {game.systemCode && <span className="recent-card-chip">{game.systemCode}</span>}
          {game.year}
        </span>
      }
    />
  )
}

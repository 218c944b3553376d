/*
 * Draws one timeline entry: the year at the side, then cover, title and facts, and cards when the
 * title came out on several systems. The first game of the entry supplies cover and facts for the
 * whole. How a game is opened depends on the number of games: a lone game opens from its cover,
 * several open from their own cards. Both ways end in the same callback with the id and system of
 * the game.
 */
import type { Game, Id } from '../../../common/records'
import { CollectionGameCard } from '../../game/CollectionGameCard'
import { gamePictureUrl } from '../../game/GameAssetSelect'
import { gameCoverSource } from '../../game/GameCoverImage'
import { CoverCard } from '../../kit/covers/CoverCard'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import type { CollectionTimelineEntry } from './timelineEntries'

const COVER_WIDTH = 120
const CARD_WIDTH = 140
/**
 * Counted after repeated tags are removed.
 */
const TAGS_SHOWN = 6

interface TimelineItemProps {
  entry: CollectionTimelineEntry
  /**
   * The system code is an empty string when a lone game has none, so a receiver cannot count on a
   * real code.
   */
  onGameOpen: (gameId: Id, systemCode: string) => void
}

/** One title of one year. On several systems it has a card for each of them. */
export function TimelineItem({ entry: { title, year, games }, onGameOpen }: TimelineItemProps) {
  const [first] = games
  // Without a game there is no cover or fact to draw, so the entry stays blank. The check also
  // assures the types below that `first` exists.
  if (!first) return null
  const { gameId, game } = first
  // With several games the cover is a plain picture, because a click on it could not tell which
  // system is meant. The line with the system is left out as well, since the cards carry it in
  // their footers.
  const isSingle = games.length === 1
  return (
    <article className="flex gap-6 pb-8">
      <div className="relative w-16 shrink-0 border-muted border-r pr-4 text-right font-bold text-bright tabular-nums">
        {year ?? '–'}
        <span className="absolute top-1 -right-1.5 size-3 rounded-full border-2 border-accent bg-deep" />
      </div>
      <div className="min-w-0 flex-1">
        <div className="flex gap-5">
          <div className="shrink-0" style={{ width: COVER_WIDTH }}>
            {isSingle ? (
              <CoverCard
                picture={gameCoverSource(game)}
                title={title}
                aspectRatio="aspect-3/4"
                caption=" "
                onOpen={() => onGameOpen(gameId, game.systemCode ?? '')}
              />
            ) : (
              <span className="cover-frame" style={{ aspectRatio: '3/4' }}>
                <CoverPicture
                  source={gamePictureUrl(game)}
                  placeholder={<span className="flex h-full items-center justify-center text-4xl">🎮</span>}
                />
              </span>
            )}
          </div>
          <div className="min-w-0 max-w-3xl text-compact">
            <h2 className="font-semibold text-base text-bright">{title}</h2>
            {isSingle && <p className="text-steel">{game.systemCode || '–'}</p>}
            <GameFacts game={game} />
          </div>
        </div>
        {!isSingle && (
          <div className="mt-4 flex flex-wrap gap-4">
            {games.map((entry) => (
              <CollectionGameCard
                key={entry.id}
                collectionGame={entry}
                width={CARD_WIDTH}
                footerLabel={entry.game.systemCode}
                onGameClick={onGameOpen}
              />
            ))}
          </div>
        )}
      </div>
    </article>
  )
}

/**
 * Lists developers, publishers and tags as far as the game has them, then the description cut to
 * six lines.
 */
function GameFacts({ game: { gameDevelopers, gamePublishers, tags, description } }: { game: Game }) {
  // A missing list stays undefined for developers and publishers, whereas missing tags become an
  // empty list. Tags lose blanks and repeats before the cut: 'RPG', 'RPG', '', 'Action' leaves
  // two, so repeats do not use up the six places.
  const facts = [
    { label: 'Developer:', names: gameDevelopers?.map(({ developer }) => developer?.name) },
    { label: 'Publishers:', names: gamePublishers?.map(({ publisher }) => publisher?.name) },
    { label: 'Tags:', names: [...new Set(tags?.map(({ name }) => name).filter(Boolean))].slice(0, TAGS_SHOWN) },
  ]
  // A row is dropped when its list is missing or empty. A list whose names are all missing keeps
  // its row and shows a dash: one publisher without a name gives '–', since blanks are filtered
  // out after the rows are chosen.
  return (
    <>
      <dl className="mt-2">
        {facts
          .filter(({ names }) => names?.length)
          .map(({ label, names }) => (
            <div key={label} className="flex gap-2">
              <dt className="shrink-0 text-steel">{label}</dt>
              <dd>{names?.filter(Boolean).join(', ') || '–'}</dd>
            </div>
          ))}
      </dl>
      {description && <p className="mt-2 line-clamp-6">{description}</p>}
    </>
  )
}

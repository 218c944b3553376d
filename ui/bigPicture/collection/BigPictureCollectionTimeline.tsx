/*
 * Draws the entries in the order in which they come, each with its year, cover, chips and facts.
 * It holds no selection of its own: the page passes `selectedIndex` and the ref for the list, and
 * both a click here and the page's confirm end in the same open function. Details that a game
 * lacks are either left out or shown as a dash.
 */
import { memo, type RefObject } from 'react'
import type { Game, Id } from '../../../common/records'
import { CardShine } from '../../bigPictureKit/CardShine'
import { genreOf, ratingPercent } from '../../bigPictureKit/cards'
import { GameCoverImage } from '../../game/GameCoverImage'
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'
import type { CollectionEntry } from '../../state/collections/CollectionView'
import './timeline.css'

interface BigPictureCollectionTimelineProps {
  listRef: RefObject<HTMLDivElement | null>
  entries: readonly CollectionEntry[]
  /**
   * An index into `entries` as passed here, so the page has to sort before it selects.
   */
  selectedIndex: number
  onGameClick: (gameId: Id, systemCode: string) => void
}

/** The games of a collection below each other, with what there is to know of each. */
export const BigPictureCollectionTimeline = ({
  listRef,
  entries,
  selectedIndex,
  onGameClick,
}: BigPictureCollectionTimelineProps) => (
  <div ref={listRef} className="bp-timeline">
    {entries.map((entry, index) => (
      <BigPictureTimelineEntry
        key={entry.id}
        entry={entry}
        isFirst={index === 0}
        isHighlighted={index === selectedIndex}
        onGameClick={onGameClick}
      />
    ))}
  </div>
)

interface BigPictureTimelineEntryProps {
  entry: CollectionEntry
  isFirst: boolean
  isHighlighted: boolean
  onGameClick: (gameId: Id, systemCode: string) => void
}

/**
 * When the selection moves from 3 to 4, only those two entries get a changed `isHighlighted`, and
 * `memo` skips the rest. That works only while `entry` and `onGameClick` keep their identity, so
 * the page has to pass a stable callback.
 */
const BigPictureTimelineEntry = memo(function BigPictureTimelineEntry({
  entry: { gameId, game },
  isFirst,
  isHighlighted,
  onGameClick,
}: BigPictureTimelineEntryProps) {
  const year = game?.year || '—'
  // Skips makers that are null or have no name: A, null and B become "A, B". A missing list gives
  // an empty text, which the filter on the chips then drops.
  const names = (makers: ({ name: string } | null | undefined)[] = []) =>
    makers
      .map((maker) => maker?.name)
      .filter(Boolean)
      .join(', ')
  // The labels double as React keys, so each must stay unique; the system has the empty one and
  // shows its value alone.
  const chips = [
    { label: '', value: game?.systemCode },
    { label: 'Dev', value: names(game?.gameDevelopers?.map(({ developer }) => developer)) },
    { label: 'Pub', value: names(game?.gamePublishers?.map(({ publisher }) => publisher)) },
    { label: 'Genre', value: genreOf(game) },
  ].filter(({ value }) => value)
  // `|| undefined` removes the data attributes instead of writing "false", which a selector for
  // the bare attribute would also match. With `tabIndex` -1 the card is clickable but not a stop
  // of the Tab key.
  return (
    <div className="bp-timeline-entry" data-first={isFirst || undefined}>
      <span className="bp-timeline-year">{year}</span>
      <button
        type="button"
        tabIndex={-1}
        className="bp-timeline-card"
        data-highlighted={isHighlighted || undefined}
        onClick={() => onGameClick(gameId, game?.systemCode ?? '')}
      >
        <span className="bp-timeline-cover">
          <GameCoverImage game={game} />
          <CardShine isActive={isHighlighted} />
        </span>
        <span className="min-w-0">
          <span className="block font-bold text-bright text-lg">{game?.title || 'Unknown Game'}</span>
          <span className="mt-2 flex flex-wrap gap-2">
            {chips.map(({ label, value }) => (
              <span key={label} className="bp-chip">
                {label && <span className="text-steel">{label} </span>}
                {value}
              </span>
            ))}
          </span>
          {game?.description && <span className="mt-3 line-clamp-4 text-sm">{game.description}</span>}
        </span>
        <TimelineFacts game={game} isHighlighted={isHighlighted} />
      </button>
    </div>
  )
})

/**
 * Unlike the chips, the three facts keep their places, with a dash for a missing value; a rating
 * of 0 counts as missing too. The button hint appears only on the highlighted card, the one that
 * confirm would open.
 */
const TimelineFacts = ({ game, isHighlighted }: { game?: Game; isHighlighted: boolean }) => (
  <span className="bp-timeline-facts">
    {[
      { label: 'Released', value: game?.year || '—' },
      { label: 'System', value: game?.systemCode || '—' },
      { label: 'Rating', value: game?.rating ? <b>{ratingPercent(game.rating)}%</b> : '—' },
    ].map(({ label, value }) => (
      <span key={label}>
        <span className="text-steel">{label}</span> {value}
      </span>
    ))}
    {isHighlighted && <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label="Game details" />}
  </span>
)

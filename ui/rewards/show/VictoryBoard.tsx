/*
 * Draws the player's sets as a list in two columns that fills up row by row while the song runs
 * from startMs to endMs. What is seen follows from the song's position alone, so a song moved back
 * takes rows away again. The board is drawn anew whenever that position changes; its rows get a
 * capped age, and memo then leaves the settled ones alone.
 */
import { Star } from 'lucide-react'
import { memo } from 'react'
import { backOut } from '../../kit/easings'
import { formatNumber } from '../../kit/format/formatters'
import { type SongClock, useSongTime } from './useVictorySong'
import type { VictoryAchievedSet } from './victorySets'

const FADE_MS = 400
const ROW_MS = 320
const STAR_STEP_MS = 110
const STAR_MS = 220
/** How long a row is animated; from then on it stays as it is. */
const ROW_SETTLED_MS = 2 * STAR_STEP_MS + STAR_MS

const clamp01 = (value: number) => Math.max(0, Math.min(1, value))

interface VictoryBoardProps {
  entries: VictoryAchievedSet[]
  clock: SongClock
  startMs: number
  endMs: number
}

/** The sets in which the player has stars, one after the other. */
export function VictoryBoard({ entries, clock, startMs, endMs }: VictoryBoardProps) {
  const songMs = useSongTime(clock, (ms) => ms)
  // Without entries this is Infinity, and the count below is held at 0 by entries.length. With 10
  // sets in 20 s a step is 2000 ms: 4100 ms after the start there are floor(2.05) + 1 = 3 rows,
  // the third 100 ms old.
  const stepMs = (endMs - startMs) / entries.length
  const shownCount = Math.min(entries.length, Math.floor((songMs - startMs) / stepMs) + 1)
  // Before startMs the count can be negative, which slice would take as counted from the end.
  const rows = entries
    .slice(0, Math.max(0, shownCount))
    .map((entry, index) => (
      <VictoryBoardRow
        key={entry.id}
        entry={entry}
        index={index}
        sinceMs={Math.min(ROW_SETTLED_MS, songMs - startMs - index * stepMs)}
        isLatest={index === shownCount - 1}
      />
    ))
  // Taken from all entries, not from the rows shown, so that no row changes columns as the board
  // fills: 27 sets give 14 and 13.
  const leftCount = Math.ceil(entries.length / 2)
  const opacity = Math.min(clamp01((songMs - startMs) / FADE_MS), clamp01((endMs - songMs) / FADE_MS))
  return (
    <div className="victory-board" style={{ opacity }}>
      <ol style={{ '--rows': leftCount } as React.CSSProperties}>{rows.slice(0, leftCount)}</ol>
      <ol style={{ '--rows': leftCount } as React.CSSProperties}>{rows.slice(leftCount)}</ol>
    </div>
  )
}

interface VictoryBoardRowProps {
  entry: VictoryAchievedSet
  index: number
  /** How long the row has been shown. It stops growing once the row has settled, so that the row is not drawn again. */
  sinceMs: number
  isLatest: boolean
}

const VictoryBoardRow = memo(function VictoryBoardRow({ entry, index, sinceMs, isLatest }: VictoryBoardRowProps) {
  const { title, stars, isRainbow, xp } = entry
  const entered = 1 - (1 - clamp01(sinceMs / ROW_MS)) ** 4
  const barPercent = stars >= 3 ? 100 : Math.max(12, (stars / 3) * 100)
  return (
    <li
      className="victory-row"
      data-latest={isLatest || undefined}
      style={{ opacity: entered, transform: `translateY(${(1 - entered) * 18}px) scale(${0.97 + 0.03 * entered})` }}
    >
      <span className="victory-row-number">{String(index + 1).padStart(2, '0')}</span>
      <span className="victory-row-title">{title}</span>
      <span
        className="victory-row-stars"
        role="img"
        aria-label={`${stars} of 3 stars`}
        data-rainbow={isRainbow || undefined}
      >
        {[0, 1, 2].map((star) => {
          // The third star starts at 220 ms and is done at 440, which is ROW_SETTLED_MS; a lower
          // cap would leave it half grown.
          const popped = backOut(clamp01((sinceMs - star * STAR_STEP_MS) / STAR_MS), 2.4)
          const pop = star < stars ? { opacity: popped, transform: `scale(${0.25 + 0.75 * popped})` } : undefined
          return <Star key={star} aria-hidden data-filled={star < stars || undefined} style={pop} />
        })}
      </span>
      <span className="victory-row-xp">
        {formatNumber(xp)} <small>XP</small>
      </span>
      <span className="victory-row-bar">
        <span style={{ width: `${barPercent * entered}%` }} />
      </span>
    </li>
  )
})

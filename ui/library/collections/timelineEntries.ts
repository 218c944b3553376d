// Orders the games of a collection by the years in which they came out.
import type { Game } from '../../../common/records'
import type { CollectionEntry } from '../../state/collections/CollectionView'

export type YearOrder = 'oldest-first' | 'newest-first'

export type TimelineGame = CollectionEntry & { game: Game }

/** One title of one year, on all its systems. */
export interface CollectionTimelineEntry {
  key: string
  title: string
  year: number | null
  games: TimelineGame[]
}

const yearOf = ({ year }: Game) => (year && year > 0 ? year : null)

/** Undated entries count as later than every year: they come last with the oldest first, else first. */
export function timelineEntries(entries: CollectionEntry[], order: YearOrder): CollectionTimelineEntry[] {
  const sign = order === 'oldest-first' ? 1 : -1
  const games = entries
    .filter((entry): entry is TimelineGame => Boolean(entry.game))
    .sort((a, b) => titleOf(a).localeCompare(titleOf(b)))
  const groups = new Map<string, CollectionTimelineEntry>()
  for (const entry of games) {
    const year = yearOf(entry.game)
    const key = `${titleOf(entry).trim().toLowerCase()}__${year ?? 'none'}`
    const group = groups.get(key) ?? { key, title: titleOf(entry) || 'Unknown Game', year, games: [] }
    group.games.push(entry)
    groups.set(key, group)
  }
  for (const group of groups.values())
    group.games.sort((a, b) => (a.game.systemCode ?? '').localeCompare(b.game.systemCode ?? ''))
  return [...groups.values()].sort((a, b) => sign * yearsCompare(a.year, b.year) || a.title.localeCompare(b.title))
}

const titleOf = ({ game }: TimelineGame) => game.title ?? ''

const yearsCompare = (a: number | null, b: number | null) =>
  a === b ? 0 : (a ?? Number.POSITIVE_INFINITY) - (b ?? Number.POSITIVE_INFINITY)

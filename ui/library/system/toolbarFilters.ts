// What the toolbar of a system offers, as plain data: its drop-downs, and a chip for each filter that is set.
import { ArrowDown, ArrowUp, type LucideIcon } from 'lucide-react'
import {
  type GamesSort,
  type PresenceFilter,
  RATING_FILTER_OPTIONS,
  type SystemFilters,
} from '../../state/games/SystemFilters'

export interface GenreChoice {
  slug: string
  name: string
}

/**
 * One line of a drop-down. Its changes are a part of the filters, to be merged into the current
 * ones, so choosing it leaves the other filters alone.
 */
export interface FilterItem {
  id: string
  label: string
  icon?: LucideIcon
  isActive: boolean
  /** The filters as they are once the player has chosen this item. */
  changes: Partial<SystemFilters>
}

export interface FilterChoice {
  title: string
  /** At the end of the trigger, in the place of its chevron. */
  icon?: LucideIcon
  items: FilterItem[]
}

/**
 * Holds both what is shown and what a press does, so the toolbar needs no knowledge of the single
 * filters.
 */
export interface FilterChip {
  text: string
  clearName: string
  clearTitle: string
  clears: Partial<SystemFilters>
  /** What a press on the chip itself changes, beside the button that clears it. */
  toggles?: { name: string; title: string; changes: Partial<SystemFilters> }
}

/**
 * One sort order in its several wordings: for 'title_desc' the trigger reads 'By Title' with an
 * arrow icon, the menu 'Title Z → A' and the chip 'Title ↓'.
 */
interface SortOption {
  id: GamesSort
  label: string
  word: string
  chip: string
  icon: LucideIcon
}

/**
 * The first entry doubles as the fallback for an unknown sort, so 'title' has to stay at the top.
 */
export const SORT_OPTIONS: readonly SortOption[] = [
  { id: 'title', label: 'Title A → Z', word: 'Title', chip: 'Title ↑', icon: ArrowUp },
  { id: 'title_desc', label: 'Title Z → A', word: 'Title', chip: 'Title ↓', icon: ArrowDown },
  { id: 'rating_desc', label: 'Rating high → low', word: 'Rating', chip: 'Rating ↓', icon: ArrowDown },
  { id: 'rating', label: 'Rating low → high', word: 'Rating', chip: 'Rating ↑', icon: ArrowUp },
]

/**
 * The pairs are mutual, so toggling twice restores the order. The Record type makes a sort without
 * a counterpart a compile error.
 */
export const SORT_DIRECTION_TOGGLE: Readonly<Record<GamesSort, GamesSort>> = {
  title: 'title_desc',
  title_desc: 'title',
  rating: 'rating_desc',
  rating_desc: 'rating',
}

interface PresenceOption {
  id: PresenceFilter
  label: string
  short: string
}

/**
 * 'all' comes first here and in the cheats list, because the first entry stands in for an unknown
 * value.
 */
export const RA_FILTER_OPTIONS: readonly PresenceOption[] = [
  { id: 'all', label: 'All games', short: 'All RA' },
  { id: 'with', label: 'With RetroAchievements', short: 'With RA' },
  { id: 'without', label: 'Without RetroAchievements', short: 'No RA' },
]

export const CHEATS_FILTER_OPTIONS: readonly PresenceOption[] = [
  { id: 'all', label: 'All games', short: 'All Cheats' },
  { id: 'with', label: 'With Cheats', short: 'With Cheats' },
  { id: 'without', label: 'Without Cheats', short: 'No Cheats' },
]

/**
 * An id that no option has, such as an outdated stored one, gives the first option. The assertion
 * relies on the list not being empty, which holds for the constant lists passed here.
 */
const chosen = <Option extends { id: string }>(options: readonly Option[], id: string): Option =>
  options.find((option) => option.id === id) ?? options[0]!

/**
 * Matches the exact value only: 8 reads '8+', whereas a number that is not on offer gets the label
 * of the first option.
 */
const ratingLabel = ({ ratingMin }: SystemFilters) =>
  RATING_FILTER_OPTIONS.find(({ value }) => value === ratingMin)?.label ?? RATING_FILTER_OPTIONS[0].label

export function filterChoicesGet(filters: SystemFilters, genres: readonly GenreChoice[]): FilterChoice[] {
  const genre = genres.find(({ slug }) => slug === filters.genre)
  const sort = chosen(SORT_OPTIONS, filters.sortBy)
  // Builds the drop-down of either presence filter. The title and the active mark both go through
  // chosen, so they agree even for an unknown value. With cheats set to 'with', the title is
  // 'Cheats: With Cheats' and that item's changes are { cheats: 'with' }.
  const presence = (field: 'retroAchievements' | 'cheats', name: string, options: readonly PresenceOption[]) => ({
    title: `${name}: ${chosen(options, filters[field]).short}`,
    items: options.map(({ id, label }) => ({
      id,
      label,
      isActive: id === chosen(options, filters[field]).id,
      changes: { [field]: id },
    })),
  })
  return [
    {
      title: genre ? `Genre: ${genre.name}` : 'All genres',
      items: [{ slug: '', name: 'All' }, ...genres].map(({ slug, name }) => ({
        id: slug,
        label: name,
        isActive: slug === filters.genre,
        changes: { genre: slug },
      })),
    },
    presence('retroAchievements', 'RetroAchievements', RA_FILTER_OPTIONS),
    presence('cheats', 'Cheats', CHEATS_FILTER_OPTIONS),
    {
      title: `Rating: ${ratingLabel(filters)}`,
      items: RATING_FILTER_OPTIONS.map(({ value, label }) => ({
        id: String(value),
        label,
        isActive: value === filters.ratingMin,
        changes: { ratingMin: value, page: 1 },
      })),
    },
    {
      title: `By ${sort.word}`,
      icon: sort.icon,
      items: SORT_OPTIONS.map(({ id, label, icon }) => ({
        id,
        label,
        icon,
        isActive: id === sort.id,
        changes: { sortBy: id },
      })),
    },
  ]
}

/**
 * Clearing a filter changes how many games pass, so the list goes back to page 1 with it. For the
 * rating this gives 'Remove rating filter' and { ratingMin: 0, page: 1 }.
 */
const chipCreate = (name: string, text: string, clears: Partial<SystemFilters>): FilterChip => ({
  text,
  clearName: `Remove ${name} filter`,
  clearTitle: `Clear ${name}`,
  clears: { ...clears, page: 1 },
})

/**
 * A filter at its neutral value ('', 'all', 0 or the sort 'title') gets no chip, so untouched
 * filters give an empty array. A rating of 8 with the sort 'rating_desc' gives two: '8+' and
 * 'Rating ↓'. Chips keep the order of the drop-downs.
 */
export function filterChipsGet(filters: SystemFilters, genres: readonly GenreChoice[]): FilterChip[] {
  const { genre, ratingMin } = filters
  const genreName = genres.find(({ slug }) => slug === genre)?.name ?? 'All Genre'
  const retroAchievements = chosen(RA_FILTER_OPTIONS, filters.retroAchievements)
  const cheats = chosen(CHEATS_FILTER_OPTIONS, filters.cheats)
  const sort = chosen(SORT_OPTIONS, filters.sortBy)
  return [
    ...(genre ? [chipCreate('genre', `Genre: ${genreName}`, { genre: '' })] : []),
    ...(retroAchievements.id !== 'all'
      ? [chipCreate('RetroAchievements', retroAchievements.short, { retroAchievements: 'all' })]
      : []),
    ...(cheats.id !== 'all' ? [chipCreate('cheats', cheats.short, { cheats: 'all' })] : []),
    ...(ratingMin > 0 ? [chipCreate('rating', ratingLabel(filters), { ratingMin: 0 })] : []),
    ...(sort.id !== 'title' ? [sortChipCreate(sort)] : []),
  ]
}

/**
 * Overrides the common name, since a sort is reset and not removed. Toggling 'Title ↓' leads to
 * 'title', the neutral sort, after which the chip is gone; toggling 'Rating ↓' leaves a chip that
 * reads 'Rating ↑'.
 */
const sortChipCreate = ({ chip, id }: SortOption): FilterChip => ({
  ...chipCreate('sort', chip, { sortBy: 'title' }),
  clearName: 'Reset sort order to A-Z',
  toggles: {
    name: `Toggle ${chip} direction`,
    title: 'Toggle sort direction',
    changes: { sortBy: SORT_DIRECTION_TOGGLE[id], page: 1 },
  },
})

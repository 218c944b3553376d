/*
 * Heads the results with the search text, their number and the controls for order and view. It
 * holds no state: a press is reported to the parent, which passes the new values back down.
 */
import { ArrowDownWideNarrow, LayoutGrid, List } from 'lucide-react'
import { countText } from '../../../common/countText'
import { PlainButton } from '../../kit/ComponentKit'
import { type Tab, Tabs } from '../../kit/Tabs'
import type { SearchSort } from './LibrarySearchPage'

export type SearchViewMode = 'grid' | 'list'

const views: Tab<SearchViewMode>[] = [
  { key: 'grid', label: 'Grid', title: 'Grid view', icon: LayoutGrid },
  { key: 'list', label: 'List', title: 'List view', icon: List },
]

interface SearchResultsHeaderProps {
  /**
   * As typed, with any blanks around it.
   */
  text: string
  /**
   * Counts what is left after the system filter, so 33 of 39 results when a system with 33 is
   * chosen.
   */
  count: number
  viewMode: SearchViewMode
  sort: SearchSort
  onViewMode: (viewMode: SearchViewMode) => void
  onSort: (sort: SearchSort) => void
}

export function SearchResultsHeader({ text, count, viewMode, sort, onViewMode, onSort }: SearchResultsHeaderProps) {
  // The button switches between best match and title and resets the direction. From a descending
  // title sort, one press gives best match and the next an ascending title sort.
  const isByTitle = sort.key === 'title'
  return (
    <header className="flex items-center gap-4">
      <h1 className="min-w-0 truncate font-bold text-bright text-title tracking-tight">
        <span className="font-medium text-steel">Results for</span> "{text}"
      </h1>
      <p className="shrink-0 font-bold text-2xs text-steel tracking-widest">{countText(count, 'RESULT', 'RESULTS')}</p>
      <div className="ml-auto flex shrink-0 items-center gap-3">
        <PlainButton onClick={() => onSort({ key: isByTitle ? 'match' : 'title', isDescending: false })}>
          <ArrowDownWideNarrow size={15} aria-hidden />
          <span className="text-steel">Sort</span> {isByTitle ? `Title${sort.isDescending ? ' ↓' : ''}` : 'Best match'}
        </PlainButton>
        <Tabs tabsStripOnly tabSize="compact" tabs={views} activeTab={viewMode} onTabChange={onViewMode} />
      </div>
    </header>
  )
}

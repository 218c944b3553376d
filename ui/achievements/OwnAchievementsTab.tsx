/*
 * Lists the achievement catalogue from the store, as cards or as a table. The tab sorts the
 * entries once for both views and hands them down, so switching the view keeps the order. A
 * failure with nothing loaded fills the tab, while a failure after an earlier success only adds a
 * notice above the old entries. Both offer the store's retry.
 */
import { useState } from 'react'
import type { AchievementCatalogItem } from '../../common/records'
import { AlertBox } from '../kit/AlertBox'
import { TextButton } from '../kit/ComponentKit'
import { EmptyState } from '../kit/EmptyState'
import { LoadFailure } from '../kit/LoadFailure'
import { Spinner } from '../kit/Spinner'
import { DataTable } from '../kit/table/DataTable'
import { TABLE_QUERY_DEFAULT, type TableColumn } from '../kit/table/TableDataContext'
import { TableDataProvider } from '../kit/table/TableDataProvider'
import { useAchievements } from '../state/achievements/AchievementsStore'
import { AchievementCard } from './AchievementCard'
import { AchievementPicture } from './AchievementPicture'
import { achievementCategoryLabel, achievementDisplayText, unlockDateFormat } from './progressionDisplay'
import { TierPill } from './TierPill'
import { ViewSwitch, type ViewSwitchMode } from './ViewSwitch'

/** The program's own achievements, unlocked or not. */
export function OwnAchievementsTab() {
  // Held in this component, so the choice goes back to cards when the tab is mounted anew.
  const [view, setView] = useState<ViewSwitchMode>('cards')
  const { value, isLoading, error, retry } = useAchievements()
  // Only a missing value ends here. An empty catalogue goes on to the views, which have their own
  // way to show it.
  if (!value) {
    return error === undefined ? <Spinner isLate className="h-full" /> : <LoadFailure title={error} onRetry={retry} />
  }
  // toSorted makes a new array, which matters because the catalogue belongs to the store and other
  // components read it. Orders 1 and 2 give -1 at once. Equal orders give 0, so the titles decide:
  // "A" before "B" gives -1, and equal titles give 0, which keeps their given order.
  const entries = value.catalog.toSorted(
    (one, other) => one.sortOrder - other.sortOrder || (one.title < other.title ? -1 : Number(one.title > other.title)),
  )
  return (
    <div className="flex h-full min-h-0 flex-col gap-3">
      <ViewSwitch mode={view} onModeChange={setView} />
      {error !== undefined && !isLoading && (
        <AlertBox type="error" message={error}>
          <TextButton onClick={retry}>Try again</TextButton>
        </AlertBox>
      )}
      {view === 'table' ? <OwnAchievementsTable entries={entries} /> : <OwnAchievementsCards entries={entries} />}
    </div>
  )
}

interface EntriesProps {
  entries: AchievementCatalogItem[]
}

/**
 * The scrolling box takes the focus itself, since the cards in it offer nothing to focus.
 */
function OwnAchievementsCards({ entries }: EntriesProps) {
  if (entries.length === 0) return <EmptyState title="No achievements to show." />
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: there is nothing to press in it, and keys have to scroll it.
    <div tabIndex={0} className="achievement-scroll">
      <div className="grid grid-cols-1 gap-3 lg:grid-cols-2 2xl:grid-cols-3">
        {entries.map((entry) => (
          <AchievementCard key={entry.id} entry={entry} />
        ))}
      </div>
    </div>
  )
}

/**
 * Defined outside the components, so the table gets the same array at each render. The cells get a
 * whole catalogue entry and pick what they need.
 */
const columns: TableColumn<AchievementCatalogItem>[] = [
  {
    id: 'icon',
    label: 'Picture',
    isLabelHidden: true,
    width: '4.5rem',
    cell: (entry) => <AchievementPicture entry={entry} size={40} />,
  },
  {
    id: 'title',
    label: 'Achievement',
    width: 'auto',
    // The description is cut after two lines, so the tooltip carries title and description in
    // full.
    cell: (entry) => {
      const { title, description } = achievementDisplayText(entry)
      return (
        <span title={`${title}\n${description}`} className="block leading-snug">
          <span className="block font-semibold text-bright">{title}</span>
          <span className="line-clamp-2 text-steel text-xs">{description}</span>
        </span>
      )
    },
  },
  { id: 'category', label: 'Category', width: '8rem', cell: ({ category }) => achievementCategoryLabel(category) },
  { id: 'tier', label: 'Tier', width: '7rem', cell: ({ tier }) => <TierPill tier={tier} /> },
  { id: 'points', label: 'XP', width: '5rem', cell: ({ points }) => `+${points}` },
  {
    id: 'status',
    label: 'Status',
    width: '8rem',
    // The dot takes its colour from the text through bg-current, so one class colours both.
    cell: ({ unlocked }) => (
      <span className={`flex items-center gap-2 ${unlocked ? 'text-emerald-400' : 'text-hint'}`}>
        <span className="size-1.5 rounded-full bg-current" />
        {unlocked ? 'Unlocked' : 'Locked'}
      </span>
    ),
  },
  { id: 'unlockedAt', label: 'Unlocked', width: '8rem', cell: ({ unlockedAt }) => unlockDateFormat(unlockedAt) ?? '—' },
]

/**
 * Keeps the table's other defaults and sets 50 rows as the limit. The table hides its page size
 * control, so this number is the one that counts.
 */
const TABLE_QUERY = { ...TABLE_QUERY_DEFAULT, limit: 50 }

const OwnAchievementsTable = ({ entries }: EntriesProps) => (
  <TableDataProvider rows={entries} defaultColumns={columns} defaultQuery={TABLE_QUERY}>
    <DataTable showFilterToolbar={false} showPageSize={false} />
  </TableDataProvider>
)

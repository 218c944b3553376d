/*
 * Shows the catalogue as cards under two tabs, installed and not yet installed. The filter fields
 * write to the query of the table provider, the list reads it back on render, and emulatorsShown
 * applies it together with the open tab. The tab is local state rather than part of that query, so
 * changing it has to keep the chosen sort order valid.
 */
import { useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { ActionButton } from '../../kit/ComponentKit'
import { CountBadge } from '../../kit/CountBadge'
import { EmptyState } from '../../kit/EmptyState'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { PixelPicture } from '../../kit/PixelPicture'
import { Tabs } from '../../kit/Tabs'
import { TABLE_QUERY_DEFAULT, type TableFilter, useTableData } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { TableFilterField } from '../../kit/table/TableFilterToolbar'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { EmulatorsLoaded } from '../EmulatorsLoaded'
import { EmulatorListCard } from './EmulatorListCard'
import {
  EMULATOR_SORT_OPTIONS,
  type EmulatorsQuery,
  emulatorsListed,
  emulatorsShown,
  type ListedEmulator,
  type ListTab,
  systemCodesOf,
} from './emulatorsList'
import '../emulators.css'

/**
 * Used twice, for the query and for the form, so that the fields and the list start from the same
 * values.
 */
const FILTERS_DEFAULT = { q: '', system: 'all', sort: 'default' }
/**
 * The filters are spread last and win over table defaults of the same name.
 */
const QUERY_DEFAULT = { ...TABLE_QUERY_DEFAULT, ...FILTERS_DEFAULT }
/**
 * One constant array, so the provider gets the same rows on each render.
 */
const NO_ROWS: never[] = []

/** Lists all emulators for this computer, installed ones and others. */
export const EmulatorsListPage = () => (
  <PageCanvas settingsCanvas bleedRight>
    <EmulatorsLoaded>
      {() => (
        // The table provider only holds the query of the filters. The page renders cards instead of a table.
        <TableDataProvider rows={NO_ROWS} defaultQuery={QUERY_DEFAULT}>
          <EmulatorsList />
        </TableDataProvider>
      )}
    </EmulatorsLoaded>
  </PageCanvas>
)

function EmulatorsList() {
  const { allEmulators, userEmulators } = useUserEmulatorStore()
  const { query, queryUpdate } = useTableData()
  const [tab, setTab] = useState<ListTab>('installed')
  const { navigate } = useHistoryNavigate()

  const listed = emulatorsListed(allEmulators, userEmulators)
  // Counted from the catalogue entries, not from userEmulators, so the counts of the two tabs add
  // up to the whole list: 12 listed with 5 installed gives 5 and 7.
  const installedCount = listed.filter(({ userEmulator }) => userEmulator).length
  // The tab comes after the query in the spread, so the local state decides even if the query held
  // a tab.
  const shown = emulatorsShown(listed, userEmulators, { ...(query as unknown as EmulatorsQuery), tab })
  const tabChange = (next: ListTab) => {
    setTab(next)
    // "Recently installed" orders nothing among emulators that are not installed. Going back to
    // the default keeps the sort field in line with the order on screen. The earlier choice does
    // not return with the installed tab.
    if (next === 'notInstalled' && query.sort === 'recent') queryUpdate({ ...query, sort: 'default' })
  }
  // The address carries the id of the installation if there is one, otherwise the id of the
  // catalogue emulator, so the page behind it has to accept both.
  const emulatorOpen = ({ emulator, userEmulator }: ListedEmulator) =>
    navigate(`/settings/emulators/emulator?id=${userEmulator?.id ?? emulator.id}`)

  // An empty result has three causes with words of their own: nothing is installed yet, the
  // catalogue is empty, or the filters match nothing. The first leads to the other tab, and is not
  // used for an empty catalogue, where that tab would be empty too.
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-x-8 gap-y-2">
        <PageHeader
          variant="accent"
          title="Emulators"
          subTitle={`${installedCount} of ${listed.length} emulators installed`}
        />
        <EmulatorFilters listed={listed} tab={tab} />
      </div>
      <Tabs
        tabsStripOnly
        activeTab={tab}
        onTabChange={tabChange}
        tabs={[
          tabCreate('installed', 'Installed', installedCount, tab),
          tabCreate('notInstalled', 'Not yet installed', listed.length - installedCount, tab),
        ]}
      />
      {shown.length > 0 ? (
        <div className="flex flex-col gap-3">
          {shown.map((entry) => (
            <EmulatorListCard key={entry.emulator.id} entry={entry} onOpen={() => emulatorOpen(entry)} />
          ))}
        </div>
      ) : tab === 'installed' && installedCount === 0 && listed.length > 0 ? (
        <EmptyState
          picture={<PixelPicture name="joystick" />}
          title="No emulator is installed yet."
          text="An emulator runs the games of one system or of many. Installing one takes a single click."
          action={<ActionButton onClick={() => tabChange('notInstalled')}>Choose an emulator</ActionButton>}
        />
      ) : (
        <EmptyState
          picture={<PixelPicture name="lens" />}
          title={
            listed.length === 0
              ? 'No emulators available.'
              : 'No emulators match your filters. Try a different search or system.'
          }
        />
      )}
    </>
  )
}

const tabCreate = (key: ListTab, label: string, count: number, active: ListTab) => ({
  key,
  label,
  badge: <CountBadge count={count} hasZero tone={key === active ? 'accent' : 'quiet'} />,
})

function EmulatorFilters({ listed, tab }: { listed: ListedEmulator[]; tab: ListTab }) {
  const form = useForm({ defaultValues: FILTERS_DEFAULT })
  // Taken from the whole list and not from the cards shown, so the choice of systems does not
  // shrink with the tab or the search. A code shared by several emulators appears once, and upper
  // and lower case sort together.
  const codes = [...new Set(listed.flatMap(({ emulator }) => systemCodesOf(emulator)))].sort((one, other) =>
    one.localeCompare(other, undefined, { sensitivity: 'base' }),
  )
  // The ids are the keys of the query that emulatorsShown reads, so they must match
  // FILTERS_DEFAULT and EmulatorsQuery.
  const filters: TableFilter[] = [
    { id: 'q', type: 'searchBar', label: '', placeholder: 'Search emulators…', ariaLabel: 'Search emulators' },
    {
      id: 'system',
      type: 'select',
      label: 'System',
      isAbleSearch: true,
      options: [{ value: 'all', label: 'All systems' }, ...codes.map((code) => ({ value: code, label: code }))],
    },
    { id: 'sort', type: 'select', label: 'Sort by', options: EMULATOR_SORT_OPTIONS },
  ]
  return (
    <FormProvider {...form}>
      <div className="flex items-end gap-3">
        {filters.map((filter) => (
          // A select reads its value from the query only when it mounts. Another tab can change the order, so the
          // select mounts anew.
          <div key={filter.id === 'sort' ? tab : filter.id} className={filter.type === 'searchBar' ? 'w-56' : 'w-40'}>
            <TableFilterField filter={filter} />
          </div>
        ))}
      </div>
    </FormProvider>
  )
}

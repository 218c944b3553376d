/*
 * Puts the search field, the letter filter and the tabs above the list of the chosen tab. The
 * address holds the tab, and the store holds the filters, which the header writes and the list
 * reads for itself. The list is keyed by the tab, so a switch unmounts one and mounts the other;
 * that is how the old tab's list gets saved and the new one's restored.
 */
import { useNavigate, useSearchParams } from 'react-router'
import { Tabs } from '../../kit/Tabs'
import { type DiscoverTab, useDiscoverCollectionsStore } from '../../state/collections/DiscoverCollectionsStore'
import { LibraryPage } from '../LibraryPage'
import { LetterShelf } from '../system/LetterShelf'
import { DiscoverCollectionsList } from './DiscoverCollectionsList'

const PAGE = '/library/discover-collections/'

const tabs: { key: DiscoverTab; label: string }[] = [
  { key: 'collections', label: 'Collections' },
  { key: 'franchises', label: 'Franchises' },
]

/** The collections and franchises that the service has put together. */
export function DiscoverCollectionsPage() {
  const [query] = useSearchParams()
  // Tabs are switched by replacing the history entry, so going back leaves the page instead of
  // stepping through the tabs.
  const navigate = useNavigate()
  // Anything but 'franchises' falls back to the collections, whose address therefore needs no
  // `tab`.
  const tab: DiscoverTab = query.get('tab') === 'franchises' ? 'franchises' : 'collections'
  return (
    <LibraryPage
      header={
        <DiscoverCollectionsHeader
          tab={tab}
          onTab={(key) => navigate(key === 'franchises' ? `${PAGE}?tab=franchises` : PAGE, { replace: true })}
        />
      }
    >
      <DiscoverCollectionsList key={tab} tab={tab} />
    </LibraryPage>
  )
}

function DiscoverCollectionsHeader({ tab, onTab }: { tab: DiscoverTab; onTab: (tab: DiscoverTab) => void }) {
  // The search is kept per tab, whereas the letter below is a single value for both.
  const search = useDiscoverCollectionsStore((state) => state.desktopSearches[tab])
  const startingLetter = useDiscoverCollectionsStore((state) => state.startingLetter)
  // Only the setters are taken here, so no subscription is needed; values that are drawn have to
  // go through the hook.
  const { desktopSearchSet, startingLetterSet } = useDiscoverCollectionsStore.getState()
  return (
    <>
      <h1 className="sr-only">{tabs.find(({ key }) => key === tab)?.label}</h1>
      <div className="mb-4 flex items-center gap-5">
        <input
          type="search"
          value={search}
          autoComplete="off"
          placeholder={`Search ${tab}`}
          aria-label={`Search ${tab}`}
          className="kit-input w-64 shrink-0"
          onChange={(event) => desktopSearchSet(tab, event.target.value)}
        />
        <LetterShelf startingLetter={startingLetter} onStartingLetterChange={startingLetterSet} />
      </div>
      <Tabs tabsStripOnly tabSize="compact" tabs={tabs} activeTab={tab} onTabChange={onTab} />
    </>
  )
}

/*
 * Shows either the save states or the save files of the cloud under one header with two tabs. The
 * address chooses the tab through its `tab` parameter, and clicks change it in local state only.
 * Just the active tab is mounted, so a switch builds the other one anew.
 */
import { useEffect, useState } from 'react'
import { useSearchParams } from 'react-router'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Tabs } from '../../kit/Tabs'
import { SaveFilesTab } from './SaveFilesTab'
import { SaveStatesTab } from './SaveStatesTab'

type CloudTab = 'saveStates' | 'saveFiles'

/** What the service keeps of the player's progress. */
export function CloudSavesPage() {
  const [query] = useSearchParams()
  // Only `save-files` leads to the second tab. A missing or unknown value gives the save states.
  const tabAsked: CloudTab = query.get('tab') === 'save-files' ? 'saveFiles' : 'saveStates'
  const [tab, setTab] = useState(tabAsked)
  // `useState` reads its argument on the first render only, so a link that changes the parameter
  // while the page is open needs this.
  useEffect(() => setTab(tabAsked), [tabAsked])
  return (
    <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasBottomPadding className="pb-4">
      <PageHeader
        variant="accent"
        title="Cloud Saves"
        subTitle="Save states and per-game save files synced to the cloud"
      />
      <Tabs
        tabsStripOnly
        activeTab={tab}
        onTabChange={setTab}
        tabs={[
          { key: 'saveStates', label: 'Save States' },
          { key: 'saveFiles', label: 'Save Files' },
        ]}
      />
      {tab === 'saveStates' ? <SaveStatesTab /> : <SaveFilesTab />}
    </PageCanvas>
  )
}

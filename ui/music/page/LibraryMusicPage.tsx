/*
 * Shows radio or quiz under a strip of two tabs, with the chosen tab kept only in the address. A
 * press navigates, and the changed query renders the other section.
 */
import { useNavigate, useSearchParams } from 'react-router'
import { PageCanvas } from '../../kit/PageCanvas'
import { Tabs } from '../../kit/Tabs'
import { useScrollerPlace } from '../../state/navigation/useScrollerPlace'
import { MusicQuizSection } from '../quiz/library/MusicQuizSection'
import { DiscoverMusic } from '../radio/DiscoverMusic'
import { type MusicTab, parseMusicTab } from './musicTabs'

const tabs: { key: MusicTab; label: string }[] = [
  { key: 'radio', label: 'Radio' },
  { key: 'quiz', label: 'Quiz' },
]

/** Radio and quizzes. The tab stands in the address, so that other screens can lead to it. */
export function LibraryMusicPage() {
  const { ref } = useScrollerPlace()
  const [query] = useSearchParams()
  const navigateTo = useNavigate()
  // A missing or unknown value gives the radio, so one tab is always active. That is why the
  // handler below can leave the query out for it. It replaces the history entry, so going back
  // leaves the page instead of stepping through tabs.
  const tab = parseMusicTab(query.get('tab'))
  return (
    <div className="h-full px-6">
      <PageCanvas heading="Music" settingsCanvas bleedRight forwardRef={ref}>
        <Tabs
          tabsStripOnly
          className="mb-4"
          tabs={tabs}
          activeTab={tab}
          onTabChange={(key) => navigateTo(`/library/music/${key === 'quiz' ? '?tab=quiz' : ''}`, { replace: true })}
        />
        {tab === 'quiz' ? (
          <MusicQuizSection showHeading={false} />
        ) : (
          <DiscoverMusic variant="page" showHeading={false} />
        )}
      </PageCanvas>
    </div>
  )
}

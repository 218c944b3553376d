/*
 * Lays out the achievements settings: the level card stays on top, and one of three tabs fills the
 * rest. The chosen tab lives in the address's query and not in state, so a link can open the page
 * at a given tab.
 */
import { Navigate, useNavigate, useSearchParams } from 'react-router'
import { PageCanvas } from '../kit/PageCanvas'
import { Tabs } from '../kit/Tabs'
import { RaAchievementsTab } from './completion/RaAchievementsTab'
import { LevelProgressCard } from './LevelProgressCard'
import { OwnAchievementsTab } from './OwnAchievementsTab'
import { XpLeaderboard } from './XpLeaderboard'

/**
 * The keys are the values of the query's tab, and links elsewhere use them. The first entry is the
 * default.
 */
const TABS = [
  { key: 'vantor', label: 'Vantor achievements', body: <OwnAchievementsTab /> },
  { key: 'retro', label: 'RetroAchievements', body: <RaAchievementsTab /> },
  { key: 'leaderboards', label: 'Leaderboards', body: <XpLeaderboard /> },
]

/** Everything that the player has earned, and how he compares with others. */
export function AchievementsSettingsPage() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  // With replace, Back does not land on this address again and bounce forward.
  if (query.get('tab') === 'playjam') return <Navigate to="/library/playjam/" replace />
  // A missing or unknown tab falls back to the first one.
  const { key } = TABS.find((tab) => tab.key === query.get('tab')) ?? TABS[0]!
  return (
    <PageCanvas
      heading="Achievements"
      settingsCanvas
      bleedRight
      containScrollInChildren
      skipCanvasBottomPadding
      className="pb-4"
    >
      <LevelProgressCard />
      <Tabs
        className="relative mt-4 min-h-0 flex-1"
        tabs={TABS}
        activeTab={key}
        onTabChange={(chosen) => navigate(`/settings/achievements/?tab=${chosen}`, { replace: true })}
      />
    </PageCanvas>
  )
}

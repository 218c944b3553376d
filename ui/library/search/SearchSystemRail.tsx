/*
 * Draws a strip of tabs that narrows search results: one tab for all systems together, then one
 * for each system in the order given. The choice is held by the parent, which passes it in and
 * hears of a change through `onSystem`.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { SearchResultGroup } from '../../game/SearchResultHelpers'
import { CountBadge } from '../../kit/CountBadge'
import { Tabs } from '../../kit/Tabs'

/**
 * Tabs are told apart by a text key, so the null that stands for all systems outside becomes this
 * key on the way in and null again on the way out.
 */
const ALL_SYSTEMS = 'ALL'

interface SearchSystemRailProps {
  systems: Pick<SearchResultGroup, 'systemCode' | 'systemTitle' | 'results'>[]
  /** Of all systems together. */
  count: number
  /** Null for all. */
  activeSystemCode: SystemCodeType | null
  onSystem: (systemCode: SystemCodeType | null) => void
}

/** Narrows the results to the games of one system. */
export const SearchSystemRail = ({ systems, count, activeSystemCode, onSystem }: SearchSystemRailProps) => (
  <Tabs
    tabsStripOnly
    tabSize="compact"
    className="mt-4"
    activeTab={activeSystemCode ?? ALL_SYSTEMS}
    onTabChange={(key) => onSystem(key === ALL_SYSTEMS ? null : (key as SystemCodeType))}
    tabs={[
      { key: ALL_SYSTEMS, label: 'All', badge: <CountBadge count={count} /> },
      ...systems.map(({ systemCode, systemTitle, results }) => ({
        key: systemCode,
        label: systemTitle,
        badge: <CountBadge count={results.length} />,
      })),
    ]}
  />
)

import { Tabs } from '../kit/Tabs'

const VIEWS = [
  { key: 'cards' as const, label: 'Cards' },
  { key: 'table' as const, label: 'Table' },
]

export type ViewSwitchMode = (typeof VIEWS)[number]['key']

interface ViewSwitchProps {
  mode: ViewSwitchMode
  onModeChange: (mode: ViewSwitchMode) => void
}

/** Cards or a table, in the row of the page's tabs. */
export const ViewSwitch = ({ mode, onModeChange }: ViewSwitchProps) => (
  <div className="achievement-tab-switch">
    <Tabs tabs={VIEWS} activeTab={mode} onTabChange={onModeChange} tabsStripOnly tabSize="compact" />
  </div>
)

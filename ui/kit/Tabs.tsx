import type { LucideIcon } from 'lucide-react'
import { type ComponentType, type ReactNode, useEffect, useState } from 'react'

export interface Tab<Key extends string = string> {
  key: Key
  label: string
  icon?: LucideIcon | ComponentType<{ size?: number }>
  /** Says more than the label, under the pointer. */
  title?: string
  /** A count or a dot after the label. */
  badge?: ReactNode
  /** What the panel shows while the tab is chosen. */
  body?: ReactNode
  /** False hides the tab. */
  show?: boolean
  /** It cannot be chosen for now. */
  disabled?: boolean
  /** Marks a tab whose actions delete something. */
  tone?: 'danger'
}

interface TabsProps<Key extends string> {
  tabs: Tab<Key>[]
  /** When it is given, also as null, the caller controls which tab is chosen. */
  activeTab?: Key | null
  defaultTab?: Key
  onTabChange?: (key: Key) => void
  tabsStripOnly?: boolean
  /** The chosen tab is where keys and gamepad begin on this screen. */
  isMainAction?: boolean
  tabSize?: 'default' | 'compact'
  /** At the far right of the strip's row. */
  tabsTrailing?: ReactNode
  className?: string
  classNameTabs?: string
  classNameBody?: string
}

/** The strip's frame, for toggles that look like tabs. */
export const TAB_STRIP_CLASS = 'kit-tab-strip'

export function Tabs<Key extends string = string>({
  tabs,
  activeTab,
  defaultTab,
  onTabChange,
  tabsStripOnly = false,
  isMainAction = false,
  tabSize = 'default',
  tabsTrailing,
  className = '',
  classNameTabs = '',
  classNameBody = '',
}: TabsProps<Key>) {
  const tabsShown = tabs.filter((tab) => tab.show !== false)
  const [ownTab, setOwnTab] = useState(defaultTab || tabsShown[0]?.key)
  const isOwn = activeTab === undefined
  const tabChosen = tabsShown.find((tab) => tab.key === (activeTab ?? ownTab))
  const hasPanel = !tabsStripOnly && tabChosen?.body !== undefined && tabChosen.body !== null

  useEffect(() => {
    if (isOwn && defaultTab) setOwnTab(defaultTab)
  }, [isOwn, defaultTab])

  const tabClick = (key: Key) => {
    if (isOwn) setOwnTab(key)
    onTabChange?.(key)
  }

  return (
    <div className={`flex w-full flex-col gap-2 ${hasPanel ? 'h-full min-h-0' : ''} ${className}`}>
      <div className="flex items-center justify-between gap-3 max-[900px]:flex-wrap">
        <div role="tablist" className={`${TAB_STRIP_CLASS} ${classNameTabs}`}>
          {tabsShown.map(({ key, label, title, icon: Icon, badge, tone, disabled }) => (
            <button
              key={key}
              type="button"
              role="tab"
              title={title}
              aria-selected={key === tabChosen?.key}
              disabled={disabled}
              data-size={tabSize}
              data-tone={tone}
              data-main-action={(isMainAction && key === tabChosen?.key) || undefined}
              className="kit-tab"
              onClick={() => tabClick(key)}
            >
              {Icon && <Icon size={12} aria-hidden />}
              {label}
              {badge}
            </button>
          ))}
        </div>
        {tabsTrailing}
      </div>
      {hasPanel && (
        <div role="tabpanel" className={`min-h-0 w-full flex-1 overflow-hidden ${classNameBody}`}>
          {tabChosen.body}
        </div>
      )}
    </div>
  )
}

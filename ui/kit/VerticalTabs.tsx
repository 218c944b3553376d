import { type ReactNode, useEffect, useRef, useState } from 'react'

export interface VerticalTab {
  id: string
  title: string
  /** The element id of the section's button, so that other code can find it. */
  anchor: string
  body: ReactNode
}

interface VerticalTabsProps {
  tabs: VerticalTab[]
  /** A later change moves to the named section, as soon as it is there. */
  initialActiveTabId?: string
  className?: string
  navClassName?: string
  bodyClassName?: string
}

/** A column of sections, and beside it the chosen one. */
export function VerticalTabs({
  tabs,
  initialActiveTabId,
  className = '',
  navClassName = '',
  bodyClassName = '',
}: VerticalTabsProps) {
  const [position, setPosition] = useState(() =>
    Math.max(
      0,
      tabs.findIndex((tab) => tab.id === initialActiveTabId),
    ),
  )
  const idApplied = useRef(initialActiveTabId)

  useEffect(() => {
    if (position > 0 && position >= tabs.length) {
      setPosition(0)
      return
    }
    if (!initialActiveTabId || initialActiveTabId === idApplied.current) return
    const positionNamed = tabs.findIndex((tab) => tab.id === initialActiveTabId)
    if (positionNamed < 0) return
    idApplied.current = initialActiveTabId
    setPosition(positionNamed)
  }, [tabs, position, initialActiveTabId])

  if (tabs.length === 0) return null
  const tabChosen = tabs[position] ?? tabs[0]!
  return (
    <div className={`flex h-full min-h-0 ${className}`}>
      <nav className={`kit-sections ${navClassName}`}>
        {tabs.map((tab, at) => (
          <button
            key={tab.id}
            id={tab.anchor}
            type="button"
            aria-current={tab === tabChosen ? 'true' : undefined}
            className="kit-section"
            onClick={() => setPosition(at)}
          >
            {tab.title}
          </button>
        ))}
      </nav>
      <div className={`min-w-0 flex-1 overflow-y-auto ${bodyClassName}`}>{tabChosen.body}</div>
    </div>
  )
}

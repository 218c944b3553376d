import { ChevronLeft, ChevronRight, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { IconButton } from '../../kit/buttons/IconButton'

interface SteppedTab {
  key: string
  label: string
  body: ReactNode
}

interface SteppedTabsProps {
  tabs: SteppedTab[]
  onClose?: () => void
}

/** Tabs for a narrow panel: one at a time, with a step to either side. */
export function SteppedTabs({ tabs, onClose }: SteppedTabsProps) {
  const [activeKey, setActiveKey] = useState(tabs[0]?.key)
  const index = Math.max(
    0,
    tabs.findIndex(({ key }) => key === activeKey),
  )
  const step = (direction: 1 | -1) => setActiveKey(tabs[index + direction]?.key ?? activeKey)
  return (
    <section className="album-panel">
      <header className="album-panel-header">
        <IconButton label="Previous tab" disabled={index === 0} onClick={() => step(-1)}>
          <ChevronLeft aria-hidden />
        </IconButton>
        <output className="album-panel-tab" title={tabs[index]?.label}>
          {tabs[index]?.label}
        </output>
        <IconButton label="Next tab" disabled={index >= tabs.length - 1} onClick={() => step(1)}>
          <ChevronRight aria-hidden />
        </IconButton>
        {onClose && (
          <IconButton label="Close" onClick={onClose}>
            <X aria-hidden />
          </IconButton>
        )}
      </header>
      {tabs[index]?.body}
    </section>
  )
}

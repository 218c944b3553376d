import type { ReactNode } from 'react'

interface TabSwitchProps {
  label: string
  tabs: readonly { id: string; label: ReactNode }[]
  selectedIndex: number
  onSelect: (index: number) => void
}

/** Changes between a few views of one page or dialog. The screen itself hears the buttons of the gamepad for it. */
export const TabSwitch = ({ label, tabs, selectedIndex, onSelect }: TabSwitchProps) => (
  <div role="tablist" aria-label={label} className="bp-switch">
    {tabs.map((tab, index) => (
      <button
        key={tab.id}
        type="button"
        role="tab"
        tabIndex={-1}
        aria-selected={index === selectedIndex}
        onClick={() => onSelect(index)}
      >
        {tab.label}
      </button>
    ))}
  </div>
)

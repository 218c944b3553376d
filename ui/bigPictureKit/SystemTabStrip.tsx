import { House } from 'lucide-react'
import { useEffect, useRef } from 'react'
import type { SystemCodeType } from '../../common/enumerations'
import { type GlideToken, scrollGlide } from '../kit/glide'

interface SystemTabStripProps {
  systems: readonly { code: SystemCodeType; title?: string }[]
  /** -1 selects none. */
  selectedIndex: number
  isFocused: boolean
  isDashboardSelected?: boolean
  onSelect: (code: SystemCodeType) => void
  /** Without it there is no tile that leads home. */
  onDashboardSelect?: () => void
}

const GLIDE_MS = 200

/** The systems along the upper edge of the screen, the selected one in the middle. */
export function SystemTabStrip({
  systems,
  selectedIndex,
  isFocused,
  isDashboardSelected = false,
  onSelect,
  onDashboardSelect,
}: SystemTabStripProps) {
  const ref = useRef<HTMLDivElement>(null)
  const isShown = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the strip moves when another tab is selected.
  useEffect(() => {
    const strip = ref.current!
    const tab = strip.querySelector<HTMLElement>('[aria-selected="true"]')
    const glide: GlideToken = { cancelled: false }
    if (tab) {
      const left = tab.offsetLeft + tab.offsetWidth / 2 - strip.clientWidth / 2
      if (isShown.current) scrollGlide(strip, 'scrollLeft', left, glide, GLIDE_MS)
      else strip.scrollLeft = left
      isShown.current = true
    }
    return () => {
      glide.cancelled = true
    }
  }, [selectedIndex, isDashboardSelected, systems.length])

  const tabState = (isSelected: boolean) => ({
    type: 'button' as const,
    role: 'tab',
    'aria-selected': isSelected,
    tabIndex: isSelected && isFocused ? 0 : -1,
    'data-focused': (isSelected && isFocused) || undefined,
  })
  return (
    <div ref={ref} role="tablist" aria-label="Systems" className="bp-tabs">
      {onDashboardSelect && (
        <>
          <button {...tabState(isDashboardSelected)} aria-label="Home" className="bp-tab" onClick={onDashboardSelect}>
            <House size={26} aria-hidden />
          </button>
          <span className="bp-tabs-divider" aria-hidden />
        </>
      )}
      {systems.map(({ code, title }, at) => (
        <button
          key={code}
          {...tabState(!isDashboardSelected && at === selectedIndex)}
          className="bp-tab"
          onClick={() => onSelect(code)}
        >
          {title || code}
        </button>
      ))}
    </div>
  )
}

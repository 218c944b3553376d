import { Grid2x2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { RangeSlider } from '../../kit/ComponentKit'
import { CARD_WIDTHS } from '../../state/games/cardSizes'
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'

const WRITE_DELAY_MS = 250

export function CoverSizeControl() {
  const systemCode = useSystemCode()
  const { cardSize } = useSystemFilters(systemCode)
  // While the slider moves it shows what is not written yet.
  const [moved, setMoved] = useState<{ systemCode: string; cardSize: number } | null>(null)
  const sizeShown = moved?.systemCode === systemCode ? moved.cardSize : cardSize

  useEffect(() => {
    if (!moved) return
    // What the player did to another system just before he left it counts no more.
    if (moved.systemCode !== systemCode) return setMoved(null)
    const timer = setTimeout(() => {
      useSystemFiltersStore.getState().updateSystemFilters(systemCode, { cardSize: moved.cardSize, page: 1 })
      setMoved(null)
    }, WRITE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [moved, systemCode])

  return (
    <div title="Cover size" className="flex w-36 shrink-0 items-center gap-2.5">
      <Grid2x2 size={16} className="shrink-0 text-steel" aria-hidden />
      <RangeSlider
        min={0}
        max={CARD_WIDTHS.length - 1}
        step={1}
        value={sizeShown}
        ariaLabel="Grid cover size"
        className="flex-1"
        onChange={(size) => setMoved({ systemCode, cardSize: size })}
      />
    </div>
  )
}

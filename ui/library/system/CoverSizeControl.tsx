/*
 * A slider for the cover size of the current system. Its moves are held in local state first and
 * go to the filter store once the slider has rested, so a drag across several sizes ends in one
 * write.
 */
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
  // The size chosen with the slider, until it is stored.
  const [moved, setMoved] = useState<{ systemCode: string; cardSize: number } | null>(null)
  // A size that waits to be stored counts only for the system it was chosen on. After a change of
  // system the slider shows the stored size of the new one at once.
  const sizeShown = moved?.systemCode === systemCode ? moved.cardSize : cardSize

  useEffect(() => {
    if (!moved) return
    // The player has gone on to another system before the size was stored: drop it.
    if (moved.systemCode !== systemCode) return setMoved(null)
    const timer = setTimeout(() => {
      useSystemFiltersStore.getState().updateSystemFilters(systemCode, { cardSize: moved.cardSize, page: 1 })
      setMoved(null)
    }, WRITE_DELAY_MS)
    // Each further move runs this first and cancels the earlier timer: moves at 0, 100 and 200 ms
    // lead to a single write at 450 ms.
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

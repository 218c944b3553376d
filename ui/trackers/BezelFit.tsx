import './trackers.css'
import { createContext, type ReactNode, useContext, useMemo, useRef } from 'react'
import { type ElementSize, useElementSize } from '../kit/useElementSize'

/** How wide the views of the trackers are drawn, and how wide the column beside the game becomes at most. */
export const BEZEL_DESIGN_WIDTH = 480
const SCALE_MAX = 1.5

interface BezelFitValue {
  tier: 'compact' | 'regular' | 'wide'
  /** Of the place, in its own pixels. */
  width: number
  height: number
  scale: number
}

const BezelFitContext = createContext<BezelFitValue>({ tier: 'regular', width: 0, height: 0, scale: 1 })

/** The place that a tracker's view has. */
export const useBezelFit = (): BezelFitValue => useContext(BezelFitContext)

function bezelFitOf({ width, height }: ElementSize, designWidth: number): BezelFitValue {
  const tier = width < 320 ? 'compact' : width < 520 ? 'regular' : 'wide'
  return { tier, width, height, scale: Math.min(SCALE_MAX, Math.max(1, width / designWidth)) }
}

interface BezelFitProps {
  children: ReactNode
  designWidth?: number
}

/** Gives a tracker's view all of the column: enlarged in a wide one, and in a narrow one with less room. */
export function BezelFit({ children, designWidth = BEZEL_DESIGN_WIDTH }: BezelFitProps) {
  const ref = useRef<HTMLDivElement>(null)
  const outer = useBezelFit()
  const size = useElementSize(ref)
  const fit = useMemo(() => (size ? bezelFitOf(size, designWidth) : outer), [size, designWidth, outer])
  const { tier, width, height, scale } = fit

  const enlarged = {
    width: designWidth,
    height: height / scale,
    transform: `scale(${scale})`,
    marginLeft: Math.max(0, (width - designWidth * scale) / 2),
  }
  return (
    <div ref={ref} className="bezel-fit" data-bezel-fit data-bezel-tier={tier} data-bezel-width={width}>
      <div className="bezel-fit-view" style={scale > 1 ? enlarged : undefined}>
        <BezelFitContext value={fit}>{children}</BezelFitContext>
      </div>
    </div>
  )
}

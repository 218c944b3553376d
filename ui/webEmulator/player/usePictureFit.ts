import { type RefObject, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { columnFit } from '../column/columnFit'
import type { useSideColumn } from '../column/useSideColumn'
import type { Corvane } from '../runtime/Corvane'
import type { Size } from '../session/screenGeometry'

/**
 * Gives the game's picture all the room there is, also when the window changes or a column opens beside it. Null until
 * its size is known.
 */
export function usePictureFit(
  rootRef: RefObject<HTMLElement | null>,
  canvasRef: RefObject<HTMLCanvasElement | null>,
  emulator: Corvane | null,
  systemCode: string | undefined,
  { column, artUrl, minWidth }: ReturnType<typeof useSideColumn>,
) {
  const place = useElementSize(rootRef)
  const hasColumn = column !== null || artUrl !== null
  const fit = useMemo(
    () => (place && systemCode ? columnFit(place, systemCode, hasColumn, minWidth) : null),
    [place, systemCode, hasColumn, minWidth],
  )
  const picture = fit?.picture

  useLayoutEffect(() => {
    if (!picture || !canvasRef.current) return
    // Not as a property of the element: the launch gives the canvas a size of its own, which React would not know of.
    Object.assign(canvasRef.current.style, { width: `${picture.width}px`, height: `${picture.height}px` })
    if (!emulator) return
    const frameId = requestAnimationFrame(() => emulator.resize(picture))
    return () => cancelAnimationFrame(frameId)
  }, [picture, emulator, canvasRef])
  return fit
}

function useElementSize(ref: RefObject<HTMLElement | null>): Size | null {
  const [size, setSize] = useState<Size | null>(null)
  useEffect(() => {
    const element = ref.current
    if (!element) return
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = element
      // A minimised window has no size, and the game keeps its own.
      if (width > 0 && height > 0) setSize({ width, height })
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [ref])
  return size
}

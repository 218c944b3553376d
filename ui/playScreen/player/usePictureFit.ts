import { type RefObject, useLayoutEffect, useMemo } from 'react'
import { useElementSize } from '../../kit/useElementSize'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { columnFit } from '../column/columnFit'
import type { useSideColumn } from '../column/useSideColumn'

/**
 * Fits the game's picture into the window, also when the window changes or a column opens beside it. Null until the
 * window's size is known.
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
    // Set directly on the element: the launch changes the canvas's style, and React would not notice.
    Object.assign(canvasRef.current.style, { width: `${picture.width}px`, height: `${picture.height}px` })
    if (!emulator) return
    // The core draws in the screen's own pixels. Scaled up by the page, its picture would be uneven.
    const [width, height] = [picture.width, picture.height].map((length) => Math.round(length * devicePixelRatio))
    const frameId = requestAnimationFrame(() => emulator.resize({ width, height }))
    return () => cancelAnimationFrame(frameId)
  }, [picture, emulator, canvasRef])
  return fit
}

import { useEffect, useRef } from 'react'
import { isMotionReduced } from '../isMotionReduced'
import { PETAL_COLOR_COUNT, petalDraw, petalPicturesCreate } from './petalPictures'
import { petalIsAwaited, petalPoseGet, petalsCreate, petalsMove } from './petalsFall'

interface PetalShowerProps {
  petalCount?: number
  /** When it ends, petals in the air fall to the ground and no new ones come. */
  generating?: boolean
}

/** Cherry blossom that falls through the positioned element around it. */
export function PetalShower({ petalCount = 256, generating = true }: PetalShowerProps) {
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const isGoingOn = useRef(generating)
  useEffect(() => {
    isGoingOn.current = generating
  }, [generating])
  useEffect(() => petalsShow(canvasRef.current!, petalCount, () => isGoingOn.current), [petalCount])
  return (
    <div className="petal-shower" aria-hidden="true">
      <canvas ref={canvasRef} className="size-full" />
    </div>
  )
}

/**
 * One canvas instead of an element for each petal: without a graphics card, 256 elements that move by themselves leave a
 * third of the frames. Returns what ends the shower at once.
 */
function petalsShow(canvas: HTMLCanvasElement, petalCount: number, isGoingOnGet: () => boolean): () => void {
  const context = petalCount > 0 && !isMotionReduced() ? canvas.getContext('2d') : null
  if (!context) return () => undefined
  const petals = petalsCreate(petalCount, PETAL_COLOR_COUNT)
  // Where the processor draws them, the petals are a little soft, and take a quarter of the time.
  const pixelRatio = document.documentElement.hasAttribute('data-software-graphics') ? 0.5 : devicePixelRatio
  const pictures = petalPicturesCreate(pixelRatio)
  const area = { width: 0, height: 0 }
  const areaMeasure = () => {
    area.width = canvas.clientWidth || innerWidth
    area.height = canvas.clientHeight || innerHeight
    canvas.width = area.width * pixelRatio
    canvas.height = area.height * pixelRatio
  }
  areaMeasure()
  const observer = new ResizeObserver(areaMeasure)
  observer.observe(canvas)

  const startedAt = performance.now()
  const frameDraw = () => {
    const now = (performance.now() - startedAt) / 1000
    petalsMove(petals, now, isGoingOnGet(), area)
    context.resetTransform()
    context.clearRect(0, 0, canvas.width, canvas.height)
    for (const { fall, size, colorIndex } of petals) {
      const pose = fall && petalPoseGet(fall, now)
      if (!pose) continue
      context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0)
      context.translate(pose.x, pose.y)
      context.rotate(pose.angle)
      context.globalAlpha = pose.opacity
      petalDraw(context, pictures[colorIndex]!, size * pose.scale)
    }
    if (petals.some(petalIsAwaited)) frame = requestAnimationFrame(frameDraw)
  }
  let frame = requestAnimationFrame(frameDraw)
  return () => {
    cancelAnimationFrame(frame)
    observer.disconnect()
  }
}

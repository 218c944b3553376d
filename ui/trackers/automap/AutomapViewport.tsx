import './automap.css'
import {
  type CSSProperties,
  type PointerEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useGamepad } from '../../input/GamepadProvider'
import { GamepadButton } from '../../input/inputConfig'
import { useInputScope } from '../../input/useInputScope'
import { type GlideToken, scrollGlide } from '../../kit/glide'
import { useHintDevice } from '../../kit/hints/ActionHint'
import { useElementSize } from '../../kit/useElementSize'
import type { Size } from '../../webEmulator/session/screenGeometry'
import { AutomapRoomImage } from './AutomapRoomImage'
import { type AutomapPosition, type AutomapRoom, automapBounds } from './automapRooms'
import { type AutomapZoom, automapZoomFit, automapZoomKeep, automapZoomRead, automapZoomStep } from './automapZoom'

interface AutomapViewportProps {
  rooms: readonly AutomapRoom[]
  currentRoomId: number | null
  cell: Size
  gridColor?: string
  accentColor?: string
}

const PAN_SPEED = 24
/** Shorter than the pause between two steps of a held button. */
const GLIDE_MS = 140
const ZOOM_AFTER_FIT = 0.75

/** A recorded map to look around in: near or far, with pad, keys or mouse. */
export function AutomapViewport({
  rooms,
  currentRoomId,
  cell,
  gridColor = '#2c3823',
  accentColor = '#8fe39a',
}: AutomapViewportProps) {
  const area = useRef<HTMLDivElement>(null)
  const glide = useRef<GlideToken>({ cancelled: true })
  const areaSize = useElementSize(area)
  const [chosen, setChosen] = useState<AutomapZoom>(automapZoomRead)
  const { getGamepadState } = useGamepad()

  const { minCol, minRow, gridCols, gridRows } = automapBounds(rooms)
  const content = { width: gridCols * cell.width, height: gridRows * cell.height }
  const fit = automapZoomFit(areaSize, content)
  const zoom = chosen === 'fit' ? fit : chosen
  const target = rooms.find(({ roomId }) => roomId === currentRoomId) ?? rooms.at(-1)

  /** Scrolls to a point of the map, which is given in its own pixels. */
  const pointShow = ({ x, y }: AutomapPosition, isSmooth: boolean) => {
    const { clientWidth, clientHeight, scrollWidth, scrollHeight } = area.current!
    scrollTo(
      x * zoom + (scrollWidth - content.width * zoom) / 2 - clientWidth / 2,
      y * zoom + (scrollHeight - content.height * zoom) / 2 - clientHeight / 2,
      isSmooth,
    )
  }
  const pointInMiddle = (): AutomapPosition => {
    const { clientWidth, clientHeight, scrollWidth, scrollHeight, scrollLeft, scrollTop } = area.current!
    return {
      x: (scrollLeft + clientWidth / 2 - (scrollWidth - content.width * zoom) / 2) / zoom,
      y: (scrollTop + clientHeight / 2 - (scrollHeight - content.height * zoom) / 2) / zoom,
    }
  }
  const scrollTo = (left: number, top: number, isSmooth: boolean) => {
    glide.current.cancelled = true
    const token = { cancelled: false }
    glide.current = token
    if (!isSmooth) area.current!.scrollTo({ left, top, behavior: 'instant' })
    else {
      scrollGlide(area.current!, 'scrollLeft', left, token, GLIDE_MS)
      scrollGlide(area.current!, 'scrollTop', top, token, GLIDE_MS)
    }
  }
  const scrollBy = (right: number, down: number, isSmooth = false) =>
    scrollTo(area.current!.scrollLeft + right, area.current!.scrollTop + down, isSmooth)

  const targetShow = (isSmooth: boolean) => {
    if (!target) return
    const [col, row] = [target.col - minCol + 0.5, target.row - minRow + 0.5]
    pointShow({ x: col * cell.width, y: row * cell.height }, isSmooth)
  }

  const pointKept = useRef<AutomapPosition | null>(null)
  const zoomSet = (next: AutomapZoom | undefined) => {
    if (next === undefined) return
    pointKept.current = pointInMiddle()
    setChosen(next)
    automapZoomKeep(next)
  }
  const zoomStep = (isIn: boolean) => zoomSet(automapZoomStep(zoom, isIn))

  const isMeasured = areaSize !== null && areaSize.width > 0
  const firstShow = useEffectEvent(() => targetShow(false))
  useLayoutEffect(() => {
    if (isMeasured) firstShow()
  }, [isMeasured])
  const pointRestore = useEffectEvent(() => {
    if (pointKept.current) pointShow(pointKept.current, false)
    pointKept.current = null
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the map has another size now.
  useLayoutEffect(() => pointRestore(), [zoom])

  const [stepX, stepY] = [cell.width * zoom, cell.height * zoom]
  useInputScope((action, _device, isRepeat) => {
    if (action === 'moveLeft') scrollBy(-stepX, 0, true)
    else if (action === 'moveRight') scrollBy(stepX, 0, true)
    else if (action === 'moveUp') scrollBy(0, -stepY, true)
    else if (action === 'moveDown') scrollBy(0, stepY, true)
    else if (action === 'tabPrev') zoomStep(false)
    else if (action === 'tabNext') zoomStep(true)
    else if (action !== 'sortOpen') return false
    else if (!isRepeat) targetShow(true)
    return true
  })
  const stickPan = useEffectEvent(() => {
    const pad = getGamepadState().find(({ axes }) => axes[2] || axes[3])
    if (pad) scrollBy((pad.axes[2] ?? 0) * PAN_SPEED, (pad.axes[3] ?? 0) * PAN_SPEED)
  })
  useEffect(() => {
    const frame = () => {
      stickPan()
      request = requestAnimationFrame(frame)
    }
    let request = requestAnimationFrame(frame)
    return () => cancelAnimationFrame(request)
  }, [])
  const wheelZoom = useEffectEvent((event: WheelEvent) => {
    if (!event.ctrlKey) return
    event.preventDefault()
    zoomStep(event.deltaY < 0)
  })
  useEffect(() => {
    const element = area.current!
    // React's own wheel listeners are passive, and could not keep the page from zooming.
    const onWheel = (event: WheelEvent) => wheelZoom(event)
    element.addEventListener('wheel', onWheel, { passive: false })
    return () => element.removeEventListener('wheel', onWheel)
  }, [])

  // Where the map was taken hold of. Steps of the pointer (`movementX`) are longer than its way on a zoomed page.
  const held = useRef<AutomapPosition>({ x: 0, y: 0 })
  const onPointerDown = ({ button, clientX, clientY, currentTarget, pointerId }: PointerEvent<HTMLDivElement>) => {
    if (button !== 0) return
    currentTarget.setPointerCapture(pointerId)
    held.current = { x: clientX + currentTarget.scrollLeft, y: clientY + currentTarget.scrollTop }
  }
  const onPointerMove = ({ clientX, clientY, currentTarget, pointerId }: PointerEvent<HTMLDivElement>) => {
    if (!currentTarget.hasPointerCapture(pointerId)) return
    scrollTo(held.current.x - clientX, held.current.y - clientY, false)
  }

  const colors = { '--automap-grid': gridColor, '--automap-accent': accentColor } as CSSProperties
  return (
    <div className="automap-viewport" style={colors}>
      <div className="automap-toolbar">
        <ZoomHint />
        <button
          type="button"
          tabIndex={-1}
          aria-label="Zoom out"
          disabled={automapZoomStep(zoom, false) === undefined}
          onClick={() => zoomStep(false)}
        >
          −
        </button>
        <output>{`${chosen === 'fit' ? 'Fit ' : ''}${Math.round(zoom * 100)}%`}</output>
        <button
          type="button"
          tabIndex={-1}
          aria-label="Zoom in"
          disabled={automapZoomStep(zoom, true) === undefined}
          onClick={() => zoomStep(true)}
        >
          +
        </button>
        <button type="button" tabIndex={-1} onClick={() => zoomSet(chosen === 'fit' ? ZOOM_AFTER_FIT : 'fit')}>
          {chosen === 'fit' ? 'Zoom' : 'Fit'}
        </button>
        <button type="button" tabIndex={-1} onClick={() => targetShow(true)}>
          Centre
        </button>
      </div>
      <div
        ref={area}
        className="automap-area"
        data-fit={chosen === 'fit' || undefined}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
      >
        <div className="automap-space">
          <div
            className="automap-content"
            style={{
              width: content.width * zoom,
              height: content.height * zoom,
              backgroundSize: `${stepX}px ${stepY}px`,
            }}
          >
            {rooms.map((room) => (
              <AutomapRoomImage
                key={room.roomId}
                room={room}
                isCurrent={room.roomId === currentRoomId}
                style={{
                  left: (room.col - minCol) * stepX,
                  top: (room.row - minRow) * stepY,
                  width: stepX,
                  height: stepY,
                }}
              />
            ))}
          </div>
        </div>
      </div>
    </div>
  )
}

function ZoomHint() {
  const { isGamepad, labels } = useHintDevice()
  const { L1, R1, X } = GamepadButton
  return (
    <span>
      {isGamepad
        ? `${labels[L1]}/${labels[R1]} zoom · sticks pan · ${labels[X]} centre`
        : 'Q/E zoom · arrows or drag to pan · X centre'}
    </span>
  )
}

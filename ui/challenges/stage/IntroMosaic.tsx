import { useEffect, useRef, useState } from 'react'
import { shuffled } from '../../../common/lists/shuffled'
import { backOut } from '../../kit/easings'
import { isMotionReduced } from '../../kit/isMotionReduced'

const COLUMNS = 16
const ROWS = 10
const TILE_COUNT = COLUMNS * ROWS
const TILES = Array.from({ length: TILE_COUNT }, (_, tile) => tile)
const COLORS = ['#0e1520', '#152030', '#1d2b3f', '#f59e0b', '#d97706']
/** Screen pixels for each pixel of the picture. */
const PIXEL = 3
const TURN_MOST = (70 * Math.PI) / 180
const OVERSHOOT = 1.8

/** Tiles start one after another: when each does, and how long it takes. */
const COMING = { startMs: 0, eachMs: 2, tileMs: 280 }
const GOING = { startMs: 30, eachMs: 0.8, tileMs: 160 }
const totalMs = ({ startMs, eachMs, tileMs }: typeof COMING) => startMs + eachMs * (TILE_COUNT - 1) + tileMs

/**
 * Tiles that cover the game while it is prepared, and uncover it with `reveal`. They are drawn on a coarse canvas: 160
 * animated elements cost several times as much where no graphics card helps, and the game must come up meanwhile.
 */
export function IntroMosaic({ reveal }: { reveal: boolean }) {
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const [tiles] = useState(tilesCreate)
  const [isComplete, setIsComplete] = useState(false)

  useEffect(
    () =>
      framesPlay(totalMs(COMING), (ms) => {
        mosaicDraw(canvasRef.current, tiles, (tile) => {
          const progress = progressGet(ms, tile.comes, COMING)
          const size = backOut(progress, OVERSHOOT)
          return { opacity: progress, size, turn: tile.turn * (1 - size) }
        })
        if (ms >= totalMs(COMING)) setIsComplete(true)
      }),
    [tiles],
  )
  const isGoing = isComplete && reveal
  useEffect(() => {
    if (!isGoing) return
    return framesPlay(totalMs(GOING), (ms) =>
      mosaicDraw(canvasRef.current, tiles, (tile) => {
        const left = 1 - progressGet(ms, tile.goes, GOING)
        return { opacity: left, size: left, turn: 0 }
      }),
    )
  }, [isGoing, tiles])
  return <canvas ref={canvasRef} className="stage-mosaic" />
}

interface Tile {
  /** Its places in the random orders in which the tiles come and go. */
  comes: number
  goes: number
  turn: number
}

function tilesCreate(): Tile[] {
  const goes = shuffled(TILES)
  return shuffled(TILES).map((comes, at) => ({ comes, goes: goes[at]!, turn: TURN_MOST * (2 * Math.random() - 1) }))
}

const progressGet = (ms: number, order: number, { startMs, eachMs, tileMs }: typeof COMING) =>
  Math.min(1, Math.max(0, (ms - startMs - order * eachMs) / tileMs))

/** Calls `draw` with the time since the start in each frame, the last time with the whole duration. */
function framesPlay(durationMs: number, draw: (ms: number) => void): () => void {
  const start = isMotionReduced() ? Number.NEGATIVE_INFINITY : performance.now()
  let frameId = requestAnimationFrame(function onFrame() {
    const ms = Math.min(durationMs, performance.now() - start)
    draw(ms)
    if (ms < durationMs) frameId = requestAnimationFrame(onFrame)
  })
  return () => cancelAnimationFrame(frameId)
}

function mosaicDraw(
  canvas: HTMLCanvasElement | null,
  tiles: readonly Tile[],
  lookGet: (tile: Tile) => { opacity: number; size: number; turn: number },
) {
  const context = canvas?.getContext('2d')
  if (!canvas || !context) return
  // Setting the size also clears the picture.
  canvas.width = Math.round(canvas.clientWidth / PIXEL)
  canvas.height = Math.round(canvas.clientHeight / PIXEL)
  const width = canvas.width / COLUMNS
  const height = canvas.height / ROWS
  for (const [at, tile] of tiles.entries()) {
    const { opacity, size, turn } = lookGet(tile)
    if (opacity === 0) continue
    const column = at % COLUMNS
    const row = Math.floor(at / COLUMNS)
    const [across, down] = [Math.cos(turn) * size, Math.sin(turn) * size]
    context.setTransform(across, down, -down, across, (column + 0.5) * width, (row + 0.5) * height)
    context.globalAlpha = opacity
    context.fillStyle = COLORS[(at + row) % COLORS.length]!
    // Neighbours overlap a little, or the game would shine through the seams.
    context.fillRect(-width / 2 - 0.5, -height / 2 - 0.5, width + 1, height + 1)
  }
}

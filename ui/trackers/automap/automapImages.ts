// The pictures of a recorded map: cut out of screenshots, put together for the service, and cut apart again.
import type { DynamicBezelMap } from '../../../common/records'
import { answerWithin, PICTURE_LIMIT_MS } from '../../state/loader/answerWithin'
import type { Size } from '../../webEmulator/session/screenGeometry'
import { type AutomapRoom, automapBounds, automapCropSize } from './automapRooms'

export interface AutomapImages {
  crop(screenshot: Blob, native: Size, cell: Size): Promise<Blob>
  stitch(rooms: readonly AutomapRoom[], cell: Size): Promise<AutomapMosaic>
  /** The rooms of a stored map; none when there is no map. */
  roomsCut(draft: Partial<DynamicBezelMap>): Promise<AutomapRoom[]>
}

export interface AutomapMosaic extends Size {
  image: Blob
}

const TILE_FAILED = 'Failed to load automap tile'

const pictureDecode = (image: Blob) =>
  createImageBitmap(image).catch((error) => {
    console.warn('[Automap] A picture cannot be decoded:', error)
    throw new Error(TILE_FAILED)
  })

/** Draws a picture without smoothing, so that every pixel stays sharp. */
async function pictureDraw(
  { width, height }: Size,
  draw: (context: OffscreenCanvasRenderingContext2D) => void,
  failures: { draw: string; encode: string },
): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error(failures.draw)
  context.imageSmoothingEnabled = false
  draw(context)
  return canvas.convertToBlob({ type: 'image/png' }).catch((error) => {
    console.warn('[Automap] A picture cannot be encoded:', error)
    throw new Error(failures.encode)
  })
}

async function automapCropScreenshot(screenshot: Blob, native: Size, cell: Size): Promise<Blob> {
  const picture = await pictureDecode(screenshot)
  try {
    return await pictureDraw(automapCropSize(picture, native, cell), (context) => context.drawImage(picture, 0, 0), {
      draw: 'Could not crop automap screenshot',
      encode: 'Could not encode automap screenshot',
    })
  } finally {
    picture.close()
  }
}

async function automapStitch(rooms: readonly AutomapRoom[], cell: Size): Promise<AutomapMosaic> {
  const { minCol, minRow, gridCols, gridRows } = automapBounds(rooms)
  const size = { width: Math.max(1, gridCols * cell.width), height: Math.max(1, gridRows * cell.height) }
  const pictures = await Promise.all(rooms.map(({ image }) => pictureDecode(image)))
  const image = await pictureDraw(
    size,
    (context) => {
      context.fillStyle = '#000000'
      context.fillRect(0, 0, size.width, size.height)
      for (const [at, { col, row }] of rooms.entries()) {
        const [left, top] = [(col - minCol) * cell.width, (row - minRow) * cell.height]
        context.drawImage(pictures[at]!, left, top, cell.width, cell.height)
      }
    },
    { draw: 'Could not stitch automap', encode: 'Could not encode stitched automap' },
  )
  for (const picture of pictures) picture.close()
  return { image, ...size }
}

async function automapDraftRooms(draft: Partial<DynamicBezelMap>): Promise<AutomapRoom[]> {
  if (!draft.sourceImageUrl) return []
  const response = await answerWithin(
    fetch(draft.sourceImageUrl, { signal: AbortSignal.timeout(PICTURE_LIMIT_MS) }),
  ).catch(() => null)
  if (!response?.ok) throw new Error('Could not load saved automap draft')
  const picture = await pictureDecode(await response.blob())
  const size = { width: sizeOf(draft.cellWidth), height: sizeOf(draft.cellHeight) }
  const rooms = new Map<number, AutomapRoom>()
  try {
    for (const { col, row, specialLabel } of draft.cells ?? []) {
      const roomId = specialLabel?.trim() ? Number(specialLabel) : Number.NaN
      const left = Math.round((draft.offsetX ?? 0) + col * (draft.cellWidth ?? 1))
      const top = Math.round((draft.offsetY ?? 0) + row * (draft.cellHeight ?? 1))
      const isInside = left < picture.width && top < picture.height && left + size.width > 0 && top + size.height > 0
      if (!Number.isFinite(roomId) || rooms.has(roomId) || !isInside) continue
      const image = await pictureDraw(size, (context) => context.drawImage(picture, -left, -top), {
        draw: 'Could not crop automap draft',
        encode: 'Could not crop automap draft',
      })
      const imageUrl = URL.createObjectURL(image)
      rooms.set(roomId, { roomId, col, row, image, imageUrl, fromRoomId: null, direction: 'teleport' })
    }
    return [...rooms.values()]
  } catch (error) {
    for (const { imageUrl } of rooms.values()) URL.revokeObjectURL(imageUrl)
    throw error
  } finally {
    picture.close()
  }
}

const sizeOf = (length: number | undefined) => Math.max(1, Math.round(length || 1))

export const automapImages: AutomapImages = {
  crop: automapCropScreenshot,
  stitch: automapStitch,
  roomsCut: automapDraftRooms,
}

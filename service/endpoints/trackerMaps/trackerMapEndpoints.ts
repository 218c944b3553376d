/*
 * Serves the grid maps of a game and stores the draft map that an author's recording sends.
 * Resolving reads only finished maps and the two automap calls work only on drafts, so a recording
 * cannot change what players see. A save overwrites the draft that has the same game and region
 * key, and all three answers pass through one function that turns the stored row into the caller's
 * record.
 */
import type { DynamicBezelMap, DynamicBezelMapCell } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { Refusal } from '../../http/Refusal'
import type { StoredTrackerMap } from '../../store/curationKinds'
import { idNew } from '../../store/ids'
import { gameGet } from '../gameEndpoints'
import { uploadRemove, uploadStore } from '../uploads'

const DRAFT_REGION = 'automap'
const CELLS_MAX = 65_536

/**
 * An empty object tells the caller that no map fits; it is not an error. A map without a picture
 * of its own points to `/media/map/<id>.svg`.
 */
function mapRecord({ addresses }: ServiceCall, map: StoredTrackerMap | undefined): DynamicBezelMap | object {
  if (!map) return {}
  const { isDraft: _isDraft, sourceImage, ...record } = map
  return { ...record, sourceImageUrl: addresses.media(sourceImage ?? `/media/map/${map.id}.svg`) }
}

/**
 * Accepts 1 to 65,536 inclusive; a missing size, 0 or 1.5 is refused with status 400.
 */
function sizeGet({ body }: ServiceCall, name: string): number {
  const size = body.number(name)
  if (size === undefined || !Number.isInteger(size) || size < 1 || size > 65_536)
    throw new Refusal(400, `${name} must be a whole number above 0`)
  return size
}

/** Cells as a recorder sends them; what lies outside the grid is refused. */
function cellsGet({ body }: ServiceCall, gridCols: number, gridRows: number): DynamicBezelMapCell[] {
  const cells = body.list<DynamicBezelMapCell>('cellsJson') ?? []
  // The end is exclusive: with `gridCols` 2, columns 0 and 1 pass and 2 fails. A null entry fails
  // on its column, so its row is not read.
  const isInside = (place: unknown, end: number) => Number.isInteger(place) && Number(place) >= 0 && Number(place) < end
  if (cells.length > CELLS_MAX || !cells.every((cell) => isInside(cell?.col, gridCols) && isInside(cell.row, gridRows)))
    throw new Refusal(400, 'cellsJson holds cells outside the grid')
  return cells
}

export const trackerMapEndpoints = [
  endpoint('GET /account/dynamic-bezel-maps/resolve', (call) => {
    const regionKey = call.query.text('regionKey')
    const maps = call.store.find('trackerMap', { gameId: call.query.textRequired('gameId'), isDraft: false })
    // Without a region key the map for no particular region wins, else the first one found. A
    // named region gets no such fallback.
    const general = maps.find((map) => map.regionKey === null) ?? maps[0]
    return mapRecord(call, regionKey ? maps.find((map) => map.regionKey === regionKey) : general)
  }),

  endpoint('GET /account/dynamic-bezel-maps/automap', (call) => {
    const gameId = call.query.textRequired('gameId')
    const regionKey = call.query.text('regionKey') ?? DRAFT_REGION
    return mapRecord(call, call.store.first('trackerMap', { gameId, regionKey, isDraft: true }))
  }),

  endpoint('POST /account/dynamic-bezel-maps/automap', (call) => {
    const { store, account, body, files } = call
    if (account.betaFeatures?.challenge_author !== true) throw new Refusal(403, 'Only authors can save maps.')
    const gameId = gameGet(call, body.textRequired('gameId')).id
    const regionKey = body.text('regionKey') ?? DRAFT_REGION
    const gridCols = sizeGet(call, 'gridCols')
    const gridRows = sizeGet(call, 'gridRows')
    const cells = cellsGet(call, gridCols, gridRows)
    // Read before the write, because the old row supplies both the id to keep and the picture to
    // remove afterwards.
    const known = store.first('trackerMap', { gameId, regionKey, isDraft: true })
    const draft = store.put('trackerMap', {
      id: known?.id ?? idNew(),
      gameId,
      regionKey,
      isDraft: true,
      label: body.text('label') ?? '',
      gridCols,
      gridRows,
      cellWidth: sizeGet(call, 'cellWidth'),
      cellHeight: sizeGet(call, 'cellHeight'),
      offsetX: 0,
      offsetY: 0,
      sourceImage: uploadStore(store, 'map', files[0]),
      sourceImageWidth: sizeGet(call, 'sourceImageWidth'),
      sourceImageHeight: sizeGet(call, 'sourceImageHeight'),
      regions: [],
      cells,
    })
    // A recording saves its map picture every few rooms. Only the last one is kept.
    uploadRemove(store, known?.sourceImage)
    return mapRecord(call, draft)
  }),
]

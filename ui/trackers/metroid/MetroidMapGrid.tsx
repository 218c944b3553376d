/*
 * Draws a window of cells from an area's map, in the small card as well as in the open map. For
 * each place it looks up the listed cell and whether the player is or was there, and derives icon,
 * title, doors and cover from that. Without cellWidth one image lies behind all cells, with it the
 * cells carry their own parts of the picture, and the plain look has neither.
 */
import type { DynamicBezelMap } from '../../../common/records'
import {
  cellDoors,
  cellKey,
  dynamicMapCellStyle,
  dynamicMapViewportImageStyle,
  isOnMap,
  type MapCellPlace,
  roomIndexOf,
  windowCells,
} from '../kit/map/dynamicMap'
import { MapCell, MapGrid } from '../kit/map/MapGrid'
import { PixelSprite } from '../kit/PixelSprite'
import { metroidSprites } from './metroidSprites'
import { metroidLabelSprite } from './metroidTables'

interface MetroidMapGridProps {
  map: DynamicBezelMap
  /** The upper left cell of what is shown. */
  origin: MapCellPlace
  cols: number
  rows: number
  player: MapCellPlace | null
  visited: ReadonlySet<number>
  /** Plain colours in the place of the game's picture. */
  isPlain: boolean
  /** Left out, the cells fill their box. */
  cellWidth?: number
  /** Only cells of this region are shown. */
  regionId?: string | null
}

const ICON = 16
const PIN = 7

/** Part of an area's map: what the player has seen, with what lies there. */
export function MetroidMapGrid(props: MetroidMapGridProps) {
  const { map, origin, cols, rows, player, visited, isPlain, cellWidth, regionId } = props
  const listed = new Map(map.cells.map((cell) => [cellKey(cell), cell]))
  // Sizes follow the cell down to a lower limit: a cell 40 wide gets an icon of 17, and a pin of
  // 11 because 9 would be too small.
  const iconSize = cellWidth ? Math.max(10, Math.round(0.42 * cellWidth)) : ICON
  const pinSize = cellWidth ? Math.max(11, Math.round(0.22 * cellWidth)) : PIN
  return (
    <MapGrid label="Metroid area map" cols={cols} cellWidth={cellWidth}>
      {!isPlain && !cellWidth && (
        <img src={map.sourceImageUrl} alt="" style={dynamicMapViewportImageStyle(map, origin, cols, rows)} />
      )}
      {windowCells(origin, cols, rows).map((place) => {
        const { col, row } = place
        const cell = listed.get(cellKey(place))
        const isPlayer = player?.col === col && player.row === row
        const isExplored = visited.has(roomIndexOf(place) ?? -1)
        // The player's own room is shown even when visited does not hold it yet.
        const isShown = isPlayer || isExplored
        // With a regionId, a place without a listed cell is outside too, as it has no region that
        // could match.
        const isInside = isOnMap(map, place) && (!regionId || cell?.regionId === regionId)
        const icon = isShown && isInside ? metroidLabelSprite(cell?.specialLabel) : null
        const marks = [isPlayer ? 'Samus' : isExplored && 'explored', icon && cell?.specialLabel].filter(Boolean)
        const hasPicture = !isPlain && Boolean(cellWidth) && isInside && !icon
        // The neighbours to the left and above are passed along, and are undefined where the map
        // lists no cell.
        const doors =
          isShown && isInside && cell
            ? cellDoors(
                map,
                cell,
                listed.get(cellKey({ col: col - 1, row })),
                listed.get(cellKey({ col, row: row - 1 })),
              )
            : []
        return (
          <MapCell
            key={cellKey(place)}
            title={[`(${col}, ${row})`, ...marks].join(' — ')}
            isPlayer={isPlayer}
            look={icon ? 'find' : isPlain && isExplored && isInside ? 'explored' : undefined}
            isHidden={!isPlain && isInside && !isShown}
            style={hasPicture ? dynamicMapCellStyle(map, place, cellWidth!) : undefined}
            doors={doors}
            pinSize={pinSize}
          >
            {icon && <PixelSprite set={metroidSprites} name={icon.sprite} shades={icon.shades} size={iconSize} />}
          </MapCell>
        )
      })}
    </MapGrid>
  )
}

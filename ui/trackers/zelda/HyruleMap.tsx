/*
 * Draws the full map of the overworld as a grid of cells, with badges for dungeons and markers for
 * what lies on each screen. `hyruleCells` turns the decoded state and the set of seen rooms into
 * cells by key, and the grid looks each of its places up there, so both sides must build their
 * keys with `cellKey`. Facts, cells and icon sizes are worked out again on each render; nothing is
 * kept in between.
 */
import type { DynamicBezelMap } from '../../../common/records'
import type { Shades } from '../kit/letterSprite'
import { cellKey, dynamicMapCellStyle, windowCells } from '../kit/map/dynamicMap'
import { FullMap } from '../kit/map/FullMap'
import { MapCell, MapGrid } from '../kit/map/MapGrid'
import { PixelSprite } from '../kit/PixelSprite'
import { type HyruleCell, hyruleCells, MARKER_KINDS } from './hyrulePlaces'
import { overworldPlace } from './zeldaMap'
import { zeldaSprites } from './zeldaSprites'
import { isPieceHeld, roomOf, type ZeldaState } from './zeldaState'
import { shades } from './zeldaTables'

interface HyruleMapProps {
  map: DynamicBezelMap
  state: ZeldaState
  seen: ReadonlySet<number>
  onClose: () => void
}

/**
 * The levels with a piece of the Triforce, which level 9 lacks. The length of the list also bounds
 * the warp badge, so a cleared level 9 gets none.
 */
const LEVELS = [1, 2, 3, 4, 5, 6, 7, 8]
const COLS = 16
const ROWS = 8
const SCREEN_RATIO = 16 / 11
const ICON_LEAST = 16
const ICON_MOST = 22
const ICON_SHARE = 0.32
const LEGEND_ICON = 16
const DUNGEON = shades('#3a2a0a', '#e8b84a')
/** On gold, which shows through its door and windows. */
const DUNGEON_CLEARED = shades('#e8b84a', '#0b0f0b')

/** All of the overworld that the player has seen, with what there is to find. */
export function HyruleMap({ map, state, seen, onClose }: HyruleMapProps) {
  const [cols, rows] = [map.gridCols || COLS, map.gridRows || ROWS]
  // Sizes of zero or less fall back to the ratio of one screen. The height of a cell is its width
  // divided by this, so a ratio of 0 or NaN would break the layout.
  const ratio = map.cellWidth > 0 && map.cellHeight > 0 ? map.cellWidth / map.cellHeight : SCREEN_RATIO
  const cells = hyruleCells(state, seen)
  // A dungeon counts as found once `hyruleCells` lists it, which can happen through its item
  // alone, without its screen being among the explored ones.
  const facts = {
    Explored: `${seen.size} / ${cols * rows}`,
    'Dungeons found': `${[...cells.values()].filter(({ dungeon }) => dungeon).length} / 9`,
    Triforce: `${LEVELS.filter((level) => isPieceHeld(state, level)).length} / 8`,
  }
  const player = overworldPlace(state)
  return (
    <FullMap title="Hyrule" facts={facts} legend={<Legend />} cols={cols} rows={rows} ratio={ratio} onClose={onClose}>
      {(cellWidth) => {
        const cellHeight = cellWidth / ratio
        // The shorter side sets the size, within 16 to 22 pixels. At 16:11, a cell 96 wide is 66
        // high: 0.32 × 66 rounds to 21. A cell 64 wide is 44 high, which gives 14 and is raised to
        // 16.
        const iconSize = Math.min(
          ICON_MOST,
          Math.max(ICON_LEAST, Math.round(ICON_SHARE * Math.min(cellWidth, cellHeight))),
        )
        return (
          <MapGrid
            label="Zelda overworld map"
            className="hyrule"
            cols={cols}
            cellWidth={cellWidth}
            cellHeight={cellHeight}
          >
            {windowCells({ col: 0, row: 0 }, cols, rows).map((place) => {
              const cell = cells.get(cellKey(place))
              // Without a known position `player?.col` is undefined and equals no column, so no
              // cell is marked.
              const isPlayer = player?.col === place.col && player.row === place.row
              const isSeen = seen.has(roomOf(place))
              // A dungeon can be known before its screen was seen, and its cell must then be shown
              // too, or its badge would sit on a hidden one.
              const isShown = isPlayer || isSeen || cell?.dungeon !== undefined
              return (
                <MapCell
                  key={cellKey(place)}
                  title={`(${place.col}, ${place.row})${isPlayer ? ' — Link' : isSeen ? ' — explored' : ''}`}
                  isPlayer={isPlayer}
                  isHidden={!isShown}
                  style={isShown ? dynamicMapCellStyle(map, place, cellWidth, cellHeight) : undefined}
                >
                  {cell && <CellContent cell={cell} iconSize={iconSize} />}
                </MapCell>
              )
            })}
          </MapGrid>
        )
      }}
    </FullMap>
  )
}

const Icon = ({ name, size, colours }: { name: string; size: number; colours?: Shades }) => (
  <PixelSprite set={zeldaSprites} name={name} size={size} shades={colours} />
)

/**
 * The `|| undefined` leaves a data attribute out when its flag is false. React would otherwise
 * write "false" as its value, and a style that only asks whether the attribute exists would still
 * match.
 */
function CellContent({ cell: { dungeon, markers }, iconSize }: { cell: HyruleCell; iconSize: number }) {
  return (
    <>
      {dungeon && (
        <span
          className="zelda-badge"
          data-cleared={dungeon.isCleared || undefined}
          title={`Dungeon ${dungeon.level}${dungeon.isCleared ? ' (cleared)' : ''}`}
        >
          <Icon name="dungeon" size={iconSize} colours={dungeon.isCleared ? DUNGEON_CLEARED : DUNGEON} />
        </span>
      )}
      {dungeon?.isCleared && dungeon.level <= LEVELS.length && (
        <span className="zelda-badge" data-warp title="Recorder warp">
          <Icon name="warp" size={iconSize} />
        </span>
      )}
      <span className="zelda-markers">
        {markers.map(({ key, sprite, title, isFound, shades: colours }) => (
          <span key={key} title={title} data-found={isFound || undefined}>
            {sprite ? (
              <Icon name={sprite} size={iconSize} colours={colours} />
            ) : (
              <b className="zelda-piece" style={{ width: iconSize, height: iconSize }} />
            )}
          </span>
        ))}
      </span>
    </>
  )
}

/**
 * The kinds come straight from `MARKER_KINDS`, in its order, so a new kind gets its entry here by
 * itself. Labels serve as keys and must differ.
 */
const Legend = () => (
  <>
    <span>
      <Icon name="dungeon" size={LEGEND_ICON} colours={DUNGEON} /> Dungeon
    </span>
    <span>
      <i className="zelda-badge" data-cleared>
        <Icon name="dungeon" size={LEGEND_ICON} colours={DUNGEON_CLEARED} />
      </i>
      Cleared
    </span>
    {Object.values(MARKER_KINDS).map(({ sprite, label, shades: colours }) => (
      <span key={label}>
        <Icon name={sprite} size={LEGEND_ICON} colours={colours} /> {label}
      </span>
    ))}
    <span>
      <i className="zelda-badge" data-warp>
        <Icon name="warp" size={LEGEND_ICON} />
      </i>
      Warp
    </span>
    <span data-missing>
      <Icon name="rupee" size={LEGEND_ICON} colours={MARKER_KINDS.shop.shades} /> Not found
    </span>
  </>
)

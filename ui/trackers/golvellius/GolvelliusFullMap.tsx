/*
 * Shows the overworld as a grid of screens, with markers on the places and a name on each region.
 * The model says which cells are explored and where the player stands; the explored cells then
 * decide which markers count as found. Names are placed last, since they look for a cell that no
 * marker occupies. A comparison of content keeps the whole map from being drawn again while the
 * game stands still.
 */
import { memo, useMemo } from 'react'
import type { DynamicBezelMap } from '../../../common/records'
import { cellKey, dynamicMapCellStyle, type MapCellPlace } from '../kit/map/dynamicMap'
import { FullMap, MAP_GAP } from '../kit/map/FullMap'
import { MapCell, MapGrid } from '../kit/map/MapGrid'
import { GolvelliusSprite } from './GolvelliusSprite'
import { buildGolvelliusMapModel } from './golvelliusMap'
import { GOLVELLIUS_MAP_LEGEND, golvelliusMarkersByCell } from './golvelliusPlaces'
import type { GolvelliusState } from './golvelliusState'
import { BIBLES_MAX, CRYSTALS_MAX, POTIONS_MAX } from './golvelliusTables'

interface GolvelliusFullMapProps {
  /**
   * Compared by identity, as are visited and progress, so a change to one of them has to arrive as
   * a new value.
   */
  map: DynamicBezelMap
  /**
   * Compared by its JSON text, so two separate objects with equal content count as the same.
   * onClose is not compared at all: an older callback may stay in use and has to keep working.
   */
  state: GolvelliusState
  /** Null in a preview. */
  visited: ReadonlySet<number> | null
  /**
   * Has an effect on the map when visited is null; otherwise the visited screens decide what is
   * uncovered.
   */
  progress: number
  onClose: () => void
}

/**
 * Stands in when the map gives no usable cell size.
 */
const SCREEN_RATIO = 1.25
const ICON = 19
const LEGEND_ICON = 16
const NAME_SIZE = 13
/**
 * The share of a cell's height that a name may take, up to NAME_SIZE. A cell 40 high gives 12, and
 * one 50 high would give 15 but stops at 13.
 */
const NAME_SHARE = 0.3

/** Each look into the memory brings a new state, also of a game that stands still. */
const hasSameContent = (one: GolvelliusFullMapProps, other: GolvelliusFullMapProps) =>
  one.map === other.map &&
  one.visited === other.visited &&
  one.progress === other.progress &&
  JSON.stringify(one.state) === JSON.stringify(other.state)

/** All of the valley that the player has walked, with what there is to find. */
export const GolvelliusFullMap = memo(function GolvelliusFullMap(props: GolvelliusFullMapProps) {
  const { map, state, visited, progress, onClose } = props
  const { screen, equipment, demons } = state
  // Depends on the screen rather than on the whole state, so new gold or life does not rebuild the
  // grid.
  const model = useMemo(
    () => buildGolvelliusMapModel({ map, screen, visited, progress }),
    [map, screen, visited, progress],
  )
  const { cols, rows, cells, labels } = model
  const ratio = map.cellWidth > 0 && map.cellHeight > 0 ? map.cellWidth / map.cellHeight : SCREEN_RATIO
  // The result has an entry for each cell with a place on it, explored or not. That is why the
  // search for a free cell below also avoids places the player has not seen yet.
  const markers = golvelliusMarkersByCell(new Set(cells.filter(({ isExplored }) => isExplored).map(cellKey)), {
    equipment,
    demons,
  })
  /** A screen of the region without markers, as near to its middle as there is one. At the edge, names would be cut. */
  const nameCellOf = ({ name, col, row }: (typeof labels)[number]): MapCellPlace => {
    const distance = (cell: MapCellPlace) => Math.hypot(cell.col - col, cell.row - row)
    // If the Meadow is made of 8-6 and 8-7, its middle lies at row 6.5, equally far from both. The
    // Aresta Pendant occupies 8-6, so the name goes to 8-7.
    const free = cells.filter(
      (cell) => cell.area === name && !markers.has(cellKey(cell)) && cell.col > 0 && cell.col < cols - 1,
    )
    // When no cell is free, the name goes to the middle itself, which can be a fraction of a cell.
    return free.toSorted((one, other) => distance(one) - distance(other))[0] ?? { col, row }
  }
  const facts = {
    Screens: `${model.explored} / ${model.total}`,
    Crystals: `${state.crystals} / ${CRYSTALS_MAX}`,
    Potions: `${state.potions} / ${POTIONS_MAX}`,
    Bibles: `${state.bibles} / ${BIBLES_MAX}`,
  }
  return (
    <FullMap
      title="Valley of Doom"
      caption={state.area || model.area}
      legend={<Legend />}
      isBeside
      facts={facts}
      cols={cols}
      rows={rows}
      ratio={ratio}
      onClose={onClose}
    >
      {(cellWidth) => {
        // Keeps the shape of the map's own cells: at 96 by 72, a width of 120 gives a height of
        // 90.
        const cellHeight = cellWidth / ratio
        return (
          <div className="golvellius-map">
            <MapGrid label="Golvellius overworld map" cols={cols} cellWidth={cellWidth} cellHeight={cellHeight}>
              {cells.map((cell) => (
                <MapCell
                  key={cellKey(cell)}
                  title={cell.area ?? ''}
                  isPlayer={cell.isPlayer}
                  // Seen until the map's picture has come.
                  look={cell.isExplored ? 'explored' : undefined}
                  style={cell.isExplored ? dynamicMapCellStyle(map, cell, cellWidth, cellHeight) : undefined}
                >
                  <span className="golvellius-markers">
                    {markers.get(cellKey(cell))?.map(({ id, sprite, palette, frame, caption, title, state: found }) => (
                      <span key={id} title={title} data-frame={frame} data-found={found}>
                        <GolvelliusSprite name={sprite} palette={palette} size={ICON} />
                        {caption}
                      </span>
                    ))}
                  </span>
                </MapCell>
              ))}
              {labels.map((label) => {
                // Both offsets count in steps of a cell plus its gap, so that names stay in line
                // with the grid at any zoom.
                const { col, row } = nameCellOf(label)
                return (
                  <b
                    key={label.name}
                    style={{
                      left: (col + 0.5) * (cellWidth + MAP_GAP),
                      // The markers of its neighbours stand at the bottom.
                      top: row * (cellHeight + MAP_GAP),
                      fontSize: Math.min(NAME_SIZE, NAME_SHARE * cellHeight),
                    }}
                  >
                    {label.name}
                  </b>
                )
              })}
            </MapGrid>
          </div>
        )
      }}
    </FullMap>
  )
}, hasSameContent)

/**
 * The last entry explains the look of a marker that is off.
 */
const Legend = () => (
  <>
    <span>
      <i className="golvellius-player" /> Kelesis
    </span>
    {GOLVELLIUS_MAP_LEGEND.map(({ text, sprite, palette }) => (
      <span key={text}>
        <GolvelliusSprite name={sprite} palette={palette} size={LEGEND_ICON} /> {text}
      </span>
    ))}
    <span data-missing>
      <GolvelliusSprite name="potion" palette="rose" size={LEGEND_ICON} /> Not found
    </span>
  </>
)

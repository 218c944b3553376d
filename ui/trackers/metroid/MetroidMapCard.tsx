/*
 * Draws the area map of the Metroid tracker: a small window around the player, a legend with two
 * buttons for the look, and on demand the whole area. A real game takes map, player and visited
 * rooms from useMetroidMap and draws both sizes with MetroidMapGrid, while a preview draws a
 * made-up path with PreviewGrid. The look is kept in one store, so the buttons here and the hints
 * in the open map change the same value.
 */
import { create } from 'zustand'
import { createJSONStorage, persist } from 'zustand/middleware'
import { GamepadButton } from '../../input/inputConfig'
import { useInputScope } from '../../input/useInputScope'
import { ActionHint } from '../../kit/hints/ActionHint'
import { cellKey, type MapCellPlace, windowCells } from '../kit/map/dynamicMap'
import { FullMap, useFullMap } from '../kit/map/FullMap'
import { MapCell, MapGrid } from '../kit/map/MapGrid'
import { MapShortcutBadge } from '../kit/map/MapShortcutBadge'
import { PixelSprite } from '../kit/PixelSprite'
import { TrackerCard } from '../kit/TrackerPanel'
import { MetroidMapGrid } from './MetroidMapGrid'
import { metroidPreviewMap, PREVIEW_MAP } from './metroidMap'
import { metroidSprites } from './metroidSprites'
import type { MetroidState } from './metroidState'
import { metroidShades } from './metroidTables'
import { metroidMapFrame, useMetroidMap } from './useMetroidMap'

interface MetroidMapCardProps {
  state: MetroidState
  /** Set in a preview, which has a map of its own. */
  previewProgress: number | null
}

/** In the open map, the shoulder buttons choose between them. */
const VIEWS = [
  { isPlain: true, label: 'Color', ...PREVIEW_MAP, action: 'tabPrev', button: GamepadButton.L1, key: 'Q' },
  { isPlain: false, label: 'Mosaic', cols: 5, rows: 6, action: 'tabNext', button: GamepadButton.R1, key: 'E' },
] as const
type MapView = (typeof VIEWS)[number]
/** Lasts until the program ends, also when a game loads the page anew. */
const useMapViewStore = create(
  persist(() => ({ isPlain: true }), {
    name: 'metroidMapView',
    storage: createJSONStorage(() => sessionStorage),
  }),
)
/**
 * Turns the stored boolean into an entry of VIEWS. It hands out the entry itself and no copy,
 * because the buttons and hints mark the chosen one by comparing with ===.
 */
const useMapView = (): MapView => VIEWS[useMapViewStore(({ isPlain }) => isPlain) ? 0 : 1]
/**
 * Stores just the boolean: what is kept goes through JSON, and an entry read back from there would
 * not be identical to the one in VIEWS.
 */
const viewChoose = ({ isPlain }: MapView) => useMapViewStore.setState({ isPlain })
/**
 * Cells to the left of or above the player. An odd count puts him in the middle, an even one just
 * before it: 5 gives 2, 6 gives 2 with 3 after him.
 */
const cellsBefore = (count: number) => Math.floor((count - 1) / 2)

/** The area around the player, and on a key all of it. */
export function MetroidMapCard({ state, previewProgress }: MetroidMapCardProps) {
  const view = useMapView()
  const { isPlain, cols, rows } = view
  const area = useMetroidMap(state, previewProgress !== null)
  const { map, player, visited } = area
  const frame = metroidMapFrame(area)
  // Without a frame or a position there is nothing to draw, so the map cannot be opened then.
  const whole = useFullMap(frame !== null && player !== null)
  const look = { player, visited, isPlain }
  const legend = ['You', ...(isPlain ? ['Item', 'Door'] : []), 'Unexplored']
  return (
    <TrackerCard title="Area map" aside={<b className="metroid-area">{state.areaName ?? 'Unknown area'}</b>}>
      <div className="tracker-map metroid-map" style={{ aspectRatio: `${cols} / ${rows}` }}>
        {previewProgress !== null ? (
          <PreviewGrid progress={previewProgress} {...view} />
        ) : !player ? (
          'Waiting for map position'
        ) : !map ? (
          'Loading area map'
        ) : (
          <MetroidMapGrid
            map={map}
            cols={cols}
            rows={rows}
            {...look}
            origin={{ col: player.col - cellsBefore(cols), row: player.row - cellsBefore(rows) }}
          />
        )}
        {whole.canOpen && <MapShortcutBadge label="Area map" />}
      </div>
      <footer className="metroid-legend">
        {legend.map((name) => (
          <span key={name} data-legend={name}>
            {name}
          </span>
        ))}
        {VIEWS.map((choice) => (
          <button
            key={choice.label}
            type="button"
            aria-pressed={choice === view}
            onClick={(event) => {
              // The blur below takes the focus off the button again, or the next Enter or Space
              // would press it once more.
              viewChoose(choice)
              event.currentTarget.blur()
            }}
          >
            {choice.label}
          </button>
        ))}
      </footer>
      {whole.isOpen && map && frame && (
        <FullMap
          caption="Area map"
          title={state.areaName ?? 'Current region'}
          cols={frame.cols}
          rows={frame.rows}
          legend={<ViewHints />}
          onClose={whole.close}
        >
          {(cellWidth) => <MetroidMapGrid map={map} {...frame} {...look} cellWidth={cellWidth} />}
        </FullMap>
      )}
    </TrackerCard>
  )
}

function ViewHints() {
  const shown = useMapView()
  // Lasts as long as the hints are on screen, which is while the map is open. The answer is true
  // just for the actions of the two views.
  useInputScope((action) => {
    const chosen = VIEWS.find((view) => view.action === action)
    if (chosen) viewChoose(chosen)
    return chosen !== undefined
  })
  return VIEWS.map((view) => (
    <ActionHint
      key={view.label}
      buttons={[view.button]}
      keyboardLabel={view.key}
      label={view.label}
      variant={view === shown ? 'select' : undefined}
      onClick={() => viewChoose(view)}
    />
  ))
}

const isAt = (place: MapCellPlace) => (other: MapCellPlace) => place.col === other.col && place.row === other.row
/**
 * Highest start of the 5 by 6 window: columns 3 to 7 end at the edge of the 8 columns, rows 3 to 8
 * at the edge of the 9 rows.
 */
const PREVIEW_MAP_ORIGIN_MAX = 3
const ROOM_SIZE = 16

function PreviewGrid({ progress, cols, rows, isPlain }: { progress: number } & (typeof VIEWS)[number]) {
  const { path, doors } = metroidPreviewMap(progress)
  const player = path.at(-1)!
  // A room is part of a shaft when the step before or after it keeps the column. At an end of the
  // path one neighbour is undefined, which matches no column. The room must be on the path, so -1
  // is not allowed.
  const isClimbed = (at: number) => [path[at - 1], path[at + 1]].some((next) => next?.col === path[at]!.col)
  // The mosaic keeps two cells before the player where the edges allow it: place 1 starts at 0,
  // place 4 at 2, place 7 at 3 and not at 5.
  const start = (place: number) => (isPlain ? 0 : Math.min(PREVIEW_MAP_ORIGIN_MAX, Math.max(0, place - 2)))
  return (
    <MapGrid label="Metroid area map" cols={cols}>
      {windowCells({ col: start(player.col), row: start(player.row) }, cols, rows).map((place) => {
        const at = path.findIndex(isAt(place))
        const isExplored = at >= 0
        return (
          <MapCell
            key={cellKey(place)}
            title={`(${place.col}, ${place.row})`}
            isPlayer={isAt(player)(place)}
            look={isPlain && isExplored ? 'explored' : undefined}
            isHidden={!isPlain && !isExplored}
            doors={doors.some(isAt(place)) ? [{ side: 'right', colour: '#38bdf8' }] : []}
            pinSize={9}
          >
            {!isPlain && isExplored && (
              <PixelSprite
                set={metroidSprites}
                name={isClimbed(at) ? 'shaft' : 'hall'}
                shades={metroidShades.room}
                size={ROOM_SIZE}
                className="metroid-room"
              />
            )}
          </MapCell>
        )
      })}
    </MapGrid>
  )
}

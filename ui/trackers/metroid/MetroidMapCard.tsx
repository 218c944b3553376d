import { useState } from 'react'
import { cellKey, type MapCellPlace, windowCells } from '../kit/map/dynamicMap'
import { FullMap, useFullMap } from '../kit/map/FullMap'
import { MapCell, MapGrid } from '../kit/map/MapGrid'
import { MapShortcutBadge } from '../kit/map/MapShortcutBadge'
import { TrackerCard } from '../kit/TrackerPanel'
import { MetroidMapGrid } from './MetroidMapGrid'
import { metroidPreviewMap, PREVIEW_MAP } from './metroidMap'
import type { MetroidState } from './metroidState'
import { metroidMapFrame, useMetroidMap } from './useMetroidMap'

interface MetroidMapCardProps {
  state: MetroidState
  /** Set in a preview, which has a map of its own. */
  previewProgress: number | null
}

const VIEWS = [
  { isPlain: true, label: 'Color', ...PREVIEW_MAP },
  { isPlain: false, label: 'Mosaic', cols: 5, rows: 6 },
]
const cellsBefore = (count: number) => Math.floor((count - 1) / 2)

/** The area around the player, and on a key all of it. */
export function MetroidMapCard({ state, previewProgress }: MetroidMapCardProps) {
  const [view, setView] = useState(VIEWS[0]!)
  const { isPlain, cols, rows } = view
  const area = useMetroidMap(state, previewProgress !== null)
  const { map, player, visited } = area
  const frame = metroidMapFrame(area)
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
        <MapShortcutBadge label="Area map" />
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
              setView(choice)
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
          onClose={whole.close}
        >
          {(cellWidth) => <MetroidMapGrid map={map} {...frame} {...look} cellWidth={cellWidth} />}
        </FullMap>
      )}
    </TrackerCard>
  )
}

const isAt = (place: MapCellPlace) => (other: MapCellPlace) => place.col === other.col && place.row === other.row
const PREVIEW_MAP_ORIGIN_MAX = 3

function PreviewGrid({ progress, cols, rows, isPlain }: { progress: number } & (typeof VIEWS)[number]) {
  const { path, doors } = metroidPreviewMap(progress)
  const player = path.at(-1)!
  const start = (place: number) => (isPlain ? 0 : Math.min(PREVIEW_MAP_ORIGIN_MAX, Math.max(0, place - 2)))
  return (
    <MapGrid label="Metroid area map" cols={cols}>
      {windowCells({ col: start(player.col), row: start(player.row) }, cols, rows).map((place) => (
        <MapCell
          key={cellKey(place)}
          title={`(${place.col}, ${place.row})`}
          isPlayer={isAt(player)(place)}
          look={path.some(isAt(place)) ? 'explored' : undefined}
          doors={doors.some(isAt(place)) ? [{ side: 'right', colour: '#38bdf8' }] : []}
          pinSize={9}
        />
      ))}
    </MapGrid>
  )
}

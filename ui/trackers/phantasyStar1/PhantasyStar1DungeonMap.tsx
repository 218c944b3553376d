/*
 * Draws the dungeon floor around the party and records each tile it stands on. The position comes
 * from the polled state, an effect adds it to the store, and the stored tiles come back through
 * useStoredTiles to be turned into cells. A preview brings its own tiles and records nothing.
 * Layout and tile lists are compared as text, so that the memoised grid is drawn again only when
 * something on it has changed.
 */
import { memo, useEffect, useMemo } from 'react'
import { useTrackerDataStore, useTrackerNumbers } from '../../webEmulator/session/TrackerDataStore'
import { TrackerCard } from '../kit/TrackerPanel'
import { PhantasyStar1MapHeading } from './PhantasyStar1MapHeading'
import { type DungeonCell, dungeonCellsGet } from './phantasyStar1Dungeon'
import { type GlyphName, glyphPath } from './phantasyStar1Glyphs'
import type { PhantasyStar1Preview } from './phantasyStar1Preview'
import type { PhantasyStar1State } from './phantasyStar1State'
import { isWall, phantasyStar1FloorName, phantasyStar1SplitHeading, type TileLook } from './phantasyStar1Tiles'

interface PhantasyStar1DungeonMapProps {
  state: PhantasyStar1State
  /** Has tiles of its own, and nothing is recorded. */
  preview: PhantasyStar1Preview | null
}

/** The floor that the party is on, as far as it was ever walked in this game file. */
export function PhantasyStar1DungeonMap({ state, preview }: PhantasyStar1DungeonMapProps) {
  const { dungeonIndex, dungeonPosition: position, dungeonDirection: direction } = state.dungeonProbe
  // Read for a preview too, though unused there, because React needs the same hooks to run on each
  // render.
  const stored = useStoredTiles(dungeonIndex)
  // A position on a wall tile isn't recorded, so it can't enter the stored map as walked.
  const isRecording = preview === null && !isWall(state.dungeonLayoutTiles[position])
  // Runs when the floor, the position or the permission to record changes, and not on each poll
  // while the party stands still.
  useEffect(() => {
    if (isRecording) useTrackerDataStore.getState().phantasyStar1AddVisitedTile(dungeonIndex, position)
  }, [isRecording, dungeonIndex, position])

  // The game is looked at several times a second, and the floor seldom differs.
  const layout = state.dungeonLayoutTiles.join()
  const { walked, pits } = preview ? { walked: preview.visitedIndices, pits: preview.pitIndices } : stored
  // Lists with the same numbers give the same text even when they are new arrays, which makes them
  // usable as dependencies below.
  const [walkedText, pitsText] = [walked.join(), pits.join()]
  // While the texts, position and direction are equal, the same cells array is returned, and this
  // lets DungeonGrid skip its render. Passing the arrays themselves as dependencies would lose
  // that whenever a poll makes new ones.
  const cells = useMemo(() => {
    // The map gives three lists in any case; the empty defaults are there for the type checker.
    const [layoutTiles = [], walkedTiles = [], pitTiles = []] = [layout, walkedText, pitsText].map(numbersRead)
    return dungeonCellsGet({ layout: layoutTiles, position, direction, walked: walkedTiles, pits: pitTiles })
  }, [layout, position, direction, walkedText, pitsText])
  return (
    <TrackerCard className="phantasy-dungeon">
      <PhantasyStar1MapHeading
        heading={phantasyStar1SplitHeading(preview?.floorLabel ?? phantasyStar1FloorName(dungeonIndex))}
      />
      <div>
        <DungeonGrid cells={cells} />
        <ul>
          {LEGEND.map(({ look, glyph, label }) => (
            <li key={look}>
              <span data-look={look}>
                <Glyph name={glyph} isDark={look === 'door' || look === 'exit'} />
              </span>
              {label}
            </li>
          ))}
        </ul>
      </div>
    </TrackerCard>
  )
}

/**
 * Undoes join(). Empty text needs its own case: ''.split(',') gives [''], which Number turns into
 * 0, and tile 0 would then count as walked.
 */
const numbersRead = (text: string) => (text ? text.split(',').map(Number) : [])

/** What was walked on this floor in this game file, and which pits were found. */
function useStoredTiles(dungeonIndex: number) {
  // The store keeps the lists by floor under text keys, hence the conversion.
  const floor = String(dungeonIndex)
  return {
    walked: useTrackerNumbers('phantasyStar1', 'automapVisitedByDungeonIndex', floor),
    pits: useTrackerNumbers('phantasyStar1', 'automapPitTilesByDungeonIndex', floor),
  }
}

const LEGEND: readonly { look: TileLook; glyph: GlyphName; label: string }[] = [
  { look: 'up', glyph: 'up', label: 'Stairs Up' },
  { look: 'down', glyph: 'dn', label: 'Stairs Down' },
  { look: 'door', glyph: 'dor', label: 'Door' },
  { look: 'key', glyph: 'key', label: 'Door (Key)' },
  { look: 'magic', glyph: 'mag', label: 'Door (Magic)' },
  { look: 'item', glyph: 'itm', label: 'Item' },
  { look: 'exit', glyph: 'ext', label: 'Exit' },
  { look: 'pit', glyph: 'pit', label: 'Pit' },
]

/**
 * Does its work only because `cells` keeps its identity between polls. An attribute given as
 * undefined is left out of the page, whereas false would be written as data-current="false" and
 * still match a selector for the bare attribute.
 */
const DungeonGrid = memo(({ cells }: { cells: readonly DungeonCell[] }) => (
  // biome-ignore lint/a11y/useSemanticElements: these are no fields of a form.
  <div role="group" aria-label="Dungeon tile grid" className="phantasy-floor">
    {cells.map(({ tile, look, glyph, isGlyphDark, isCurrent, branchAngle, title, label }) => (
      // biome-ignore lint/a11y/useAriaPropsSupportedByRole: every cell with a label has a role.
      <div
        key={tile}
        title={title}
        role={label && 'img'}
        aria-label={label}
        data-look={look}
        data-current={isCurrent || undefined}
      >
        {glyph && <Glyph name={glyph} isDark={isGlyphDark} />}
        {branchAngle !== undefined && (
          <svg viewBox="0 0 7 7" aria-hidden="true">
            <path
              className="phantasy-branch"
              d="M2.5 1.5 4.5 3.5 2.5 5.5"
              transform={`rotate(${branchAngle} 3.5 3.5)`}
            />
          </svg>
        )}
      </div>
    ))}
  </div>
))

/**
 * Hidden from screen readers, as the cell or the legend's text carries the meaning.
 */
const Glyph = ({ name, isDark }: { name: GlyphName; isDark: boolean }) => (
  <svg viewBox="0 0 7 7" shapeRendering="crispEdges" aria-hidden="true" data-dark={isDark || undefined}>
    <path d={glyphPath(name)} />
  </svg>
)

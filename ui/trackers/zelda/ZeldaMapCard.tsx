/*
 * Shows the small map of the region that the player is in and records each room he enters. The
 * current room goes into the tracker's store through an effect, the stored rooms come back through
 * `useStoredRooms`, and `zeldaMapCells` joins them with the live state into the cells that are
 * drawn. The rooms of the overworld are read as well, even inside a level, because the full map
 * that opens from this card shows Hyrule.
 */
import { useEffect, useMemo } from 'react'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useTrackerDataStore, useTrackerNumbers } from '../../webEmulator/session/TrackerDataStore'
import { useFullMap } from '../kit/map/FullMap'
import { MapShortcutBadge } from '../kit/map/MapShortcutBadge'
import { useDynamicBezelMap } from '../kit/map/useDynamicBezelMap'
import { PixelSprite } from '../kit/PixelSprite'
import { TrackerCard } from '../kit/TrackerPanel'
import { HyruleMap } from './HyruleMap'
import { overworldRegionOf, overworldSeen, zeldaMapCells } from './zeldaMap'
import { zeldaSprites } from './zeldaSprites'
import { hasLevelCompass, hasLevelMap, type ZeldaState, zeldaCurrentRoom } from './zeldaState'
import { shades } from './zeldaTables'

interface ZeldaMapCardProps {
  state: ZeldaState
  /** Stores nothing, and asks the service for nothing. */
  isPreview: boolean
}

/**
 * Takes the place of the stored rooms in a preview, so that those of a real game do not show up in
 * it.
 */
const NO_ROOMS: readonly number[] = []
const INDICATOR_SIZE = 16

/** The rooms that were visited in this game file, on the map with that name. */
const useStoredRooms = (regionKey: string) => useTrackerNumbers('zelda1', 'visitedRoomIndicesByRegion', regionKey)

/** The overworld, or the level that the player is in. A key opens all of Hyrule. */
export function ZeldaMapCard({ state, isPreview }: ZeldaMapCardProps) {
  const { level, regionKey } = state
  const isOverworld = level === 0
  // Null keeps the effect below from storing anything: in a preview, and also where the position
  // is no room of the region.
  const room = isPreview ? null : zeldaCurrentRoom(state)
  // Runs when the region or the room changes, not on each new state. The test is against null
  // because a plain truth test would drop room 0.
  useEffect(() => {
    if (regionKey && room !== null) useTrackerDataStore.getState().zelda1AddVisitedRoom(regionKey, room)
  }, [regionKey, room])
  const overworld = overworldRegionOf(state)
  // Both hooks run on each render, as React needs the same hooks in the same order, whether or not
  // the player is in a level.
  const [stored, storedOverworld] = [useStoredRooms(regionKey ?? overworld), useStoredRooms(overworld)]
  const { cols, cells } = useMemo(() => zeldaMapCells(state, isPreview ? NO_ROOMS : stored), [state, isPreview, stored])

  const gameId = useGameDetailsStore(({ game }) => game?.id)
  // The region is the overworld even inside a level, since `HyruleMap` draws nothing else.
  const { map } = useDynamicBezelMap({ gameId, regionKey: overworld, enabled: !isPreview })
  const whole = useFullMap(map !== null)

  const aside = (
    <span className="zelda-map-head">
      {!isOverworld && (
        <>
          <Indicator name="Map" sprite="dmap" isHeld={hasLevelMap(state)} />
          <Indicator name="Compass" sprite="compass" isHeld={hasLevelCompass(state)} />
        </>
      )}
      <b>{isOverworld ? 'Hyrule' : `Level-${level}`}</b>
      {whole.canOpen && <MapShortcutBadge inline label={isOverworld ? 'Overworld map' : 'Dungeon map'} />}
    </span>
  )
  // An entrance wins over the explored look where both hold. Without a position there are no
  // cells, and the label says that the map is waiting for one.
  return (
    <TrackerCard title={isOverworld ? 'Overworld' : 'Dungeon'} aside={aside}>
      <div
        className="zelda-map"
        data-dungeon={!isOverworld || undefined}
        role="img"
        aria-label={cells.length ? 'Map' : 'Waiting for map position'}
        style={{ gridTemplateColumns: `repeat(${cols}, minmax(0, 1fr))` }}
      >
        {cells.map((cell) => (
          <i
            key={cell.key}
            data-look={cell.isEntrance ? 'entrance' : cell.isExplored ? 'explored' : cell.isKnown ? 'known' : undefined}
            data-player={cell.isPlayer || undefined}
            data-target={cell.isTarget || undefined}
          >
            {cell.right && <b data-way="right" data-dim={cell.right === 'dim' || undefined} />}
            {cell.down && <b data-way="down" data-dim={cell.down === 'dim' || undefined} />}
          </i>
        ))}
      </div>
      {whole.isOpen && map && (
        <HyruleMap map={map} state={state} seen={overworldSeen(state, storedOverworld)} onClose={whole.close} />
      )}
    </TrackerCard>
  )
}

/**
 * The keys are also the type of the sprites that `Indicator` accepts, so another indicator needs
 * its colours here first.
 */
const INDICATOR_SHADES = {
  dmap: shades('#c84c0c', '#fc9838', '#d82800'),
  compass: shades('#8c1c00', '#d82800'),
}

interface IndicatorProps {
  name: string
  sprite: keyof typeof INDICATOR_SHADES
  isHeld: boolean
}

const Indicator = ({ name, sprite, isHeld }: IndicatorProps) => (
  <span className="zelda-indicator" title={isHeld ? name : `${name} (not found)`} data-held={isHeld || undefined}>
    <PixelSprite set={zeldaSprites} name={sprite} size={INDICATOR_SIZE} shades={INDICATOR_SHADES[sprite]} />
  </span>
)

import { useEffect, useMemo } from 'react'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useTrackerDataStore, useTrackerNumbers } from '../../webEmulator/session/TrackerDataStore'
import { mapViewportBounds, resolveMapRegionId, roomIndexOf } from '../kit/map/dynamicMap'
import { useDynamicBezelMap } from '../kit/map/useDynamicBezelMap'
import { metroidRoomCell } from './metroidMap'
import type { MetroidState } from './metroidState'
import { areaKeyOf, METROID_AREAS } from './metroidTables'

/** The area's map, and where the player has been in it. A preview asks the service for nothing and stores nothing. */
export function useMetroidMap(state: MetroidState | null, isPreview: boolean) {
  const areaKey = areaKeyOf(state?.areaId ?? null)
  const regionKey = areaKey === null ? null : (METROID_AREAS[areaKey]?.regionKey ?? null)
  const gameId = useGameDetailsStore(({ game }) => game?.id)
  const { map } = useDynamicBezelMap({ gameId, regionKey, enabled: !isPreview && state !== null })

  const player = state && !isPreview ? metroidRoomCell(state) : null
  const room = player && roomIndexOf(player)
  useEffect(() => {
    if (areaKey !== null && room !== null) useTrackerDataStore.getState().metroidAddVisitedRoom(areaKey, room)
  }, [areaKey, room])
  const stored = useTrackerNumbers('metroid', 'visitedRoomIndicesByAreaId', String(areaKey))
  const visited = useMemo(() => new Set(stored), [stored])
  return { map, player, visited, regionKey }
}

/** Which part of the map the whole window shows: the region, with one more cell on every side. */
export function metroidMapFrame({ map, regionKey, player }: ReturnType<typeof useMetroidMap>) {
  if (!map) return null
  const bounds = mapViewportBounds(map, regionKey, player)
  return {
    regionId: resolveMapRegionId(map, regionKey, player),
    origin: bounds ? { col: bounds.minCol - 1, row: bounds.minRow - 1 } : { col: 0, row: 0 },
    cols: bounds ? bounds.maxCol - bounds.minCol + 3 : map.gridCols,
    rows: bounds ? bounds.maxRow - bounds.minRow + 3 : map.gridRows,
  }
}

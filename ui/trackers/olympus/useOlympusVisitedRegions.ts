import { useEffect, useMemo, useState } from 'react'
import { useTrackerDataStore, useTrackerNumbers } from '../../webEmulator/session/TrackerDataStore'

const NO_REGIONS: readonly number[] = []

/**
 * The regions that were visited in this game file. `regionId` is where the player is now, and `previewIds` replaces the
 * list in a preview, which stores nothing.
 */
export function useOlympusVisitedRegions(
  regionId: number | null,
  previewIds: readonly number[] | null,
): ReadonlySet<number> {
  const stored = useTrackerNumbers('battleOfOlympus', 'visitedRegionIds')
  // For a game whose file is unknown to the store.
  const [seenHere, setSeenHere] = useState(NO_REGIONS)
  useEffect(() => {
    if (regionId === null) return
    useTrackerDataStore.getState().olympusAddVisitedRegion(regionId)
    setSeenHere((seen) => (seen.includes(regionId) ? seen : [...seen, regionId]))
  }, [regionId])
  return useMemo(() => new Set(previewIds ?? [...stored, ...seenHere]), [previewIds, stored, seenHere])
}

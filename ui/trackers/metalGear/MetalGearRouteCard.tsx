/*
 * Shows the player's place and his stage on the route, and holds whether the full map is open.
 * Progress picks the stage here and goes on to the map with the cards; the automap and the room
 * pass through untouched in `recorded`.
 */
import type { Automap } from '../automap/useAutomap'
import { useFullMap } from '../kit/map/FullMap'
import { MapShortcutBadge } from '../kit/map/MapShortcutBadge'
import { TrackerCard, TrackerRoute } from '../kit/TrackerPanel'
import { METAL_GEAR_ROUTE, type MetalGearPlace } from './metalGearRooms'
import { OuterHeavenMap } from './OuterHeavenMap'

interface MetalGearRouteCardProps {
  place: MetalGearPlace
  progress: number
  /** The key cards that the player has. */
  cards: readonly number[]
  automap: Automap | null
  room: number | null
}

/** How far into Outer Heaven the player is. A key opens the plan of it. */
export function MetalGearRouteCard({ place: { name, floor }, progress, cards, ...recorded }: MetalGearRouteCardProps) {
  const map = useFullMap(true)
  // The last stage begun wins, so the route has to be in ascending order of `from`. Before the
  // first one this is -1.
  const current = METAL_GEAR_ROUTE.findLastIndex(({ from }) => from <= progress)
  const aside = (
    <span className="metal-gear-place">
      <b>{name}</b>
      {floor && ` · ${floor}`} <MapShortcutBadge inline label="Map of Outer Heaven" />
    </span>
  )
  return (
    <TrackerCard title="Outer Heaven" aside={aside}>
      <TrackerRoute stages={METAL_GEAR_ROUTE} current={current} />
      {map.isOpen && <OuterHeavenMap progress={progress} cards={cards} onClose={map.close} {...recorded} />}
    </TrackerCard>
  )
}

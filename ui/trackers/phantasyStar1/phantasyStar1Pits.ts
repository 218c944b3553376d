// Finds the pits of a dungeon: the party is a floor lower from one look to the next, and no stairs were near.
import { useTrackerDataStore } from '../../webEmulator/session/TrackerDataStore'
import type { PhantasyStar1State } from './phantasyStar1State'
import { isDoor, isExit, isStairs, isWall, LAYOUT_LENGTH, tileNeighbours } from './phantasyStar1Tiles'

const WALKING_IN_DUNGEON = 11
/** How many tiles the party can walk at most between two reads of the memory. */
const STEPS_MAX = 4

interface Sample {
  dungeonIndex: number
  tile: number
  layout: readonly number[]
}

export function pitDetectorCreate() {
  let last: Sample | null = null

  return function phantasyStar1DetectPit(state: PhantasyStar1State) {
    const { gameMode, dungeonLayoutTiles: layout } = state
    const { dungeonIndex, dungeonPosition: tile } = state.dungeonProbe
    if (gameMode !== WALKING_IN_DUNGEON) {
      last = null
      return
    }
    if (last && dungeonIndex < last.dungeonIndex && !isWayNear(last))
      useTrackerDataStore.getState().phantasyStar1AddPitTile(last.dungeonIndex, last.tile)
    last = { dungeonIndex, tile, layout }
  }
}

const isWay = (tile: number | undefined) => isStairs(tile) || isDoor(tile) || isExit(tile)

/** Whether the party can have reached another floor on foot. */
function isWayNear({ tile: start, layout }: Sample): boolean {
  if (layout.length !== LAYOUT_LENGTH || isWay(layout[start])) return true
  const seen = new Set([start])
  let reached = [start]
  for (let step = 1; step <= STEPS_MAX; step++) {
    reached = reached.flatMap(tileNeighbours).filter((tile) => !seen.has(tile) && !isWall(layout[tile]))
    if (reached.some((tile) => isWay(layout[tile]))) return true
    for (const tile of reached) seen.add(tile)
  }
  return false
}

import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { stateLoadWatchCreate } from '../../webEmulator/memory/stateLoadWatch'
import { frameCountGet } from '../../webEmulator/runtime/challengeRuntimeBridge'
import { pitDetectorCreate } from './phantasyStar1Pits'
import { planetResolverCreate } from './phantasyStar1Planets'
import { type PhantasyStar1State, phantasyStar1Decode } from './phantasyStar1State'

export interface FollowedState extends PhantasyStar1State {
  /** Null when it cannot be told. */
  planet: number | null
  /** Another one after a save state was loaded: what was before does not belong to it. */
  run: number
}

/** With more frames than this between two reads, as in fast forward, the party can have walked to any stairs. */
const FRAMES_MAX = 60

/** Looks into the game with what is known from the last looks: where the party has come from. */
export function gameFollowerCreate() {
  const isStateLoaded = stateLoadWatchCreate()
  let followed: MemoryEmulator | null = null
  let frames = 0
  let [run, pitDetect, planetResolve] = [0, pitDetectorCreate(), planetResolverCreate()]

  return (emulator: MemoryEmulator): FollowedState | null => {
    const isOther = isStateLoaded(emulator) || emulator !== followed
    if (isOther) [run, pitDetect, planetResolve] = [run + 1, pitDetectorCreate(), planetResolverCreate()]
    followed = emulator
    const framesBefore = frames
    frames = frameCountGet(emulator) ?? 0
    if (frames - framesBefore > FRAMES_MAX) pitDetect = pitDetectorCreate()
    const state = phantasyStar1Decode(emulator)
    if (!state) return null
    pitDetect(state)
    return { ...state, planet: planetResolve(state.mapGroup, state.locationId), run }
  }
}

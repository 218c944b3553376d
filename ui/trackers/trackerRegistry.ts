import { type ComponentType, type LazyExoticComponent, lazy } from 'react'
import type { RomPatchProfile } from '../webEmulator/runtime/romPatching'
import { BEZEL_DESIGN_WIDTH } from './BezelFit'
import type { TrackerViewProps } from './kit/TrackerViewProps'
import { phantasyStar1RomPatchProfile } from './phantasyStar1/phantasyStar1Patches'

export interface TrackerRegistration {
  /** Made with React's `lazy(() => import(…))`: maps and pictures are loaded only when their game runs. */
  component: LazyExoticComponent<ComponentType<TrackerViewProps>>
  /** Unless this is false, there is no tracker on a core whose memory cannot be looked into. */
  requiresDirectMemory?: boolean
  /** The least time between two looks into the memory. */
  pollMs: number
  /** The narrowest column that its view is laid out for. */
  minWidth: number
  /** Patches the game's ROM. The launch needs it before the view is loaded, so it is imported directly. */
  romPatchProfile?: RomPatchProfile
}

const tracker = (pollMs: number, load: () => Promise<ComponentType<TrackerViewProps>>): TrackerRegistration => ({
  component: lazy(async () => ({ default: await load() })),
  requiresDirectMemory: true,
  pollMs,
  minWidth: BEZEL_DESIGN_WIDTH,
})

/** The games that are followed while they are played, by their RetroAchievements id. */
export const trackerRegistry: Partial<Record<number, TrackerRegistration>> = {
  1454: tracker(250, async () => (await import('./zelda/ZeldaTracker')).ZeldaTracker),
  1461: tracker(100, async () => (await import('./castlevania2/Cv2Tracker')).Cv2Tracker),
  1486: tracker(100, async () => (await import('./metalGear/MetalGearTracker')).MetalGearTracker),
  1487: tracker(250, async () => (await import('./metroid/MetroidTracker')).MetroidTracker),
  1498: tracker(100, async () => (await import('./rygar/RygarTracker')).RygarTracker),
  1571: tracker(100, async () => (await import('./olympus/OlympusTracker')).OlympusTracker),
  9999: {
    ...tracker(250, async () => (await import('./phantasyStar1/PhantasyStar1Tracker')).PhantasyStar1Tracker),
    romPatchProfile: phantasyStar1RomPatchProfile,
  },
  10001: tracker(250, async () => (await import('./golvellius/GolvelliusTracker')).GolvelliusTracker),
  13233: tracker(100, async () => (await import('./spellCaster/SpellCasterTracker')).SpellCasterTracker),
}

export const getTrackerRegistration = (raGameId: number): TrackerRegistration | null =>
  (Object.hasOwn(trackerRegistry, raGameId) && trackerRegistry[raGameId]) || null

/** In the order of their ids. */
export const listTrackerRegistrations = (): { raGameId: number; registration: TrackerRegistration }[] =>
  Object.entries(trackerRegistry).map(([id, registration]) => ({ raGameId: Number(id), registration: registration! }))

/** By RetroAchievements id. */
export const trackerRomPatchProfilesGet = (): Record<number, RomPatchProfile> =>
  Object.fromEntries(
    listTrackerRegistrations().flatMap(({ raGameId, registration: { romPatchProfile } }) =>
      romPatchProfile ? [[raGameId, romPatchProfile]] : [],
    ),
  )

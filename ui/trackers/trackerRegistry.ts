import type { ComponentType, LazyExoticComponent } from 'react'
import type { Corvane } from '../webEmulator/runtime/Corvane'

export interface TrackerViewProps {
  /** Null before the game runs. */
  emulator: Corvane | null
  pollMs: number
  /** For when the tracker has nothing to tell: the picture beside the game, and the game's logo. */
  bezelImageUrl: string | null
  logoThumbUrl: string | null
}

export interface TrackerRegistration {
  /** Made with React's `lazy(() => import(…))`: maps and pictures are loaded only when their game runs. */
  component: LazyExoticComponent<ComponentType<TrackerViewProps>>
  /** Unless this is false, there is no tracker on a core whose memory cannot be looked into. */
  requiresDirectMemory?: boolean
  /** The least time between two looks into the memory. */
  pollMs: number
  /** The narrowest column that its view is laid out for. */
  minWidth: number
}

/** The games that are followed while they are played, by their RetroAchievements id. */
export const trackerRegistry: Partial<Record<number, TrackerRegistration>> = {}

export const getTrackerRegistration = (raGameId: number): TrackerRegistration | null =>
  (Object.hasOwn(trackerRegistry, raGameId) && trackerRegistry[raGameId]) || null

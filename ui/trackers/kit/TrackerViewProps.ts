import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'

/** What the preview page sets, by tracker. */
export type BezelExtensions = Readonly<Record<string, Readonly<Record<string, unknown>> | undefined>>

export interface TrackerViewProps {
  /** Null before the game runs, and in previews. */
  emulator?: MemoryEmulator | null
  pollMs?: number
  /** For when the tracker has nothing to tell: the picture beside the game, and the game's logo. */
  bezelImageUrl?: string | null
  /** Left out, the current game's own is shown. */
  logoThumbUrl?: string | null
  /** Draws a made-up state, and reads no memory. */
  bezelTestMode?: boolean
  autoPoll?: boolean
  bezelExtensions?: BezelExtensions
}

const PROGRESS_DEFAULT = 50

/** How far through the game the preview of a tracker is. */
export function previewProgress(
  { bezelExtensions }: TrackerViewProps,
  trackerKey: string,
  initial = PROGRESS_DEFAULT,
): number {
  const progress = bezelExtensions?.[trackerKey]?.progressPreview
  return typeof progress === 'number' ? progress : initial
}

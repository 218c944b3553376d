import type { Track } from '../../../common/records'

/** The window looks different while a track of this album plays. */
export const isHalloweenTrack = (track: Track | null | undefined): boolean =>
  track?.album?.title?.trim().toLowerCase() === 'event-halloween'

/*
 * Turns a playlist's record into the short texts on its card, with a fallback where the record has
 * no data.
 */
import { countText } from '../../../common/countText'
import type { Playlist } from '../../../common/records'
import { formatPlayTime } from '../../kit/format/formatters'
import { nowPlayingLabel } from './radioStations'

/**
 * The label is null when nothing is on air, and the invitation takes its place.
 */
export const radioNowPlayingText = ({ nowPlaying }: Playlist): string =>
  nowPlayingLabel(nowPlaying) ?? 'Tap play to start this station'

export const radioTrackCountText = ({ trackCount }: Playlist): string => countText(trackCount ?? 0, 'track')

/** "1h 20m · 14 tracks" */
export const radioLengthText = (playlist: Playlist): string =>
  `${formatPlayTime(playlist.duration)} · ${radioTrackCountText(playlist)}`

/** "03 / 12", for the third of twelve tracks. */
export function radioPositionText({ nowPlaying, trackCount }: Playlist): string | null {
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  // The index counts from zero, so 2 becomes "03". Without a broadcast, or with a track count of 0
  // or none, there is no position.
  return nowPlaying && trackCount ? `${twoDigits(nowPlaying.trackIndex + 1)} / ${twoDigits(trackCount)}` : null
}

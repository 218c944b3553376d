import type { Playlist } from '../../../common/records'
import './radio.css'

/** Nothing for a station that is off air. */
export const OnAirChip = ({ playlist }: { playlist: Playlist }) =>
  playlist.nowPlaying && (
    <span className="radio-on-air">
      <i aria-hidden /> On Air
    </span>
  )

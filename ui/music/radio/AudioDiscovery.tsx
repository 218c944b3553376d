import { Music, X } from 'lucide-react'
import type { Playlist } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { uiLogAdd } from '../../state/log/uiLog'
import { usePlaylist } from '../player/PlaylistProvider'
import { liveStations } from './discoverMusicStations'
import { RadioRowSkeleton } from './RadioGridLayout'
import { RadioStationCards } from './RadioStationCards'
import { useRadioStations } from './RadioStationsStore'
import { useRadioStationStart } from './radioStationStart'
import { radioPlayTarget } from './radioStations'
import './radio.css'

const LOG_TAG = '[AudioDiscovery]'
const PLACEHOLDERS = Array.from({ length: 6 }, (_, at) => at)

/** The service's live stations in a drawer over the library. It opens with the player's `discoveryControlsToggle`. */
export function AudioDiscovery() {
  const isVisible = usePlaylist((player) => player.discoveryControlsIsVisible)
  const hide = usePlaylist((player) => player.discoveryControlsHide)
  return (
    <aside
      className="radio-drawer"
      aria-label="Discover Music"
      data-visible={isVisible || undefined}
      inert={!isVisible}
    >
      <header className="mb-4 flex items-center gap-2.5">
        <Music size={18} aria-hidden />
        <h2 className="flex-1 font-semibold text-bright text-lg">Discover Music</h2>
        <IconButton label="Close discovery" onClick={hide}>
          <X aria-hidden />
        </IconButton>
      </header>
      {isVisible && <DrawerStations />}
    </aside>
  )
}

function DrawerStations() {
  const { systemRadios, loadError, hasLoadedOnce } = useRadioStations()
  const [startingId, start] = useRadioStationStart(LOG_TAG)
  const stations = liveStations({ systemRadios })
  const stationPress = (playlist: Playlist) => {
    if (radioPlayTarget(playlist).mode === 'station') start(playlist)
    else uiLogAdd('error', `${LOG_TAG} playlist ${playlist.id} is not a live station`)
  }
  if (!hasLoadedOnce && loadError === null)
    return (
      <div className="radio-drawer-list">
        {PLACEHOLDERS.map((at) => (
          <RadioRowSkeleton key={at} useTunerDial />
        ))}
      </div>
    )
  if (loadError !== null) return <p>Could not load radio playlists. Tap again to retry.</p>
  if (stations.length === 0) return <p>No radio playlists available.</p>
  return (
    <div className="radio-drawer-list">
      <RadioStationCards stations={stations} startingId={startingId} onPress={stationPress} />
    </div>
  )
}

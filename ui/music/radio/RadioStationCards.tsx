import type { Id, Playlist } from '../../../common/records'
import { RADIO_CARDS_USE_TUNER_DIAL } from './RadioGridLayout'
import { RadioStationCard } from './RadioStationCard'
import { radioStationSystemCode } from './radioStations'

interface RadioStationCardsProps {
  stations: Playlist[]
  /** Of the station that is being started; the others wait for it. */
  startingId: Id | null
  onPress: (playlist: Playlist) => void
  fill?: boolean
}

export const RadioStationCards = ({ stations, startingId, onPress, fill }: RadioStationCardsProps) =>
  stations.map((playlist) => (
    <RadioStationCard
      key={playlist.id}
      playlist={playlist}
      systemCode={radioStationSystemCode(playlist) ?? 'NES'}
      useTunerDial={RADIO_CARDS_USE_TUNER_DIAL}
      fill={fill}
      busy={startingId === playlist.id}
      disabled={startingId !== null}
      onClick={() => onPress(playlist)}
    />
  ))

/*
 * Shows a player's saved playlists as radio stations below a strip with their number, tracks and
 * total length. The totals are added up here from the playlists, and one without a track count or
 * duration adds 0. Pressing a card starts its station through the shared radio hook.
 */
import type { Playlist } from '../../../../common/records'
import { formatNumber, formatPlayTime } from '../../../kit/format/formatters'
import { RadioStationCards } from '../../../music/radio/RadioStationCards'
import { useRadioStationStart } from '../../../music/radio/radioStationStart'
import { ProfileEmptyNote, ProfileSection, ProfileStatStrip } from '../ProfileSection'

import { sumOf } from './sumOf'

export function PlaylistsTab({ playlists }: { playlists: Playlist[] }) {
  // The hook gives the id of the station being started and the function that starts one; the cards
  // need both.
  const [startingId, start] = useRadioStationStart('[UserProfile]')
  // A playlist is on air when its nowPlaying is set; with none the strip says so in words.
  const onAirCount = playlists.filter(({ nowPlaying }) => nowPlaying).length
  return (
    <>
      <ProfileStatStrip
        items={[
          { label: 'Playlists', value: playlists.length, sub: onAirCount ? `${onAirCount} on air` : 'None on air' },
          {
            label: 'Tracks',
            value: formatNumber(sumOf(playlists, ({ trackCount }) => trackCount)),
            sub: 'Across saved playlists',
          },
          {
            label: 'Listening time',
            value: formatPlayTime(sumOf(playlists, ({ duration }) => duration)),
            sub: 'Playlist duration',
          },
        ]}
      />
      <ProfileSection title="Playlists" note="Sorted by recently played">
        {playlists.length === 0 && <ProfileEmptyNote>No saved playlists yet.</ProfileEmptyNote>}
        <div className="profile-playlists">
          <RadioStationCards stations={playlists} startingId={startingId} onPress={start} />
        </div>
      </ProfileSection>
    </>
  )
}

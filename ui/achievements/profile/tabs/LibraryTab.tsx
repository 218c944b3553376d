/*
 * Shows a player's play figures above his recently played games and his favorites. The figures
 * come ready from the library and progression records and are not counted from the lists below.
 */
import { countText } from '../../../../common/countText'
import type { UserProfile } from '../../../../common/records'
import { formatNumber } from '../../../kit/format/formatters'
import { ProfileStatStrip } from '../ProfileSection'
import { ProfileFavorites, ProfileRecentlyPlayed } from '../profileGames'
import { playTimeMinutesText } from '../profileTexts'

export function LibraryTab({ profile }: { profile: UserProfile }) {
  // The small lines mix both records: 135 minutes played reads "2h 15m logged" under the games,
  // and the count of RA trophies stands under the favorites.
  const { library, progression } = profile
  return (
    <>
      <ProfileStatStrip
        items={[
          {
            label: 'Games played',
            value: library.gamesPlayed,
            sub: `${playTimeMinutesText(library.minutesPlayed)} logged`,
          },
          {
            label: 'Favorites',
            value: library.favoritesCount,
            sub: countText(progression.achievementsCountRa, 'RA trophy', 'RA trophies'),
          },
          {
            label: 'Vantor unlocks',
            value: progression.achievementsCountVantor,
            sub: `${formatNumber(progression.achievementsCount)} total with RA`,
          },
        ]}
      />
      <ProfileRecentlyPlayed title="Recently played" profile={profile} isPaged />
      <ProfileFavorites profile={profile} />
    </>
  )
}

/*
 * Sums up a player's collections in a strip of three figures and hands the collections on to be
 * listed below. Two figures are worked out from the list itself, while the number of favorites is
 * taken from the library record.
 */
import type { UserProfile } from '../../../../common/records'
import { formatNumber } from '../../../kit/format/formatters'
import { ProfileStatStrip } from '../ProfileSection'
import { ProfileCollections } from '../profileGames'

import { sumOf } from './sumOf'

export function CollectionsTab({ profile: { user, collections, library } }: { profile: UserProfile }) {
  // With 2 of 5 collections of kind CUSTOM the line reads "2 custom"; with none it speaks of
  // system lists.
  const customCount = collections.filter(({ kind }) => kind === 'CUSTOM').length
  return (
    <>
      <ProfileStatStrip
        items={[
          {
            label: 'Collections',
            value: collections.length,
            sub: customCount ? `${customCount} custom` : 'System lists included',
          },
          {
            label: 'Games saved',
            value: formatNumber(sumOf(collections, ({ numItems }) => numItems)),
            sub: 'Across all collections',
          },
          { label: 'Favorites', value: library.favoritesCount, sub: 'Pinned games' },
        ]}
      />
      <ProfileCollections userId={user.id} collections={collections} />
    </>
  )
}

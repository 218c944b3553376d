/*
 * Gives the first three players of the leaderboard a tagline, favorites and recently played games.
 * Each profile belongs to the player at the same position in otherPlayers, so the order of both
 * lists matters. The accounts and their favorites collections must exist already. The games chosen
 * as favorites are also the ones from which the recent games are taken.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { userGameEnsure } from '../endpoints/userGames'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { chance } from './seedGames'
import { otherPlayers } from './seedPlayers'

const HOUR_MS = 3_600_000
const RECENT_GAMES = 9

/** What the best players like to show; the first system has the most favorites. */
const profiles: { tagline: string; systems: [SystemCodeType, games: number][] }[] = [
  {
    tagline: 'Sleeps when the credits have rolled.',
    systems: [
      ['SNES', 4],
      ['PS1', 3],
      ['GENESIS', 3],
      ['GBA', 2],
      ['N64', 2],
      ['NES', 1],
    ],
  },
  {
    tagline: 'Still has the change machine in the hall.',
    systems: [
      ['MAME', 5],
      ['GENESIS', 3],
      ['NES', 3],
      ['SNES', 2],
      ['SATURN', 1],
      ['DREAMCAST', 1],
    ],
  },
  {
    tagline: 'Eight by eight is plenty.',
    systems: [
      ['NES', 5],
      ['GB', 3],
      ['GBC', 3],
      ['SMS', 2],
      ['GG', 1],
      ['SNES', 1],
    ],
  },
]

/** The first three of the leaderboard have games to look at; the others have only their achievements. */
export function profilesSeed(store: Store, now: Date) {
  for (const [playerIndex, { tagline, systems }] of profiles.entries()) {
    const { id: accountId, name } = otherPlayers[playerIndex]!
    const account = store.get('account', accountId)
    const favorites = store.first('collection', { accountId, kind: 'FAVORITES' })
    // A player without an account or a favorites collection is skipped, and the others still get
    // their profiles.
    if (!account || !favorites) continue
    store.change('account', account, { tagline })
    // The name is part of the draw, so each player has a different taste, yet keeps it from one
    // call to the next.
    const rank = ({ id }: { id: string }) => chance(id, name)
    // Only games that some collection names are considered. Each profile adds up to 15 games, or
    // fewer if a system runs short.
    const games = systems.flatMap(([systemCode, count]) =>
      store
        .find('game', { systemCode, releaseType: 'RELEASED', isAdult: false })
        .filter((game) => game.collections.length)
        .sort((a, b) => rank(a) - rank(b))
        .slice(0, count),
    )
    for (const { id: gameId } of games)
      store.put('collectionGame', {
        id: idOf('collectionGame', `${favorites.id} ${gameId}`),
        accountId,
        collectionId: favorites.id,
        gameId,
      })
    // This sort reorders `games` in place, which does no harm because the favorites are already
    // written. It mixes the systems, and nine of the 15 remain.
    for (const [index, game] of games
      .sort((a, b) => rank(b) - rank(a))
      .slice(0, RECENT_GAMES)
      .entries()) {
      // A rank of 0.25 gives 3 + 10 = 13 plays and 455 minutes. Since higher ranks come first, the
      // latest games also have the most plays; the ninth lies 165 hours back.
      const timesPlayedCount = 3 + Math.floor(40 * rank(game))
      store.change('userGame', userGameEnsure(store, accountId, game.id)!, {
        isEnsured: true,
        recentlyPlayedAt: new Date(now.getTime() - HOUR_MS * (5 + 20 * index)).toISOString(),
        timesPlayedCount,
        minutesPlayedCount: timesPlayedCount * 35,
      })
    }
  }
}

/*
 * Fills the leaderboards with made-up players and gives the demo players their own points and
 * unlocks. The order of `names` is the ranking: the index sets a player's points and the odds of
 * each achievement. playersSeed handles these others first and then the demo players, whose
 * recently played games it reads, so their play history should be seeded before.
 */
import { achievementRows } from '../data/achievements'
import { achievementsEvaluate, iconPath } from '../endpoints/achievements/unlocks'
import { accountCreate } from '../endpoints/session/accounts'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { chance } from './seedGames'

const DAY_MS = 86_400_000

/** Made-up people for the leaderboards, the most experienced first. */
const names = (
  'PixelMarmot,Aunt Arcade,tilemapper,Coin Op Carla,8bitbakery,Sprite Knight,Mo Nochrome,LagunaLoop,ScanlineSue,' +
  'Turbo Tofu,kettle_of_slimes,Joystick Jonas,NovaBeryl,Warp Whistler,CassetteKid,Parallax Pia,Dr. Dithering,' +
  'bonusbarrel,Mira Modeseven,OneMoreTry,Lord Lagless,Paddle Poet,chiptune_chai,Save State Sam,Boss Rush Bea,' +
  'quietquarter,Hitbox Hugo,Menu Music Max,sleepy cartridge,Level One Lou'
).split(',')
const firstNames = ['Velvet', 'Pocket', 'Neon', 'Sunday', 'Captain', 'Midnight', 'Paper', 'Lucky', 'Granny', 'Turbo']
const lastNames = ['Badger', 'Comet', 'Noodle', 'Falcon', 'Biscuit', 'Otter', 'Lantern', 'Pickle']
// Adds 8 * 10 = 80 names to the 30 above, 110 in all. It must run before otherPlayers is built
// from the list.
names.push(...lastNames.flatMap((last) => firstNames.map((first) => `${first} ${last}`)))

/** Below all of these, the demo players are on the leaderboard of the month only. */
const AHEAD_OF_DEMO = 100
const countries = ['DE', 'US', 'JP', 'BR', 'FR', 'GB', 'CA', 'SE', 'MX', 'PL']

/**
 * The id comes from the name, so renaming a player makes another account. Other seeds pick players
 * by position, so the order matters too.
 */
export const otherPlayers = names.map((name) => ({ id: idOf('account', name), name }))

const earnedElsewhere = [
  ['Untouchable', 'Clear the first boss without a scratch.', 10],
  ['Long Way Round', 'Find the path behind the waterfall.', 5],
  ['Penny Pincher', 'Reach the second world without spending a coin.', 10],
  ['Night Shift', 'Finish the mine before the lamp goes out.', 25],
  ['Photo Finish', 'Win a race by less than a second.', 5],
] as const

export function playersSeed(store: Store, players: string[], now: Date) {
  const before = (days: number) => new Date(now.getTime() - days * DAY_MS)
  otherPlayers.forEach(({ id, name }, index) => {
    // Accounts that exist are left alone. New ones joined at least 60 days ago, while the unlocks
    // below go back 56 days at most, so nobody earns anything before joining.
    if (!store.get('account', id))
      accountCreate(
        store,
        {
          id,
          name,
          thumb: index % 7 === 6 ? null : `/media/avatar/${encodeURIComponent(name)}.svg`,
          country: countries[index % countries.length],
        },
        before(60 + 900 * chance(id, 'joined')),
      )
    // Points fall from 18400 at index 0 to about 4290 at index 99, then go from 2200 down to 130
    // for the last ten. The 2480 of the demo players lies in the gap between.
    const points =
      index < AHEAD_OF_DEMO ? 4200 + Math.round(14_200 * 0.95 ** index) : 2200 - 230 * (index - AHEAD_OF_DEMO)
    store.put('earlierXp', { id, points, count: Math.round(points / 8) })
    for (const row of achievementRows) {
      const { id: achievementId, code, title, description, points: worth, params } = row
      // Nobody has come to the end of a campaign.
      if (params || chance(id, code) > 0.6 - index * 0.0055) continue
      store.ensure('achievementUnlock', {
        id: idOf('achievementUnlock', `${id} ${code}`),
        accountId: id,
        source: 'VANTOR',
        achievementId,
        title,
        description,
        icon: iconPath(row),
        gameTitle: null,
        points: worth,
        earnedAt: before(1 + 55 * chance(id, `${code} day`)).toISOString(),
      })
    }
  })

  for (const accountId of players) {
    store.put('earlierXp', { id: accountId, points: 2480, count: 291 })
    // The five games played last lend their titles to the five unlocks below, one each. With fewer
    // games the remaining titles are null.
    const recent = store.find('userGame', { accountId }, { order: 'recentlyPlayedAt', descending: true, limit: 5 })
    for (const [index, [title, description, points]] of earnedElsewhere.entries())
      store.ensure('achievementUnlock', {
        id: idOf('achievementUnlock', `${accountId} ${title}`),
        accountId,
        source: 'RETRO_ACHIEVEMENTS',
        achievementId: null,
        title,
        description,
        icon: null,
        gameTitle: store.get('game', recent[index]?.gameId ?? '')?.title ?? null,
        points,
        earnedAt: before(0.4 + index * 2.3).toISOString(),
      })
    // The demo players' unlocks are spread over the past, or all would carry the time of the first start.
    achievementsEvaluate(store, accountId, now)
    const earnedAt = now.toISOString()
    // Finds the unlocks of this very run by their exact time, so the evaluation above must be
    // given the same `now`.
    const unlocks = store.find('achievementUnlock', { accountId, source: 'VANTOR', earnedAt })
    // The first unlock goes back furthest: of ten, it lies 46 days back and the last one 5.5.
    for (const [index, unlock] of unlocks.entries())
      store.change('achievementUnlock', unlock, {
        earnedAt: before(1 + (unlocks.length - index) * 4.5).toISOString(),
      })
  }
}

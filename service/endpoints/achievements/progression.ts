/*
 * Sums stored unlocks into a standing for each account, and turns standings into rankings and
 * level records. `standingsGet` builds the map in one query; `ranking` orders it for a period,
 * while `progressionOf` passes one standing through `levelOf`.
 */
import type { AchievementProgression, Level } from '../../../common/records'
import { levels } from '../../data/levels'
import type { Addresses } from '../../http/Addresses'
import type { Store } from '../../store/Store'

const DAY_MS = 86_400_000

export function levelOf(xpTotal: number, addresses: Addresses): Level {
  // Needs `levels` in ascending order, with a first minimum that the total reaches. With minimums
  // 0, 100 and 250, a total of 120 gives the second level and 130 to the next; the last level has
  // null there.
  const index = levels.findLastIndex((level) => level.xpLevelMin <= xpTotal)
  const next = levels[index + 1]
  return {
    ...levels[index]!,
    levelIconUrl: addresses.media(`/media/level/${levels[index]!.level}.svg`),
    xpTotal,
    xpToNextLevel: next ? next.xpLevelMin - xpTotal : null,
  }
}

/** What one account has earned. */
export interface Standing {
  accountId: string
  xp: { ALL_TIME: number; '30D': number; '7D': number }
  countVantor: number
  countRa: number
}
export type XpPeriod = keyof Standing['xp']

const NOTHING = { xp: { ALL_TIME: 0, '30D': 0, '7D': 0 }, countVantor: 0, countRa: 0 }

/** Of everybody who has earned something. */
export function standingsGet(store: Store, now: Date): Map<string, Standing> {
  // ISO strings in UTC sort like the times they stand for, so SQL can compare them as text.
  const since = (days: number) => new Date(now.getTime() - days * DAY_MS).toISOString()
  const rows = store.rows<{ accountId: string; total: number; month: number; week: number; own: number; ra: number }>(
    `SELECT accountId, sum(points) AS total,
       sum(CASE WHEN earnedAt > ? THEN points ELSE 0 END) AS month,
       sum(CASE WHEN earnedAt > ? THEN points ELSE 0 END) AS week,
       sum(source = 'VANTOR') AS own, sum(source <> 'VANTOR') AS ra
     FROM achievementUnlock GROUP BY accountId`,
    since(30),
    since(7),
  )
  const standings = new Map(
    rows.map(({ accountId, total, month, week, own, ra }): [string, Standing] => [
      accountId,
      { accountId, xp: { ALL_TIME: total, '30D': month, '7D': week }, countVantor: own, countRa: ra },
    ]),
  )
  // Earlier points carry no date here, so they raise only the total: 500 and 200 become 700, while
  // both periods stay. The spread copies `xp`, which keeps the shared `NOTHING` at zero.
  for (const { id, points, count } of store.find('earlierXp')) {
    const { xp, countVantor, countRa } = standings.get(id) ?? NOTHING
    const whole = { ...xp, ALL_TIME: xp.ALL_TIME + points }
    standings.set(id, { accountId: id, xp: whole, countVantor, countRa: countRa + count })
  }
  return standings
}

/** Best first. Who has earned nothing in the period has no rank. */
export function ranking(standings: Map<string, Standing>, period: XpPeriod): Standing[] {
  // Equal points fall back to the account id, so the order doesn't depend on the map.
  return [...standings.values()]
    .filter((standing) => standing.xp[period] > 0)
    .sort((a, b) => b.xp[period] - a.xp[period] || a.accountId.localeCompare(b.accountId))
}

export function progressionOf(standing: Standing | undefined, addresses: Addresses): AchievementProgression {
  const { xp, countVantor, countRa } = standing ?? NOTHING
  return {
    ...levelOf(xp.ALL_TIME, addresses),
    xpTotal7d: xp['7D'],
    xpTotal30d: xp['30D'],
    achievementsCount: countVantor + countRa,
    achievementsCountVantor: countVantor,
    achievementsCountRa: countRa,
  }
}

/*
 * Answers the calls about unlocks, progression and the leaderboard, leaving the counting and
 * ranking to the progression and unlocks modules. Evaluation stores new unlocks; the listings of
 * unlocks and the leaderboard show what is already stored and do not evaluate first. Standings are
 * worked out at the call's own time and feed both the progression and the leaderboard.
 */
import type { AchievementUnlock, XpLeaderboardEntry } from '../../../common/records'
import { achievementRows } from '../../data/achievements'
import { endpoint } from '../../http/endpoint'
import { Refusal } from '../../http/Refusal'
import { levelOf, progressionOf, ranking, standingsGet, type XpPeriod } from './progression'
import { achievementsEvaluate, catalogRecords, ownUnlocks } from './unlocks'

const DAY_MS = 86_400_000
const PERIODS: XpPeriod[] = ['ALL_TIME', '30D', '7D']

export const achievementEndpoints = [
  endpoint('GET /account/achievements', ({ store, account, addresses, query, now }) => {
    // Runs before the catalog and standings are read, so that achievements earned since the last
    // evaluation already show in this answer.
    if (!query.flag('skipStaleEval')) store.transaction(() => achievementsEvaluate(store, account.id, now))
    return {
      catalog: catalogRecords(store, account.id, addresses),
      progression: progressionOf(standingsGet(store, now).get(account.id), addresses),
    }
  }),

  endpoint('POST /account/achievements/evaluate', ({ store, account, now }) => ({
    unlocked: achievementsEvaluate(store, account.id, now),
  })),

  endpoint('GET /account/achievements/unlocks', ({ store, account, addresses }) => {
    const rows = new Map(achievementRows.map((row) => [row.id, row]))
    return {
      unlocks: ownUnlocks(store, account.id).flatMap((unlock): AchievementUnlock[] => {
        const row = rows.get(unlock.achievementId ?? '')
        if (!row) return []
        const { id, title, description, tier, points, category } = row
        return [{ id, title, description, tier, points, category, iconUrl: addresses.media(unlock.icon) }]
      }),
    }
  }),

  endpoint('GET /account/achievements/recent', ({ store, account, addresses, query, now }) => {
    // Compared with earnedAt as text, which follows time only while both are UTC ISO strings. By
    // default, noon on 1 May gives noon on 24 April, and an unlock at exactly that instant is left
    // out.
    const since = new Date(now.getTime() - (query.number('days') ?? 7) * DAY_MS).toISOString()
    const recent = store.find('achievementUnlock', { accountId: account.id }, { order: 'earnedAt', descending: true })
    return {
      items: recent
        .filter((unlock) => unlock.earnedAt > since)
        .slice(0, query.number('limit') ?? 50)
        .map(({ accountId, icon, ...unlock }) => ({ ...unlock, iconUrl: addresses.media(icon) })),
    }
  }),

  endpoint('GET /account/leaderboard', ({ store, addresses, query, now }) => {
    const period = (query.text('period') ?? 'ALL_TIME') as XpPeriod
    // The cast above checks nothing at run time; this keeps an unknown period out of the ranking.
    if (!PERIODS.includes(period)) throw new Refusal(400, `period must be one of ${PERIODS.join(', ')}`)
    const best = ranking(standingsGet(store, now), period).slice(0, query.number('limit') ?? 100)
    const accounts = new Map(
      store.find('account', { id: best.map((standing) => standing.accountId) }).map((account) => [account.id, account]),
    )
    // Ranks come from positions in the cut list, so a missing account leaves a gap: without the
    // second, they run 1, 3, 4. The level follows all-time points even when xp covers 7 or 30
    // days.
    return {
      results: best.flatMap((standing, index): XpLeaderboardEntry[] => {
        const account = accounts.get(standing.accountId)
        if (!account) return []
        return [
          {
            rank: index + 1,
            userId: account.id,
            userName: account.name,
            userThumb: addresses.media(account.thumb),
            xp: standing.xp[period],
            achievementsCount: standing.countVantor + standing.countRa,
            ...levelOf(standing.xp.ALL_TIME, addresses),
          },
        ]
      }),
    }
  }),
]

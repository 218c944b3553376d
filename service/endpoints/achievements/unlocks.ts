/*
 * Grants an account the catalogue achievements whose goals it has reached, and lists the catalogue
 * with its progress. Both paths compare `measuresOf` with the goals, but a stored unlock takes
 * precedence over the current count.
 */
import type { AchievementCatalogItem } from '../../../common/records'
import { type AchievementRow, achievementRows } from '../../data/achievements'
import type { Addresses } from '../../http/Addresses'
import { idNew } from '../../store/ids'
import type { Store } from '../../store/Store'
import { measuresOf } from './measures'

export const iconPath = ({ code, hasPicture }: AchievementRow) => (hasPicture ? `/media/achievement/${code}.svg` : null)

/** Our own achievements of an account, oldest first. What was earned stays earned, even when a count falls again. */
export const ownUnlocks = (store: Store, accountId: string) =>
  store.find('achievementUnlock', { accountId, source: 'VANTOR' }, { order: 'earnedAt' })

/** Unlocks everything that the account has reached by now, and says how many were new. */
export function achievementsEvaluate(store: Store, accountId: string, now: Date): number {
  // Skipping known ids prevents double unlocks and also ends the recursion at the bottom: each
  // round adds rows until one finds nothing. Rounds with 2, 1 and 0 new ones return 3.
  const known = new Set(ownUnlocks(store, accountId).map((unlock) => unlock.achievementId))
  const measureGet = measuresOf(store, accountId)
  const reached = achievementRows.filter(({ id, measure, goal }) => !known.has(id) && measureGet(measure) >= goal)
  // Title, description and points are copied into the row, and standings sum these stored points.
  for (const row of reached) {
    const { id, title, description, points } = row
    store.insert('achievementUnlock', {
      id: idNew(),
      accountId,
      source: 'VANTOR',
      achievementId: id,
      title,
      description,
      icon: iconPath(row),
      gameTitle: null,
      points,
      earnedAt: now.toISOString(),
    })
  }
  // Some achievements count others.
  return reached.length && reached.length + achievementsEvaluate(store, accountId, now)
}

export function catalogRecords(store: Store, accountId: string, addresses: Addresses): AchievementCatalogItem[] {
  const unlocks = new Map(ownUnlocks(store, accountId).map((unlock) => [unlock.achievementId, unlock]))
  const measureGet = measuresOf(store, accountId)
  return achievementRows.map((row, index) => {
    const { measure, goal, hasPicture, ...achievement } = row
    // An unlocked achievement shows its full goal even if the count has dropped. Otherwise the
    // count is capped: 12 of 10 shows as 10, and stays locked until `achievementsEvaluate` has
    // run.
    const unlock = unlocks.get(achievement.id)
    return {
      ...achievement,
      iconUrl: addresses.media(iconPath(row)),
      sortOrder: index + 1,
      unlocked: !!unlock,
      unlockedAt: unlock?.earnedAt ?? null,
      progressValue: unlock ? goal : Math.min(goal, measureGet(measure)),
      progressMax: goal,
    }
  })
}

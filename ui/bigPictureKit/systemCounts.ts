import type { SystemCodeType } from '../../common/enumerations'

/** How many of the games belong to each system; the largest number first, else in the order of the games. */
export function systemCountsGet(games: readonly { systemCode: SystemCodeType }[]) {
  const counts = new Map<SystemCodeType, number>()
  for (const { systemCode } of games) counts.set(systemCode, (counts.get(systemCode) ?? 0) + 1)
  return [...counts].map(([systemCode, count]) => ({ systemCode, count })).sort((a, b) => b.count - a.count)
}

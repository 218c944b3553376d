import type { SystemCodeType } from '../../common/enumerations'
import { smallGameAchievements } from '../gameFiles/smallGameAchievements'
import type { StoredRaGame } from '../store/curationKinds'

/** Behind the numbers of the other achievements of a game. */
const FIRST_PLACE = 51
const BADGE = 'vantor-'

/** What a small game of the demo library gives by itself, beside the achievements that are made up for its title. */
export function smallGameSet(
  systemCode: SystemCodeType,
  raGameId: number,
): Required<Pick<StoredRaGame, 'achievements' | 'leaderboards'>> {
  const { achievements = [], leaderboards = [] } = smallGameAchievements(systemCode) ?? {}
  const idOf = (place: number) => raGameId * 100 + FIRST_PLACE + place
  return {
    achievements: achievements.map(({ sign, ...achievement }, place) => ({
      ...achievement,
      id: idOf(place),
      badgeName: `${BADGE}${sign}`,
    })),
    leaderboards: leaderboards.map((leaderboard, place) => ({ ...leaderboard, id: idOf(place) })),
  }
}

/** What such a badge shows; null for other badges. */
export const signsOfBadge = (name: string) => (name.startsWith(BADGE) ? name.slice(BADGE.length) : null)

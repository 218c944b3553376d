// The groups of achievements that are open for a while: those of the day, those of the week, and all others.
import type { RaEventAchievement, RaEventGroup } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'

export interface EventAchievementItem {
  group: RaEventGroup
  achievement: RaEventAchievement
}

const vantorClasses = [
  { start: 'vantor-daily', label: 'Vantor Daily' },
  { start: 'vantor-weekly', label: 'Vantor Weekly' },
]

/** The class of a group that was made for the players of this program. */
export const vantorClassOf = ({ slug }: RaEventGroup) =>
  vantorClasses.find(({ start }) => slug.toLowerCase().startsWith(start))

/** The points that an achievement of the group is worth, as its slug tells; groups without a number come last. */
export const groupNumberOf = ({ slug }: RaEventGroup): number =>
  Number(/vantor-(?:daily|weekly)-(\d+)/i.exec(slug)?.[1] ?? Number.MAX_SAFE_INTEGER)

/** The daily and the weekly groups with the fewest points first. */
export function eventGroupsSplit(groups: readonly RaEventGroup[]) {
  const ofClass = (wanted: object | undefined) => groups.filter((group) => vantorClassOf(group) === wanted)
  const byNumber = (a: RaEventGroup, b: RaEventGroup) => groupNumberOf(a) - groupNumberOf(b)
  const [daily, weekly] = vantorClasses
  return {
    vantorDaily: ofClass(daily).sort(byNumber),
    vantorWeekly: ofClass(weekly).sort(byNumber),
    other: ofClass(undefined),
  }
}

const expiryOf = ({ expiresAt }: RaEventAchievement): number =>
  utcTimeRead(expiresAt ?? '').getTime() || Number.POSITIVE_INFINITY

/** The achievements of all groups, those first that end soonest. */
const achievementsByExpiry = (groups: readonly RaEventGroup[]): EventAchievementItem[] =>
  groups
    .flatMap((group) => group.achievements.map((achievement) => ({ group, achievement })))
    .sort((a, b) => Math.sign(expiryOf(a.achievement) - expiryOf(b.achievement)) || 0)

export const dailyEventAchievements = (groups: readonly RaEventGroup[]) =>
  achievementsByExpiry(eventGroupsSplit(groups).vantorDaily)
export const weeklyEventAchievements = (groups: readonly RaEventGroup[]) =>
  achievementsByExpiry(eventGroupsSplit(groups).vantorWeekly)

export const otherEventAchievements = (groups: readonly RaEventGroup[]) =>
  achievementsByExpiry(eventGroupsSplit(groups).other)

export interface EventBadge {
  id: string
  label: string
  shortLabel: string
  unlocked: boolean
  imageUrl: string | null
}

/** One badge for each group, which its first achievement earns. */
const badgesOf = (groups: readonly RaEventGroup[], scope: 'Daily' | 'Weekly'): EventBadge[] =>
  groups.flatMap((group) => {
    const [achievement] = group.achievements
    if (!achievement) return []
    const { unlocked, eventBadgeUnlockedUrl, eventBadgeLockedUrl } = achievement
    const number = groupNumberOf(group)
    const points = number === Number.MAX_SAFE_INTEGER ? null : `${number}pt`
    return {
      id: group.slug,
      label: `Vantor ${scope}${points ? ` ${points}` : ''}`,
      shortLabel: points ?? scope,
      unlocked,
      imageUrl: (unlocked ? eventBadgeUnlockedUrl : eventBadgeLockedUrl)?.trim() || null,
    }
  })

export const dailyEventBadges = (groups: readonly RaEventGroup[]) =>
  badgesOf(eventGroupsSplit(groups).vantorDaily, 'Daily')
export const weeklyEventBadges = (groups: readonly RaEventGroup[]) =>
  badgesOf(eventGroupsSplit(groups).vantorWeekly, 'Weekly')

/** In milliseconds; null when none of them ends. */
export function eventsEarliestExpiry(items: readonly EventAchievementItem[]): number | null {
  const earliest = Math.min(...items.map(({ achievement }) => expiryOf(achievement)))
  return Number.isFinite(earliest) ? earliest : null
}

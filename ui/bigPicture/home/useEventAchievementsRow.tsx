/*
 * Turns the active events into one dashboard row, for today or for the week. The scope picks an
 * entry of the sections table, which gives the texts and the function that selects the
 * achievements; the hook adds the counts, the countdown, the cards and the launch. The row is
 * memoized on the loaded state and the scope, so the launcher reaches it through a ref.
 */
import { useMemo, useRef } from 'react'
import { countText } from '../../../common/countText'
import { ExpiryCountdown } from '../../achievements/events/ExpiryCountdown'
import {
  EVENT_ACHIEVEMENT_CARD_HEIGHT,
  EVENT_ACHIEVEMENT_CARD_WIDTH,
  EventAchievementCard,
} from '../../achievements/events/eventCards'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import { useBigPictureGameLauncher } from '../../bigPictureKit/useBigPictureGameLauncher'
import {
  dailyEventAchievements,
  eventsEarliestExpiry,
  weeklyEventAchievements,
} from '../../state/achievements/eventGroups'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'

/**
 * The hook takes itemsGet out and spreads the rest into the row, so the other keys must be named
 * as DashboardRow names them.
 */
const sections = {
  Daily: {
    id: 'vantorDailyAchievements',
    title: 'Daily Vantor Achievements',
    contextLabel: 'more today',
    itemsGet: dailyEventAchievements,
  },
  Weekly: {
    id: 'vantorWeeklyAchievements',
    title: 'Weekly Vantor Achievements',
    contextLabel: 'this week',
    itemsGet: weeklyEventAchievements,
  },
} as const

/** What the player can earn today, or this week. */
export function useEventAchievementsRow(scope: keyof typeof sections): DashboardRow {
  const { value, isLoading, error } = useActiveEvents()
  const launcher = useBigPictureGameLauncher()
  // Holds the launcher of the latest render. A new launcher thus doesn't rebuild the row, and
  // itemOpen still calls the current one.
  const latestLauncher = useRef(launcher)
  latestLauncher.current = launcher
  return useMemo(() => {
    const { itemsGet, ...section } = sections[scope]
    // Without a value this works on an empty list, yet isShown stays true then, so loading and
    // errors can be seen. The row disappears once a value has come and holds no items.
    const items = itemsGet(value?.groups ?? [])
    const unlockedCount = items.filter(({ achievement }) => achievement.unlocked).length
    return {
      ...section,
      meta: value && `${countText(items.length, 'achievement')} · ${unlockedCount} unlocked`,
      trailing: <ExpiryCountdown expiresAtMs={eventsEarliestExpiry(items)} scopeLabel={scope} />,
      isShown: !value || items.length > 0,
      isLoading: isLoading && !value,
      error: value ? undefined : error,
      cardWidth: EVENT_ACHIEVEMENT_CARD_WIDTH,
      cardHeight: EVENT_ACHIEVEMENT_CARD_HEIGHT,
      itemCount: items.length,
      loadingCount: 4,
      renderCard: (index, isHighlighted) => {
        const { achievement } = items[index]!
        return (
          <EventAchievementCard
            key={achievement.entryId}
            achievement={achievement}
            isSelected={isHighlighted}
            isFocused={isHighlighted}
          />
        )
      },
      // The rest pattern gathers every option except returnHref into one object, which is passed
      // on as gamePageFromDashboard.
      itemOpen: (index, { returnHref, ...gamePageFromDashboard }) =>
        void latestLauncher.current.launchAchievementGame(items[index]!.achievement, {
          returnHref,
          gamePageFromDashboard,
        }),
    }
  }, [value, isLoading, error, scope])
}

import { type LoadedOptions, useLoaded } from '../loader/useLoaded'
import { useRenewal } from '../loader/useRenewal'
import { dailyEventAchievements, eventsEarliestExpiry, weeklyEventAchievements } from './eventGroups'
import { activeEventsLoader } from './raEvents'

const KEYS = [undefined]

/** What can be earned today and this week. The next day's events are loaded as soon as those of today have ended. */
export function useActiveEvents(options?: LoadedOptions) {
  const events = useLoaded(activeEventsLoader, undefined, options)
  const groups = events.value?.groups ?? []
  const endsAt = eventsEarliestExpiry([...dailyEventAchievements(groups), ...weeklyEventAchievements(groups)])
  useRenewal(activeEventsLoader, KEYS, endsAt)
  return events
}

// The parts that the events page and the dashboard share.
import { TextButton } from '../../kit/ComponentKit'
import { Skeleton } from '../../kit/Skeleton'
import {
  dailyEventAchievements,
  type EventAchievementItem,
  eventsEarliestExpiry,
  otherEventAchievements,
  weeklyEventAchievements,
} from '../../state/achievements/eventGroups'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { EventAchievementGrid, EventAchievementGridSkeleton } from './EventAchievementTile'
import { ExpiryCountdown } from './ExpiryCountdown'

export const PLAYJAM_SECTION_TITLE = 'RetroAchievements Playjam'

export const eventSections = {
  daily: { title: 'Daily Vantor Achievements', scopeLabel: 'Daily', itemsGet: dailyEventAchievements },
  weekly: { title: 'Weekly Vantor Achievements', scopeLabel: 'Weekly', itemsGet: weeklyEventAchievements },
  other: { title: 'Other Achievements', scopeLabel: null, itemsGet: otherEventAchievements },
} as const

export type EventSectionId = keyof typeof eventSections

interface SectionStatsHeaderProps {
  title: string
  trailing?: React.ReactNode
}

export const SectionStatsHeader = ({ title, trailing }: SectionStatsHeaderProps) => (
  <header className="flex min-h-[30px] items-center justify-between gap-4">
    <h3 className="font-semibold text-base text-bright">{title}</h3>
    {trailing}
  </header>
)

interface EventSectionProps {
  id: EventSectionId
  /** Between the heading and the achievements. */
  children?: React.ReactNode
}

/** Achievements that can be earned for a while. Without any it is not there. */
export function EventSection({ id, children }: EventSectionProps) {
  const { value, isLoading } = useActiveEvents()
  const { title, scopeLabel, itemsGet } = eventSections[id]
  if (!value) {
    if (!isLoading) return null
    return (
      <section aria-label={title} aria-busy className="flex flex-col gap-3">
        <SectionStatsHeader title={title} trailing={scopeLabel && <Skeleton className="h-6 w-[140px]" />} />
        <EventAchievementGridSkeleton />
      </section>
    )
  }
  const items: EventAchievementItem[] = itemsGet(value.groups ?? [])
  if (items.length === 0) return null
  return (
    <section aria-label={title} className="flex flex-col gap-3">
      <SectionStatsHeader
        title={title}
        trailing={scopeLabel && <ExpiryCountdown expiresAtMs={eventsEarliestExpiry(items)} scopeLabel={scopeLabel} />}
      />
      {children}
      <EventAchievementGrid items={items} />
    </section>
  )
}

/** What is missing without a linked account. */
export function RaCredentialsNote({ children }: { children: string }) {
  const { navigate } = useHistoryNavigate()
  return (
    <p className="text-sm text-steel">
      {children} <TextButton onClick={() => navigate('/settings/credentials/')}>Add credentials</TextButton>
    </p>
  )
}

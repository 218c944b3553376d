import './events.css'
import { Lock, Medal } from 'lucide-react'
import { Tooltip } from '../../kit/Tooltip'
import { dailyEventBadges, type EventBadge, weeklyEventBadges } from '../../state/achievements/eventGroups'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'

const BADGES_SHOWN = 4

/** The badges of today's and this week's events. Without events it is not there. */
export function EventBadgesPanel() {
  const groups = useActiveEvents().value?.groups ?? []
  const rows = [
    { title: 'Daily', badges: dailyEventBadges(groups) },
    { title: 'Weekly', badges: weeklyEventBadges(groups) },
  ].filter(({ badges }) => badges.length > 0)
  if (rows.length === 0) return null
  return (
    <section aria-label="Vantor achievement badges" className="shrink-0 max-lg:order-last max-lg:w-full">
      <h3 className="mb-2 flex items-center gap-1.5 font-semibold text-bright text-compact">
        <Medal size={15} className="text-accent" aria-hidden /> Vantor Achievements
      </h3>
      <div className="flex gap-6">
        {rows.map(({ title, badges }) => (
          <div key={title}>
            <p className="flex justify-between gap-4 text-2xs text-hint">
              {title}
              <span className="tabular-nums">
                {badges.filter(({ unlocked }) => unlocked).length}/{badges.length}
              </span>
            </p>
            <div className="mt-1.5 flex gap-1.5">
              {badges.slice(0, BADGES_SHOWN).map((badge) => (
                <EventBadgePicture key={badge.id} badge={badge} />
              ))}
            </div>
          </div>
        ))}
      </div>
    </section>
  )
}

const EventBadgePicture = ({ badge: { label, shortLabel, unlocked, imageUrl } }: { badge: EventBadge }) => (
  <Tooltip label={label}>
    <span
      role="img"
      aria-label={`${label}, ${unlocked ? 'completed' : 'not completed'}`}
      className="event-badge"
      data-unlocked={unlocked || undefined}
    >
      {shortLabel}
      {/* The picture covers the short label once it has loaded. */}
      {imageUrl && (
        <img src={imageUrl} alt="" draggable={false} onError={({ currentTarget }) => currentTarget.remove()} />
      )}
      {!unlocked && <Lock size={12} aria-hidden />}
    </span>
  </Tooltip>
)

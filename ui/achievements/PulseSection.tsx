/*
 * Sums up the player's level, week and event badges in one dashboard card. Three sources load
 * independently: the level, the weekly figures and the active events. Each part shows a skeleton
 * or its content on its own, so a slow source does not hold back the others. The card disappears
 * when the week is known to be quiet, or when neither level nor figures came and none is still
 * awaited.
 */
import './achievements.css'
import { Trophy } from 'lucide-react'
import { countText } from '../../common/countText'
import { PlainButton } from '../kit/ComponentKit'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { formatNumber } from '../kit/format/formatters'
import { ProgressBar } from '../kit/ProgressBar'
import { Skeleton } from '../kit/Skeleton'
import { useAchievements } from '../state/achievements/AchievementsStore'
import { dailyEventBadges, weeklyEventBadges } from '../state/achievements/eventGroups'
import { useActiveEvents } from '../state/achievements/useActiveEvents'
import { weeklyFiguresLoader } from '../state/achievements/weeklyFigures'
import { useLoaded } from '../state/loader/useLoaded'
import { useHistoryNavigate } from '../state/navigation/useHistoryNavigate'
import { Belt } from './Belt'
import { EventBadgesPanel } from './events/EventBadgesPanel'
import { levelProgressPercent } from './progressionDisplay'

/** On the dashboard: the player's level and his last seven days. A quiet week has no card. */
export function PulseSection() {
  // The hooks stand above the early return, because React needs the same hooks in the same order
  // at each render.
  const { navigate } = useHistoryNavigate()
  const { value: achievements, isLoading: isLevelLoading } = useAchievements()
  const { value: figures, isLoading: areFiguresLoading } = useLoaded(weeklyFiguresLoader)
  const progression = achievements?.progression
  // Awaited means that nothing has arrived yet. A reload with a value at hand keeps the content
  // and shows no skeleton.
  const isLevelAwaited = !achievements && isLevelLoading
  const areFiguresAwaited = !figures && areFiguresLoading
  const { value: events, isLoading: areEventsLoading } = useActiveEvents()
  // Events that are still loading or have failed count as no groups here, so an empty list alone
  // does not prove that there are no badges.
  const groups = events?.groups ?? []
  // Daily and weekly badges are added up, and one of either kind is enough to keep the card.
  const hasBadges = dailyEventBadges(groups).length + weeklyEventBadges(groups).length > 0
  // Quiet needs figures that are all 0, no badges, and events that have answered or stopped
  // loading. With zeros at hand and events still on their way the card stays, since a badge may
  // yet come. A known level does not save a quiet card.
  const isQuiet =
    figures && !Object.values(figures).some(Boolean) && !hasBadges && (events !== undefined || !areEventsLoading)
  // Covers the case where both loads ended without a value, for example after two failures. While
  // one of them still runs, the card stays with its skeleton.
  const isEmpty = !progression && !figures && !isLevelAwaited && !areFiguresAwaited
  if (isQuiet || isEmpty) return null
  return (
    <section
      aria-label="Vantor Pulse achievement summary"
      className="kit-card level-card max-lg:flex-wrap"
      data-size="small"
    >
      <span className="level-picture">
        <FallbackPicture url={progression?.levelIconUrl}>
          <Trophy size={40} aria-hidden />
        </FallbackPicture>
      </span>
      <div className="min-w-0 flex-1">
        {isLevelAwaited && <Skeleton className="h-[26px] w-52" />}
        {progression && (
          <div className="flex flex-wrap items-baseline gap-x-4">
            <h2 className="font-semibold text-bright text-lg">{progression.levelName}</h2>
            <Belt levelTier={progression.levelTier} />
          </div>
        )}
        {areFiguresAwaited && <Skeleton className="my-0.5 h-[18px] w-80" />}
        {figures && (
          <p className="flex flex-wrap gap-x-2 text-sm">
            <span>
              <strong className="font-semibold text-accent">{formatNumber(figures.pointsThisWeek)}</strong>
              {figures.pointsThisWeek === 1 ? ' point' : ' points'} this week
            </span>
            <span>· {countText(figures.achievementsThisWeek, 'achievement')}</span>
            {figures.gamesNearCompletion > 0 && (
              <span>· {countText(figures.gamesNearCompletion, 'game')} near completion</span>
            )}
          </p>
        )}
        {isLevelAwaited && <Skeleton className="mt-3 h-[28px]" />}
        {progression && (
          <ProgressBar
            value={levelProgressPercent(progression)}
            size="sm"
            className="mt-2"
            labelRow={{ left: 'Level progress' }}
            labelRowClassName="mb-1"
          />
        )}
      </div>
      <EventBadgesPanel />
      <PlainButton
        aria-label="View progress of achievements in settings"
        onClick={() => navigate('/settings/achievements/?tab=retro')}
      >
        View progress
      </PlainButton>
    </section>
  )
}

import './events.css'
import { SectionHeader } from '../../kit/SectionHeader'
import { dailyEventAchievements, weeklyEventAchievements } from '../../state/achievements/eventGroups'
import { playJamLoader } from '../../state/achievements/raEvents'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'
import { useLoaded } from '../../state/loader/useLoaded'
import { EventSection, PLAYJAM_SECTION_TITLE, RaCredentialsNote, SectionStatsHeader } from './eventSections'
import { PlayJamGrid, PlayJamGridSkeleton } from './PlayJamGameTile'
import { emptyHubText } from './PlayJamPage'

/** As many as stand in one row of a wide window. */
const GAMES_SHOWN = 7

/** On the dashboard: what can be earned today and this week. Without anything to earn it is not there. */
export function HappeningNowSection() {
  const { value: hub, isLoading: isHubLoading } = useLoaded(playJamLoader)
  const { value: events, isLoading: areEventsLoading } = useActiveEvents()
  const groups = events?.groups ?? []
  const hasEvents = dailyEventAchievements(groups).length + weeklyEventAchievements(groups).length > 0
  const games = hub?.games ?? []
  const isFirstLoad = (!hub && isHubLoading) || (!events && areEventsLoading)
  if (!isFirstLoad && !hasEvents && games.length === 0) return null
  const hasCredentials = hub?.hasRaCredentials ?? events?.hasRaCredentials ?? true
  return (
    <section aria-label="Happening Now" className="flex flex-col gap-5">
      <SectionHeader title="Happening Now" />
      <EventSection id="daily" />
      <EventSection id="weekly" />
      {!hub && isHubLoading && <PlayJamGridSkeleton count={GAMES_SHOWN} />}
      {hub && (
        <section aria-label={PLAYJAM_SECTION_TITLE} className="flex flex-col gap-3">
          <SectionStatsHeader title={PLAYJAM_SECTION_TITLE} />
          {!hasCredentials && (
            <RaCredentialsNote>
              Link RetroAchievements credentials in Settings to see progress on PlayJam games.
            </RaCredentialsNote>
          )}
          {games.length > 0 ? (
            <PlayJamGrid games={games.slice(0, GAMES_SHOWN)} />
          ) : (
            <p className="text-sm text-steel">{emptyHubText(hub.hub?.isStale)}</p>
          )}
        </section>
      )}
    </section>
  )
}

import './events.css'
import { AlertBox } from '../../kit/AlertBox'
import { TextButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { playJamLoader } from '../../state/achievements/raEvents'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'
import { useLoaded } from '../../state/loader/useLoaded'
import { EventSection, PLAYJAM_SECTION_TITLE, RaCredentialsNote, SectionStatsHeader } from './eventSections'
import { PlayJamGrid, PlayJamGridSkeleton } from './PlayJamGameTile'

const PLACEHOLDERS = 14

/** What can be earned today, this week and in other events, and the games that everybody plays. */
export function PlayJamPage() {
  const hub = useLoaded(playJamLoader)
  const events = useActiveEvents()
  const hasCredentials = hub.value?.hasRaCredentials ?? events.value?.hasRaCredentials ?? true
  const haveEventsFailed = !events.isLoading && events.error !== undefined
  if (!hub.value && !events.value && hub.error !== undefined && haveEventsFailed) {
    const retry = () => {
      hub.retry()
      events.retry()
    }
    return <LoadFailure className="h-full" title={hub.error} onRetry={retry} />
  }
  return (
    <PageCanvas heading="PlayJam" settingsCanvas bleedRight>
      <div className="flex flex-col gap-8 px-6">
        <h2 className="sr-only">Happening now</h2>
        {haveEventsFailed && <FailureNote text={events.error} onRetry={events.retry} />}
        <EventSection id="daily" />
        <EventSection id="weekly" />
        <EventSection id="other">
          {!hasCredentials && (
            <RaCredentialsNote>
              Link RetroAchievements credentials in Settings to see unlock status on event achievements.
            </RaCredentialsNote>
          )}
        </EventSection>
        <section aria-label={PLAYJAM_SECTION_TITLE} aria-busy={!hub.value} className="flex flex-col gap-3">
          <SectionStatsHeader title={PLAYJAM_SECTION_TITLE} />
          {!hub.isLoading && hub.error !== undefined && <FailureNote text={hub.error} onRetry={hub.retry} />}
          {!hub.value && hub.isLoading && <PlayJamGridSkeleton count={PLACEHOLDERS} />}
          {hub.value && !hub.value.hasRaCredentials && (
            <RaCredentialsNote>
              Link RetroAchievements credentials in Settings to see progress on PlayJam games.
            </RaCredentialsNote>
          )}
          {hub.value?.hub?.isStale && (
            <p className="text-amber-400 text-sm">
              Hub membership looks stale. Games and progress still reflect the last imported snapshot until the hub is
              refreshed.
            </p>
          )}
          {hub.value && hub.value.games.length > 0 && <PlayJamGrid games={hub.value.games} />}
          {hub.value?.games.length === 0 && <EmptyState title={emptyHubText(hub.value.hub?.isStale)} />}
        </section>
      </div>
    </PageCanvas>
  )
}

export const emptyHubText = (isStale = false) =>
  isStale
    ? 'PlayJam hub data is not loaded yet. Import the current hub games to get started.'
    : 'No PlayJam games are available yet.'

const FailureNote = ({ text, onRetry }: { text?: string; onRetry: () => void }) => (
  <AlertBox type="error" message={text}>
    <TextButton onClick={onRetry}>Try again</TextButton>
  </AlertBox>
)

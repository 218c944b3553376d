/*
 * Puts the dashboard together from sections that load and fail independently. The recently played
 * list is the exception: it is loaded at the top, because it decides whether the page can be shown
 * at all, supplies the scene at the head and fills the first section. Each section sits in a
 * wrapper that catches drawing errors and, where a loader is given, clears its data before another
 * try.
 */
import { HappeningNowSection } from '../../achievements/events/HappeningNowSection'
import { PulseSection } from '../../achievements/PulseSection'
import { GameScene } from '../../game/GameScene'
import { ErrorBoundary } from '../../kit/ErrorBoundary'
import { LoadFailure } from '../../kit/LoadFailure'
import { DiscoverMusic } from '../../music/radio/DiscoverMusic'
import { playJamLoader } from '../../state/achievements/raEvents'
import { weeklyFiguresLoader } from '../../state/achievements/weeklyFigures'
import { popularLoader } from '../../state/collections/popularLoader'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import {
  collectionsRandomLoader,
  discoveryLoader,
  favoritesLoader,
  recentlyPlayedLoader,
} from '../../state/games/dashboardLoaders'
import { SERVICE_SILENT } from '../../state/loader/channelErrors'
import { useLoaded } from '../../state/loader/useLoaded'
import { useScrollerPlace } from '../../state/navigation/useScrollerPlace'
import { PopularGamesBySystem } from '../popular/PopularGamesBySystem'
import { CollectionGamesRow } from './CollectionGamesRow'
import { ContinuePlayingSection } from './ContinuePlayingSection'
import { DashboardSection } from './DashboardSection'
import { DiscoverTabsSection } from './DiscoverTabsSection'
import { useDashboardSteering } from './useDashboardSteering'
import './dashboard.css'

/** The library's first screen: where the player left off, and what else there is to play. */
export function LibraryDashboardPage() {
  const recent = useLoaded(recentlyPlayedLoader)
  const { apiIsOnline } = useAppApiStatus()
  // All three must hold: nothing to show, a failed load and a service known to be offline. If the
  // load fails while the service is online, the page stays and only the first section shows a
  // notice.
  const isOutOfReach = !recent.value && recent.error !== undefined && apiIsOnline === false
  return isOutOfReach ? (
    <LoadFailure
      className="h-full"
      title="Your library is out of reach."
      text={SERVICE_SILENT}
      onRetry={recent.retry}
    />
  ) : (
    <DashboardSections recent={recent} />
  )
}

/**
 * Apart from the page above so that the hooks for scrolling and steering run only when the element
 * they work on is drawn.
 */
function DashboardSections({ recent }: Pick<React.ComponentProps<typeof ContinuePlayingSection>, 'recent'>) {
  const { ref, isReturning } = useScrollerPlace()
  useDashboardSteering(ref)
  // Undefined while loading, after a failure and for an empty list. In these cases no scene is
  // drawn.
  const [latest] = recent.value ?? []
  // A scene that cannot be drawn vanishes without a notice, and a change of the latest game lets
  // it try again. The hidden heading is there during loading too, since only an empty list brings
  // the visible one. Only the first section passes onRetry: its data is loaded by the page, which
  // stays mounted when the section is reset, whereas the others load inside the part that is drawn
  // again.
  return (
    <div ref={ref} className="dashboard">
      <ErrorBoundary resetKey={latest} fallback={() => null}>
        {latest && <GameScene userGame={latest} className="dashboard-scene" />}
      </ErrorBoundary>
      {/* A player who has not played yet is greeted by a heading. */}
      {recent.value?.length !== 0 && <h1 className="sr-only">Dashboard</h1>}
      <DashboardSection title="Continue Playing" loader={recentlyPlayedLoader} onRetry={recent.retry}>
        <ContinuePlayingSection recent={recent} />
      </DashboardSection>
      <DashboardSection title="Vantor Pulse" loader={weeklyFiguresLoader}>
        <PulseSection />
      </DashboardSection>
      <DashboardSection title="Recommended for you" loader={discoveryLoader}>
        <CollectionGamesRow
          title="Recommended for you"
          loader={discoveryLoader}
          allHref="/library/collections?id=DISCOVERY&scope=user"
        />
      </DashboardSection>
      <DashboardSection title="Favorites" loader={favoritesLoader}>
        <CollectionGamesRow title="Favorites" loader={favoritesLoader} allHref="/library/favorites/" />
      </DashboardSection>
      <DashboardSection title="Happening Now" loader={playJamLoader}>
        <HappeningNowSection />
      </DashboardSection>
      <DashboardSection title="Popular Games By System" loader={popularLoader}>
        <PopularGamesBySystem />
      </DashboardSection>
      <DashboardSection title="Discover Music">
        <DiscoverMusic />
      </DashboardSection>
      <DashboardSection title="Discover Collections & Franchises" loader={collectionsRandomLoader}>
        <DiscoverTabsSection isReturning={isReturning} />
      </DashboardSection>
    </div>
  )
}

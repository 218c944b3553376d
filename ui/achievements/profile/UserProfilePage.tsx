/*
 * Shows the profile of the player whose id is in the address, and leads older addresses to it. The
 * id goes from the query string to a canvas that is keyed by it and restores the scroll place, and
 * from there to a view that loads the profile. That view chooses between not found, failure,
 * skeleton and the page itself, where the active tab gets its part of the loaded profile. A new
 * banner is written back into the loader, from which the view reads.
 */
import './profile.css'
import { useLayoutEffect, useRef } from 'react'
import { Navigate, useSearchParams } from 'react-router'
import type { Url, UserProfile } from '../../../common/records'
import { useArrivalFocus } from '../../input/useArrivalFocus'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useLoaded } from '../../state/loader/useLoaded'
import { useScreenState, useScrollPlace } from '../../state/navigation/screenPlaces'
import { ProfileBanner } from './ProfileBanner'
import { ProfilePageSkeleton } from './ProfilePageSkeleton'
import { profileLoader } from './profileLoaders'
import { AchievementsTab } from './tabs/AchievementsTab'
import { ChallengesTab } from './tabs/ChallengesTab'
import { CollectionsTab } from './tabs/CollectionsTab'
import { LibraryTab } from './tabs/LibraryTab'
import { OverviewTab } from './tabs/OverviewTab'
import { PlaylistsTab } from './tabs/PlaylistsTab'

type TabKey = 'overview' | 'achievements' | 'library' | 'collections' | 'playlists' | 'challenges'

const PROFILE_TABS: { key: TabKey; label: string }[] = [
  { key: 'overview', label: 'Overview' },
  { key: 'achievements', label: 'Achievements' },
  { key: 'library', label: 'Library' },
  { key: 'collections', label: 'Collections' },
  { key: 'playlists', label: 'Playlists' },
  { key: 'challenges', label: 'Challenges' },
]

/** Where older links to a player lead. */
export function UserProfileRedirect() {
  const userId = useSearchParams()[0].get('id')
  // The id is encoded again because the query string was decoded on reading: "a&b" must travel as
  // "a%26b". The redirect replaces its history entry, otherwise Back would lead here and straight
  // forward again.
  return <Navigate to={userId ? `/library/users/?id=${encodeURIComponent(userId)}` : '/library/dashboard/'} replace />
}

/** What a player shows of himself. His own page also has the tools to arrange it. */
export function UserProfilePage() {
  const userId = useSearchParams()[0].get('id')
  // The key makes React mount everything anew for another player, so no local state of the
  // previous profile is carried over.
  return <UserProfileCanvas key={userId} userId={userId} />
}

function UserProfileCanvas({ userId }: { userId: string | null }) {
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, userId)
  const [scrollTop, scrollTopSave] = useScrollPlace()
  // A layout effect runs before the browser paints, so the page does not first appear at the top
  // and then jump.
  useLayoutEffect(() => {
    // PageCanvas has to put its scrolling element into the ref before this effect runs, as there
    // is no check for null.
    const panel = ref.current!
    panel.scrollTop = scrollTop
    const onScroll = () => scrollTopSave(panel.scrollTop)
    panel.addEventListener('scroll', onScroll, { passive: true })
    return () => panel.removeEventListener('scroll', onScroll)
  }, [scrollTop, scrollTopSave])
  return (
    <PageCanvas settingsCanvas bleedRight forwardRef={ref}>
      <div className="profile-page">{userId ? <UserProfileView userId={userId} /> : <Spinner className="h-64" />}</div>
    </PageCanvas>
  )
}

function UserProfileView({ userId }: { userId: string }) {
  // The value has three states: undefined while nothing is known, null when there is no such
  // player, otherwise the profile.
  const { value: profile, error, isLoading, retry } = useLoaded(profileLoader, userId)
  const { userId: ownId } = useAuth()
  const [tab, setTab] = useScreenState<TabKey>('tab', 'overview')
  // A loaded profile takes precedence over an error. Without one, the error shows only while no
  // request is running, so a retry brings back the skeleton.
  if (!profile)
    return (
      <>
        <h1 className="sr-only">Profile</h1>
        {profile === null ? (
          <EmptyState title="This profile could not be found." />
        ) : error !== undefined && !isLoading ? (
          <LoadFailure title={error} onRetry={retry} />
        ) : (
          <ProfilePageSkeleton />
        )}
      </>
    )
  // Both ids are turned into text, so that 7 and "7" count as the same player.
  const isOwnProfile = String(profile.user.id) === String(ownId)
  // Copies the profile and its user with only the banner changed, so the loaded object is not
  // mutated and the rest of the profile stays.
  const bannerSet = (banner: Url) => profileLoader.valueSet(userId, { ...profile, user: { ...profile.user, banner } })
  // Only the active tab is mounted. Local state inside a tab, such as a page number, begins anew
  // when the player comes back to it.
  return (
    <>
      <ProfileBanner
        profile={profile}
        bannerUrl={profileBannerUrl(profile)}
        isOwnProfile={isOwnProfile}
        onBannerPicked={bannerSet}
      />
      <Tabs tabs={PROFILE_TABS} activeTab={tab} onTabChange={setTab} tabsStripOnly isMainAction />
      {tab === 'overview' && (
        <OverviewTab profile={profile} isOwnProfile={isOwnProfile} onViewLibrary={() => setTab('library')} />
      )}
      {tab === 'achievements' && <AchievementsTab profile={profile} />}
      {tab === 'library' && <LibraryTab profile={profile} />}
      {tab === 'collections' && <CollectionsTab profile={profile} />}
      {tab === 'playlists' && <PlaylistsTab playlists={profile.playlists ?? []} />}
      {tab === 'challenges' && <ChallengesTab challenges={profile.challenges} />}
    </>
  )
}

function profileBannerUrl({ user, recentlyPlayed }: UserProfile): Url | null {
  // The list may be empty and an entry may lack its game; both end in null unless the user has a
  // banner.
  const game = recentlyPlayed[0]?.game
  // The player's own banner wins, then the widest choice goes on from hero to background to front
  // cover. An empty address is skipped like a missing one.
  return user.banner || game?.urlHero || game?.urlBackground || game?.urlFrontCover || null
}

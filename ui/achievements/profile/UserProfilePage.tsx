import './profile.css'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { Navigate, useSearchParams } from 'react-router'
import type { Playlist, Url, UserProfile } from '../../../common/records'
import { useArrivalFocus } from '../../input/useArrivalFocus'
import { PlainButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { formatNumber, formatPlayTime } from '../../kit/format/formatters'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { Skeleton } from '../../kit/Skeleton'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { RadioStationCards } from '../../music/radio/RadioStationCards'
import { useRadioStationStart } from '../../music/radio/radioStationStart'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useLoaded } from '../../state/loader/useLoaded'
import { useScreenState, useScrollPlace } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { usePageExists } from '../../state/navigation/usePageExists'
import { AchievementCard } from '../AchievementCard'
import { AchievementPicture } from '../AchievementPicture'
import { unlockDateFormat } from '../progressionDisplay'
import { ProfileBanner, ProfileBannerSkeleton } from './ProfileBanner'
import { ProfileRadioPanel } from './ProfileRadioPanel'
import { ProfileEmptyNote, ProfileRows, ProfileSection, ProfileStatStrip } from './ProfileSection'
import { ProfileCollections, ProfileFavorites, ProfileLatestCollection, ProfileRecentlyPlayed } from './profileGames'
import { profileLoader } from './profileLoaders'
import { playTimeMinutesText } from './profileTexts'

const CHALLENGES_PAGE = '/library/challenges'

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
  return <Navigate to={userId ? `/library/users/?id=${encodeURIComponent(userId)}` : '/library/dashboard/'} replace />
}

/** What a player shows of himself. His own page also has the tools to arrange it. */
export function UserProfilePage() {
  const userId = useSearchParams()[0].get('id')
  return <UserProfileCanvas key={userId} userId={userId} />
}

function UserProfileCanvas({ userId }: { userId: string | null }) {
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, userId)
  const [scrollTop, scrollTopSave] = useScrollPlace()
  useLayoutEffect(() => {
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
  const { value: profile, error, isLoading, retry } = useLoaded(profileLoader, userId)
  const { userId: ownId } = useAuth()
  const [tab, setTab] = useScreenState<TabKey>('tab', 'overview')
  const pageExists = usePageExists()
  if (profile === null) return <EmptyState title="This profile could not be found." />
  if (!profile) {
    if (error !== undefined && !isLoading) return <LoadFailure title={error} onRetry={retry} />
    return <ProfilePageSkeleton />
  }
  const isOwnProfile = String(profile.user.id) === String(ownId)
  // Without the page that offers challenges, nobody can have a run to show.
  const hasChallenges = pageExists(CHALLENGES_PAGE) || profile.challenges.attemptCount > 0
  const tabs = PROFILE_TABS.filter(({ key }) => key !== 'challenges' || hasChallenges)
  const bannerSet = (banner: Url) => profileLoader.valueSet(userId, { ...profile, user: { ...profile.user, banner } })
  return (
    <>
      <ProfileBanner
        profile={profile}
        bannerUrl={profileBannerUrl(profile)}
        isOwnProfile={isOwnProfile}
        onBannerPicked={bannerSet}
      />
      <Tabs tabs={tabs} activeTab={tab} onTabChange={setTab} tabsStripOnly isMainAction />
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

const ProfilePageSkeleton = () => (
  <div role="status" aria-busy aria-label="Loading profile" className="flex flex-col gap-4">
    <ProfileBannerSkeleton />
    <Skeleton className="h-11 w-[640px]" />
    <ProfileSection title="Radio">
      <div className="profile-radio" aria-hidden>
        <span className="profile-radio-picture" />
        <SkeletonLines />
        <SkeletonLines />
        <Skeleton className="size-[46px] rounded-full" />
      </div>
    </ProfileSection>
    <div className="profile-columns">
      <ProfileSection title="Most recently played">
        <div className="profile-recent" aria-hidden>
          {PLACEHOLDERS.map((at) => (
            <Skeleton key={at} className="h-52" />
          ))}
        </div>
      </ProfileSection>
      <ProfileSection title="Achievement showcase">
        <div className="profile-showcase" aria-hidden>
          {[...PLACEHOLDERS, 8, 9].map((at) => (
            <Skeleton key={at} className="aspect-square" />
          ))}
        </div>
      </ProfileSection>
    </div>
  </div>
)

const PLACEHOLDERS = Array.from({ length: 8 }, (_, at) => at)

const SkeletonLines = () => (
  <div className="flex flex-col gap-3">
    <Skeleton className="h-5 w-44" />
    <Skeleton className="h-3 w-3/5" />
    <Skeleton className="h-3 w-28" />
  </div>
)

function profileBannerUrl({ user, recentlyPlayed = [] }: UserProfile): Url | null {
  const game = recentlyPlayed[0]?.game
  return user.banner || game?.urlHero || game?.urlBackground || game?.urlFrontCover || null
}

/** The station on the first tab: one that is on air, else one that is long enough, else any. */
export const profileRadioPlaylistPick = (playlists: Playlist[] = []): Playlist | undefined =>
  playlists.find(({ nowPlaying }) => nowPlaying) ??
  playlists.find(({ trackCount }) => (trackCount ?? 0) > 5) ??
  playlists[0]

interface TabProps {
  profile: UserProfile
}

interface OverviewTabProps extends TabProps {
  isOwnProfile: boolean
  onViewLibrary: () => void
}

function OverviewTab({ profile, isOwnProfile, onViewLibrary }: OverviewTabProps) {
  const radio = profileRadioPlaylistPick(profile.playlists)
  const { vantorUnlocks = [], recentAchievements = [], latestCollection } = profile
  return (
    <>
      {radio && (
        <ProfileSection title="Radio">
          <ProfileRadioPanel key={radio.id} playlist={radio} isOwnProfile={isOwnProfile} />
        </ProfileSection>
      )}
      <div className="profile-columns">
        <div>
          <ProfileRecentlyPlayed title="Most recently played" profile={profile} onViewLibrary={onViewLibrary} />
          {latestCollection && <ProfileLatestCollection collection={latestCollection} />}
          <ProfileFavorites profile={profile} />
        </div>
        <div>
          <ProfileSection title="Achievement showcase">
            {vantorUnlocks.length > 0 ? (
              <div className="profile-showcase">
                {vantorUnlocks.slice(0, 10).map((entry) => (
                  <span key={entry.id} title={entry.title}>
                    <AchievementPicture entry={{ ...entry, unlocked: true }} />
                  </span>
                ))}
              </div>
            ) : (
              <ProfileEmptyNote>No Vantor achievements unlocked yet.</ProfileEmptyNote>
            )}
          </ProfileSection>
          <RecentUnlocks title="Recent activity" unlocks={recentAchievements.slice(0, 8)} />
        </div>
      </div>
    </>
  )
}

interface RecentUnlocksProps {
  title: string
  note?: string
  unlocks: UserProfile['recentAchievements']
}

const RecentUnlocks = ({ title, note, unlocks }: RecentUnlocksProps) => (
  <ProfileSection title={title} note={note}>
    {unlocks.length === 0 && <ProfileEmptyNote>No recent unlocks.</ProfileEmptyNote>}
    <ProfileRows
      rows={unlocks.map(({ id, iconUrl, achievementTitle, achievementDescription, gameTitle, source, earnedAt }) => ({
        id,
        imageUrl: iconUrl,
        title: achievementTitle,
        trailing: unlockDateFormat(earnedAt),
        text: gameTitle || achievementDescription || (source === 'RETRO_ACHIEVEMENTS' ? 'RetroAchievements' : 'Vantor'),
      }))}
    />
  </ProfileSection>
)

function AchievementsTab({ profile: { recentAchievements = [], vantorUnlocks = [], progression } }: TabProps) {
  const { length } = recentAchievements
  return (
    <>
      <RecentUnlocks
        title="Recent unlocks"
        note={length ? `${length} recent` : undefined}
        unlocks={recentAchievements}
      />
      <ProfileSection
        title="Vantor achievements"
        note={`${formatNumber(progression.achievementsCountVantor)} earned · ${formatNumber(progression.xpTotal)} XP`}
      >
        {vantorUnlocks.length === 0 && <ProfileEmptyNote>No Vantor achievements unlocked yet.</ProfileEmptyNote>}
        <div className="profile-achievements">
          {vantorUnlocks.map((entry) => (
            <AchievementCard key={entry.id} entry={entry} />
          ))}
        </div>
      </ProfileSection>
    </>
  )
}

function LibraryTab({ profile }: TabProps) {
  const { library, progression } = profile
  return (
    <>
      <ProfileStatStrip
        items={[
          {
            label: 'Games played',
            value: library.gamesPlayed,
            sub: `${playTimeMinutesText(library.minutesPlayed)} logged`,
          },
          {
            label: 'Favorites',
            value: library.favoritesCount,
            sub: `${formatNumber(progression.achievementsCountRa)} RA trophies`,
          },
          {
            label: 'Vantor unlocks',
            value: progression.achievementsCountVantor,
            sub: `${formatNumber(progression.achievementsCount)} total with RA`,
          },
        ]}
      />
      <ProfileRecentlyPlayed title="Recently played" profile={profile} isPaged />
      <ProfileFavorites profile={profile} />
    </>
  )
}

const sum = <Item,>(items: Item[], numberOf: (item: Item) => number | undefined) =>
  items.reduce((total, item) => total + (numberOf(item) ?? 0), 0)

function CollectionsTab({ profile: { user, collections = [], library } }: TabProps) {
  const customCount = collections.filter(({ kind }) => kind === 'CUSTOM').length
  return (
    <>
      <ProfileStatStrip
        items={[
          {
            label: 'Collections',
            value: collections.length,
            sub: customCount ? `${customCount} custom` : 'System lists included',
          },
          {
            label: 'Games saved',
            value: formatNumber(sum(collections, ({ numItems }) => numItems)),
            sub: 'Across all collections',
          },
          { label: 'Favorites', value: library.favoritesCount, sub: 'Pinned games' },
        ]}
      />
      <ProfileCollections userId={user.id} collections={collections} />
    </>
  )
}

function PlaylistsTab({ playlists }: { playlists: Playlist[] }) {
  const [startingId, start] = useRadioStationStart('[UserProfile]')
  const onAirCount = playlists.filter(({ nowPlaying }) => nowPlaying).length
  return (
    <>
      <ProfileStatStrip
        items={[
          { label: 'Playlists', value: playlists.length, sub: onAirCount ? `${onAirCount} on air` : 'None on air' },
          {
            label: 'Tracks',
            value: formatNumber(sum(playlists, ({ trackCount }) => trackCount)),
            sub: 'Across saved playlists',
          },
          {
            label: 'Listening time',
            value: formatPlayTime(sum(playlists, ({ duration }) => duration)),
            sub: 'Playlist duration',
          },
        ]}
      />
      <ProfileSection title="Playlists" note="Sorted by recently played">
        {playlists.length === 0 && <ProfileEmptyNote>No saved playlists yet.</ProfileEmptyNote>}
        <div className="profile-playlists">
          <RadioStationCards stations={playlists} startingId={startingId} onPress={start} />
        </div>
      </ProfileSection>
    </>
  )
}

function ChallengesTab({ challenges }: Pick<UserProfile, 'challenges'>) {
  const { attemptCount, personalBestCount, rainbowCount, recentPersonalBests } = challenges
  const pageExists = usePageExists()
  const { navigate } = useHistoryNavigate()
  let browse: ReactNode = null
  if (pageExists(CHALLENGES_PAGE))
    browse = <PlainButton onClick={() => navigate(CHALLENGES_PAGE)}>Browse challenges</PlainButton>
  return (
    <>
      <ProfileStatStrip
        items={[
          { label: 'Attempts', value: attemptCount, sub: attemptCount ? 'Runs recorded' : 'No runs recorded' },
          {
            label: 'Personal bests',
            value: personalBestCount,
            sub: personalBestCount ? 'Best clears' : 'Set one to appear here',
          },
          { label: 'Rainbows', value: rainbowCount, sub: 'Perfect three-star clears' },
        ]}
      />
      <ProfileSection title="Proudest runs">
        {recentPersonalBests.length === 0 && (
          <ProfileEmptyNote>
            <p className="mb-3">No challenge personal bests yet.</p>
            {browse}
          </ProfileEmptyNote>
        )}
        <ProfileRows
          rows={recentPersonalBests.map(({ id, thumb, challengeTitle, gameTitle, isRainbow, stars, createdAt }) => ({
            id,
            imageUrl: thumb,
            title: challengeTitle || 'Challenge',
            text: `${gameTitle || 'Personal best'}${isRainbow ? ' · Rainbow' : ''}`,
            trailing: (
              <>
                <span className="block font-semibold text-accent text-sm">{stars}★</span>
                {unlockDateFormat(createdAt)}
              </>
            ),
          }))}
        />
      </ProfileSection>
    </>
  )
}

/*
 * Lays out the first tab of a profile: a radio station if there is one, then two columns with
 * games on one side and achievements on the other. It shows short cuts of the lists, at most 10
 * showcase pictures and 8 recent unlocks, and leaves the way to the whole library to the caller's
 * onViewLibrary.
 */
import type { Playlist, UserProfile } from '../../../../common/records'
import { AchievementPicture } from '../../AchievementPicture'
import { ProfileRadioPanel } from '../ProfileRadioPanel'
import { ProfileEmptyNote, ProfileSection } from '../ProfileSection'
import { ProfileFavorites, ProfileLatestCollection, ProfileRecentlyPlayed } from '../profileGames'

import { RecentUnlocks } from './RecentUnlocks'

/** The station on the first tab: one that is on air, else one that is long enough, else any. */
const profileRadioPlaylistPick = (playlists: Playlist[]): Playlist | undefined =>
  playlists.find(({ nowPlaying }) => nowPlaying) ??
  playlists.find(({ trackCount }) => (trackCount ?? 0) > 5) ??
  playlists[0]

interface OverviewTabProps {
  profile: UserProfile
  /**
   * Passed on to the radio panel; nothing else on this tab depends on it.
   */
  isOwnProfile: boolean
  onViewLibrary: () => void
}

export function OverviewTab({ profile, isOwnProfile, onViewLibrary }: OverviewTabProps) {
  // Undefined for an empty list, and then the radio section is left out. With nothing on air and
  // track counts of 3, 5 and 9 the third is picked, since 5 is not enough. The panel is keyed by
  // the id, so another station gets a fresh panel.
  const radio = profileRadioPlaylistPick(profile.playlists)
  // The two lists are read without a null check and rely on profileLoader having filled them in;
  // latestCollection may be missing.
  const { vantorUnlocks, recentAchievements, latestCollection } = profile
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

/*
 * Shows the achievements of a profile in two sections, the recent unlocks above and the Vantor
 * achievements below. The rows and cards come from the lists in the profile, while the earned
 * count and the XP come from its progression record, so the heading can name more than there are
 * cards.
 */
import type { UserProfile } from '../../../../common/records'
import { formatNumber } from '../../../kit/format/formatters'
import { AchievementCard } from '../../AchievementCard'
import { ProfileEmptyNote, ProfileSection } from '../ProfileSection'

import { RecentUnlocks } from './RecentUnlocks'

export function AchievementsTab({
  profile: { recentAchievements, vantorUnlocks, progression },
}: {
  profile: UserProfile
}) {
  // A length of 0 gives no note at all, so the heading does not read "0 recent".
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

/*
 * Lists unlocked achievements as rows with picture, title and date, or a note when there are none.
 * The tabs for achievements and for the overview share it and cut the list themselves.
 */
import type { UserProfile } from '../../../../common/records'
import { unlockDateFormat } from '../../progressionDisplay'
import { ProfileEmptyNote, ProfileRows, ProfileSection } from '../ProfileSection'

interface RecentUnlocksProps {
  title: string
  note?: string
  unlocks: UserProfile['recentAchievements']
}

/**
 * The second line of a row is the game's title, else the description, else the name of the source;
 * an empty text is passed over like a missing one.
 */
export const RecentUnlocks = ({ title, note, unlocks }: RecentUnlocksProps) => (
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

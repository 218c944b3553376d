/*
 * Shows a player's challenge results as a strip of three counts above a list of his recent
 * personal bests. Everything comes from the challenges part of the profile, and nothing is loaded
 * here. With an empty list a note appears whose button leads to the challenges page.
 */
import type { UserProfile } from '../../../../common/records'
import { PlainButton } from '../../../kit/ComponentKit'
import { useHistoryNavigate } from '../../../state/navigation/useHistoryNavigate'
import { unlockDateFormat } from '../../progressionDisplay'
import { ProfileEmptyNote, ProfileRows, ProfileSection, ProfileStatStrip } from '../ProfileSection'

/**
 * Where the button of the empty list leads.
 */
const CHALLENGES_PAGE = '/library/challenges'

export function ChallengesTab({ challenges }: Pick<UserProfile, 'challenges'>) {
  // The counts and the list are separate values. The note about missing personal bests goes by the
  // length of the list, so it can appear even when personalBestCount is above 0. Rows without a
  // challenge or game title get a general text instead.
  const { attemptCount, personalBestCount, rainbowCount, recentPersonalBests } = challenges
  const { navigate } = useHistoryNavigate()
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
            <PlainButton onClick={() => navigate(CHALLENGES_PAGE)}>Browse challenges</PlainButton>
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

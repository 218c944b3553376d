/*
 * Builds the dashboard's row of challenge sets from the same data and cards as the full page.
 * Opening a card does not show a dialog here: it goes to the challenges page with the set's id in
 * the address, and that page opens the set.
 */
import { useMemo } from 'react'
import { countText } from '../../../common/countText'
import type { ChallengeSet } from '../../../common/records'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { canAuthorChallenges } from '../../state/account/permissions'
import { BIG_PICTURE_CHALLENGES_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useChallengeSets } from '../../state/challenges/useChallengeSets'
import { challengeSetsSort } from '../sets/challengeSetList'
import { BigPictureChallengeSetCard } from './BigPictureChallengeSetCard'
import { challengeCardHeight } from './challengeGridMetrics'

const LIMIT = 7
const CARD_WIDTH = 280

/**
 * Sorted before it is cut, so the row has the first seven of the sorted list. Defined outside the
 * hook to stay the same function between renders.
 */
const setsShown = (sets: ChallengeSet[]) => challengeSetsSort(sets, 'az').slice(0, LIMIT)

/** The dashboard's row with challenge sets. */
export function useChallengesRow(): DashboardRow {
  const { value, isLoading, error } = useChallengeSets(setsShown)
  const { betaFeatures, userType } = useAuth()
  const isAuthor = canAuthorChallenges(betaFeatures, userType)
  return useMemo(() => {
    const sets = value ?? []
    // The row stays while nothing has loaded, so that loading or an error can be seen, and
    // disappears once the list is known to be empty. Sets that are already there take precedence
    // over a later error.
    return {
      id: 'challenges',
      title: 'Challenges',
      meta: value && countText(sets.length, 'set'),
      isShown: !value || sets.length > 0,
      isLoading: isLoading && !value,
      error: value ? undefined : error,
      cardWidth: CARD_WIDTH,
      cardHeight: challengeCardHeight(CARD_WIDTH),
      itemCount: sets.length,
      itemIds: sets.map(({ id }) => id),
      loadingCount: 4,
      contextLabel: 'challenge sets',
      renderCard: (index, isHighlighted) => (
        <BigPictureChallengeSetCard
          key={sets[index]!.id}
          set={sets[index]!}
          isAuthor={isAuthor}
          isHighlighted={isHighlighted}
          width={CARD_WIDTH}
        />
      ),
      // URLSearchParams escapes the id for the address.
      itemOpen: (index, { navigate }) =>
        navigate(`${BIG_PICTURE_CHALLENGES_ROUTE}?${new URLSearchParams({ setId: sets[index]!.id })}`),
    }
  }, [value, isLoading, error, isAuthor])
}

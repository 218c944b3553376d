/*
 * Hands the game and the file from the address to the stage screen within `ChallengeLayout`; a
 * missing `id` becomes an empty string, a missing `userFileId` stays null.
 */
import { useSearchParams } from 'react-router'
import { ChallengeLayout } from '../session/ChallengeLayout'
import { ChallengeStageScreen } from './ChallengeStageScreen'

/** Plays the stage that the address names. */
export function ChallengeStagePage() {
  const [search] = useSearchParams()
  return (
    <ChallengeLayout>
      <ChallengeStageScreen gameId={search.get('id') ?? ''} userFileId={search.get('userFileId')} />
    </ChallengeLayout>
  )
}

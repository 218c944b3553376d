import { useSearchParams } from 'react-router'
import { ChallengeStageScreen } from './ChallengeStageScreen'

/** Plays the stage that the address names. */
export function ChallengeStagePage() {
  const [search] = useSearchParams()
  return <ChallengeStageScreen gameId={search.get('id') ?? ''} userFileId={search.get('userFileId')} />
}

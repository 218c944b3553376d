// The challenge sets with the player's progress, and the drafts of authors, as the service tells them.
import type { ChallengeDraftsQuery } from '../../../common/channel/challenges'
import type { ChallengeDraft, ChallengeSet, Id } from '../../../common/records'
import { answerWithin } from '../loader/answerWithin'
import { type KeyedLoadOptions, keyedLoaderCreate } from '../loader/keyedLoader'

/** All sets, without their stages. */
export const challengeSetsLoader = keyedLoaderCreate(
  '[ChallengeSetsStore] Sets not loaded',
  async (): Promise<ChallengeSet[]> => answerWithin(ipc.apiChallenges.setsGet(await ipc.apiBase.computerNameGet())),
)

/** A set with its stages and the player's progress in them. */
export const challengeSetLoader = keyedLoaderCreate(
  '[ChallengeSetsStore] Set not loaded',
  (setId: Id): Promise<ChallengeSet> => answerWithin(ipc.apiChallenges.setGet(setId)),
)

export const challengeDraftsLoader = keyedLoaderCreate(
  '[ChallengeSetsStore] Drafts not loaded',
  (query: ChallengeDraftsQuery): Promise<ChallengeDraft[]> => answerWithin(ipc.apiChallenges.adminChallengesGet(query)),
)

type ForceOptions = Pick<KeyedLoadOptions, 'force'>

const challengeSetsLoad = (options?: ForceOptions): Promise<ChallengeSet[]> =>
  challengeSetsLoader.load(undefined, options)

export const challengeSetLoad = (setId: Id, options?: ForceOptions): Promise<ChallengeSet> =>
  challengeSetLoader.load(setId, options)

/** Queries that ask for the same share one answer. */
export const adminChallengesLoad = (
  { gameId, systemCode, romHash, status }: ChallengeDraftsQuery,
  options?: ForceOptions,
): Promise<ChallengeDraft[]> =>
  challengeDraftsLoader.load({ gameId, systemCode, romHash: romHash?.toLowerCase(), status }, options)

/**
 * After a stored result: the stars of the set are new, and another set may have been unlocked by them. The returned
 * promise never fails: what could not be loaded is asked for again by the next screen that shows it.
 */
export async function challengeProgressReload(setId: Id): Promise<void> {
  await challengeSetsLoad({ force: true }).catch(() => undefined)
  await challengeSetLoad(setId, { force: true }).catch(() => undefined)
}

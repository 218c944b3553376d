/*
 * Builds the records of challenge sets as the calling player sees them: which challenges are
 * visible, whether the set is locked, which game files fit, and what has been reached. `setRecord`
 * gives the summary, and `setDetails` adds stages and progress to it. Locks and leaderboards both
 * rest on `bestTimes` and `isWhole`, so they agree on what counts as a cleared set.
 */
import { challengeFramesLabel } from '../../../common/challenges/challengeTime'
import { challengeRomHashes, romHashClean } from '../../../common/challenges/romHashes'
import { challengeStarFrames, starsByTime } from '../../../common/challenges/stageGrade'
import type { Challenge, ChallengeSet, ChallengeStage } from '../../../common/records'
import type { ServiceCall } from '../../http/endpoint'
import type { StoredChallenge, StoredChallengeSet } from '../../store/communityKinds'
import type { StoredAccount } from '../../store/recordKinds'
import type { Store } from '../../store/Store'

const LEADERS_SHOWN = 10

export const canAuthor = ({ type, betaFeatures }: StoredAccount) =>
  type === 'ADMIN' || betaFeatures?.challenge_author === true

const stagesOf = (store: Store, setId: string) => store.find('challengeStage', { setId }, { order: 'index' })

/** Players see what is published; authors also see the drafts of sets that are not. */
function challengesOf({ store, account }: ServiceCall, set: StoredChallengeSet): StoredChallenge[] {
  // The query takes the whole list of stage ids, and the challenges come back in no stage order;
  // `setDetails` sorts them into their stages.
  const stageId = stagesOf(store, set.id).map((stage) => stage.id)
  const withDrafts = !set.publishedAt && canAuthor(account)
  return store.find('challenge', { stageId, ...(!withDrafts && { status: 'PUBLISHED' }) })
}

export function challengeRecord({ store, addresses }: ServiceCall, challenge: StoredChallenge): Challenge {
  // The fields named here are kept out of the answer to players; the rest goes out as `record`, so
  // a new internal field has to be added to this list. `draftRecord` puts the status and the
  // sources back for authors.
  const {
    stageId,
    status,
    sourceRaAchievementId,
    sourceBadgeName,
    stateId,
    hasStateThumb,
    romPatchProfile,
    romPatchProfileHash,
    patchedRomHash,
    ...record
  } = challenge
  return {
    ...record,
    game: { title: store.get('game', challenge.gameId)?.title ?? '' },
    urlState: stateId && addresses.signed('challenge-states', stateId, 'start.state'),
    urlStateThumb: stateId && hasStateThumb ? addresses.media(`/media/state-thumb/${stateId}.png`) : null,
  }
}

/** Which of the game files on the calling computer plays which challenge. */
function filesMatch({ store, account, computerName }: ServiceCall, challenges: StoredChallenge[]) {
  const gameId = [...new Set(challenges.map((challenge) => challenge.gameId))]
  const files = store.find('userFile', { accountId: account.id, computerName, gameId }).flatMap((file) => {
    // Files without a usable hash cannot match anything and are dropped.
    const hash = romHashClean(file.fileHash)
    return hash ? [{ ...file, hash }] : []
  })
  const romHashToUserFileId: Record<string, string> = {}
  const missing = new Set<string>()
  const wrongRevision = new Set<string>()
  for (const challenge of challenges) {
    const own = files.filter((file) => file.gameId === challenge.gameId)
    const hash = romHashClean(challenge.romHash)
    const file = own.find((candidate) => candidate.hash === hash)
    // Only the main hash of the challenge makes a file playable. If it is A and
    // `challengeRomHashes` also lists B, a player who has just B gets A both as missing and as a
    // wrong revision. This lets the program tell an unsuitable file from none at all.
    if (file) romHashToUserFileId[hash] = file.id
    else missing.add(hash)
    if (!file && own.some((candidate) => challengeRomHashes(challenge).includes(candidate.hash)))
      wrongRevision.add(hash)
  }
  return { romHashToUserFileId, missingRomHashes: [...missing], wrongRevisionRomHashes: [...wrongRevision] }
}

/** The best attempt of every player in every stage of a set, by account and stage. */
function bestTimes(store: Store, setId: string): Map<string, Map<string, number>> {
  const players = new Map<string, Map<string, number>>()
  for (const { accountId, stageId, frames } of store.rows<{ accountId: string; stageId: string; frames: number }>(
    'SELECT accountId, stageId, min(elapsedFrames) AS frames FROM stageAttempt WHERE setId = ? GROUP BY accountId, stageId',
    setId,
  )) {
    // `set` returns the map itself, so the same inner map is filled further with each stage of the
    // player.
    const times = players.get(accountId) ?? new Map<string, number>()
    players.set(accountId, times.set(stageId, frames))
  }
  return players
}

/**
 * `every` is true for an empty list, so without the length test a set with no stages would count
 * as cleared by everyone.
 */
const isWhole = (times: Map<string, number> | undefined, stages: { id: string }[]) =>
  stages.length > 0 && stages.every((stage) => times?.has(stage.id))

/** The set that the player has to complete before this one opens to him. */
export function lockOf(store: Store, accountId: string, { requiredSetId }: StoredChallengeSet) {
  // A required set that is no longer stored locks nothing. Otherwise one attempt in each of its
  // present stages opens the next set, whatever the stars; a stage added later closes it again
  // until that stage is played.
  const required = requiredSetId ? store.get('challengeSet', requiredSetId) : undefined
  const isOpen = !required || isWhole(bestTimes(store, required.id).get(accountId), stagesOf(store, required.id))
  return isOpen ? undefined : required
}

/** Those who have cleared every stage, by the sum of their best times: the first ten, and the caller. */
function leaderboardOf({ store, account }: ServiceCall, setId: string): ChallengeSet['leaderboard'] {
  const stages = stagesOf(store, setId)
  // With best times of 600 and 900 frames in two stages, a player is ranked by 1500. `isWhole` has
  // to filter first, because the sum takes for granted that there is a time for every stage. Equal
  // sums get different ranks, ordered by user id.
  const ranked = [...bestTimes(store, setId)]
    .filter(([, times]) => isWhole(times, stages))
    .map(([userId, times]) => ({ userId, timeFrames: stages.reduce((sum, { id }) => sum + times.get(id)!, 0) }))
    .sort((a, b) => a.timeFrames - b.timeFrames || a.userId.localeCompare(b.userId))
    .map((entry, index) => ({ rank: index + 1, ...entry, timeLabel: challengeFramesLabel(entry.timeFrames) }))
  // Ranks are given before this cut, so a caller in place 37 is listed after the first ten with
  // rank 37. `runCount` still counts everybody who cleared the set.
  const shown = ranked.filter(({ rank, userId }) => rank <= LEADERS_SHOWN || userId === account.id)
  const names = new Map(
    store.find('account', { id: shown.map((entry) => entry.userId) }).map(({ id, name }) => [id, name]),
  )
  const entries = shown.map((entry) => ({ ...entry, displayName: names.get(entry.userId) ?? '' }))
  return { runCount: ranked.length, entries }
}

export function setRecord(call: ServiceCall, set: StoredChallengeSet): ChallengeSet {
  const { store, account } = call
  const { requiredSetId, ...record } = set
  const stages = stagesOf(store, set.id)
  const challenges = challengesOf(call, set)
  const required = requiredSetId ? store.get('challengeSet', requiredSetId) : undefined
  const locked = !!lockOf(store, account.id, set)
  const files = filesMatch(call, challenges)
  // Being an author replaces only the publication, not the lock, just as when results are sent.
  const isOpen = !locked && (!!set.publishedAt || canAuthor(account))
  // Only the best attempt in each stage counts: 1 and 3 stars in one stage and 2 in another give
  // 5. Without attempts the sum is null, which is reported as 0.
  const [stars] = store.rows<{ total: number | null }>(
    `SELECT sum(best) AS total FROM
       (SELECT max(stars) AS best FROM stageAttempt WHERE accountId = ? AND setId = ? GROUP BY stageId)`,
    account.id,
    set.id,
  )
  return {
    ...record,
    urlThumb: call.addresses.media(`/media/key-art/${encodeURIComponent(set.title)}.svg`),
    locked,
    requiredSetTitle: required?.title ?? null,
    playable: isOpen && challenges.length > 0 && !files.missingRomHashes.length,
    totalStars: stars?.total ?? 0,
    stageCount: stages.length,
    ...files,
    leaderboard: set.publishedAt ? leaderboardOf(call, set.id) : null,
  }
}

export function setDetails(call: ServiceCall, set: StoredChallengeSet): ChallengeSet {
  const { store, account } = call
  const challenges = challengesOf(call, set)
  const stages = stagesOf(store, set.id).map(
    ({ setId, ...stage }): ChallengeStage => ({
      ...stage,
      challenges: challenges
        .filter((challenge) => challenge.stageId === stage.id)
        .map((challenge) => challengeRecord(call, challenge)),
    }),
  )
  const progressByStageId: NonNullable<ChallengeSet['progressByStageId']> = {}
  const progressByChallengeId: NonNullable<ChallengeSet['progressByChallengeId']> = {}
  for (const stage of stages) {
    // Stages without attempts get no entry, since `Math.min` of nothing would be Infinity. Best
    // time and best stars are taken separately and may come from different attempts.
    const attempts = store.find('stageAttempt', { accountId: account.id, stageId: stage.id })
    if (attempts.length)
      progressByStageId[stage.id] = {
        bestTimeFrames: Math.min(...attempts.map((attempt) => attempt.elapsedFrames)),
        bestStars: Math.max(...attempts.map((attempt) => attempt.stars)),
        attempts: attempts.length,
        isRainbow: attempts.some((attempt) => attempt.isRainbow),
      }
    for (const challenge of stage.challenges) {
      const where = { accountId: account.id, challengeId: challenge.id }
      // Ascending order puts the shortest attempt first. Its stars are worked out from the present
      // star times, unlike those of a stage, which were saved with the attempt.
      const best = store.first('challengeAttempt', where, { order: 'elapsedFrames' })?.elapsedFrames
      if (best !== undefined)
        progressByChallengeId[challenge.id] = {
          bestTimeFrames: best,
          bestStars: starsByTime(best, challengeStarFrames(challenge, stage.timeLimitFrames)),
        }
    }
  }
  return { ...setRecord(call, set), stages, progressByStageId, progressByChallengeId }
}

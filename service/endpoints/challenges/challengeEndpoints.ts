/*
 * Serves challenge sets to players and records their runs. A result passes through `stageGet` and
 * `openSetGet`, which refuse stages the player may not play yet, and then through `isSameRun`,
 * which answers a repeated result with the id already given. Stage results are graded when they
 * are stored and can unlock achievements. A replay can be added afterwards, so it needs the id of
 * a stored stage attempt.
 */
import { createHash } from 'node:crypto'
import { CHALLENGE_FPS } from '../../../common/challenges/challengeTime'
import { challengeRomHashes, romHashClean } from '../../../common/challenges/romHashes'
import { LIVES_DEFAULT, stageGrade, stageStarFrames } from '../../../common/challenges/stageGrade'
import type { Campaign } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import type { StoredChallengeSet } from '../../store/communityKinds'
import { idNew } from '../../store/ids'
import { achievementsEvaluate } from '../achievements/unlocks'
import { canAuthor, lockOf, setDetails, setRecord } from './challengeSets'

/**
 * One challenge of a replayed stage run, as the caller sends it. The ids and the bytes are checked
 * before storing; `elapsedFrames` and `score` are kept as sent.
 */
interface ReplayItem {
  challengeId: string
  challengeAttemptId?: string
  replayBase64: string
  elapsedFrames: number
  score: number
}

/**
 * Missing, fractional and zero lengths are refused. `isSameRun` relies on this, because a run of
 * no length would never count as repeated.
 */
function framesRequired({ body }: ServiceCall): number {
  const frames = body.number('elapsedFrames')
  if (frames === undefined || !Number.isInteger(frames) || frames < 1)
    throw new Refusal(400, 'elapsedFrames must be a whole number from 1')
  return frames
}

function stageGet({ store }: ServiceCall, id: string) {
  const stage = store.get('challengeStage', id)
  if (!stage) throw notFound('Stage')
  return stage
}

/** The set of a stage whose results count for the player. */
function openSetGet({ store, account }: ServiceCall, setId: string): StoredChallengeSet {
  const set = store.get('challengeSet', setId)
  // A set that doesn't exist and one that is not published give the same answer, except to
  // authors.
  if (!set || (!set.publishedAt && !canAuthor(account))) throw notFound('Challenge set')
  // The lock holds for authors too: they may open unpublished sets, but not skip a required one.
  const required = lockOf(store, account.id, set)
  if (required) throw new Refusal(403, `Complete "${required.title}" first`)
  return set
}

/**
 * After a lost answer the same result is sent again. A second run of the same length cannot end before that length has
 * passed since the first, so an earlier result is the same run.
 */
const isSameRun = (known: { createdAt: string; elapsedFrames: number }, now: Date) =>
  now.getTime() - Date.parse(known.createdAt) < (known.elapsedFrames * 1000) / CHALLENGE_FPS

/**
 * The newest attempt of a length is enough for `isSameRun`: if that one is too old, the earlier
 * ones are as well. At 60 frames a second, 1800 frames last 30 seconds, so the same length sent 10
 * seconds later is a repeat and 40 seconds later a new run.
 */
const NEWEST = { descending: true } as const

export const challengeEndpoints = [
  endpoint('GET /challenges/sets', (call) =>
    call.store.find('challengeSet', {}, { order: 'slug' }).map((set) => setRecord(call, set)),
  ),

  endpoint('GET /challenges/sets/{setId}', (call) => {
    // Locked and unpublished sets are returned as well; `locked` and `playable` in the record tell
    // whether they can be started.
    const set = call.store.get('challengeSet', call.params.setId)
    if (!set) throw notFound('Challenge set')
    return setDetails(call, set)
  }),

  endpoint('GET /challenges/campaigns', ({ store, addresses }) =>
    store.find('campaign', { isActive: true }).map(({ isActive, ...campaign }): Campaign => {
      // The title becomes part of a path, so characters such as a slash or a question mark have to
      // be encoded.
      const picture = addresses.media(`/media/key-art/${encodeURIComponent(campaign.title)}.svg`)
      const setCount = store.count('challengeSet', { groupSlug: campaign.groupSlug })
      return { ...campaign, urlBanner: picture, urlThumb: picture, setCount }
    }),
  ),

  endpoint('GET /challenges/rom-hashes', ({ store, query }) => {
    // A usable hash takes precedence over `raGameId`; with neither, nothing matches and the list
    // is empty. The answer holds all hashes of the matching challenges, so a caller who knows one
    // also learns the others.
    const romHash = romHashClean(query.text('romHash'))
    const raGameId = query.number('raGameId')
    const known = store
      .find('challenge')
      .filter((challenge) =>
        romHash
          ? challengeRomHashes(challenge).includes(romHash)
          : raGameId !== undefined && challenge.raGameId === raGameId,
      )
    return { hashes: [...new Set(known.flatMap(challengeRomHashes))] }
  }),

  endpoint('POST /challenges/{challengeId}/results', (call) => {
    const { store, account, body, now } = call
    const challenge = store.get('challenge', call.params.challengeId)
    const isOpen = challenge?.status === 'PUBLISHED' || canAuthor(account)
    // `stageId` is optional in the body, but if it is sent it has to be the stage of the
    // challenge.
    if (!challenge || !isOpen || challenge.stageId !== (body.text('stageId') ?? challenge.stageId))
      throw notFound('Challenge')
    // Called only for its refusals; the set itself is not needed here.
    openSetGet(call, stageGet(call, challenge.stageId).setId)
    const run = { accountId: account.id, challengeId: challenge.id }
    const result = { elapsedFrames: framesRequired(call), score: body.number('score') ?? 0 }
    // The score is not compared: a repeat with the same length but another score still gets the
    // earlier id, and the new score is dropped.
    const known = store.first('challengeAttempt', { ...run, elapsedFrames: result.elapsedFrames }, NEWEST)
    if (known && isSameRun(known, now)) return { challengeAttemptId: known.id }
    const attempt = { id: idNew(), ...run, ...result, createdAt: now.toISOString() }
    return { challengeAttemptId: store.insert('challengeAttempt', attempt).id }
  }),

  endpoint('POST /challenges/stages/{stageId}/results', (call) => {
    const { store, account, body, now } = call
    const { id: stageId, setId, timeLimitFrames } = stageGet(call, call.params.stageId)
    const { maxLives = LIVES_DEFAULT } = openSetGet(call, setId)
    const elapsedFrames = framesRequired(call)
    // Kept between 0 and the maximum of the set. With a maximum of 3, a sent 5 becomes 3 and -1
    // becomes 0; a missing number counts as 0.
    const livesRemaining = Math.max(0, Math.min(maxLives, body.number('livesRemaining') ?? 0))
    const known = store.first('stageAttempt', { accountId: account.id, stageId, elapsedFrames }, NEWEST)
    // Lives affect the grade, so a run of equal length with other lives is stored as a new
    // attempt.
    if (known?.livesRemaining === livesRemaining && isSameRun(known, now)) return { stageAttemptId: known.id }
    // Only published challenges count towards the star times. The grade is saved with the attempt,
    // so a later change to a limit does not alter it.
    const starFrames = stageStarFrames(store.find('challenge', { stageId, status: 'PUBLISHED' }), timeLimitFrames)
    const attempt = store.insert('stageAttempt', {
      id: idNew(),
      accountId: account.id,
      setId,
      stageId,
      elapsedFrames,
      livesRemaining,
      score: body.number('score') ?? 0,
      ...stageGrade({ totalFrames: elapsedFrames, lives: livesRemaining, maxLives, starFrames }),
      createdAt: now.toISOString(),
    })
    // The reward of a campaign is there when its last stage has been cleared, not when somebody asks for it.
    achievementsEvaluate(store, account.id, now)
    return { stageAttemptId: attempt.id }
  }),

  endpoint('POST /challenges/stages/{stageId}/replays', (call) => {
    const { store, account, body, now } = call
    const { id: stageId } = stageGet(call, call.params.stageId)
    const attempt = store.get('stageAttempt', body.textRequired('stageAttemptId'))
    // This also covers an unknown attempt, whose `accountId` is undefined. The attempts of other
    // players look as if they did not exist.
    if (attempt?.accountId !== account.id || attempt.stageId !== stageId) throw notFound('Stage attempt')
    // There is one replay per attempt. Sending it again returns the first id before any of the new
    // data is read.
    const known = store.first('stageReplay', { stageAttemptId: attempt.id })
    if (known) return { id: known.id }
    if (attempt.stars < 3) throw new Refusal(400, 'Only runs with three stars are kept')
    const items = body.list<ReplayItem>('items') ?? []
    if (!items.length) throw new Refusal(400, 'items should not be empty')
    // All items are checked and decoded before the first `contentPut`, so a bad item in the middle
    // leaves no content behind.
    const replays = items.map(({ challengeId, challengeAttemptId, replayBase64 }) => {
      if (store.get('challenge', String(challengeId))?.stageId !== stageId) throw notFound('Challenge')
      const run = challengeAttemptId ? store.get('challengeAttempt', String(challengeAttemptId)) : undefined
      if (challengeAttemptId && (run?.accountId !== account.id || run.challengeId !== challengeId))
        throw notFound('Challenge attempt')
      const bytes = Buffer.from(String(replayBase64 ?? ''), 'base64')
      if (!bytes.length) throw new Refusal(400, 'replayBase64 holds no data')
      return bytes
    })
    const id = idNew()
    // The number in the name is the position in `items`: the bytes of the second item are under
    // `.1`. The list stored below has to keep this order.
    for (const [index, bytes] of replays.entries()) store.contentPut(`${id}.${index}`, bytes)
    const rom = Buffer.from(body.text('romBase64') ?? '', 'base64')
    // Many replays are of one game file: it is kept once.
    const romContentId = rom.length ? `replay-rom.${createHash('sha256').update(rom).digest('hex')}` : null
    if (romContentId) store.contentPut(romContentId, rom)
    const { coreWasmSha1, corePackageRevision, clientPlatform, clientVersion } = body.all
    store.insert('stageReplay', {
      id,
      accountId: account.id,
      stageId,
      stageAttemptId: attempt.id,
      items: items.map(({ challengeId, challengeAttemptId = null, elapsedFrames, score }) => ({
        challengeId,
        challengeAttemptId,
        elapsedFrames,
        score,
      })),
      romContentId,
      core: { coreWasmSha1, corePackageRevision, clientPlatform, clientVersion },
      createdAt: now.toISOString(),
    })
    return { id }
  }),
]

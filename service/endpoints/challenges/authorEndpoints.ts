/*
 * Lets challenge authors list, edit, publish and import challenges. Each endpoint checks the role
 * through `authorRequire`, and changes to a single challenge go through `challengeChange`, which
 * answers with a fresh `draftRecord`. That record names the faults that still prevent publishing;
 * drafts may be saved with them, and only the publish endpoint refuses because of them.
 */
import { challengeRomHashes, romHashClean } from '../../../common/challenges/romHashes'
import { challengeStarFrames } from '../../../common/challenges/stageGrade'
import type { SystemCodeType } from '../../../common/enumerations'
import type { ChallengeDraft } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import type { StoredChallenge } from '../../store/communityKinds'
import { idNew } from '../../store/ids'
import { canAuthor, challengeRecord } from './challengeSets'

/**
 * The only fields that the plain PUT of a challenge changes; anything else in its body is ignored.
 */
const FRAME_FIELDS = ['timeLimitFrames', 'twoStarFrames', 'threeStarFrames', 'rainbowFrames'] as const

function authorRequire({ account }: ServiceCall) {
  if (!canAuthor(account)) throw new Refusal(403, 'Only challenge authors may do this')
}

/** The reasons why a challenge cannot be published yet. */
function faultsFind(challenge: StoredChallenge, stageLimitFrames: number): string[] {
  // The challenge's own limit goes before the limit of its stage.
  const limit = challenge.timeLimitFrames ?? stageLimitFrames
  // Fewer frames are better, so the best grade has the smallest number. With a limit of 1200, the
  // times 600, 900 and 1200 for rainbow, three and two stars pass; 1300 for two stars fails, and
  // so do equal times for two grades.
  const { twoStars, threeStars, rainbow } = challengeStarFrames(challenge, stageLimitFrames)
  return [
    ...(challenge.stateId ? [] : ['The starting point is missing.']),
    ...(challenge.successTrigger ? [] : ['The success trigger is missing.']),
    ...(rainbow < threeStars && threeStars < twoStars && twoStars <= limit
      ? []
      : ['The star times must rise up to the time limit.']),
  ]
}

function draftRecord(call: ServiceCall, challenge: StoredChallenge): ChallengeDraft {
  const stage = call.store.get('challengeStage', challenge.stageId)
  // A stage that is not found counts as a limit of 0, here and when publishing.
  const timeLimitFrames = stage?.timeLimitFrames ?? 0
  const errors = faultsFind(challenge, timeLimitFrames)
  return {
    ...challengeRecord(call, challenge),
    status: challenge.status,
    sourceRaAchievementId: challenge.sourceRaAchievementId,
    sourceBadgeName: challenge.sourceBadgeName,
    validation: { valid: !errors.length, errors },
    stage: { id: challenge.stageId, timeLimitFrames },
  }
}

function challengeChange(
  call: ServiceCall<'challengeId'>,
  changesCreate: (challenge: StoredChallenge) => Partial<StoredChallenge>,
) {
  // The role is checked before the lookup, so somebody who is no author gets 403 for known and
  // unknown ids alike. `changesCreate` runs before `store.change`: a refusal thrown in it leaves
  // the challenge record as it was.
  authorRequire(call)
  const challenge = call.store.get('challenge', call.params.challengeId)
  if (!challenge) throw notFound('Challenge')
  return draftRecord(call, call.store.change('challenge', challenge, changesCreate(challenge)))
}

/** Whole numbers of frames from 1; null goes back to what follows from the limit. */
function framesRead({ body }: ServiceCall, names: readonly string[]) {
  return Object.fromEntries(
    names.flatMap((name) => {
      // A field that was not sent gets no entry, which keeps it apart from one sent as null. A
      // body with 900 for `twoStarFrames` and null for `rainbowFrames` gives exactly these two
      // entries.
      if (!body.has(name)) return []
      const value = body.number(name) ?? null
      if (value !== null && (!Number.isInteger(value) || value < 1))
        throw new Refusal(400, `${name} must be a whole number from 1`)
      return [[name, value]]
    }),
  )
}

export const authorEndpoints = [
  endpoint('GET /challenges/admin/challenges', (call) => {
    authorRequire(call)
    const { store, query } = call
    // The wanted hash is cleaned before it is compared. Without a usable hash the filter below
    // lets every challenge pass; with one, a match on any of the challenge's hashes is enough.
    const romHash = romHashClean(query.text('romHash'))
    return store
      .find('challenge', {
        gameId: query.text('gameId'),
        systemCode: query.text('systemCode') as SystemCodeType | undefined,
        status: query.text('status'),
      })
      .filter((challenge) => !romHash || challengeRomHashes(challenge).includes(romHash))
      .map((challenge) => draftRecord(call, challenge))
  }),

  endpoint('PUT /challenges/{challengeId}', (call) => challengeChange(call, () => framesRead(call, FRAME_FIELDS))),

  endpoint('PUT /challenges/{challengeId}/state', (call) =>
    challengeChange(call, (challenge) => {
      const { store, body } = call
      // `Buffer.from` does not throw on bad base64 but skips what it cannot read, so the length is
      // tested instead.
      const state = Buffer.from(body.textRequired('stateBase64'), 'base64')
      // The thumbnail is optional. `hasStateThumb` records whether there is one, and
      // `challengeRecord` gives an address for it only then.
      const thumb = Buffer.from(body.text('thumbnailBase64') ?? '', 'base64')
      if (!state.length) throw new Refusal(400, 'stateBase64 holds no data')
      // The program caches the files by address. A new id gives changed files new addresses.
      const stateId = idNew()
      // The state is kept under its id and the picture under the same id with `.thumb`; code that
      // reads or removes them depends on these names.
      store.contentPut(stateId, state)
      if (thumb.length) store.contentPut(`${stateId}.thumb`, thumb)
      // Null before the first upload, when there are no earlier files to remove.
      if (challenge.stateId) {
        store.contentRemove(challenge.stateId)
        store.contentRemove(`${challenge.stateId}.thumb`)
      }
      // The patch fields describe this upload alone, so those not sent go back to null. Only
      // `corePackageRevision` keeps its earlier value when it is missing.
      return {
        stateId,
        hasStateThumb: thumb.length > 0,
        romHash: romHashClean(body.textRequired('romHash')),
        coreKey: body.textRequired('coreKey'),
        corePackageRevision: body.number('corePackageRevision') ?? challenge.corePackageRevision,
        romPatchProfile: body.text('romPatchProfile') ?? null,
        romPatchProfileHash: body.text('romPatchProfileHash') ?? null,
        patchedRomHash: body.text('patchedRomHash') ?? null,
      }
    }),
  ),

  endpoint('POST /challenges/{challengeId}/publish', (call) =>
    challengeChange(call, (challenge) => {
      // The faults are worked out again from the stored challenge and stage, by the same check
      // that `draftRecord` reports. All of them are returned together, so an author sees every
      // reason at once.
      const stage = call.store.get('challengeStage', challenge.stageId)
      const faults = faultsFind(challenge, stage?.timeLimitFrames ?? 0)
      if (faults.length) throw new Refusal(400, faults)
      return { status: 'PUBLISHED' }
    }),
  ),

  endpoint('POST /challenges/{challengeId}/unpublish', (call) => challengeChange(call, () => ({ status: 'DRAFT' }))),

  endpoint('PUT /challenges/stages/{stageId}/config', (call) => {
    authorRequire(call)
    const { store, params } = call
    const stage = store.get('challengeStage', params.stageId)
    if (!stage) throw notFound('Stage')
    const { timeLimitFrames } = framesRead(call, ['timeLimitFrames'])
    const { setId, ...record } = store.change('challengeStage', stage, {
      timeLimitFrames: timeLimitFrames ?? undefined,
    })
    // There is no filter on the status, so the answer holds drafts as well as published challenges
    // of the stage.
    const challenges = store.find('challenge', { stageId: stage.id })
    return { ...record, challenges: challenges.map((challenge) => challengeRecord(call, challenge)) }
  }),

  // An achievement becomes the draft of a challenge, in the first set that is still being made.
  endpoint('POST /challenges/ra-achievements/{raAchievementId}/import', (call) => {
    authorRequire(call)
    const { store, params, body } = call
    const sourceRaAchievementId = Number(params.raAchievementId)
    if (!Number.isInteger(sourceRaAchievementId)) throw new Refusal(400, 'The achievement must be a number')
    // Importing an achievement again returns the challenge that already exists, whatever its
    // status, and ignores the rest of the body. This keeps it to one challenge per achievement.
    const known = store.find('challenge').find((row) => row.sourceRaAchievementId === sourceRaAchievementId)
    if (known) return draftRecord(call, known)
    const game = store.get('game', body.textRequired('gameId'))
    if (!game) throw notFound('Game')
    // Only the unpublished set with the lowest slug is tried, and in it the stage with the lowest
    // index. If that set has no stage, the import is refused even when a later set has one.
    const set = store.first('challengeSet', { publishedAt: null }, { order: 'slug' })
    const stage = store.first('challengeStage', set ? { setId: set.id } : { id: '' }, { order: 'index' })
    if (!stage) throw new Refusal(400, 'There is no unpublished challenge set')
    // The draft starts without a state, so it cannot be published until one is uploaded; that
    // upload also replaces `romHash` and `coreKey`. The frame fields are null, so its limit is the
    // one of the stage.
    const draft = store.insert('challenge', {
      id: idNew(),
      stageId: stage.id,
      status: 'DRAFT',
      title: body.text('title') ?? '',
      objectiveText: body.text('description') ?? '',
      difficulty: 5,
      gameId: game.id,
      systemCode: game.systemCode,
      raGameId: game.idRa,
      romHash: romHashClean(body.text('romHash')),
      coreKey: '',
      corePackageRevision: 0,
      stateId: null,
      hasStateThumb: false,
      successTrigger: body.text('successTrigger') ?? '',
      failTrigger: null,
      timeLimitFrames: null,
      twoStarFrames: null,
      threeStarFrames: null,
      rainbowFrames: null,
      points: null,
      sourceRaAchievementId,
      sourceBadgeName: body.text('badgeName') ?? '',
    })
    return draftRecord(call, draft)
  }),
]

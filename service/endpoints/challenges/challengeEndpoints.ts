import { createHash } from 'node:crypto'
import type { Campaign } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import { idNew } from '../../store/ids'
import { hashesOf, setDetails, setRecord } from './challengeSets'
import { MAX_LIVES, stageGrade } from './grading'

interface ReplayItem {
  challengeId: string
  challengeAttemptId?: string
  replayBase64: string
  elapsedFrames: number
  score: number
}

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

export const challengeEndpoints = [
  endpoint('GET /challenges/sets', (call) =>
    call.store.find('challengeSet', {}, { order: 'slug' }).map((set) => setRecord(call, set)),
  ),

  endpoint('GET /challenges/sets/{setId}', (call) => {
    const set = call.store.get('challengeSet', call.params.setId)
    if (!set) throw notFound('Challenge set')
    return setDetails(call, set)
  }),

  endpoint('GET /challenges/campaigns', ({ store, addresses }) =>
    store.find('campaign', { isActive: true }).map(({ isActive, ...campaign }): Campaign => {
      const picture = addresses.media(`/media/poster/${encodeURIComponent(campaign.title)}.svg`)
      const setCount = store.count('challengeSet', { groupSlug: campaign.groupSlug })
      return { ...campaign, urlBanner: picture, urlThumb: picture, setCount }
    }),
  ),

  endpoint('GET /challenges/rom-hashes', ({ store, query }) => {
    const romHash = query.text('romHash')?.trim().toLowerCase()
    const raGameId = query.number('raGameId')
    const known = store
      .find('challenge')
      .filter((challenge) =>
        romHash ? hashesOf(challenge).includes(romHash) : raGameId !== undefined && challenge.raGameId === raGameId,
      )
    return { hashes: [...new Set(known.flatMap(hashesOf))] }
  }),

  endpoint('POST /challenges/{challengeId}/results', (call) => {
    const { store, account, body, now } = call
    const challenge = store.get('challenge', call.params.challengeId)
    if (!challenge) throw notFound('Challenge')
    const attempt = store.insert('challengeAttempt', {
      id: idNew(),
      accountId: account.id,
      challengeId: challenge.id,
      elapsedFrames: framesRequired(call),
      score: body.number('score') ?? 0,
      createdAt: now.toISOString(),
    })
    return { challengeAttemptId: attempt.id }
  }),

  endpoint('POST /challenges/stages/{stageId}/results', (call) => {
    const { store, account, body, now } = call
    const { id: stageId, setId, timeLimitFrames } = stageGet(call, call.params.stageId)
    const maxLives = store.get('challengeSet', setId)?.maxLives ?? MAX_LIVES
    const elapsedFrames = framesRequired(call)
    const livesRemaining = Math.max(0, Math.min(maxLives, body.number('livesRemaining') ?? 0))
    const challenges = store.find('challenge', { stageId, status: 'PUBLISHED' })
    const attempt = store.insert('stageAttempt', {
      id: idNew(),
      accountId: account.id,
      setId,
      stageId,
      elapsedFrames,
      livesRemaining,
      score: body.number('score') ?? 0,
      ...stageGrade(challenges, timeLimitFrames, { elapsedFrames, livesRemaining, maxLives }),
      createdAt: now.toISOString(),
    })
    return { stageAttemptId: attempt.id }
  }),

  endpoint('POST /challenges/stages/{stageId}/replays', (call) => {
    const { store, account, body, now } = call
    const { id: stageId } = stageGet(call, call.params.stageId)
    const attempt = store.get('stageAttempt', body.textRequired('stageAttemptId'))
    if (attempt?.accountId !== account.id || attempt.stageId !== stageId) throw notFound('Stage attempt')
    const items = body.list<ReplayItem>('items') ?? []
    if (!items.length) throw new Refusal(400, 'items should not be empty')
    const id = idNew()
    items.forEach((item, index) => {
      const bytes = Buffer.from(String(item.replayBase64 ?? ''), 'base64')
      if (!bytes.length) throw new Refusal(400, 'replayBase64 holds no data')
      store.contentPut(`${id}.${index}`, bytes)
    })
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

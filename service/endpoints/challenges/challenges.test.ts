/*
 * Drives the challenge endpoints of one running service, from listing and playing sets to rewards
 * and publishing. The tests share that service and whatever it has stored, so they build on each
 * other: the first one finishes "First Steps" for dev-player, which opens "Second Wind" for that
 * player but not for dev-new. Progress is therefore compared with a value read beforehand, or
 * fetched again after each change. Calls go over HTTP with a token that names the player, while
 * the state files are also loaded into a real NES machine.
 */
import { readFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { SUMMIT_TRIALS, summitTrialsSetTitles } from '../../../common/challenges/summitTrials'
import type { AchievementCatalogItem, ChallengeDraft, ChallengeSet } from '../../../common/records'
import { otherSetRows, summitTrialsRows } from '../../data/challengeSets'
import { isTrackedGame } from '../../gameFiles/trackedGames'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'
import { ChallengeJudge } from '../../webCores/achievements/ChallengeJudge'
import { nesMachine } from '../../webCores/machines/nes'
import { fingerprintOf, stateBytesUnpack } from '../../webCores/stateBytes'

/**
 * Filled by beforeAll, so the helpers below can only be called from inside a test.
 */
let service: ServiceForTests
beforeAll(async () => {
  // The clock stands still for the whole file, so a result and its repetition reach the service at
  // the same service time.
  service = await serviceForTests({ now: () => new Date('2026-05-01T12:00:00Z') })
})
afterAll(() => service.stop())

const token = 'dev-player'
/**
 * The player can be chosen here, whereas details are read as dev-player throughout.
 */
const sets = async (of = token): Promise<ChallengeSet[]> => service.get('/challenges/sets', {}, of)
const details = async (id: string): Promise<ChallengeSet> => service.get(`/challenges/sets/${id}`, {}, token)

test('a set is played on the cartridges of the computer, opens the next one, and ranks its runs', async () => {
  // Read before anything is played, since the result posted further down changes what is locked.
  const known = await sets()
  const [first, second, draft] = ['First Steps', 'Second Wind', 'Under Construction'].map((title) =>
    known.find((set) => set.title === title),
  )
  expect(first).toMatchObject({ playable: true, locked: false, missingRomHashes: [] })
  expect(second).toMatchObject({ playable: false, locked: true, requiredSetTitle: first!.title })
  expect(draft).toMatchObject({ playable: false, publishedAt: null, leaderboard: null })
  // The same set for a player who lacks its cartridge: being playable depends on the account, not
  // on the set alone.
  expect((await sets('dev-new')).find(({ id }) => id === first!.id)).toMatchObject({
    playable: false,
    romHashToUserFileId: {},
  })

  // The leaderboard from before the run is kept, because its count depends on the starting data
  // and only the difference is checked.
  const { stages, leaderboard } = await details(first!.id)
  const stage = stages!.at(-1)!
  const [challenge] = stage.challenges
  // Fetched without a token: the address alone is enough to load the state.
  expect((await fetch(challenge!.urlState!)).status).toBe(200)
  expect(await service.get('/challenges/rom-hashes', { romHash: challenge!.romHash })).toEqual({
    hashes: [challenge!.romHash],
  })
  // Gives back status and body together, so that refusals can be checked like successes.
  const post = (path: string, body: Record<string, unknown>) => service.call('POST', path, { token, body })
  await post(`/challenges/${challenge!.id}/results`, { elapsedFrames: 700, score: 250, stageId: stage.id })
  const result = { elapsedFrames: 700, livesRemaining: 6, score: 250 }
  const { stageAttemptId } = (await post(`/challenges/stages/${stage.id}/results`, result)).body
  // A slower run with one life left. By stageGrade it earns at most one star, so it must raise the
  // attempts to 2 while the 700 frames, the three stars and the rainbow of the first run stay.
  await post(`/challenges/stages/${stage.id}/results`, { ...result, elapsedFrames: 1500, livesRemaining: 1 })

  const after = await details(first!.id)
  expect(after.progressByChallengeId![challenge!.id]).toEqual({ bestTimeFrames: 700, bestStars: 3 })
  const progress = { bestTimeFrames: 700, bestStars: 3, attempts: 2, isRainbow: true }
  expect(after.progressByStageId![stage.id]).toEqual(progress)
  // Two results were posted, yet the board grows by one run: the second belongs to the same player
  // and improves nothing.
  expect(after.leaderboard!.runCount).toBe(leaderboard!.runCount + 1)
  expect(after.leaderboard!.entries.map((entry) => entry.displayName)).toContain('Robin Player')
  // Finishing the last stage of "First Steps" is enough to open the set that requires it.
  expect((await sets()).find(({ id }) => id === second!.id)).toMatchObject({ locked: false, playable: true })

  // The replay hangs on the attempt that the first stage result created, so that result has to be
  // posted before.
  const replay = { stageAttemptId, items: [{ challengeId: challenge!.id, replayBase64: 'AAAA', elapsedFrames: 700 }] }
  expect((await post(`/challenges/stages/${stage.id}/replays`, replay)).body.id).toBeTruthy()
  // Sent without dev-player's token. The attempt of another player is answered as not found rather
  // than as forbidden.
  const foreign = await service.call('POST', `/challenges/stages/${stage.id}/replays`, { body: replay })
  expect(foreign.status).toBe(404)
  // The body is otherwise the accepted one, so the refusal comes from the zero frames.
  expect((await post(`/challenges/stages/${stage.id}/results`, { ...result, elapsedFrames: 0 })).status).toBe(400)
})

test('every set of the campaign can be played, from states that the NES core loads', async () => {
  const campaign = (await sets()).filter(({ groupSlug }) => groupSlug === SUMMIT_TRIALS.groupSlug)
  // The order counts as well: the sets must come in the order of the campaign.
  expect(campaign.map(({ title }) => title)).toEqual(summitTrialsSetTitles)
  // Comparing the offenders with an empty list makes a failure name the sets, which a plain true
  // or false would not.
  expect(campaign.filter(({ playable }) => !playable)).toEqual([])
  // Promise.all keeps the order, so all[0] holds the details of campaign[0]; the file lookup below
  // relies on that.
  const all = await Promise.all(campaign.map(({ id }) => details(id)))
  // Games with scenes for a tracker count no points.
  const played = all.flatMap(({ stages }) => stages!.flatMap(({ challenges }) => challenges))
  expect(played.filter(({ systemCode, game }) => isTrackedGame({ systemCode, ...game }))).toEqual([])
  const [challenge] = all[0]!.stages![0]!.challenges
  const fileId = campaign[0]!.romHashToUserFileId[challenge!.romHash]!
  // The answer names a path on this computer, so the cartridge is read straight from disk.
  const { path } = await service.get(`/account/files/${fileId}`, {}, token)
  const game = new Uint8Array(readFileSync(path))

  const state = stateBytesUnpack(new Uint8Array(await (await fetch(challenge!.urlState!)).arrayBuffer()))
  // The fingerprint ties the state to the exact bytes of the cartridge; a state made from another
  // dump would not match.
  expect(state).toMatchObject({ core: 'FCEUmm', game: fingerprintOf(game) })
  const picture = Buffer.from(await (await fetch(challenge!.urlStateThumb!)).arrayBuffer())
  // A PNG file has these three letters in bytes 1 to 3, after one byte that is not ASCII. The end
  // index 4 is exclusive.
  expect(picture.toString('latin1', 1, 4)).toBe('PNG')

  const about = { coreTitle: '', systems: [], binary: new Uint8Array(), onSound() {} }
  const machine = nesMachine({ ...about, memoryTake: (length) => new Uint8Array(length) })
  // The game goes in first, since a state can only be restored into a machine that holds its game.
  machine.gameLoad({ name: 'game.nes', bytes: game, save: null, discs: [] })
  expect(machine.stateLoad(state!.machine as object)).toBe(true)
  const judge = new ChallengeJudge(machine.judgedMemoryGet)
  judge.start()
  // The triggers come from the data rows of the campaign and of the other sets, because they are
  // checked as text and need no played stage.
  const rows = [...summitTrialsRows, ...otherSetRows].flatMap(({ stages }) => stages.flat())
  // A challenge without a fail trigger gives an empty string, which the filter drops.
  const triggers = rows.flatMap(({ success, fail }) => [success, fail ?? '']).filter(Boolean)
  // The judge answers 0 for a trigger it accepts. The id 1 can be used again and again because
  // only that answer matters, and what is left in the list are the refused texts.
  expect(triggers.filter((trigger) => judge.add(1, trigger) !== 0)).toEqual([])
})

test('three stars on every stage of the campaign bring its rewards, and nobody else has any of it', async () => {
  const post = (path: string, body: Record<string, unknown>) => service.call('POST', path, { token, body })
  // Gives one flag for each code in the order of achievementCodes: first the reward for three
  // stars, then the one for rainbows. A code that the catalog lacks makes this throw.
  const rewards = async (of = token) => {
    const { catalog } = await service.get('/account/achievements', { skipStaleEval: 1 }, of)
    const codes = Object.values(SUMMIT_TRIALS.achievementCodes)
    return codes.map((code) => catalog.find((item: AchievementCatalogItem) => item.code === code).unlocked)
  }
  const campaign = (await sets()).filter(({ groupSlug }) => groupSlug === SUMMIT_TRIALS.groupSlug)
  const stages = (await Promise.all(campaign.map(({ id }) => details(id)))).flatMap((set) => set.stages!)
  // pop also takes the stage out of the list, so the loop below plays all stages but this one.
  const last = stages.pop()!
  const resultsPath = (id: string) => `/challenges/stages/${id}/results`
  for (const { id } of stages) await post(resultsPath(id), { elapsedFrames: 120, livesRemaining: 6, score: 1 })
  // One stage without a result holds back both rewards.
  expect(await rewards()).toEqual([false, false])
  // Three stars without a rainbow: a life is gone.
  await post(resultsPath(last.id), { elapsedFrames: 120, livesRemaining: 5, score: 1 })
  // Five lives still allow three stars, min(3, 5), but the rainbow asks for all six.
  expect(await rewards()).toEqual([true, false])
  // The same time with no life lost adds the one rainbow that was missing.
  await post(resultsPath(last.id), { elapsedFrames: 120, livesRemaining: 6, score: 1 })
  expect(await rewards()).toEqual([true, true])
  expect(await rewards('dev-admin')).toEqual([false, false])
})

test('a result that comes twice counts once, and one that is not due not at all', async () => {
  const post = (path: string, body: Record<string, unknown>, of = token) =>
    service.call('POST', path, { token: of, body })
  // Fetches the set anew on each call, so progress read through it is current.
  const setGet = async (title: string) => details((await sets()).find((set) => set.title === title)!.id)
  const stage = (await setGet('Lost by Ten')).stages![0]!
  // A stage that was never played has no progress entry, which counts as zero attempts.
  const attempts = async () => (await setGet('Lost by Ten')).progressByStageId![stage.id]?.attempts ?? 0
  const before = await attempts()
  const [challenge] = stage.challenges
  const run = { elapsedFrames: 121, score: 120, stageId: stage.id }
  const one = await post(`/challenges/${challenge!.id}/results`, run)
  // The whole answer must be equal, including the id of the attempt, so the repetition leads back
  // to the first one.
  expect(await post(`/challenges/${challenge!.id}/results`, run)).toEqual(one)
  const result = { elapsedFrames: 121, livesRemaining: 6, score: 120 }
  const attempt = await post(`/challenges/stages/${stage.id}/results`, result)
  expect(await post(`/challenges/stages/${stage.id}/results`, result)).toEqual(attempt)
  expect(await attempts()).toBe(before + 1)

  const { stageAttemptId } = attempt.body
  // The answer to the challenge result is spread in to carry its challengeAttemptId along; the
  // fields after it win over any of the same name.
  const item = { challengeId: challenge!.id, ...one.body, replayBase64: 'AAAA', elapsedFrames: 121, score: 120 }
  const upload = { stageAttemptId, items: [item], romBase64: 'AAAA' }
  const replaysPath = `/challenges/stages/${stage.id}/replays`
  // The stage attempt is the player's own here, and one wrong challenge attempt is enough to
  // refuse the upload.
  const foreign = { ...upload, items: [{ ...item, challengeAttemptId: 'of somebody else' }] }
  expect((await post(replaysPath, foreign)).status).toBe(404)
  const kept = await post(replaysPath, upload)
  // Checked first, because two equal refusals would pass the comparison below too.
  expect(kept.status).toBeLessThan(300)
  expect(await post(replaysPath, upload)).toEqual(kept)

  // Read as dev-player but played as dev-new, who has not finished "First Steps" in this file.
  const locked = (await setGet('Second Wind')).stages![0]!
  const open = await post(`/challenges/stages/${locked.id}/results`, result, 'dev-new')
  expect(open).toMatchObject({ status: 403, body: { message: 'Complete "First Steps" first' } })
  // The stage of a draft answers as not found, unlike the locked one, which says what to do first.
  const draft = (await setGet('Under Construction')).stages![0]!
  expect((await post(`/challenges/stages/${draft.id}/results`, result)).status).toBe(404)
})

test('only authors see and change drafts, and only sound ones are published', async () => {
  // Only the body is returned, so refusals show up as its statusCode.
  const author = async (method: string, path: string, body = {}) =>
    (await service.call(method, `/challenges/${path}`, { token: 'dev-admin', body })).body
  expect((await service.call('GET', '/challenges/admin/challenges', { token })).status).toBe(403)
  const drafts: ChallengeDraft[] = await author('GET', 'admin/challenges')
  // Needs a draft that fails validation, so that publishing it is refused even to an author.
  const draft = drafts.find((row) => row.status === 'DRAFT' && !row.validation!.valid)!
  expect((await service.call('POST', `/challenges/${draft.id}/publish`, { token })).status).toBe(403)
  expect(await author('POST', `${draft.id}/publish`)).toMatchObject({ statusCode: 400 })

  // The hash is sent in capitals and expected back as "abc" below: it is stored in lower case.
  const state = { romHash: 'ABC', coreKey: 'fceumm', corePackageRevision: 2, thumbnailBase64: '' }
  const stored = await author('PUT', `${draft.id}/state`, { ...state, stateBase64: btoa('the state') })
  expect(await (await fetch(stored.urlState)).text()).toBe('the state')
  // Three stars up to 550 frames and two up to 500 contradict each other: a run of 520 frames
  // would get three, and nobody could get two. The draft is saved all the same but stays invalid.
  await author('PUT', draft.id, { timeLimitFrames: 600, twoStarFrames: 500, threeStarFrames: 550, rainbowFrames: 300 })
  const [changed] = (await author('GET', 'admin/challenges')).filter((row: ChallengeDraft) => row.id === draft.id)
  expect(changed).toMatchObject({ romHash: 'abc', timeLimitFrames: 600, validation: { valid: false } })

  const sound = drafts.find((row) => row.title === 'Doorstop')!
  const openHouse = (await sets()).find((set) => set.title === 'Open House')!
  // Lists what a player gets to see, so a draft shows up here only once it is published.
  const played = async () => (await details(openHouse.id)).stages![0]!.challenges.map(({ title }) => title)
  expect(await played()).toEqual(['Doorbell'])
  expect(await author('POST', `${sound.id}/publish`)).toMatchObject({ id: sound.id, status: 'PUBLISHED' })
  expect(await played()).toEqual(['Doorbell', 'Doorstop'])
  // Puts the challenge back to the status it had when the test began.
  expect(await author('POST', `${sound.id}/unpublish`)).toMatchObject({ status: 'DRAFT' })
})

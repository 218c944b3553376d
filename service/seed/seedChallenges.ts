/*
 * Seeds the challenges: sets of stages, each stage with a cartridge and its challenges, and runs
 * by players so that there are results to compare. Old unplayable challenges go first, then setAdd
 * stores each set and hands its stages to runsAdd. One counter deals out the cartridges over all
 * sets. Ids and chances come from titles and accounts instead of random numbers, so another run
 * arrives at the same ones.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { CHALLENGE_FPS } from '../../common/challenges/challengeTime'
import { LIVES_DEFAULT, stageGrade, stageStarFrames } from '../../common/challenges/stageGrade'
import { SUMMIT_TRIALS } from '../../common/challenges/summitTrials'
import { type ChallengeSetRow, otherSetRows, summitTrialsRows } from '../data/challengeSets'
import { slugCreate } from '../endpoints/titles'
import { nesGame } from '../gameFiles/nesGame'
import { isTrackedGame } from '../gameFiles/trackedGames'
import type { StoredChallenge } from '../store/communityKinds'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { demoFileRead, fileNameCreate, gameHashOf } from './demoFiles'
import { chance } from './seedGames'
import { otherPlayers } from './seedPlayers'

const DAY_MS = 86_400_000
/**
 * Each passed challenge brings this score, so a stage with three of them brings 600.
 */
const RUN_SCORE = 200
const STAGE_SECONDS = 30
const PUBLISHED_AT = '2025-11-03T09:00:00.000Z'

interface Cartridge {
  game: StoredGame
  bytes: Buffer
  romHash: string
  /** Other revisions of the game. */
  others?: string[]
}

/** The demo players' NES games that count points, with the fingerprints that players' programs find for them. */
function cartridgesFind(store: Store, players: string[], dataFolder: string): Cartridge[] {
  // Keyed by fingerprint: files with the same bytes make one cartridge.
  const found = new Map<string, Cartridge>()
  for (const file of store.find('userFile', { accountId: players[0], systemCode: 'NES' })) {
    const game = file.gameId ? store.get('game', file.gameId) : undefined
    const bytes = game && !isTrackedGame(game) ? demoFileRead(file, dataFolder) : undefined
    if (!game || !bytes) continue
    const romHash = gameHashOf('NES', bytes)
    if (!found.has(romHash)) found.set(romHash, { game, bytes, romHash })
    // The other demo players have records of the same file. Only those with the same path get the
    // fingerprint, as another file of the game may hold other bytes.
    for (const own of store.find('userFile', { accountId: players, gameId: game.id }))
      if (own.path === file.path) store.change('userFile', own, { fileHash: romHash })
  }
  return [...found.values()]
}

/** Makes a cartridge that the demo players lack. It lies beside their library, for whoever wants to add it. */
function cartridgeWrite(game: StoredGame, name: string, seed: number, dataFolder: string): Cartridge {
  const folder = join(dataFolder, 'more games')
  const bytes = nesGame(game.title, seed)
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, `${fileNameCreate(game.title)} ${name}.nes`), bytes)
  return { game, bytes, romHash: gameHashOf('NES', bytes) }
}

/**
 * Challenges of earlier builds that nobody can play give way to others. Some start from texts, which no core loads, and
 * some in games that follow a tracker's scenes and count no points.
 */
function unplayableChallengesRemove(store: Store) {
  for (const { id, stateId, gameId } of store.find('challenge')) {
    if (!stateId) continue
    // Latin1 turns each byte into one character, so a binary state can be compared with the text
    // as well.
    const isText = store.contentGet(stateId)?.toString('latin1').startsWith('Vantor demo state')
    // Other states were captured by authors, who may take any game.
    const isOfSeed = store.get('startingPoint', stateId) !== undefined
    const game = store.get('game', gameId)
    // A text always goes. A state with a starting point goes only if its game is a tracked one.
    if (!isText && !(isOfSeed && game && isTrackedGame(game))) continue
    store.remove('startingPoint', stateId)
    store.contentRemove(stateId)
    store.contentRemove(`${stateId}.thumb`)
    store.removeWhere('challengeAttempt', { challengeId: id })
    store.remove('challenge', id)
  }
}

/**
 * Where a set stands. Without a groupSlug it is outside the campaign, and its challenges carry no
 * points.
 */
interface SetPlace {
  slug: string
  groupSlug: string | null
  difficulty: number
}

/**
 * What setAdd hands to runsAdd: the stored challenges with the limit that applies where a
 * challenge has none of its own.
 */
interface SeededStage {
  setId: string
  stageId: string
  timeLimitFrames: number
  challenges: StoredChallenge[]
}

export function challengesSeed(store: Store, players: string[], dataFolder: string, now: Date) {
  // Comes before any set is added, so it looks only at challenges of earlier runs.
  unplayableChallengesRemove(store)
  const { groupSlug } = SUMMIT_TRIALS
  store.put('campaign', {
    id: idOf('campaign', groupSlug),
    slug: groupSlug,
    groupSlug,
    title: 'Summit Trials',
    description: 'Short trials, one save state each, all the way to the top.',
    isActive: true,
  })
  // Shared by both loops below, so the summit trials go on with the cartridge after the last one
  // used by the other sets.
  const cartridgeGet = cartridgesOneByOne(store, players, dataFolder)
  const setSeed = (row: ChallengeSetRow, place: SetPlace) =>
    runsAdd(store, setAdd(store, row, place, cartridgeGet), row, players, now)

  for (const [index, row] of otherSetRows.entries())
    setSeed(row, { slug: slugCreate(row.title), groupSlug: null, difficulty: 1 + index })
  for (const [index, row] of summitTrialsRows.entries()) {
    // Spreads the rows over the levels 1 to 10. With 20 rows, the first two get 1 and the last
    // gets 1 + floor(9.5) = 10.
    const difficulty = 1 + Math.floor((index * 10) / summitTrialsRows.length)
    setSeed(row, { slug: `summit-${String(index + 1).padStart(2, '0')}`, groupSlug, difficulty })
  }
}

/** One game after another, so that all stages together show much of the library. */
function cartridgesOneByOne(store: Store, players: string[], dataFolder: string) {
  const cartridges = cartridgesFind(store, players, dataFolder)
  const owned = new Set(store.find('userGame', { accountId: players }).map(({ gameId }) => gameId))
  // Needs at least one NES game in the store, not for adults, that no demo player owns.
  const foreign = store.find('game', { systemCode: 'NES', isAdult: false }).find(({ id }) => !owned.has(id))!
  let stageNumber = 0
  return (lacks: ChallengeSetRow['lacks']): Cartridge => {
    // The count rises with every call, even if the cartridge is not used. With three cartridges,
    // the calls get 0, 1, 2, 0 and so on. If there are none, the result is undefined and the next
    // line writes one.
    const cartridge = cartridges[stageNumber++ % Math.max(1, cartridges.length)]
    if (!cartridge || lacks === 'file') return cartridgeWrite(foreign, '(USA)', 1, dataFolder)
    if (!lacks) return cartridge
    const { game, romHash } = cartridge
    // The players own the game, but in another revision. The seed is one more than the one
    // demoFileWrite takes by default, and the fingerprint of their own file goes into others,
    // which setAdd lists as supported too.
    return { ...cartridgeWrite(game, '(USA) (Rev 1)', game.title.length + 1, dataFolder), others: [romHash] }
  }
}

function setAdd(
  store: Store,
  { title, requires, lacks, isDraft = false, stages }: ChallengeSetRow,
  { slug, groupSlug, difficulty }: SetPlace,
  cartridgeGet: (lacks: ChallengeSetRow['lacks']) => Cartridge,
): SeededStage[] {
  // The id follows from the title alone. So a set can name the one it requires by title, even if
  // that one is added later.
  const setId = idOf('challengeSet', title)
  store.put('challengeSet', {
    id: setId,
    title,
    slug,
    groupSlug,
    publishedAt: isDraft ? null : PUBLISHED_AT,
    requiredSetId: requires ? idOf('challengeSet', requires) : null,
  })
  return stages.map((challenges, index) => {
    // Asked once for each stage, so all its challenges are played with the same cartridge.
    const { game, bytes, romHash, others = [] } = cartridgeGet(lacks)
    // Named after the bytes: stages with the same cartridge share one stored copy.
    const gameContentId = `challenge-game.${romHash}`
    store.contentPut(gameContentId, bytes)
    const stageId = idOf('challengeStage', `${title} ${index}`)
    const timeLimitFrames = STAGE_SECONDS * CHALLENGE_FPS
    store.ensure('challengeStage', { id: stageId, setId, index, timeLimitFrames })
    const records = challenges.map((challenge): StoredChallenge => {
      // Challenges of one stage need different titles, or they would get the same id.
      const id = idOf('challenge', `${title} ${index} ${challenge.title}`)
      const stateId = challenge.isWithoutStart ? null : idOf('challengeState', id)
      if (stateId) store.ensure('startingPoint', { id: stateId, gameContentId, memory: challenge.start ?? {} })
      // The first four hex digits of the id give a number from 0 to 65535 that stays the same on
      // every run. An id that begins with 00ff gives 255, and so 9255 and 90255 below.
      const sourceNumber = Number.parseInt(id.slice(0, 4), 16)
      // The record that ensure returns is passed on, and the runs read their limits and status
      // from it. Points grow with the difficulty: 100 at level 1, 280 at level 10.
      return store.ensure('challenge', {
        id,
        stageId,
        status: isDraft || challenge.isDraft ? 'DRAFT' : 'PUBLISHED',
        title: challenge.title,
        objectiveText: challenge.objective,
        difficulty,
        gameId: game.id,
        systemCode: game.systemCode,
        raGameId: game.idRa,
        romHash,
        supportedRomHashes: [romHash, ...others],
        coreKey: 'fceumm',
        corePackageRevision: 1,
        stateId,
        hasStateThumb: !!stateId,
        successTrigger: challenge.success,
        failTrigger: challenge.fail ?? null,
        timeLimitFrames: challenge.seconds ? challenge.seconds * CHALLENGE_FPS : null,
        twoStarFrames: null,
        threeStarFrames: null,
        rainbowFrames: null,
        points: groupSlug ? 80 + 20 * difficulty : null,
        sourceRaAchievementId: 9000 + sourceNumber,
        sourceBadgeName: String(90_000 + sourceNumber),
      })
    })
    return { setId, stageId, timeLimitFrames, challenges: records }
  })
}

function runsAdd(
  store: Store,
  stages: SeededStage[],
  { runnerCount = 0, demoRuns }: ChallengeSetRow,
  players: string[],
  now: Date,
) {
  // Leaves out the first two of the other players. With a runnerCount of 0 the slice is empty.
  const runners = otherPlayers.slice(2, 2 + runnerCount)
  for (const { id } of runners) for (const stage of stages) runAdd(store, id, stage, chance(id, stage.stageId), now)
  // The demo players run only the first stages of a set, and none if the row has no demoRuns. A
  // slowness in the row applies to all of them alike; otherwise each gets one by chance.
  for (const stage of stages.slice(0, demoRuns?.stageCount ?? 0))
    for (const id of players) runAdd(store, id, stage, demoRuns?.slowness ?? chance(id, stage.stageId), now)
}

/** The slowness goes from 0 to 1. */
function runAdd(store: Store, accountId: string, stage: SeededStage, slowness: number, now: Date) {
  const { setId, stageId, timeLimitFrames } = stage
  const challenges = stage.challenges.filter(({ status }) => status === 'PUBLISHED')
  // Between 2 and 32 days ago. The chance depends on account and set, not on the stage, so all
  // stages of a set bear the same time for a player.
  const createdAt = new Date(now.getTime() - DAY_MS * (2 + 30 * chance(accountId, setId))).toISOString()
  let elapsedFrames = 0
  for (const { id: challengeId, timeLimitFrames: limit } of challenges) {
    // Takes 40 to 90 percent of the limit, so every run stays within it. A limit of 1000 frames at
    // slowness 0.5 gives 650.
    const frames = Math.round((limit ?? timeLimitFrames) * (0.4 + 0.5 * slowness))
    const run = { accountId, challengeId, elapsedFrames: frames, score: RUN_SCORE, createdAt }
    // One attempt for each player and challenge, as the id holds nothing else.
    store.ensure('challengeAttempt', { id: idOf('challengeAttempt', `${accountId} ${challengeId}`), ...run })
    elapsedFrames += frames
  }
  // The added word makes this a draw of its own, apart from the slowness. The run ends with all
  // lives or with two fewer.
  const livesRemaining = LIVES_DEFAULT - (chance(accountId, `${stageId} lives`) > 0.5 ? 0 : 2)
  // The grade compares the summed frames with star limits made from the same published challenges.
  // Drafts must stay out of both, or the two would not match.
  store.ensure('stageAttempt', {
    id: idOf('stageAttempt', `${accountId} ${stageId}`),
    accountId,
    setId,
    stageId,
    elapsedFrames,
    livesRemaining,
    score: RUN_SCORE * challenges.length,
    ...stageGrade({
      totalFrames: elapsedFrames,
      lives: livesRemaining,
      maxLives: LIVES_DEFAULT,
      starFrames: stageStarFrames(challenges, timeLimitFrames),
    }),
    createdAt,
  })
}

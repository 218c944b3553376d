import { coreRows } from '../data/emulators'
import { stageGrade } from '../endpoints/challenges/grading'
import { screenshotDraw } from '../pictures/gamePictures'
import type { StoredChallenge } from '../store/communityKinds'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { demoFileHash } from './demoFiles'
import { chance } from './seedGames'
import { otherPlayers } from './seedPlayers'

const DAY_MS = 86_400_000

/** One game for each stage; each text is one challenge. */
const sets: { title: string; requires?: string; isDraft?: boolean; stages: [title: string, objective: string][][] }[] =
  [
    {
      title: 'First Steps',
      stages: [
        [['Warm Up', 'Hold out for ten seconds.']],
        [
          ['Light Feet', 'Reach the right edge of the screen.'],
          ['Lighter Feet', 'Do it again without stopping.'],
        ],
        [['Small Change', 'Collect ten coins.']],
      ],
    },
    {
      title: 'Second Wind',
      requires: 'First Steps',
      stages: [[['Thin Ice', 'Cross the bridge before it falls.']], [['Last One Standing', 'Beat the guard.']]],
    },
    {
      title: 'Under Construction',
      isDraft: true,
      stages: [
        [
          ['Keyhole', 'Leave the room with the key.'],
          ['Without a Map', 'Find the way back to the gate.'],
          ['', 'Not thought out yet.'],
        ],
      ],
    },
  ]

/** Games of the demo library with cartridges that differ, and the fingerprints that players' programs find for them. */
function cartridgesFind(
  store: Store,
  players: string[],
  dataFolder: string,
  count: number,
): { game: StoredGame; romHash: string }[] {
  const found = new Map<string, StoredGame>()
  for (const file of store.find('userFile', { accountId: players[0], systemCode: 'NES' })) {
    const game = file.gameId ? store.get('game', file.gameId) : undefined
    if (!game || found.size === count) continue
    const romHash = demoFileHash(file, dataFolder)
    if (!romHash || found.has(romHash)) continue
    found.set(romHash, game)
    for (const own of store.find('userFile', { accountId: players, gameId: game.id }))
      if (own.path === file.path) store.change('userFile', own, { fileHash: romHash })
  }
  return [...found].map(([romHash, game]) => ({ romHash, game }))
}

export function challengesSeed(store: Store, players: string[], dataFolder: string, now: Date) {
  const core = coreRows.find((row) => row.core.startsWith('fceumm') && row.os === 'WEB')
  const cartridges = cartridgesFind(store, players, dataFolder, sets.flatMap((set) => set.stages).length)
  const groupSlug = 'summit-trials'
  store.put('campaign', {
    id: idOf('campaign', groupSlug),
    slug: groupSlug,
    groupSlug,
    title: 'Summit Trials',
    description: 'Short trials, one save state each, all the way to the top.',
    isActive: true,
  })
  let stageNumber = 0
  let challengeNumber = 0
  sets.forEach(({ title, requires, isDraft, stages }, setIndex) => {
    const setId = idOf('challengeSet', title)
    store.put('challengeSet', {
      id: setId,
      title,
      slug: `summit-${String(setIndex + 1).padStart(2, '0')}`,
      groupSlug,
      publishedAt: isDraft ? null : '2025-11-03T09:00:00.000Z',
      requiredSetId: requires ? idOf('challengeSet', requires) : null,
    })
    stages.forEach((texts, index) => {
      const cartridge = cartridges[stageNumber++]
      if (!cartridge) return
      const { game, romHash } = cartridge
      const stageId = idOf('challengeStage', `${title} ${index}`)
      const timeLimitFrames = 1800
      store.ensure('challengeStage', { id: stageId, setId, index, timeLimitFrames })
      const challenges = texts.map(([name, objectiveText]): StoredChallenge => {
        const id = idOf('challenge', `${title} ${index} ${name}`)
        const stateId = name ? idOf('challengeState', id) : null
        if (stateId) {
          store.contentPut(stateId, Buffer.from(`Vantor demo state: ${name}\n`))
          store.contentPut(`${stateId}.thumb`, Buffer.from(screenshotDraw(game, 2)))
        }
        challengeNumber++
        return store.ensure('challenge', {
          id,
          stageId,
          status: isDraft ? 'DRAFT' : 'PUBLISHED',
          title: name,
          objectiveText,
          difficulty: Math.min(10, challengeNumber + 1),
          gameId: game.id,
          systemCode: game.systemCode,
          raGameId: game.idRa,
          romHash,
          supportedRomHashes: [romHash],
          coreKey: 'fceumm',
          corePackageRevision: core?.packageRevision ?? 1,
          stateId,
          hasStateThumb: !!stateId,
          successTrigger: name ? '0xH0010=1' : '',
          failTrigger: null,
          timeLimitFrames: null,
          twoStarFrames: null,
          threeStarFrames: null,
          rainbowFrames: null,
          points: null,
          sourceRaAchievementId: 9000 + challengeNumber,
          sourceBadgeName: String(90000 + challengeNumber),
        })
      })
      if (setIndex > 0) return
      // Some have been through the whole set; the demo players still have the last stage before them.
      const runners = [...otherPlayers.slice(2, 11).map((player) => player.id), ...(index < 2 ? players : [])]
      for (const accountId of runners) {
        const elapsedFrames = Math.round((700 + 900 * chance(accountId, stageId)) * texts.length)
        const livesRemaining = chance(accountId, `${stageId} lives`) > 0.5 ? 6 : 4
        store.ensure('stageAttempt', {
          id: idOf('stageAttempt', `${accountId} ${stageId}`),
          accountId,
          setId,
          stageId,
          elapsedFrames,
          livesRemaining,
          score: 200 * texts.length,
          ...stageGrade(challenges, timeLimitFrames, { elapsedFrames, livesRemaining, maxLives: 6 }),
          createdAt: new Date(now.getTime() - DAY_MS * (2 + 30 * chance(accountId, title))).toISOString(),
        })
      }
    })
  })
}

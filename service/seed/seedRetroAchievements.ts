import type { SystemCodeType } from '../../common/enumerations'
import { HUB_PAGE_ID, LONG_EVENT_PAGE } from '../data/raPages'
import type { RaUnlock, StoredRaAchievement, StoredRaEventEntry, StoredRaGame } from '../store/curationKinds'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { demoFileHash } from './demoFiles'
import { chance } from './seedGames'

/** Whose unlocks come with the demo library. The account page accepts the name with the key `demo-key`. */
const RA_USER = 'demo'

const SYSTEMS: SystemCodeType[] = ['NES', 'SNES', 'GENESIS', 'GB', 'GBA', 'SMS', 'N64']
const GAMES = 205
/** Numbers far above those of real games, which are never taken for one. */
const FIRST_ID = 900_001
const DAY_MS = 86_400_000
const POINTS = [1, 2, 3, 5, 5, 10, 10, 25]

const deeds: [title: string, description: string][] = [
  ['Off the Couch', 'Start your first game.'],
  ['Getting Warm', 'Finish the first stage.'],
  ['Pocket Money', 'Collect twenty of anything that shines.'],
  ['Not a Scratch', 'Finish a stage without being hit.'],
  ['Behind the Curtain', 'Find a place that nobody talks about.'],
  ['Halfway There', 'See the middle of the game.'],
  ['Long Way Round', 'Take the hard path where an easy one lies open.'],
  ['Spare Life', 'Have five lives left at the end of a stage.'],
  ['Who Needs Sleep', 'Play through three stages in a row.'],
  ['Big and Angry', 'Beat the first guard.'],
  ['Bigger and Angrier', 'Beat the last guard but one.'],
  ['Roll the Credits', 'Finish the game.'],
  ['Once More', 'Finish the game a second time.'],
  ['Clockwork', 'Finish the game in under an hour.'],
  ['Nothing Left', 'Find everything that can be found.'],
  ['Show-Off', 'Finish the game without losing a life.'],
]
const ENDING = 11

function achievementsCreate(raGameId: number): StoredRaAchievement[] {
  const count = 12 + (raGameId % 5)
  return deeds.slice(0, count).map(([title, description], index) => {
    const id = raGameId * 100 + index + 1
    const points = POINTS[Math.floor(index / 2)]!
    return { id, title, description, points, badgeName: String(id), ...(index === ENDING && { isEnding: true }) }
  })
}

const hashesOf = (store: Store, accountId: string, game: StoredGame, dataFolder: string): string[] =>
  store.find('userFile', { accountId, gameId: game.id }).flatMap((file) => demoFileHash(file, dataFolder) ?? [])

/** How much of a game the demo player has earned: all in hardcore, all, up to the ending, a little. */
const progressKinds: { upTo: number; isHardcore: boolean }[] = [
  { upTo: 99, isHardcore: true },
  { upTo: 5, isHardcore: false },
  { upTo: ENDING + 1, isHardcore: true },
  { upTo: 99, isHardcore: false },
  { upTo: 3, isHardcore: true },
  { upTo: ENDING + 1, isHardcore: false },
]

/** Of this game only the ending is left. */
const NEARLY_DONE = 100

function progressSeed(store: Store, game: StoredRaGame, index: number, now: Date) {
  const { upTo, isHardcore } = progressKinds[index % progressKinds.length]!
  const unlocks: Record<string, RaUnlock> = {}
  // The first game is the one being played now: ten unlocks since yesterday. All others lie further back.
  const days = index === 0 ? 0 : 35 + index * 4
  const earned =
    index === NEARLY_DONE
      ? game.achievements.filter(({ isEnding }) => !isEnding)
      : game.achievements.slice(0, index === 0 ? 10 : upTo)
  earned.forEach(({ id }, place) => {
    const earnedAt = new Date(now.getTime() - days * DAY_MS - (12 - place) * 3_600_000).toISOString()
    unlocks[id] = { earnedAt, earnedAtHardcore: isHardcore ? earnedAt : null }
  })
  const raUsername = RA_USER
  store.put('raProgress', { id: `${RA_USER} ${game.id}`, raUsername, raGameId: game.raGameId, unlocks })
}

export function retroAchievementsSeed(store: Store, players: string[], dataFolder: string, now: Date) {
  const player = players[0]!
  const owned = new Set(
    store
      .find('userFile', { accountId: player, systemCode: SYSTEMS })
      .flatMap((file) => (file.gameId ? [file.gameId] : [])),
  )
  const games = store
    .find('game', { systemCode: SYSTEMS, isAdult: false })
    .sort((a, b) => chance(a.id, 'achievements') - chance(b.id, 'achievements'))
  // Games that a part of the program follows while they are played have their real number.
  const followed = games.filter((game) => game.idRa && game.idRa < FIRST_ID)
  const others = games.filter((game) => !followed.includes(game))
  const library = others.filter((game) => owned.has(game.id))
  const elsewhere = others.filter((game) => !owned.has(game.id)).slice(0, 10)
  const listed = [...followed, ...elsewhere, ...library].slice(0, GAMES)
  const raGames = listed.map((game, index) => {
    const raGameId = index < followed.length ? game.idRa! : FIRST_ID + index
    if (game.idRa !== raGameId) store.change('game', game, { idRa: raGameId })
    return store.put('raGame', {
      id: String(raGameId),
      raGameId,
      title: game.title,
      systemCode: game.systemCode,
      gameId: game.id,
      hashes: hashesOf(store, player, game, dataFolder),
      // One game has none at all, and of one nothing is known before somebody asks.
      achievements: index === GAMES - 1 ? [] : achievementsCreate(raGameId),
      isPending: index === GAMES - 2,
    })
  })
  // Games that the site of RetroAchievements knows, but that are not linked with our catalogue yet.
  const unlinked = library.slice(GAMES, GAMES + 20).map(({ title, systemCode }, index) => {
    const raGameId = FIRST_ID + GAMES + index
    const id = String(raGameId)
    const achievements = achievementsCreate(raGameId)
    const game = { id, raGameId, title, systemCode, gameId: null, hashes: [], achievements, isPending: false }
    return store.get('raGame', id) ?? store.insert('raGame', game)
  })
  for (const [index, game] of raGames.entries()) progressSeed(store, game, index, now)
  for (const id of players) {
    const account = store.get('account', id)
    if (account && !account.raUsername) store.change('account', account, { raUsername: RA_USER })
  }
  eventsSeed(store, [...raGames, ...unlinked])
}

/** Events with games in and outside the library, and with some that no game of ours is linked to. */
function eventsSeed(store: Store, games: StoredRaGame[]) {
  const entry = (
    game: number,
    achievement: number,
    expiresAt: StoredRaEventEntry['expiresAt'] = null,
  ): StoredRaEventEntry => {
    const { id, title, description, points } = games[game]!.achievements[achievement]!
    return { achievementId: id, raGameId: games[game]!.raGameId, title, description, points, expiresAt }
  }
  const events: [slug: string, kind: string, title: string | null, entries: StoredRaEventEntry[]][] = [
    ['vantor-daily-5', 'DAILY', null, [entry(12, 6, 'DAY')]],
    ['vantor-daily-10', 'DAILY', null, [entry(0, 10, 'DAY')]],
    ['vantor-weekly-2', 'WEEKLY', null, [entry(15, 2, 'WEEK')]],
    ['vantor-weekly-10', 'WEEKLY', null, [entry(19, 10, 'WEEK')]],
    ['aotw-1', 'WEEKLY', 'Achievement of the Week', [entry(21, 11, 'WEEK')]],
    ['roulette-1', 'ROULETTE', 'Roulette', [entry(33, 4), entry(GAMES + 3, 3, 'WEEK')]],
    ['summer-of-guards', 'EVENT', 'Summer of Guards', [entry(40, 9, '2025-09-01T00:00:00.000Z'), entry(171, 9)]],
  ]
  for (const [id, kind, title, entries] of events) store.put('raEvent', { id, kind, title, entries })
  const page = { type: 'EVENT' as const, raGameIds: [], isStale: false }
  const raGameIds = [1, 4, 16, 25, 36, 49, 64, 81, GAMES + 1].map((index) => games[index]!.raGameId)
  store.put('raPage', {
    id: HUB_PAGE_ID,
    path: '/hub/20314',
    title: 'PlayJam of the week',
    type: 'PLAYJAM',
    isStale: false,
    eventId: null,
    raGameIds,
  })
  store.put('raPage', { ...page, id: 'aotw', path: '/event/1001', title: 'Achievement of the Week', eventId: 'aotw-1' })
  store.put('raPage', {
    ...page,
    isStale: true,
    id: 'summer',
    path: '/event/1002',
    title: 'Summer of Guards',
    eventId: 'summer-of-guards',
  })
  store.put('raPage', {
    ...page,
    id: 'long',
    path: `/event/${LONG_EVENT_PAGE}`,
    title: 'The Endless Event',
    eventId: 'roulette-1',
  })
}

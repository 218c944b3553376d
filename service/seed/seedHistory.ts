/*
 * Gives the demo account a past of playing: filled collections, play counts with dates, save
 * states, saves and memory cards. historySeed ranks the account's games by rating and hands that
 * order to collectionsSeed, then gives the sixty best a date and a play count. savesSeed works
 * from the account's files instead of the ranking. The games, files and emulators of the account
 * must be in the store beforehand, since none are created here. Times count back from the one
 * `now` that is passed in, and record ids are derived from the account and a key.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { plainTime } from '../endpoints/times'
import { screenshotDraw } from '../pictures/gamePictures'
import { idOf } from '../store/ids'
import { type StoredGame, type StoredRecords, UNCLAIMED_COMPUTER } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { chance } from './seedGames'

const HOUR_MS = 3_600_000

const customCollections: { title: string; take: (game: StoredGame) => boolean; limit: number }[] = [
  {
    title: 'Rainy Sundays',
    take: (game) => ['RPG', 'Adventure', 'Strategy'].includes(game.genreName ?? ''),
    limit: 18,
  },
  {
    title: 'For Two Players',
    take: (game) => ["Beat 'em up", 'Fighting', 'Party', 'Sports'].includes(game.genreName ?? ''),
    limit: 12,
  },
  { title: 'To finish this year', take: () => false, limit: 0 },
]

/** Everything that comes from playing: collections, play counts, states, saves, and the memory of the last weeks. */
export function historySeed(store: Store, accountId: string, now: Date) {
  const userGames = store.find('userGame', { accountId })
  const games = new Map(store.find('game', { id: userGames.map((row) => row.gameId) }).map((game) => [game.id, game]))
  // Rows whose game is not in the store drop out here. The id breaks ties, so games of equal
  // rating keep one order whatever order the store returns.
  const ranked = userGames
    .flatMap((userGame) => {
      const game = games.get(userGame.gameId)
      return game ? [{ userGame, game }] : []
    })
    .sort((a, b) => (b.game.rating ?? 0) - (a.game.rating ?? 0) || a.game.id.localeCompare(b.game.id))

  collectionsSeed(
    store,
    accountId,
    ranked.map(({ game }) => game),
  )
  // slice makes a copy, so the second sort leaves the rating order of `ranked` alone. The hours
  // back grow with the square of the index: 1.5 for index 0, 91.5 for index 10, and about 2267, or
  // 94 days, for index 59.
  ranked
    .slice(0, 60)
    .sort((a, b) => chance(a.game.id, 'recent') - chance(b.game.id, 'recent'))
    .forEach(({ userGame, game }, index) => {
      // Some today, most of them spread over the last three months.
      const playedAt = new Date(now.getTime() - HOUR_MS * (1.5 + index * 3 + index ** 2 * 0.6))
      // Squaring pulls the counts down, so that high ones are rare: a chance of 0.5 gives 1 +
      // floor(10) = 11, and 0.9 gives 33.
      const timesPlayedCount = 1 + Math.floor(chance(game.id, 'times') ** 2 * 40)
      store.change('userGame', userGame, {
        recentlyPlayedAt: playedAt.toISOString(),
        timesPlayedCount,
        minutesPlayedCount: Math.round(timesPlayedCount * (10 + chance(game.id, 'minutes') * 50)),
        isRecentHidden: index === 7,
      })
      // The id holds only account and game, so a game has one event here, however high its play
      // count is.
      store.put('usageEvent', {
        id: idOf('usageEvent', `${accountId} ${game.id}`),
        accountId,
        computerName: UNCLAIMED_COMPUTER,
        uid: game.id,
        source: index === 3 ? 'BROWSER' : 'APP',
        event: 'PLAY',
        entityType: 'GAME',
        entityId: game.id,
        createdAt: plainTime(playedAt),
        isHidden: false,
      })
    })
  savesSeed(store, accountId, now)
}

function collectionsSeed(store: Store, accountId: string, games: StoredGame[]) {
  const fill = (collectionId: string, members: StoredGame[]) => {
    for (const { id: gameId } of members)
      store.put('collectionGame', {
        id: idOf('collectionGame', `${collectionId} ${gameId}`),
        accountId,
        collectionId,
        gameId,
      })
  }
  const systems: SystemCodeType[] = ['SNES', 'NES', 'GENESIS', 'PS1', 'N64', 'GBA']
  // Takes `count` games per system, starting at rank `first`. A system with too few games yields
  // an empty array, which flatMap drops, so no gaps remain. FAVORITES gets ranks 0 to 4 of each
  // system and DISCOVERY 5 to 9, so the two share no game.
  const ofSystems = (first: number, count: number) => {
    const lists = systems.map((code) => games.filter((game) => game.systemCode === code).slice(first, first + count))
    // One of each system in turn, so that the list looks mixed.
    return Array.from({ length: count }, (_, index) => lists.flatMap((list) => list[index] ?? [])).flat()
  }
  for (const [kind, first] of [
    ['FAVORITES', 0],
    ['DISCOVERY', 5],
  ] as const) {
    // These two collections are looked up, not created; a kind without a record is passed over.
    const collection = store.first('collection', { accountId, kind })
    if (collection) fill(collection.id, ofSystems(first, 5))
  }
  // filter keeps the rating order, so the limit cuts off the lowest rated matches. The last entry
  // takes no game and adds a collection without members.
  for (const { title, take, limit } of customCollections) {
    const id = idOf('collection', `${accountId} ${title}`)
    store.put('collection', { id, accountId, kind: 'CUSTOM', title, description: null })
    fill(id, games.filter(take).slice(0, limit))
  }
}

function savesSeed(store: Store, accountId: string, now: Date) {
  const played = store
    .find('userFile', { accountId, systemCode: ['SNES', 'NES', 'GENESIS'] })
    .sort((a, b) => chance(a.id, 'save') - chance(b.id, 'save'))
  const unknown = played.find((file) => !file.gameId)
  // Up to nine files with a game come first, and one without a game closes the list, so that
  // states without a game occur too. All code below addresses files by this index.
  const files = [...played.filter((file) => file.gameId).slice(0, 9), ...(unknown ? [unknown] : [])]
  // Runs parallel to `files`: stems[i] belongs to files[i]. Both kinds of slash split the path,
  // and only the last ending goes, so "NES\Foo v1.2.nes" becomes "Foo v1.2".
  const stems = files.map((file) =>
    file.path
      .split(/[\\/]/)
      .at(-1)!
      .replace(/\.\w+$/, ''),
  )
  // `key` makes the id, so a second state of the same file needs a key of its own. `changes` is
  // spread last and overrides the defaults.
  const stateAdd = (index: number, key: string, changes: Partial<StoredRecords['userFileState']> = {}) => {
    const file = files[index]
    if (!file) return
    const id = idOf('userFileState', `${accountId} ${key}`)
    // The length of the key sets apart the states of one file: for index 0, "again" lies 10 hours
    // back, "state 0" 12 and "older copy" 15.
    const createdAt = plainTime(new Date(now.getTime() - HOUR_MS * (5 + index * 31 + key.length)))
    const hasThumb = !!file.gameId
    store.put('userFileState', {
      id,
      accountId,
      userFileId: file.id,
      userGameId: file.gameId,
      systemCode: file.systemCode,
      os: 'WEB',
      computerName: UNCLAIMED_COMPUTER,
      fileName: `${stems[index]}.state`,
      title: '',
      sourceType: index % 2 ? 'AUTO' : 'MANUAL',
      createdAt,
      hasThumb,
      ...changes,
    })
    store.contentPut(id, Buffer.from(`Vantor demo state of ${stems[index]}\n`))
    const game = file.gameId ? store.get('game', file.gameId) : undefined
    if (game) store.contentPut(`${id}.thumb`, Buffer.from(screenshotDraw(game, 2)))
  }
  for (const [index] of files.entries()) stateAdd(index, `state ${index}`)
  stateAdd(0, 'again', { title: 'Before the last boss', fileName: `${stems[0]}.state1` })
  stateAdd(0, 'older copy', { computerName: 'Living Room', os: 'LINUX' })
  stateAdd(1, 'titled', { title: 'All items found', sourceType: 'MANUAL', fileName: `${stems[1]}.state2` })

  for (const [index, slot, kind] of [
    [0, 0, 'RAW'],
    [0, 0, 'RAW'],
    [1, 0, 'RAW'],
    [2, 0, 'ZIP'],
    [3, 1, 'RAW'],
    [4, 0, 'RAW'],
  ] as const) {
    const file = files[index]
    if (!file) continue
    // The running count tells the first two rows apart, which are otherwise equal: if the account
    // has no saves yet, they get 0 and 1. This works because each save is stored before the next
    // count is taken.
    const id = idOf('userFileSave', `${accountId} ${index} ${slot} ${store.count('userFileSave', { accountId })}`)
    const bytes = Buffer.from(`Vantor demo save of ${stems[index]}\n`)
    store.put('userFileSave', {
      id,
      accountId,
      userFileId: file.id,
      userGameId: file.gameId,
      systemCode: file.systemCode,
      computerName: UNCLAIMED_COMPUTER,
      slot,
      kind,
      fileName: `${stems[index]}.${kind === 'ZIP' ? 'zip' : 'srm'}`,
      size: bytes.length,
      importedFromScan: index === 3,
      createdAt: new Date(now.getTime() - HOUR_MS * (4 + index * 30)).toISOString(),
    })
    store.contentPut(id, bytes)
  }
  const cards = store.find('userEmulator', { accountId }).find((emulator) => emulator.emulatorId.startsWith('pcsx2'))
  // Without a matching emulator the list is empty, which is why `cards!` holds inside the loop.
  // The slot is also the fill byte, so the two cards differ in content, while the file names count
  // from 1: slot 0 is Mcd001.ps2.
  for (const slot of cards ? [0, 1] : []) {
    const id = idOf('userEmulatorSave', `${accountId} ${slot}`)
    const bytes = Buffer.alloc(8192, slot)
    store.put('userEmulatorSave', {
      id,
      accountId,
      userEmulatorId: cards!.id,
      emulatorId: cards!.emulatorId,
      os: cards!.os,
      computerName: UNCLAIMED_COMPUTER,
      slot,
      fileName: `Mcd00${slot + 1}.ps2`,
      size: bytes.length,
      importedFromScan: false,
      createdAt: new Date(now.getTime() - HOUR_MS * (50 + slot)).toISOString(),
    })
    store.contentPut(id, bytes)
  }
}

/*
 * Builds the demo player's library on the disk and in the store together. librarySeed walks the
 * shelves and calls fileAdd, which writes a file where none exists, stores its record and notes
 * the game in `gameIds`. That set links the later steps: steamSeed reads it to avoid games that
 * are already there and adds its own, and libraryGamesAdd then receives the whole set. The
 * catalogue of games must be in the store first, because the shelves are picked from it.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { SystemCodeType } from '../../common/enumerations'
import { systemRows } from '../data/systems'
import { fileCreate, STEAM_FOLDER } from '../endpoints/userFiles'
import { libraryGamesAdd } from '../endpoints/userGames'
import { idOf } from '../store/ids'
import { type StoredGame, type StoredRecords, UNCLAIMED_COMPUTER } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { demoFileWrite, fileNameCreate, titleMatch } from './demoFiles'
import { chance } from './seedGames'

type StoredFile = StoredRecords['userFile']

/** How many games of each system stand on the demo player's shelf, and how their files end. */
const shelves: [SystemCodeType, games: number, ending: string][] = [
  ['NES', 70, 'nes'],
  ['SNES', 84, 'sfc'],
  ['GENESIS', 60, 'md'],
  ['N64', 36, 'z64'],
  ['PS1', 52, 'chd'],
  ['GB', 34, 'gb'],
  ['GBC', 20, 'gbc'],
  ['GBA', 48, 'gba'],
  ['SMS', 18, 'sms'],
  ['GG', 12, 'gg'],
  ['SATURN', 14, 'chd'],
  ['DREAMCAST', 16, 'chd'],
  ['MAME', 44, 'zip'],
  ['PC', 22, process.platform === 'win32' ? 'bat' : 'sh'],
]

/** Games that are found on the disk but in no catalogue, or not for certain. */
const unmatched: { system: SystemCodeType; name: string; changes: Partial<StoredFile> }[] = [
  { system: 'SNES', name: 'My First Hack v0.3', changes: { matchMode: 'FAILED', matchPercent: 0 } },
  { system: 'SNES', name: 'Zeldar the Lost Link (Beta)', changes: { matchMode: 'FAILED', matchPercent: 74 } },
  { system: 'NES', name: 'unnamed dump 07', changes: { matchMode: 'FAILED', matchPercent: 31 } },
  { system: 'NES', name: 'test pattern', changes: { matchMode: 'SKIPPED' } },
  { system: 'GENESIS', name: 'Holiday Demo 1994', changes: {} },
  { system: 'GBA', name: 'e-reader cards', changes: { matchMode: 'SKIPPED' } },
]

export function librarySeed(store: Store, accountId: string, dataFolder: string) {
  const owner = { accountId, computerName: UNCLAIMED_COMPUTER }
  // A set, because several files can belong to one game. Its insertion order decides which games
  // are hidden at the end.
  const gameIds = new Set<string>()
  // Runs for each file, so the insert is guarded: the first file of a system creates the folder
  // record and later ones find it. The system must occur in systemRows, whose title names the
  // folder on the disk.
  const folderOf = (systemCode: SystemCodeType) => {
    const title = systemRows.find((system) => system.code === systemCode)!.title
    const path = join(dataFolder, 'games', title)
    const id = idOf('userFolder', `${accountId} ${systemCode}`)
    if (!store.get('userFolder', id)) store.insert('userFolder', { id, ...owner, systemCode, path })
    return { id, path }
  }
  const fileAdd = (
    systemCode: SystemCodeType,
    fileName: string,
    game: StoredGame | undefined,
    changes: Partial<StoredFile> = {},
  ) => {
    const folder = folderOf(systemCode)
    const path = join(folder.path, fileName)
    // A file that is already on the disk keeps its content. The last argument is a whole number
    // drawn from the file name, so a chance of 0.5 gives 500.
    if (!existsSync(path)) demoFileWrite(path, game?.title ?? fileName, Math.floor(chance(fileName, 'colour') * 1000))
    // As a scan titles it.
    const title = fileName.replace(/\.\w+$/, '')
    const scanned = { folderId: folder.id, path, systemCode, title, catalogId: game?.code ?? null }
    const match = game && titleMatch(game.id)
    const id = idOf('userFile', `${accountId} ${systemCode} ${fileName}`)
    // Later spreads win: the match over the scanned values, then `changes`, then the derived id.
    // For a file without a game `match` is undefined, and spreading that adds nothing.
    store.put('userFile', { ...fileCreate(accountId, UNCLAIMED_COMPUTER, scanned), ...match, ...changes, id })
    if (game) gameIds.add(game.id)
    return id
  }

  for (const [systemCode, count, ending] of shelves) {
    // Well-known games first, which are those that several collections name; then chance.
    const place = (game: StoredGame) => 0.35 * chance(game.id, 'owned') - 0.35 * Math.min(3, game.collections.length)
    // A collection weighs 0.35, as much as the whole range of a chance from 0 to 1, so the number
    // of collections decides first and chance only orders games with the same number. More than
    // three bring no further gain. A system with fewer than `count` games just gets a shorter
    // shelf.
    const games = store
      .find('game', { systemCode, releaseType: 'RELEASED', isAdult: false })
      .sort((a, b) => place(a) - place(b))
      .slice(0, count)
    // The first games of some shelves stand for special cases: a PS1 game on three discs, an SNES
    // game in three revisions and another in two regions. Files can thus outnumber games: 84 SNES
    // games make 87 files. MAME files are named by the game's code instead of its title. In the
    // last branch every ninth index, such as 8 and 17, is European.
    games.forEach((game, index) => {
      const name = fileNameCreate(game.title)
      if (systemCode === 'MAME') fileAdd(systemCode, `${game.code}.zip`, game, { matchSource: 'AUTO_MAME_CODE' })
      else if (systemCode === 'PC')
        fileAdd(
          systemCode,
          `${name}.${ending}`,
          game,
          index ? {} : { emulatorCommands: { nativePc: { args: '--windowed' } } },
        )
      else if (systemCode === 'PS1' && index === 0)
        for (const disc of [1, 2, 3]) fileAdd(systemCode, `${name} (USA) (Disc ${disc}).${ending}`, game)
      else if (systemCode === 'SNES' && index === 0)
        for (const revision of ['', ' (Rev 1)', ' (Rev 2)'])
          fileAdd(systemCode, `${name} (USA)${revision}.${ending}`, game, { version: revision.trim() || null })
      else if (systemCode === 'SNES' && index === 1)
        for (const region of ['USA', 'Europe']) fileAdd(systemCode, `${name} (${region}).${ending}`, game)
      else fileAdd(systemCode, `${name} (${index % 9 === 8 ? 'Europe' : 'USA'}).${ending}`, game)
    })
  }
  for (const { system, name, changes } of unmatched)
    fileAdd(system, `${name}.${shelves.find(([code]) => code === system)![2]}`, undefined, changes)

  // Cheats for PS2 games are files of their emulator, so one game that has some belongs to the library.
  const cheat = store.first('gameCheat', { systemCode: 'PS2' })
  const cheatGame = cheat && store.get('game', cheat.gameId)
  if (cheatGame) fileAdd('PS2', `${fileNameCreate(cheatGame.title)} (USA).iso`, cheatGame)

  // Has to stand between the shelves and libraryGamesAdd: it skips games that the shelves have put
  // into `gameIds`, and the ids it adds must be in the set before the set is handed on.
  steamSeed(store, accountId, dataFolder, gameIds)
  // The slice below takes the sixth and seventh id in order of insertion. NES is the first shelf,
  // so both are NES games if that shelf has at least seven.
  libraryGamesAdd(store, accountId, gameIds)
  // Two games that the player does not want to see on this computer.
  for (const gameId of [...gameIds].slice(5, 7))
    store.put('hiddenGame', { id: idOf('hiddenGame', `${accountId} ${gameId}`), ...owner, gameId })
}

/** One Steam game that is installed and one that is only owned. */
function steamSeed(store: Store, accountId: string, dataFolder: string, gameIds: Set<string>) {
  const games = store.find('game', { systemCode: 'PC' }).filter((game) => game.idSteam && !gameIds.has(game.id))
  games.slice(0, 2).forEach((game, index) => {
    const appId = game.idSteam!
    const library = join(dataFolder, 'games', 'Steam')
    const folder = join(library, fileNameCreate(game.title))
    if (index === 0) demoFileWrite(join(folder, 'readme.txt'), game.title)
    const scanned = {
      folderId: STEAM_FOLDER,
      path: index === 0 ? folder : `steam://${appId}`,
      systemCode: 'PC' as const,
      title: game.title,
      catalogId: appId,
      steamAppId: appId,
      ...(index === 0 && { steamLibraryPath: library }),
    }
    const file = fileCreate(accountId, UNCLAIMED_COMPUTER, scanned)
    const match = {
      gameId: game.id,
      matchMode: 'COMPLETE',
      matchPercent: 100,
      matchSource: 'AUTO_STEAM_APP_ID',
    } as const
    // The match overrides what fileCreate set. The id is built from the app id, because the owned
    // game has no file name to build it from.
    store.put('userFile', { ...file, ...match, id: idOf('userFile', `${accountId} steam ${appId}`) })
    gameIds.add(game.id)
  })
}

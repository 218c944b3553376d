/*
 * Runs the four matching jobs and the shared merging step on small made-up catalogues, and checks
 * what each file gets, which user games arise and what is sent to the parent thread. The worker
 * port is replaced by an array that collects progress and log messages and is emptied before each
 * test. Small builders make files and rows, so a test names just the fields it is about.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { SystemCodeType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { CatalogDbRow, CatalogPcRow, CatalogTitleRow, System, UserFile } from '../../common/records'
import type { WorkerLogMessage, WorkerProgressMessage } from '../protocol/messages'
import { gamesMatchByDbCatalog } from './gamesMatchByDbCatalog'
import { gamesMatchByTitle } from './gamesMatchByTitle'
import { gamesMatchMame } from './gamesMatchMame'
import { gamesMatchPc } from './gamesMatchPc'
import { matchResultsProcess } from './matchers'

/**
 * Vitest moves `vi.mock` above the imports, so the array is hoisted along with it and exists
 * before an imported module can post.
 */
const messages = vi.hoisted((): (WorkerLogMessage | WorkerProgressMessage)[] => [])
vi.mock('node:worker_threads', () => ({ parentPort: { postMessage: (message: never) => messages.push(message) } }))
beforeEach(() => void messages.splice(0))
const percents = () => messages.flatMap((message) => (message.type === 'progress' ? message.percent : []))

/**
 * The score of 5 is a marker: a failed match leaves the stored `sortScore` alone, so the 5 must
 * still be there afterwards.
 */
const file = (more: Partial<UserFile>) =>
  ({ gameId: null, catalogId: null, source: 'WORKER_SCAN', path: '/games/a.rom', sortScore: 5, ...more }) as UserFile
const systemOf = (code: SystemCodeType) => ({ code }) as System
const titleRow = (id: string, titleCompare: string, more: Partial<CatalogTitleRow> = {}): CatalogTitleRow => ({
  id,
  gameId: id,
  title: `The ${id}`,
  titleCompare,
  releaseType: 'RELEASED',
  ...more,
})
const failed = { gameId: null, matchMode: 'FAILED', matchSource: null, sortScore: 5 }

/**
 * Two rows are traps: an empty key must not catch titles of which nothing is left, and `__proto__`
 * must not be found the way it would be on a plain object.
 */
const titleCatalog = [
  titleRow('nothing', ''),
  titleRow('quest', 'starquest'),
  titleRow('saga', 'dragonsaga', { titleParent: 'Dragon' }),
  titleRow('odd', '__proto__'),
]

// The first file already has its game and is skipped, so six of seven are judged and 1/6 is sent
// as 17. "Stardust" reaches 71 percent, under the required 75, and fails with that figure kept.
test('files are matched by title, exact or nearly so, and keep their own', () => {
  const titles = ['Star Quest (USA)', 'Star Qest', 'Dragon Sage', 'Stardust', 'ドラゴン', null]
  const userFiles = [file({ gameId: 'saga' }), ...titles.map((title) => file({ title, systemCode: 'SNES' }))]
  const result = gamesMatchByTitle({ system: systemOf('SNES'), catalog: titleCatalog, userFiles })
  const fuzzy = { matchMode: 'COMPLETE', matchSource: 'AUTO_TITLE_FUZZY' }
  expect(result.userFiles).toMatchObject([
    { gameId: 'quest', matchMode: 'COMPLETE', matchPercent: 100, matchSource: 'AUTO_TITLE_EXACT', sortScore: 100 },
    { gameId: 'quest', ...fuzzy, matchPercent: 83, sortScore: 98 },
    { gameId: 'saga', ...fuzzy, matchPercent: 90, sortScore: 97 },
    { ...failed, matchPercent: 71 },
    { ...failed, matchPercent: 0 },
    { ...failed, matchPercent: 0 },
  ])
  expect(result.userFiles.map(({ title }) => title)).toEqual(titles)
  // Two files became `quest` but make one user game; `saga` makes none, since the skipped file
  // shows that the player has it.
  expect(result.userGames).toEqual([{ gameId: 'quest', catalogId: null, systemCode: 'SNES', source: 'WORKER_SCAN' }])
  expect(percents()).toEqual([0, 17, 33, 50, 67, 83, 100])
})

test('a sequel that the catalogue lacks is not taken for another part', () => {
  const parts = { first: 'Star Quest', second: 'Star Quest II', fourteenth: 'Star Quest XIV', fair: 'Café Star' }
  const catalog = Object.entries(parts).map(([id, title]) => titleRow(id, titleAdjust(title), { title }))
  // The title of this row reads as part 3, but its key ends in 2. "Star Sequol II" below resembles
  // the key and must still lead to this game.
  catalog.push(titleRow('second', 'starsequel2', { title: 'Star Quest III' }))
  const matchOf = (title: string) => {
    const input = { system: systemOf('SNES'), catalog, userFiles: [file({ title })] }
    return gamesMatchByTitle(input).userFiles[0]?.gameId
  }
  // Each is close in letters to a listed part but bears another number, such as 15 against 14. The
  // 2 of "(Disc 2)" must not pass for the number of the game.
  for (const title of ['Star Quest 3', 'Star Quest III (Disc 2)', 'Star Quest XV', 'Star Quest X']) {
    expect([title, matchOf(title)]).toEqual([title, null])
  }
  const titles = ['Star Quest 1', 'Star Quest CD1', 'Star Quest v1.1', 'Star Qest 2 (Disc 1)', 'Star Sequol II']
  expect(titles.map(matchOf)).toEqual(['first', 'first', 'first', 'second', 'second'])
  expect(matchOf('Café Star'.normalize('NFD'))).toBe('fair')
})

// The only file has a game, so none is left to match. `matchesGet` reports its start before the
// loop, and that stays the single message.
test('with nothing to match, the job says so once', () => {
  const input = { system: systemOf('SNES'), catalog: [], userFiles: [file({ gameId: 'a' })] }
  expect(gamesMatchByTitle(input)).toEqual({ userFiles: [], userGames: [] })
  expect(messages).toEqual([
    { type: 'progress', id: 'systemGamesMatchByTitle', stage: 'matching', percent: 0, current: 0, total: 0 },
  ])
})

const byId = { matchMode: 'COMPLETE', matchPercent: 100, matchSource: 'AUTO_DB_CATALOG', sortScore: 98 }
const byTitle = { ...byId, matchSource: 'AUTO_TITLE_EXACT' }
// Wii U ids are trimmed and put in capitals on both sides, and an entry without a code is not
// indexed, so a blank id finds nothing. For PS3 the case counts, and a file with an id is not
// tried by title. `RSQE01` is cut to `RSQE` for the Wii. A Switch id ending in 800 fails although
// the catalogue has it; without an id, the whole word "Update" in the path rules a file out, while
// "updated" does not.
test.each<[SystemCodeType, string, Partial<UserFile>, object]>([
  ['WIIU', 'ABCD01', { catalogId: ' abcd01 ' }, byId],
  ['WIIU', '', { catalogId: ' ' }, failed],
  ['PS3', 'ABCD01', { catalogId: 'abcd01', title: 'Star Quest' }, failed],
  ['PS3', 'ABCD01', { catalogId: '__proto__' }, failed],
  ['PS3', 'ABCD01', { title: 'Star Quest' }, byTitle],
  ['WII', 'RSQE', { catalogId: 'RSQE01' }, byId],
  ['SWITCH', '0100000000010000', { catalogId: '0100000000010000' }, byId],
  ['SWITCH', '0100000000010800', { catalogId: '0100000000010800' }, failed],
  ['SWITCH', 'x', { title: 'Star Quest', path: '/switch/Star Quest Update.nsp' }, failed],
  ['SWITCH', 'x', { title: 'Star Quest', path: '/switch/Star Quest (updated).nsp' }, byTitle],
])('%s: with %s in the catalogue, the file %o is judged rightly', (code, entryCode, more, judged) => {
  const catalogDb: CatalogDbRow[] = [{ code: entryCode, gameId: 'quest', title: 'The quest' }]
  const input = { system: systemOf(code), catalogDb, catalogTitle: titleCatalog, userFiles: [file(more)] }
  const { userFiles } = gamesMatchByDbCatalog(input)
  expect(userFiles).toMatchObject([judged])
  // Compares by identity, so the rows must use the `failed` object itself and not a copy.
  if (judged !== failed) expect(userFiles).toMatchObject([{ gameId: 'quest', title: 'The quest' }])
})

// `STARQ` finds nothing, as codes are compared exactly. The two unknown files are absent from the
// result rather than failed, yet all four count in the progress.
test('MAME sets are known by the name of their file; unknown ones are left alone', () => {
  const catalog = [{ code: 'starq', id: 'entry', gameId: 'quest', title: 'Star Quest' }]
  const paths = ['/mame/starq.zip', '/old/starq.zip', '/mame/STARQ.ZIP', '/mame/other.zip']
  const userFiles = paths.map((path) => file({ path, systemCode: 'MAME' }))
  const result = gamesMatchMame({ system: systemOf('MAME'), catalog, userFiles })
  const matched = { catalogId: 'entry', title: 'Star Quest', matchSource: 'AUTO_MAME_CODE', sortScore: 97 }
  expect(result.userFiles).toMatchObject([
    { path: paths[0], ...matched },
    { path: paths[1], ...matched },
  ])
  expect(result.userGames).toMatchObject([{ gameId: 'quest', catalogId: 'entry' }])
  expect(percents()).toEqual([0, 25, 50, 75, 100])
})

test('PC games are matched by their Steam id alone, the others by title, and the log tells how it went', () => {
  const row = (gameId: string, titleCompare: string, steamAppId?: string): CatalogPcRow => ({
    gameId,
    title: `The ${gameId}`,
    titleCompare,
    steamAppId,
  })
  // Two rows share a key, and the later one, `quest`, must win.
  const catalog = [
    row('older', 'starquest'),
    row('quest', 'starquest', '10'),
    row('setup 2', 'setop2'),
    row('none', ''),
  ]
  // Id `11` is unknown, and its file fails although the title would fit.
  const userFiles = [
    file({ catalogId: '10' }),
    file({ catalogId: '11', title: 'Star Quest' }),
    file({ title: 'Star Quest' }),
    file({ title: 'setup2' }),
    file({ title: 'Star Dust' }),
    file({ title: 'ドラゴン' }),
    file({}),
  ]
  expect(gamesMatchPc({ system: systemOf('PC'), catalog, userFiles }).userFiles).toMatchObject([
    { gameId: 'quest', title: 'The quest', matchPercent: 100, matchSource: 'AUTO_STEAM_APP_ID', sortScore: 98 },
    { ...failed, matchPercent: 0 },
    { gameId: 'quest', title: 'The quest', matchPercent: 100, matchSource: 'AUTO_TITLE_EXACT', sortScore: 98 },
    { gameId: 'setup 2', title: 'The setup 2', matchPercent: 83, matchSource: 'AUTO_TITLE_FUZZY', sortScore: 98 },
    { ...failed, matchPercent: 71 },
    { ...failed, matchPercent: 0 },
    { ...failed, matchPercent: 0 },
  ])
  const summary = messages.flatMap((message) =>
    message.type === 'log' && message.data.includes('Matching summary') ? message.data : [],
  )
  // Four files have a title but no id; one is found exactly, which leaves three searches. `setup2`
  // is accepted at 83 and "Star Dust" rejected at 71, while the Japanese title got 0 and is in
  // neither count. That one is empty once adjusted and so counts as generic, like `setup2`. The
  // times vary, hence the wildcard.
  expect(summary).toEqual([
    expect.stringMatching(
      /total=7, steamCatalogIds=2, steamMatched=1, exactAttempted=4, exactMatched=1, fuzzyAttempted=3, fuzzyAccepted=1, fuzzyRejected=1, .*, fuzzyGenericQueryCount=2$/,
    ),
  ])
})

// A result without a mode is stored as `DEFAULT` and makes no game. Of the two files for `a`, the
// first gives the user game its `catalogId`; `known` is in the library already.
test('only complete matches make new games, one for each game that the player did not have', () => {
  const complete = (more: Partial<UserFile>) => file({ matchMode: 'COMPLETE', ...more })
  const undecided = { ...file({ gameId: 'other' }), matchMode: undefined }
  const results = [undecided, complete({ gameId: '' }), complete({ gameId: 'a', catalogId: '1' })]
  const more = [complete({ gameId: 'a', catalogId: '2' }), complete({ gameId: 'known' })]
  const { userFiles, userGames } = matchResultsProcess([file({ gameId: 'known' })], [...results, ...more])
  expect(userFiles.slice(0, 2)).toMatchObject([
    { gameId: 'other', matchMode: 'DEFAULT', matchPercent: 0, matchSource: null },
    { gameId: null },
  ])
  expect(userGames).toMatchObject([{ gameId: 'a', catalogId: '1' }])
})

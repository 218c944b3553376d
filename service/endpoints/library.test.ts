/*
 * Tests the library of games and files from the outside, by calling the endpoints of one running
 * service. A typical test scans a folder, reads the files back, changes them and looks at what
 * later answers say. The service and its data are shared by the tests, so what one leaves behind
 * is seen by the next. Tests therefore keep to a system, folder or account of their own, or clear
 * up where a later one needs the system empty.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { CatalogTitleRow } from '../../common/records'
import { listPack, type ServiceForTests, serviceForTests } from '../testing/serviceForTests'

/**
 * Set before the first test runs, so the helpers below work only inside tests and not in the
 * tables of test.each, which are read earlier.
 */
let service: ServiceForTests
beforeAll(async () => {
  service = await serviceForTests()
})
afterAll(() => service.stop())

/**
 * Gives a row for each name of a game, not for each game, so one gameId can come up several times.
 */
const gamesOf = async (systemCode: string): Promise<CatalogTitleRow[]> =>
  service.get('/account/catalogs/SYSTEM_WITH_GAMES', { systemCode })

/**
 * Does what a scan does: the folder is made first because the files need its id, then they are
 * sent in one batch. Scanning the same path again is meant to answer the same folder.
 */
async function folderScan(systemCode: string, path: string, files: Record<string, unknown>[]) {
  const { body: folder } = await service.call('POST', '/account/folders', { body: { systemCode, path } })
  // The file's own fields come last, so a test can set another folderId or a catalogId.
  const userFiles = files.map((file) => ({ folderId: folder.id, systemCode, title: '', catalogId: null, ...file }))
  await service.call('POST', '/account/files', {
    body: { systemCode, source: 'WORKER_SCAN', userFiles: listPack(userFiles) },
  })
  return folder
}

/**
 * Tests pick files by their place in this list and so rely on its order, which is that of first
 * arrival: in the next test "Sonic" comes before "Plain".
 */
const filesOf = async (systemCode: string) => (await service.get('/account/files-for-sync', { systemCode })).data

/**
 * Changes several files in one call; each entry names its file by id and carries the fields to
 * set.
 */
const filesChange = (systemCode: string, userFiles: unknown[]) =>
  service.call('PUT', '/account/files', { body: { systemCode, userFiles: listPack(userFiles) } })

test('a second scan keeps what is known of a file, and other accounts and computers do not see it', async () => {
  // One name with two regions and a disc, one with brackets, quotes and letters outside ASCII, and
  // one without any tags.
  const paths = ['/g/Sonic (Japan, USA) (Disc 2).chd', '/g/[!] ünï "q".chd', '/g/Plain.chd']
  const files = paths.map((path) => ({ path, fileHash: 'abc' }))
  const folder = await folderScan('SEGACD', '/g', files)
  const [first, ...rest] = await filesOf('SEGACD')
  // Of "Japan, USA" the file gets JP, and "Disc 2" becomes the number 2.
  expect(first).toMatchObject({ path: paths[0], region: 'JP', discNumber: 2, matchMode: 'DEFAULT', isSupported: true })
  expect(rest.map((file: { region: string }) => file.region)).toEqual(['UNKNOWN', 'UNKNOWN'])

  const [game] = await gamesOf('SEGACD')
  const match = { gameId: game!.gameId, title: game!.title, matchMode: 'complete', matchPercent: 100 }
  // The unknown id stands in the same batch to show that it doesn't keep the first change from
  // being stored.
  await filesChange('SEGACD', [
    { id: first.id, ...match },
    { id: 'unknown', ...match },
  ])
  // This scan brings no hashes, which must not wipe the ones already known.
  const again = await folderScan(
    'SEGACD',
    '/g',
    files.map((file) => ({ ...file, fileHash: null })),
  )
  expect(again.id).toBe(folder.id)
  const known = await filesOf('SEGACD')
  expect(known).toHaveLength(3)
  // The mode was sent in lower case and comes back in capitals; the match and the hash have
  // outlived the second scan.
  expect(known[0]).toMatchObject({ id: first.id, ...match, matchMode: 'COMPLETE', fileHash: 'abc' })

  expect((await service.get('/account/files-for-sync', { systemCode: 'SEGACD', computerName: 'Laptop' })).data).toEqual(
    [],
  )
  // Another account gets 404, the same answer as for a file that does not exist.
  expect((await service.call('GET', `/account/files/${first.id}`, { token: 'dev-admin' })).status).toBe(404)
})

test('ten scans in any order leave the same files, also where one is listed twice', async () => {
  const clone = { path: '/m/starqj.zip' }
  // 302 entries for 301 files, as the clone stands at both ends.
  const files = [clone, ...Array.from({ length: 300 }, (_, index) => ({ path: `/m/set${index}.zip` })), clone]
  await folderScan('MAME', '/m', files)
  const ids = async () => (await filesOf('MAME')).map((file: { id: string }) => file.id).sort()
  const first = await ids()
  expect(first).toHaveLength(301)
  // Each scan starts 20 entries further on, so the order differs while the set stays the same.
  // From the second scan on, the two clone entries stand side by side, no longer at the ends.
  for (let scan = 0; scan < 10; scan++)
    await folderScan('MAME', '/m', [...files.slice(scan * 20), ...files.slice(0, scan * 20)])
  expect(await ids()).toEqual(first)
})

test('a match by hand is not undone by a matching job that began before it', async () => {
  await folderScan('GG', '/hand', [{ path: '/hand/a.gg' }])
  // This copy plays the part of what a matching job holds: it was read before the player's choice
  // and knows nothing of it.
  const [asFetched] = await filesOf('GG')
  const [game] = await gamesOf('GG')
  const byHand = { gameId: game!.gameId, matchMode: 'COMPLETE', matchSource: 'MANUAL_USER', matchPercent: 100 }
  await service.call('PUT', `/account/files/${asFetched.id}`, { body: byHand })
  // The job sends back its whole old copy with a failed match, which must not replace the choice
  // by hand.
  await filesChange('GG', [{ ...asFetched, matchMode: 'FAILED', matchSource: null }])
  expect(await filesOf('GG')).toMatchObject([byHand])
  // The next test uses the same system and expects no files but its own.
  await service.call('DELETE', '/account/files', { body: { systemCode: 'GG', files: listPack([asFetched]) } })
})

test('a folder that is removed and added again finds its saves', async () => {
  const scan = () => folderScan('GG', '/gg', [{ path: '/gg/a.gg' }, { path: '/gg/b.gg' }])
  const { id: folderId } = await scan()
  // The second file, b.gg, is the one that gets a save.
  const [, { id: userFileId }] = await filesOf('GG')
  await service.call('POST', '/account/file-saves', { body: { userFileId, slot: 0, saveBase64: 'AAAA' } })
  await service.call('DELETE', `/account/folders/${folderId}`)
  expect(await filesOf('GG')).toEqual([])
  await scan()
  const [, again] = await filesOf('GG')
  // Looked up by the id that the file has now, so the save must be reachable from the file that
  // was added again.
  expect(await service.get('/account/file-saves', { userFileId: again.id, slot: 0 })).toMatchObject({ total: 1 })

  // A folder that is added again also finds the saves of a file that was moved into it.
  const { id: otherId } = await folderScan('GG', '/gg 2', [])
  const moved = { folderId: otherId, path: '/gg 2/b.gg' }
  // Uses the id from before the removal, so it also relies on the file having got its old id back.
  await filesChange('GG', [{ id: userFileId, ...moved }])
  await service.call('DELETE', `/account/folders/${otherId}`)
  await folderScan('GG', '/gg 2', [{ path: moved.path }])
  // The file must come back with the id it had before the move, though it is now scanned at the
  // new path.
  expect(await filesOf('GG')).toContainEqual(expect.objectContaining({ id: userFileId, ...moved }))
  // The next file at the old place of the moved one gets an id of its own.
  await service.call('DELETE', '/account/files', { body: { files: listPack([{ id: userFileId }]) } })
  await scan()
  // The moved file had its id from this old path. An id that followed from the path alone would
  // turn up here again.
  expect((await filesOf('GG')).map(({ id }: { id: string }) => id)).not.toContain(userFileId)
})

test('titles of one archive are told apart, and a Steam game stays itself when it is installed', async () => {
  // Both titles share one path, so only catalogId can tell them apart.
  const archive = { path: '/w/two.wua' }
  await folderScan('WIIU', '/w', [
    { ...archive, catalogId: 'A' },
    { ...archive, catalogId: 'B' },
  ])
  const before = await filesOf('WIIU')
  await folderScan('WIIU', '/w', [
    { ...archive, catalogId: 'B' },
    { ...archive, catalogId: 'A' },
    { ...archive, catalogId: 'C' },
  ])
  // The second scan lists B before A and adds C. The ids must follow the titles, not the places in
  // the batch.
  const after = await filesOf('WIIU')
  expect(after.map((file: { catalogId: string }) => file.catalogId)).toEqual(['A', 'B', 'C'])
  expect(after.slice(0, 2).map((file: { id: string }) => file.id)).toEqual(
    before.map((file: { id: string }) => file.id),
  )

  for (const path of ['steam://400', '/steam/Portal'])
    await folderScan('PC', '/pc', [{ folderId: 'STEAM', path, steamAppId: '400', catalogId: '400' }])
  expect(await filesOf('PC')).toMatchObject([{ path: '/steam/Portal', steamAppId: '400' }])
  // The helper makes /pc on each scan, but the file overrides folderId and so counts for STEAM.
  expect((await service.get('/account/folders', { systemCode: 'PC' })).data).toMatchObject([
    { path: '/pc' },
    { id: 'STEAM', numFiles: 1 },
  ])
})

// The texts are what the matching jobs make of the usual file names.
test.each([
  ['SNES', 'Super Mario World (USA).sfc', 'supermarioworld', 'Super Mario World'],
  ['SNES', 'Legend of Zelda, The - A Link to the Past (USA).sfc', 'legendofzeldaalinktopast', /Link to the Past/],
  ['SNES', 'Street Fighter II (USA).sfc', 'streetfighter2', /World Warrior/],
  ['GENESIS', 'Sonic & Knuckles (World).md', 'sonicknuckles', 'Sonic & Knuckles'],
  ['GB', 'Pokemon - Red Version (USA, Europe).gb', 'pokemonredversion', 'Pokémon Red'],
  ['GBC', 'Pokemon Pinball (USA).gbc', 'pokemonpinball', 'Pokémon Pinball'],
  ['PS1', 'Final Fantasy VII (USA) (Disc 1).chd', 'finalfantasy7', 'Final Fantasy VII'],
])('%s: the file "%s" is found by its name', async (systemCode, _fileName, titleCompare, title) => {
  // The result must be exactly one row, so two games sharing a compare text would fail as well as
  // none. The title may differ from the file name: "pokemonredversion" has to lead to "Pokémon
  // Red".
  const rows = await gamesOf(systemCode)
  expect(rows.filter((row) => row.titleCompare === titleCompare)).toEqual([
    expect.objectContaining({ title: expect.stringMatching(title) }),
  ])
})

test('the library follows its files: matched games enter, unmatched ones leave, wished ones stay', async () => {
  const games = await gamesOf('GB')
  // One game enters the library through a matched file, the other by being wished for without a
  // file.
  const [played, wished] = games
  await folderScan('GB', '/gb', [{ path: '/gb/a.gb' }])
  const [file] = await filesOf('GB')
  const library = async () =>
    (await service.get('/account/user-games', { systemCode: 'GB' })).data.map((row: { gameId: string }) => row.gameId)

  await service.call('PUT', `/account/files/${file.id}`, { body: { ...file, gameId: played!.gameId } })
  await service.call('POST', '/account/games/ensure', { body: { gameId: wished!.gameId, systemCode: 'GB' } })
  expect((await library()).sort()).toEqual([played!.gameId, wished!.gameId].sort())

  // This call is a toggle: the same request further down brings the game back, which the last list
  // confirms.
  await service.call('PUT', '/account/user-games/hide', { body: { gameIds: [wished!.gameId] } })
  expect(await library()).toEqual([played!.gameId])
  expect(await service.get('/account/games/search', { title: wished!.title })).toEqual([])
  // The full list still counts the hidden game, so hiding takes it out of view without removing
  // it.
  expect((await service.get('/account/user-games', { systemCode: 'GB', includeUnsupported: true })).total).toBe(2)
  await service.call('PUT', '/account/user-games/hide', { body: { gameIds: [wished!.gameId] } })

  await service.call('PUT', `/account/files/${file.id}`, { body: { gameId: null } })
  // Taking the match away removes the game that had nothing but its file; the wished one needs
  // none.
  expect(await library()).toEqual([wished!.gameId])
  expect((await service.call('GET', `/account/user-games/${played!.gameId}`)).status).toBe(404)
})

test.each([
  { sortBy: 'title', sortDirection: 'ASC' },
  { sortBy: 'rating', sortDirection: 'DESC', genre: 'platformer' },
  { sortBy: 'title', sortDirection: 'DESC', ratingMin: 7, startingLetter: 'S' },
])('pages and neighbours walk the same list: %o', async (filters) => {
  const query = { systemCode: 'SNES', limit: 7, ...filters }
  const token = 'dev-player'
  const page = (number: number) => service.get('/account/user-games', { ...query, page: number }, token)
  const { total } = await page(1)
  // Asks for one page more than needed: 15 games would give three pages and a fourth that must be
  // empty.
  const pages = await Promise.all(Array.from({ length: Math.ceil(total / 7) + 1 }, (_, index) => page(index + 1)))
  const ids = pages.flatMap(({ data }) => data.map((row: { gameId: string }) => row.gameId))
  expect(total).toBeGreaterThan(3)
  // As many different ids as the total means that no game is repeated or lost between pages.
  expect(new Set(ids).size).toBe(total)
  expect(pages.at(-1)).toEqual({ data: [], total })

  const walked = [ids[0]]
  // Follows the next game until the answer is empty. The path must equal the joined pages, so
  // paging and neighbours have to sort and filter alike.
  for (let id = ids[0]; id; ) {
    id = await service.get(`/account/user-games/${id}/next`, filters.sortBy === 'title' ? query : { ...query }, token)
    if (id) walked.push(id)
  }
  expect(walked).toEqual(ids)
  // The third game must lead back to the second, and the first has nothing before it.
  expect(await service.get(`/account/user-games/${ids[2]}/prev`, query, token)).toBe(ids[1])
  expect(await service.get(`/account/user-games/${ids[0]}/prev`, query, token)).toBeNull()
})

test('searches find words in any place, take signs as signs, and show the best match first', async () => {
  const titles = async (title: string) =>
    (await service.get('/account/games/search', { title, limit: 50 }, 'dev-player')).map(
      (row: { game: { title: string } }) => row.game.title,
    )
  expect((await titles('super metroid'))[0]).toBe('Super Metroid')
  expect(await titles('metroid super')).toContain('Super Metroid')
  // The quotes must be searched for as text; read as part of a query, they would match everything.
  expect(await titles("zelda' OR '1'='1")).toEqual([])
  // A percent sign used as a wildcard would find files here, so the total must be 0.
  expect((await service.get('/account/files', { title: '100%' }, 'dev-player')).total).toBe(0)
})

test('a choice from another catalogue finds our game or makes it, and answers its id', async () => {
  await folderScan('SNES', '/s', [{ path: '/s/u.sfc' }, { path: '/s/m.sfc' }])
  const [first, second] = await filesOf('SNES')
  // The query is of no matter: the rows of the other catalogues come whole for the system, and the
  // test picks from them by title.
  const { igdbRows } = (
    await service.call('POST', '/matches/find-games-by-query', { body: { systemCode: 'SNES', query: 'x' } })
  ).body
  const choose = async (fileId: string, title: string) => {
    const catalogMatchRecordId = igdbRows.find((row: { title: string }) => row.title === title).id
    const body = { catalogMatchSource: 'IGDB', catalogMatchRecordId, matchMode: 'COMPLETE' }
    return (await service.call('PUT', `/account/files/${fileId}`, { body })).body
  }
  // The answer must name a game that can be opened in the library at once, with the file attached.
  const made = await choose(first.id, 'Umihara Kawase')
  expect(await service.get(`/account/user-games/${made.gameId}`)).toMatchObject({
    game: { title: 'Umihara Kawase' },
    userFiles: [{ id: first.id }],
  })
  const games = await gamesOf('SNES')
  // This title is in our own catalogue already, so the answer must be that game's id and not that
  // of a new one.
  expect((await choose(second.id, 'Super Mario World')).gameId).toBe(
    games.find((game) => game.title === 'Super Mario World')?.gameId,
  )
})

test('favourites, collections and play counts show in the very next answer', async () => {
  const [{ gameId } = { gameId: '' }] = await gamesOf('GBA')
  // Marking it twice must still leave one item.
  for (let i = 0; i < 2; i++) await service.call('PUT', `/account/games/${gameId}/favorite`)
  expect(await service.get('/account/collections/FAVORITES')).toMatchObject({
    numItems: 1,
    collectionGames: [{ gameId }],
  })
  // The favourites can be emptied but not deleted.
  expect((await service.call('DELETE', '/account/collections/FAVORITES')).status).toBe(400)
  expect((await service.call('DELETE', `/account/collections/FAVORITES/games/${gameId}`)).body).toEqual({ numItems: 0 })
  expect(await service.get(`/account/games/${gameId}/favorite`)).toEqual({ isFavorite: false })

  await service.call('POST', '/account/games/ensure', { body: { gameId, systemCode: 'GBA' } })
  await service.call('POST', '/account/events', {
    body: { uid: 'x', source: 'APP', event: 'PLAY', entityType: 'GAME', entityId: gameId },
  })
  // The second entry names a game that does not exist. It counts as processed but must not show up
  // in the recent games.
  const entries = [
    { gameId, computerName: 'Desk', timesPlayedIncrement: 1, minutesPlayedIncrement: 20 },
    { gameId: 'gone' },
  ]
  // The numbers are added up, not set: two rounds of 1 play and 20 minutes give 2 and 40. The PLAY
  // event sent before adds nothing to that count.
  for (let i = 0; i < 2; i++)
    expect((await service.call('POST', '/account/events/play-stats/sync', { body: { entries } })).body).toEqual({
      processed: 2,
    })
  const recent = () => service.get('/account/events/recently-played', { limit: 5 })
  expect(await recent()).toMatchObject([{ gameId, timesPlayedCount: 2, minutesPlayedCount: 40 }])
  await service.call('PUT', '/account/events/recently-played/hide', { body: { gameId, isHidden: true } })
  expect(await recent()).toEqual([])
})

/*
 * Checks over HTTP how saves, states and tracker notes are kept and which files share them. The
 * service runs with a clock that stands still, so records get equal times and their order has to
 * come from the sequence of arrival. Some tests sign in as dev-player; the helpers below send no
 * token and so work in another account. All tests use one store, which is why they differ in
 * systems, paths and hashes. The later ones register files on named computers, send a save for one
 * and ask which other files find it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { UserFileSave } from '../../common/records'
import { listPack, type ServiceForTests, serviceForTests } from '../testing/serviceForTests'

let service: ServiceForTests
const now = new Date('2026-05-01T12:00:00Z')
beforeAll(async () => {
  service = await serviceForTests({ now: () => now })
})
afterAll(() => service.stop())

const token = 'dev-player'
const base64 = (text: string) => Buffer.from(text).toString('base64')

test('the newest save of a slot comes first, even of two that were sent within one moment', async () => {
  const [file] = (await service.get('/account/files-for-sync', { systemCode: 'GG' }, token)).data
  const save = (slot: number, text: string) =>
    service.call('POST', '/account/file-saves', {
      token,
      body: {
        userFileId: file.id,
        userGameId: file.gameId,
        systemCode: 'GG',
        slot,
        kind: 'RAW',
        fileName: 'a b?.sav',
        saveBase64: base64(text),
      },
    })
  // Sent one after the other, as the order of arrival is what is tested.
  for (const text of ['first', 'second']) await save(0, text)
  await save(1, 'other slot')
  const latest = await service.get('/account/file-saves', { userFileId: file.id, slot: 0, limit: 1, page: 1 }, token)
  // Two of the three saves are in slot 0, and the total counts both although the limit is 1. Size
  // 6 tells that the newer one came first: second has six letters, first has five.
  expect(latest).toMatchObject({ total: 2, data: [{ size: 6, userFile: { game: { id: file.gameId } } }] })

  const { urlSave } = latest.data[0]
  // The question mark must be encoded in the address. Left as it is, it would start the query, and
  // the path would end at a b.
  expect(decodeURIComponent(new URL(urlSave).pathname.split('/').at(-1)!)).toBe('a b?.sav')
  expect(await (await fetch(urlSave)).text()).toBe('second')
  // The last three of six bytes are those at 3 to 5, which spell ond.
  const part = await fetch(urlSave, { headers: { Range: 'bytes=-3' } })
  expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([206, 'bytes 3-5/6', 'ond'])
  // The signature holds for one path, so the same address under another kind of content is
  // refused.
  const stolen = await fetch(urlSave.replace('/saves/', '/states/'))
  expect([stolen.status, stolen.headers.get('content-type')]).toEqual([403, 'application/xml'])

  expect((await save(0, '')).status).toBe(400)
  // The data is valid here, so the refusal can come from nothing but the file belonging to
  // dev-player.
  expect(
    (await service.call('POST', '/account/file-saves', { body: { userFileId: file.id, saveBase64: 'AAAA' } })).status,
  ).toBe(404)
})

test('states are filtered by system only where a launch asks for one file', async () => {
  const [file] = (await service.get('/account/files-for-sync', { systemCode: 'SMS' }, token)).data
  // WEB is stored before WIN, which the expected orders below rely on.
  for (const os of ['WEB', 'WIN'])
    await service.call('POST', '/account/file-states', {
      token,
      body: {
        os,
        fileId: file.id,
        fileName: 'one.state',
        systemCode: 'SMS',
        sourceType: 'MANUAL',
        userGameId: null,
        state: base64(os),
        thumb: null,
      },
    })
  const list = async (query: object) =>
    (await service.get('/account/file-states', { limit: 10, systemCode: 'SMS', ...query }, token)).data.map(
      (state: { os: string }) => state.os,
    )
  expect(await list({ os: 'WEB', userFileId: file.id })).toEqual(['WEB'])
  expect(await list({ os: 'WIN', userFileName: 'one.state' })).toEqual(['WIN'])
  // Neither a file nor a name is given, so the os is ignored: both states come, the later one
  // first.
  expect(await list({ os: 'LINUX' })).toEqual(['WIN', 'WEB'])
  // Both have the same createdAt, so the reversed order shows that the tie-break turns with the
  // wanted direction.
  expect(await list({ order: [{ column: 'userFileState.createdAt', direction: 'ASC' }] })).toEqual(['WEB', 'WIN'])
  const [state] = (await service.get('/account/file-states', { userFileId: file.id, os: 'WIN' }, token)).data
  // States give their time without the T and the zone, whereas saves use the ISO form.
  expect(state.createdAt).toBe('2026-05-01 12:00:00')
})

test('what trackers remember is replaced as a whole and never mixed up between accounts', async () => {
  const [file] = (await service.get('/account/files-for-sync', { systemCode: 'NES' }, token)).data
  const path = `/account/file-data/${file.id}`
  expect(await service.get(path, {}, token)).toMatchObject({ id: null, data: {} })
  // The second value lacks the key a. If the service merged the two, a would still be there in the
  // check below.
  for (const data of [{ a: 1 }, { unknown: { deep: [1, null] } }])
    await service.call('PUT', path, { token, body: { data } })
  expect((await service.get(path, {}, token)).data).toEqual({ unknown: { deep: [1, null] } })
  expect((await service.call('PUT', path, { body: { data: {} } })).body.message).toBe('User file not found')
})

/**
 * Registers the folder, then the file in it, and returns the id of the file. The id is read from
 * the sync list by path, so a file that already had one is recognised by getting the same id
 * again.
 */
async function fileCreate(computerName: string, path: string, fileHash?: string, systemCode = 'NES'): Promise<string> {
  const folder = { computerName, systemCode, path: path.slice(0, path.lastIndexOf('/')) }
  const folderId = (await service.call('POST', '/account/folders', { body: folder })).body.id
  const userFiles = listPack([{ path, title: 'Counter', systemCode, folderId, fileHash }])
  await service.call('POST', '/account/files', { body: { computerName, userFiles } })
  const { data } = await service.get('/account/files-for-sync', { computerName, systemCode })
  return data.find((file: { path: string }) => file.path === path).id
}

async function saveSend(userFileId: string) {
  const body = { userFileId, systemCode: 'NES', slot: 0, kind: 'RAW', saveBase64: base64('one') }
  // Checked here so that a count of 0 in a test cannot stem from a save that was never stored.
  expect((await service.call('POST', '/account/file-saves', { body })).status).toBe(201)
}

/** The files that the saves of this one belong to. */
const savesGet = async (userFileId: string): Promise<string[]> =>
  (await service.get('/account/file-saves', { userFileId, slot: 0 })).data.map((save: UserFileSave) => save.userFileId)
const savesOf = async (userFileId: string) => (await savesGet(userFileId)).length

test('a second computer finds the saves of the same game file, and no others', async () => {
  // Four files against one save: Deck's Counter.nes has no hash and matches by name, Counter
  // II.nes differs in name, and the one under europe has the same name but another hash. Hence 1,
  // 1, 0, 0.
  const desk = await fileCreate('Desk', '/games/Counter.nes', 'hash')
  const deck = await fileCreate('Deck', '/home/deck/roms/Counter.nes')
  const other = await fileCreate('Deck', '/home/deck/roms/Counter II.nes')
  const otherGame = await fileCreate('Deck', '/home/deck/roms/europe/Counter.nes', 'other hash')
  // So does what its trackers have noted there, such as a map.
  await service.call('PUT', `/account/file-data/${desk}`, { body: { data: { map: 1 } } })
  const notesOf = async (id: string) => (await service.get(`/account/file-data/${id}`)).data
  expect([await notesOf(deck), await notesOf(other)]).toEqual([{ map: 1 }, {}])
  await saveSend(desk)
  expect(await Promise.all([desk, deck, other, otherGame].map(savesOf))).toEqual([1, 1, 0, 0])

  // A file that is renamed on one computer stays the same, and so do its states, which are asked for by its name.
  const tablet = await fileCreate('Tablet', '/roms/Counter.nes', 'hash')
  const state = { fileId: desk, fileName: 'Counter.nes', os: 'WEB', systemCode: 'NES', state: base64('one') }
  await service.call('POST', '/account/file-states', { body: state })
  // The id stays and the path changes, which makes this a renaming and not a new file.
  const userFiles = listPack([{ id: desk, path: '/games/Counter (USA).nes' }])
  await service.call('PUT', '/account/files', { body: { systemCode: 'NES', userFiles } })
  // Takes the path that the renamed file had, but with another hash, so it must not inherit its
  // saves.
  const third = await fileCreate('Desk', '/games/Counter.nes', 'third hash')
  expect(await Promise.all([desk, tablet, third, otherGame].map(savesOf))).toEqual([1, 1, 0, 0])
  const statesOf = async (computerName: string, userFileName: string) =>
    (await service.get('/account/file-states', { computerName, os: 'WEB', systemCode: 'NES', userFileName })).total
  // The state was stored as Counter.nes. Desk finds it under the new name, and Tablet, whose file
  // has the same hash, under the old one.
  expect([await statesOf('Desk', 'Counter (USA).nes'), await statesOf('Tablet', 'Counter.nes')]).toEqual([1, 1])
})

test('saves outlive the file that they were made with', async () => {
  const [desk, deck] = [
    await fileCreate('Desk', '/old/Ace.nes', 'ace'),
    await fileCreate('Deck', '/roms/Ace.nes', 'ace'),
  ]
  const [game] = await service.get('/account/catalogs/SYSTEM_WITH_GAMES', { systemCode: 'NES' })
  // Gives the file a game, so that the save can be searched by title after the file is gone.
  await service.call('PUT', `/account/files/${desk}`, { body: { gameId: game.gameId } })
  await saveSend(desk)
  await service.call('DELETE', '/account/files', { body: { files: listPack([{ id: desk }]) } })
  // The save is found from the other computer and still names the removed file as its own.
  expect(await savesGet(deck)).toEqual([desk])
  // The path is the same as before, but the hash is another, so this file starts without saves.
  expect(await savesOf(await fileCreate('Desk', '/old/Ace.nes', 'another game'))).toBe(0)
  expect(await savesGet(deck)).toEqual([desk])
  const found = await service.get('/account/file-saves', { search: game.title })
  expect(found.data).toMatchObject([{ userFileId: desk, userFile: { game: { id: game.gameId } } }])

  // The folder is removed before its new place is added. Without a hash, another game could lie there.
  const plain = await fileCreate('Desk', '/old/n64/Ace.z64', undefined, 'N64')
  const plainDeck = await fileCreate('Deck', '/roms/Ace.z64', undefined, 'N64')
  await saveSend(plain)
  for (const { id } of (await service.get('/account/folders')).data)
    await service.call('DELETE', `/account/folders/${id}`)
  // The hash ace proves the file to be the same in its new folder. The N64 file has no hash, so
  // its move cannot be told from another game and it finds nothing.
  expect(await savesOf(await fileCreate('Desk', '/new/Ace.nes', 'ace'))).toBe(1)
  expect(await savesOf(await fileCreate('Desk', '/new/n64/Ace.z64', undefined, 'N64'))).toBe(0)
  expect(await savesGet(plainDeck)).toEqual([plain])
  // A file that comes back has its id again, and no second record.
  expect(await fileCreate('Desk', '/old/n64/Ace.z64', undefined, 'N64')).toBe(plain)
  expect(await savesOf(plain)).toBe(1)
})

test('two games of one name have saves of their own on systems without hashes', async () => {
  const paths = ['/n64/usa/Golf.z64', '/n64/eu/Golf.z64']
  const [usa, eu] = [
    await fileCreate('Desk', paths[0]!, undefined, 'N64'),
    await fileCreate('Desk', paths[1]!, undefined, 'N64'),
  ]
  // Both files on Desk have the asked name, so the folder has to decide: EU fits eu in spite of
  // the capitals, and the save of the other game stays out.
  const other = await fileCreate('Deck', '/roms/EU/Golf.z64', undefined, 'N64')
  await saveSend(usa)
  await saveSend(eu)
  expect(await Promise.all([usa, eu, other].map(savesGet))).toEqual([[usa], [eu], [eu]])
})

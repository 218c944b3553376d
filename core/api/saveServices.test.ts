import { randomUUID } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { StatesFile } from '../../common/channel/saves'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { LocalStateFolders } from './LocalStateFolders'
import { StateTimes } from './StateTimes'
import { RecordingService } from './testing/recordingService'
import { UserEmulatorSavesApi } from './UserEmulatorSavesApi'
import { UserFileDataApi } from './UserFileDataApi'
import { UserFileSavesApi } from './UserFileSavesApi'
import { UserFileStatesApi } from './UserFileStatesApi'

const service = new RecordingService()
const userDataFolder = folderTemporary()
beforeAll(async () => {
  await service.start()
})
beforeEach(() => {
  service.reset()
  rmSync(join(userDataFolder, 'auto-saves'), { recursive: true, force: true })
})
afterAll(() => {
  service.stop()
})

const base64 = (text: string) => Buffer.from(text).toString('base64')
const folderOf = (...names: string[]) => join(userDataFolder, 'auto-saves', 'account-ada', ...names)
const fileOf = (text: string) => fileWrite(join(userDataFolder, randomUUID()), text)
const file: StatesFile = { fileId: 'f', fileName: 'a.nes', systemCode: 'NES' }
const stored = { id: 's', urlState: 'http://x' }
/** The second name is that of an earlier session. */
const foldersOf = (account: string, nameEarlier?: string) =>
  new LocalStateFolders(userDataFolder, { currentGet: () => account, isCurrent: (name) => name === nameEarlier })
const statesOf = (account: string, nameEarlier?: string) =>
  new UserFileStatesApi(service.base, foldersOf(account, nameEarlier), new StateTimes(userDataFolder))

test.each([
  ['Super Mario: World (USA).sfc', 'super_mario__world_(usa).sfc'],
  ['   ', '_'],
  ['', 'unknown'],
  ['..', 'unknown'],
])('auto-saves of "%s" lie in %s', (fileName, folder) => {
  statesOf('ada').autoSaveToDisk(fileOf('a'), null, { fileId: 'f', fileName, systemCode: 'SNES' }, 3)
  expect(existsSync(folderOf('snes', `${folder}-f`))).toBe(true)
})

test('the newest auto-saves stay, also when the clock was set back', () => {
  const states = statesOf('ada')
  const save = (text: string) => states.autoSaveToDisk(fileOf(text), text === 'b' ? null : fileOf(text), file, 3)
  const entries = ['a', 'b'].map(save)
  vi.useFakeTimers({ now: entries[0].timestamp - 60_000, toFake: ['Date'] })
  entries.push(...['c', 'd'].map(save))
  vi.useRealTimers()
  const listed = states.autoSavesListFromDisk(file)
  expect(listed).toEqual(entries.slice(1).reverse())
  expect(listed.map(({ statePath }) => readFileSync(statePath, 'utf8'))).toEqual(['d', 'c', 'b'])
  expect(listed.map(({ thumbBase64 }) => thumbBase64)).toEqual([base64('d'), base64('c'), null])
  expect(readdirSync(folderOf('nes', 'a.nes-f'))).toHaveLength(5)
  states.autoSavesDeleteAfterTimestamp(file, entries[2].timestamp)
  expect(states.autoSavesListFromDisk(file)).toEqual([entries[2], entries[1]])
})

test.each([undefined, null, Number.NaN])('with a limit of %s every auto-save stays', (maxStates) => {
  const states = statesOf('ada')
  const entries = [1, 2, 3].map(() => states.autoSaveToDisk(fileOf('a'), null, file, maxStates))
  expect(states.autoSavesListFromDisk(file)).toEqual(entries.reverse())
})

test('an auto-save that cannot be written costs no older one', () => {
  const states = statesOf('ada')
  const entries = [1, 2].map(() => states.autoSaveToDisk(fileOf('a'), null, file, 2))
  expect(() => states.autoSaveToDisk(join(userDataFolder, 'gone'), null, file, 2)).toThrow('ENOENT')
  expect(states.autoSavesListFromDisk(file)).toEqual(entries.toReversed())
})

test('the moments before the last ten loadings stay, whatever happens to the auto-saves, and are not uploaded', async () => {
  const states = statesOf('ada')
  const moments = Array.from({ length: 11 }, () => states.undoStateAdd(fileOf('a'), null, file))
  states.autoSavesDeleteAfterTimestamp(file, 0)
  await states.uploadLastAutoSaveToCloudAndCleanup(file, null)
  states.autoSavesCleanup(file)
  expect(states.undoStatesGet(file)).toEqual(moments.slice(1).reverse())
  expect(service.calls).toEqual([])
})

const timesOf = (states: UserFileStatesApi) => states.autoSavesListFromDisk(file).map(({ timestamp }) => timestamp)

test('auto-saves belong to the player who made them', () => {
  fileWrite(join(userDataFolder, 'auto-saves', 'account-hash', 'nes', 'a.nes-f', '2-state.bin'), 'offline')
  const { timestamp } = statesOf('ada').autoSaveToDisk(fileOf('a'), null, file)
  expect(timesOf(statesOf('bob'))).toEqual([])
  expect(timesOf(statesOf('ada'))).toEqual([timestamp])
  expect(timesOf(statesOf('ada', 'hash'))).toEqual([timestamp, 2])
})

test('auto-saves of versions before the first release go to the first player who signs in, and to one file', () => {
  fileWrite(join(userDataFolder, 'auto-saves', 'nes', 'a.nes', '1-state.bin'), 'old')
  foldersOf('ada').unownedAdopt()
  foldersOf('bob').unownedAdopt()
  expect(timesOf(statesOf('bob'))).toEqual([])
  expect(timesOf(statesOf('ada'))).toEqual([1])
  expect(statesOf('ada').autoSavesListFromDisk({ ...file, fileId: 'g' })).toEqual([])
})

test('a game whose name is as long as the disk allows has auto-saves, and keeps those of before', () => {
  const long = { ...file, fileName: `${'名'.repeat(83)}.nes` }
  fileWrite(folderOf('nes', `${'名'.repeat(80)}.nes-f`, '1-state.bin'), 'old')
  statesOf('ada').autoSaveToDisk(fileOf('new'), null, long)
  const listed = statesOf('ada').autoSavesListFromDisk(long)
  expect(listed.map(({ statePath }) => readFileSync(statePath, 'utf8'))).toEqual(['new', 'old'])
})

test('two files of the same name have their own states', () => {
  const states = statesOf('ada')
  const other = { ...file, fileId: 'g' }
  const entry = states.autoSaveToDisk(fileOf('b'), null, other)
  states.autoSavesCleanup(file)
  expect(states.autoSavesListFromDisk(other)).toEqual([entry])
})

test('the last auto-save goes to the cloud before its folder goes', async () => {
  const states = statesOf('ada')
  const { timestamp } = states.autoSaveToDisk(fileOf('a'), null, file, 3)
  const upload = [file, null] as const
  expect(await states.uploadLatestAutoSaveToCloud(...upload, timestamp)).toBeNull()
  service.answerWith({ statusCode: 500, message: 'full' }, 500)
  expect(await states.uploadLatestAutoSaveToCloud(...upload)).toBeNull()
  await states.uploadLastAutoSaveToCloudAndCleanup(...upload)
  expect(states.autoSavesListFromDisk(file)).toHaveLength(1)
  service.answerWith(stored)
  expect(await states.uploadLatestAutoSaveToCloud(...upload)).toEqual({ timestamp })
  expect(service.calls).toHaveLength(3)
  expect(service.calls[2].body).toMatchObject({
    os: 'WEB',
    fileId: 'f',
    sourceType: 'AUTO',
    state: base64('a'),
    thumb: null,
  })
  // The game is started again before the last auto-save has arrived.
  const sent = states.uploadLastAutoSaveToCloudAndCleanup(...upload)
  const newer = states.autoSaveToDisk(fileOf('b'), null, file, 3)
  await sent
  expect(states.autoSavesListFromDisk(file)).toEqual([newer])
  await states.uploadLastAutoSaveToCloudAndCleanup(...upload, newer.timestamp)
  expect(existsSync(folderOf('nes', 'a.nes-f'))).toBe(false)
})

test.each([
  [stored, 200, null],
  [{ id: 's' }, 200, 'Could not save game state to the cloud'],
  [{ statusCode: 400, message: ['a', 'b'] }, 400, 'a, b'],
])('a state is stored only when the service says so: %j', async (answer, status, error) => {
  service.answerWith(answer, status)
  const call = statesOf('ada').userFileStateCreate({
    fileId: 'f',
    fileName: 'a.nes',
    systemCode: 'NES',
    stateBase64: 'eA==',
  })
  if (error) await expect(call).rejects.toThrow(error)
  else expect(await call).toEqual(answer)
})

test('states are listed with the time that this computer had, also after a restart', async () => {
  const states = statesOf('ada')
  service.answerWith({ ...stored, id: 'auto' })
  const { timestamp } = states.autoSaveToDisk(fileOf('a'), null, file)
  vi.useFakeTimers({ now: timestamp + 60_000, toFake: ['Date'] })
  await states.uploadLatestAutoSaveToCloud(file, null)
  service.answerWith({ ...stored, id: 'manual' })
  await states.userFileStateCreate({ ...file, stateBase64: 'eA==' })
  vi.useRealTimers()

  const data = ['auto', 'manual', 'of another computer'].map((id) => ({ id, createdAt: '2026-03-01 12:00:00' }))
  service.answerWith({ data, total: 3 })
  const timeText = (time: number) => new Date(time).toISOString()
  expect(await statesOf('ada').userFileStatesGet({})).toEqual({
    data: [
      { ...data[0], takenAt: timeText(timestamp) },
      { ...data[1], takenAt: timeText(timestamp + 60_000) },
      { ...data[2], takenAt: expect.stringMatching(/^2026-03-01T12:00:0/) },
    ],
    total: 3,
  })
})

const latestLookUps = {
  'a game file': () => new UserFileSavesApi(service.base).userFileSaveLatestGet('f'),
  'an emulator': () => new UserEmulatorSavesApi(service.base).userEmulatorSaveLatestGet('f'),
}

test.each(Object.entries(latestLookUps))('only an empty list means that %s has no save', async (_, latestGet) => {
  service.answerWith({ data: [{ id: 's' }], total: 1 })
  expect(await latestGet()).toEqual({ id: 's' })
  expect(service.calls[0].query).toMatchObject({ slot: '0', limit: '1', page: '1' })
  service.answerWith({ data: [], total: 0 })
  expect(await latestGet()).toBeNull()
  service.answerWith({ statusCode: 500, message: 'down' }, 500)
  await expect(latestGet()).rejects.toThrow('down')
  service.answerWith('<html>Sign in to this network</html>')
  await expect(latestGet()).rejects.toThrow('An error occurred')
  service.answerWith('no list')
  await expect(latestGet()).rejects.toThrow('Could not look up the latest save.')
  service.answerBy((_response, request) => request.socket.destroy())
  await expect(latestGet()).rejects.toThrow('An error occurred')
})

test('a save comes from memory or from a file, and nothing is sent without one', async () => {
  const saves = new UserFileSavesApi(service.base)
  const savePath = join(userDataFolder, 'a.srm')
  writeFileSync(savePath, 'progress')
  const save = { userFileId: 'f', systemCode: 'NES' } as const
  expect(await saves.userFileSaveCreate(save)).toBeNull()
  expect(await saves.userFileSaveCreate({ ...save, savePath: `${savePath}.gone` })).toBeNull()
  expect(service.calls).toEqual([])
  await saves.userFileSaveCreate({ ...save, savePath })
  expect(service.calls[0].body).toEqual({
    ...save,
    userGameId: null,
    slot: 0,
    kind: 'RAW',
    fileName: null,
    saveBase64: base64('progress'),
    importedFromScan: false,
    computerName: 'den',
    os: 'LINUX',
  })
})

test('the data of a file is a record, or the call raises', async () => {
  const data = new UserFileDataApi(service.base)
  service.answerWith({ userFileId: 'f', data: {} })
  expect(await data.userFileDataGet('f')).toEqual({
    id: null,
    userFileId: 'f',
    data: {},
    createdAt: null,
    updatedAt: null,
  })
  service.answerWith({ statusCode: 404, message: 'User file not found' }, 404)
  await expect(data.userFileDataGet('f')).rejects.toThrow('User file not found')
  service.answerWith({ userFileId: 'f', data: null })
  await expect(data.userFileDataGet('f')).rejects.toThrow('unexpected response shape')
})

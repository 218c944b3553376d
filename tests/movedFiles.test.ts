// The player moves his games on the disk. Their records, with what he has chosen and saved in them, follow.
import { cpSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { CatalogTitleRow, Page, UserFile, UserFileSave, UserFolder } from '../common/records'
import { type Jobs, jobsStart } from './support/jobsStart'
import { fileWrite, folderTemporary } from './support/temporaryFiles'

const root = folderTemporary()
const at = (path: string) => join(root, path)
let jobs: Jobs

beforeAll(async () => {
  jobs = await jobsStart(root)
})
afterAll(() => jobs.stop())

const scan = () => jobs.jobsRun({ type: 'SYSTEM_GAMES_SCAN', systemCode: 'GB' })
const folderAdd = async (path: string) =>
  ((await jobs.vantor.userFolderCreate({ systemCode: 'GB', path: at(path) })) as UserFolder).id

function move(from: string, to: string) {
  mkdirSync(dirname(at(to)), { recursive: true })
  renameSync(at(from), at(to))
}

async function filesGet() {
  const { data } = (await jobs.vantor.userFilesGet({ systemCode: 'GB', limit: 100 })) as Page<UserFile>
  return data
}
const statesFileOf = ({ id: fileId, path: fileName, systemCode }: UserFile) => ({ fileId, fileName, systemCode })
/** The path of each record, by its id. */
const placesGet = async () =>
  Object.fromEntries((await filesGet()).map(({ id, path }) => [id, path.slice(root.length + 1)]))

test('a game keeps its record and the match made by hand wherever it moves', async () => {
  const first = await folderAdd('first')
  fileWrite(at('first/Hero.gb'), 'hero')
  fileWrite(at('first/Ace.gb'), 'ace')
  await scan()
  const [ace, hero] = await filesGet()
  const [{ id: gameId }] = (await jobs.vantor.catalogWithGamesGet({ systemCode: 'GB' })) as [CatalogTitleRow]
  const match = { gameId, matchMode: 'COMPLETE', matchSource: 'MANUAL_USER', matchPercent: 100 } as const
  await jobs.vantor.userFileUpdate(hero!.id, match)

  move('first/Hero.gb', 'first/sub/Hero.gb')
  await scan()
  expect(await placesGet()).toEqual({ [ace!.id]: 'first/Ace.gb', [hero!.id]: 'first/sub/Hero.gb' })

  // The whole collection moves. Until its new place is added, nothing changes.
  move('first', 'new/roms')
  await scan()
  expect(await placesGet()).toEqual({ [ace!.id]: 'first/Ace.gb', [hero!.id]: 'first/sub/Hero.gb' })
  const second = await folderAdd('new')
  await scan()
  const places = { [ace!.id]: 'new/roms/Ace.gb', [hero!.id]: 'new/roms/sub/Hero.gb' }
  expect(await placesGet()).toEqual(places)
  expect((await filesGet()).map(({ folderId }) => folderId)).toEqual([second, second])
  await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'GB', options: { folderId: first } })
  expect(await placesGet()).toEqual(places)
  expect((await filesGet()).find(({ id }) => id === hero!.id)).toMatchObject(match)
})

test('the clean-up and the removal of a folder look for moved games first', async () => {
  const third = await folderAdd('third')
  fileWrite(at('third/Knight.gb'), 'knight')
  await scan()
  const before = await placesGet()
  const idOf = (path: string) => Object.keys(before).find((id) => before[id] === path)!
  move('new/roms/Ace.gb', 'third/Ace.gb')
  expect(await jobs.jobsRun({ type: 'USER_FILES_SYNC_DELETED_BY_SYSTEM', systemCode: 'GB' })).toEqual([0])
  expect(await placesGet()).toEqual({ ...before, [idOf('new/roms/Ace.gb')]: 'third/Ace.gb' })
  move('third/Ace.gb', 'new/Ace.gb')
  await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'GB', options: { folderId: third } })
  const { [idOf('third/Knight.gb')]: _, ...left } = before
  expect(await placesGet()).toEqual({ ...left, [idOf('new/roms/Ace.gb')]: 'new/Ace.gb' })
})

test('a renamed file is matched anew, but not where the player has matched it', async () => {
  const [{ title }] = (await jobs.vantor.catalogWithGamesGet({ systemCode: 'GB' })) as [CatalogTitleRow]
  const before = await filesGet()
  const idOf = (name: string) => before.find(({ path }) => path.endsWith(name))!.id
  move('new/roms/sub/Hero.gb', 'new/roms/sub/Hero (USA) (Disc 2).gb')
  move('new/Ace.gb', `new/${title}.gb`)
  await jobs.jobsRun(
    ...(['SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_MATCH'] as const).map((type) => ({ type, systemCode: 'GB' as const })),
  )
  const after = new Map((await filesGet()).map((file) => [file.id, file]))
  expect(after.size).toBe(before.length)
  expect(after.get(idOf('Hero.gb'))).toMatchObject({ matchSource: 'MANUAL_USER', region: 'US', discNumber: 2 })
  expect(after.get(idOf('Ace.gb'))).toMatchObject({ matchSource: 'AUTO_TITLE_EXACT', title })
  move('new/roms/sub/Hero (USA) (Disc 2).gb', 'new/roms/sub/Hero.gb')
  move(`new/${title}.gb`, 'new/Ace.gb')
  await scan()
})

test('two files that have exchanged their names keep their records', async () => {
  const before = await placesGet()
  move('new/Ace.gb', 'new/Other.gb')
  move('new/roms/sub/Hero.gb', 'new/Ace.gb')
  move('new/Other.gb', 'new/roms/sub/Hero.gb')
  await scan()
  const [one, other] = Object.entries(before)
  expect(await placesGet()).toEqual({ [one![0]]: other![1], [other![0]]: one![1] })
  move('new/Ace.gb', 'new/Other.gb')
  move('new/roms/sub/Hero.gb', 'new/Ace.gb')
  move('new/Other.gb', 'new/roms/sub/Hero.gb')
  await scan()
  expect(await placesGet()).toEqual(before)
})

test('a game that takes the name of a deleted one keeps its own record', async () => {
  const names = ['Golf', 'Hotel', 'India', 'Juliet']
  for (const name of names) fileWrite(at(`row/${name}.gb`), name)
  const row = await folderAdd('row')
  await scan()
  const before = await placesGet()
  const idOf = (name: string) => Object.keys(before).find((id) => before[id] === `row/${name}.gb`)!
  const [golf, hotel, india, juliet] = names.map(idOf)
  // The row moves up by one, and the last game is patched.
  move('row/Hotel.gb', 'row/Golf.gb')
  move('row/India.gb', 'row/Hotel.gb')
  fileWrite(at('row/Juliet.gb'), 'Juliet, patched')
  await scan()
  const { [golf!]: _, ...left } = before
  expect(await placesGet()).toEqual({ ...left, [hotel!]: 'row/Golf.gb', [india!]: 'row/Hotel.gb' })
  expect((await placesGet())[juliet!]).toBe('row/Juliet.gb')
  await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'GB', options: { folderId: row } })
})

test('copies count as new where nothing tells them apart', async () => {
  const before = await placesGet()
  fileWrite(at('new/one/Ace.gb'), readFileSync(at('new/Ace.gb')))
  move('new/Ace.gb', 'new/two/Ace.gb')
  await scan()
  const after = await placesGet()
  expect(Object.values(after).sort()).toEqual(['new/one/Ace.gb', 'new/roms/sub/Hero.gb', 'new/two/Ace.gb'])
  expect(Object.keys(after).filter((id) => id in before)).toHaveLength(1)
})

test('a disk that is away moves nothing', async () => {
  const before = await placesGet()
  // Its files were last seen on a disk that is not there now, and a copy of one lies on another.
  const notes = at('library-disks/GB.json')
  const [folders] = Object.values(JSON.parse(readFileSync(notes, 'utf8')))
  writeFileSync(notes, JSON.stringify({ 'disk that is away': folders }))
  move('new/roms/sub/Hero.gb', 'new/copy/Hero.gb')
  await scan()
  const after = await placesGet()
  expect(after).toMatchObject(before)
  expect(Object.values(after)).toContain('new/copy/Hero.gb')
})

test('a better dump goes on with the record while the old one lies in the trash', async () => {
  fileWrite(at('shared/roms/Kilo.gb'), 'kilo')
  const shared = await folderAdd('shared')
  await scan()
  const before = await placesGet()
  move('shared/roms/Kilo.gb', 'shared/.Trash-1000/files/Kilo.gb')
  fileWrite(at('shared/roms/Kilo.gb'), 'kilo, a better dump')
  await scan()
  expect(await placesGet()).toEqual(before)

  // So versions before the first release left it: the record in the trash, and a new one for the better dump.
  const [id] = Object.entries(before).find(([, path]) => path === 'shared/roms/Kilo.gb')!
  await jobs.vantor.userFileUpdate(id, { path: at('shared/.Trash-1000/files/Kilo.gb'), fileHash: 'of the old one' })
  const found = { folderId: shared, path: at('shared/roms/Kilo.gb'), systemCode: 'GB', title: 'Kilo', catalogId: null }
  await jobs.vantor.userFilesCreate('GB', 'WORKER_SCAN', [found as never])
  expect(Object.keys(await placesGet())).toHaveLength(Object.keys(before).length + 1)
  await scan()
  expect(await placesGet()).toEqual(before)
  await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'GB', options: { folderId: shared } })
})

test.each(['renamed', 'replaced by a better dump'])(
  'a game that was %s goes on, and sends what waits, when its library folder is removed and added in a new place',
  async (how) => {
    const [shelf, attic] = [`${how}/shelf`, `${how}/attic`]
    const fileGet = async () => (await filesGet()).find(({ path }) => path.startsWith(at(how)))!
    const play = async (progress: string) => {
      const file = await fileGet()
      const { battery } = await jobs.emulator.webSavesTake(file)
      await jobs.emulator.webSaveKeep(file, `${basename(file.path, '.gb')}.srm`, Buffer.from(progress))
      await jobs.emulator.webSavesSend(file, false)
      return battery && Buffer.from(battery.bytes).toString()
    }
    fileWrite(at(`${shelf}/Lima.gb`), how)
    const before = await folderAdd(shelf)
    await scan()
    await play('1')
    await jobs.faultSet({ method: 'POST', path: '/account/file-saves', status: 503, times: 1 })
    expect(await play('2')).toBe('1')
    if (how === 'renamed') move(`${shelf}/Lima.gb`, `${shelf}/Mike.gb`)
    else fileWrite(at(`${shelf}/Lima.gb`), 'a better dump')
    await scan()
    const { id } = await fileGet()

    move(shelf, attic)
    await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'GB', options: { folderId: before } })
    const after = await folderAdd(attic)
    await scan()
    const file = await fileGet()
    expect(file.id).not.toBe(id)
    await jobs.emulator.transfersEnd()
    const { data } = (await jobs.vantor.userFileSavesGet({ userFileId: file.id })) as Page<UserFileSave>
    expect(data.map(({ userFileId }) => userFileId)).toEqual([file.id, id])
    expect(await play('3')).toBe('2')
    await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'GB', options: { folderId: after } })
  },
)

test.each(['moved', 'copied', 'removed first'])(
  'what the player has chosen stays when a library without hashes is %s',
  async (how) => {
    const scan = () => jobs.jobsRun({ type: 'SYSTEM_GAMES_SCAN', systemCode: 'PS1' })
    const folderOf = async (path: string) =>
      ((await jobs.vantor.userFolderCreate({ systemCode: 'PS1', path: at(path) })) as UserFolder).id
    const chosenGet = async () => {
      const { data } = (await jobs.vantor.userFilesGet({ systemCode: 'PS1', limit: 100 })) as Page<UserFile>
      return data.map((file) => [file.path.slice(root.length + 1), file.matchSource, file.emulatorCommands])
    }
    for (const name of ['Ace', 'Hero']) fileWrite(at(`${how}/old/PS1/${name}.chd`), name)
    const old = await folderOf(`${how}/old/PS1`)
    await scan()
    const { data } = (await jobs.vantor.userFilesGet({ systemCode: 'PS1', limit: 100 })) as Page<UserFile>
    const [{ id: gameId }] = (await jobs.vantor.catalogWithGamesGet({ systemCode: 'PS1' })) as [CatalogTitleRow]
    const match = { gameId, matchMode: 'COMPLETE', matchSource: 'MANUAL_USER', matchPercent: 100 } as const
    const emulatorCommands = { cmdFile: '--fast' }
    await jobs.vantor.userFileUpdate(data[0]!.id, match)
    await jobs.vantor.userFileUpdate(data[1]!.id, { emulatorCommands })
    // A crash, or a service that was away, has left it here.
    fileWrite(at('state'), how)
    jobs.localStates.folderOf('auto-saves', statesFileOf(data[0]!)).add(at('state'), null)
    const chosen = [
      [`${how}/new/PS1/Ace.chd`, 'MANUAL_USER', null],
      [`${how}/new/PS1/Hero.chd`, null, emulatorCommands],
    ]

    cpSync(at(`${how}/old`), at(`${how}/new`), { recursive: true })
    if (how !== 'copied') rmSync(at(`${how}/old`), { recursive: true })
    const oldRemove = () => jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'PS1', options: { folderId: old } })
    if (how === 'removed first') await oldRemove()
    const now = await folderOf(`${how}/new/PS1`)
    await scan()
    if (how !== 'removed first') await oldRemove()
    expect(await chosenGet()).toEqual(chosen)
    const { data: after } = (await jobs.vantor.userFilesGet({ systemCode: 'PS1', limit: 100 })) as Page<UserFile>
    const [state] = jobs.localStates.folderOf('auto-saves', statesFileOf(after[0]!)).list()
    expect(readFileSync(state!.statePath, 'utf8')).toBe(how)
    await jobs.jobsRun({ type: 'FOLDER_REMOVE', systemCode: 'PS1', options: { folderId: now } })
  },
)

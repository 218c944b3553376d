// Folders become a library: the job queue, the built worker jobs in their threads and the local service together.
import { renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { SystemCodeType } from '../common/enumerations'
import type { CatalogMameRow, CatalogTitleRow, JobRequest, Page, UserFile } from '../common/records'
import {
  steamFolderCreate,
  steamGameCreate,
  steamUsersCreate,
} from '../workers/readers/steam/testing/steamFolderCreate'
import { zipCreate } from '../workers/testing/zipCreate'
import { type Jobs, jobsStart } from './support/jobsStart'
import { fileWrite, folderTemporary } from './support/temporaryFiles'

const STEAM_ID = '76561190000000001'

const root = folderTemporary()
let jobs: Jobs

beforeAll(async () => {
  // Where the scan for Steam's games looks.
  process.env.HOME = root
  jobs = await jobsStart(root)
})
afterAll(() => jobs.stop())

const fileCreate = (path: string, content: string | Buffer = 'a game') => fileWrite(join(root, path), content)

const jobsRun = (systemCode: SystemCodeType, ...types: JobRequest['type'][]) =>
  jobs.jobsRun(...types.map((type) => ({ type, systemCode })))

async function filesOf(systemCode: SystemCodeType) {
  const { data } = (await jobs.vantor.userFilesGet({ systemCode, limit: 100 })) as Page<UserFile>
  return data.map(({ path, title, matchSource }) => [path.replace(root, ''), title, matchSource])
}

test('the library follows the disk, but a folder that is away keeps its games', async () => {
  const [{ title }] = (await jobs.vantor.catalogWithGamesGet({ systemCode: 'SNES' })) as CatalogTitleRow[]
  fileCreate(`snes/${title} (USA).sfc`)
  fileCreate('snes/sub/GAME.SFC')
  fileCreate('snes/notes.txt')
  await jobs.vantor.userFolderCreate({ systemCode: 'SNES', path: join(root, 'snes') })
  // Asked twice, it is scanned once.
  expect(await jobsRun('SNES', 'SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_MATCH')).toEqual([2, 3])
  const matched = [`/snes/${title} (USA).sfc`, `${title} (USA)`, 'AUTO_TITLE_EXACT']
  expect(await filesOf('SNES')).toEqual([matched, ['/snes/sub/GAME.SFC', 'GAME', null]])

  rmSync(join(root, 'snes/sub/GAME.SFC'))
  expect(await jobsRun('SNES', 'SYSTEM_GAMES_SCAN')).toEqual([2])
  expect(await filesOf('SNES')).toEqual([matched])
  renameSync(join(root, 'snes'), join(root, 'renamed'))
  expect(await jobsRun('SNES', 'SYSTEM_GAMES_SCAN', 'USER_FILES_SYNC_DELETED_BY_SYSTEM')).toEqual([0, 0])
  expect(await filesOf('SNES')).toEqual([matched])
})

test('the clones in a merged MAME set stay, sets that MAME does not know can go', async () => {
  const [one, two] = (await jobs.vantor.catalogMameGet({ version: '0.272' })) as CatalogMameRow[]
  fileCreate(`mame/${one.code}.zip`, await zipCreate({ [`${two.code}/rom`]: 'x', 'unheard/rom': 'x' }))
  await jobs.vantor.userFolderCreate({ systemCode: 'MAME', path: join(root, 'mame') })
  expect(await jobsRun('MAME', 'SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_MATCH')).toEqual([3, 4])
  const known = [one, two].map(({ code, title }) => [`/mame/${code}.zip`, title, 'AUTO_MAME_CODE'])
  expect(await filesOf('MAME')).toEqual([...known, ['/mame/unheard.zip', 'unheard', null]])
  expect(await jobs.services.workers.hasGoneFiles('MAME')).toBe(false)
  expect(await jobsRun('MAME', 'USER_FILES_DELETE_UNSUPPORTED_BY_SYSTEM')).toEqual([1])
  expect(await filesOf('MAME')).toEqual(known)
})

test('a Steam game leads to its folder while it is installed, and to Steam otherwise', async () => {
  const { games } = (await jobs.vantor.steamOwnedGamesGet(STEAM_ID)) as { games: { appId: string; name: string }[] }
  const [{ appId, name }] = games
  const client = steamFolderCreate(root, [join(root, 'disk')])
  steamUsersCreate(client, { [STEAM_ID]: { MostRecent: '1' } })
  steamGameCreate(join(root, 'disk'), appId, name)
  const pathsGet = async () => (await filesOf('PC')).map(([path]) => path)
  await jobsRun('PC', 'SYSTEM_GAMES_SCAN')
  const paths = await pathsGet()
  expect(paths).toContain(`/disk/steamapps/common/${name}`)
  expect(paths.filter((path) => path?.startsWith('steam://'))).toHaveLength(games.length - 1)
  rmSync(join(root, 'disk/steamapps/common', name), { recursive: true })
  await jobsRun('PC', 'SYSTEM_GAMES_SCAN')
  expect((await pathsGet()).sort()).toEqual(games.map((game) => `steam://${game.appId}`).sort())
})

test('a service that refuses fails the job with its message, and changes nothing', async () => {
  const files = await filesOf('SNES')
  await jobs.faultSet({ path: '/account/catalogs/*', status: 500, message: 'Back soon' })
  expect(await jobsRun('SNES', 'SYSTEM_GAMES_MATCH')).toEqual(['Back soon'])
  expect(await filesOf('SNES')).toEqual(files)
})

test('a job works in the library of the player who asked for it, whoever signs in meanwhile', async () => {
  const token = jobs.apiLocalStorage.get('TOKEN')
  fileCreate('gb/GAME.gb')
  await jobs.vantor.userFolderCreate({ systemCode: 'GB', path: join(root, 'gb') })
  const scanned = jobsRun('GB', 'SYSTEM_GAMES_SCAN')
  jobs.apiLocalStorage.set('TOKEN', 'of another player')
  expect(await scanned).toEqual([1])
  jobs.apiLocalStorage.set('TOKEN', token)
  expect(await filesOf('GB')).toEqual([['/gb/GAME.gb', 'GAME', null]])
})

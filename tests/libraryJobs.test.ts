// Folders become a library: the job queue, the built worker jobs in their threads and the local service together.
import { renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ChannelEvents } from '../common/channel/events'
import type { SystemCodeType } from '../common/enumerations'
import type { CatalogMameRow, CatalogTitleRow, Job, JobRequest, Page, UserFile } from '../common/records'
import { BaseApi } from '../core/api/BaseApi'
import { vantorCreate } from '../core/api/testing/vantorCreate'
import type { VantorApi } from '../core/api/VantorApi'
import { pathExists } from '../core/files/folders/folderChecks'
import { JobQueueApi } from '../core/jobs/JobQueueApi'
import { SteamApi } from '../core/library/steam/SteamApi'
import { WorkersApi } from '../core/library/WorkersApi'
import { workerRunCreate } from '../core/system/workerRun'
import { type RunningService, serviceStart } from '../service/serviceStart'
import { steamFolderMake, steamGameMake, steamUsersMake } from '../workers/readers/steam/testing/steamFolderMake'
import { zipMake } from '../workers/testing/zipMake'
import { fileWrite, folderTemporary } from './support/temporaryFiles'

const WORKERS = fileURLToPath(new URL('../build/program/workers', import.meta.url))

const STEAM_ID = '76561190000000001'

const root = folderTemporary()
const stored = new Map<string, unknown>()
const ended: [name: keyof ChannelEvents, job: Job, message?: string][] = []
let service: RunningService
let vantor: VantorApi
let queue: JobQueueApi

beforeAll(async () => {
  // Where the scan for Steam's games looks.
  process.env.HOME = root
  service = await serviceStart({ port: 0, dataFolder: root })
  const base = new BaseApi(service.url, stored)
  await base.init()
  const account = { name: 'ada', email: 'ada@example.com', password: 'a-long-password' }
  stored.set('TOKEN', ((await base._apiPost('/account/create', account)) as { access_token: string }).access_token)
  base.setMainWindow({
    isDestroyed: false,
    eventSend: (name, ...values) => {
      if (name === 'jobCompleted' || name === 'jobFailed') ended.push([name, ...(values as [Job, string?])])
    },
  })
  const workerRun = workerRunCreate(WORKERS)
  vantor = vantorCreate(base, workerRun)
  const place = { userDataFolder: root, wuaToolPath: null }
  const workers = new WorkersApi(base, { folderExists: pathExists }, vantor, new SteamApi(), workerRun, place)
  queue = new JobQueueApi(base, { vantor, workers, updates: { appUpdateDownload: () => expect.unreachable() } })
})
afterAll(() => service.stop())

const fileMake = (path: string, content: string | Buffer = 'a game') => fileWrite(join(root, path), content)

/** Runs jobs one after the other, and answers how each ended. */
async function jobsRun(systemCode: SystemCodeType, ...types: JobRequest['type'][]) {
  ended.length = 0
  const numAdded = types.filter((type) => queue.jobAdd({ type, systemCode })).length
  await expect.poll(() => ended.length, { timeout: 20_000 }).toBe(numAdded)
  return ended.map(
    ([name, { results }, message]) => message ?? (name === 'jobCompleted' && results?.numRecordsAffected),
  )
}

async function filesOf(systemCode: SystemCodeType) {
  const { data } = (await vantor.userFilesGet({ systemCode, limit: 100 })) as Page<UserFile>
  return data.map(({ path, title, matchSource }) => [path.replace(root, ''), title, matchSource])
}

test('the library follows the disk, but a folder that is away keeps its games', async () => {
  const [{ title }] = (await vantor.catalogWithGamesGet({ systemCode: 'SNES' })) as CatalogTitleRow[]
  fileMake(`snes/${title} (USA).sfc`)
  fileMake('snes/sub/GAME.SFC')
  fileMake('snes/notes.txt')
  await vantor.userFolderCreate({ systemCode: 'SNES', path: join(root, 'snes') })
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
  const [one, two] = (await vantor.catalogMameGet({ version: '0.272' })) as CatalogMameRow[]
  fileMake(`mame/${one.code}.zip`, await zipMake({ [`${two.code}/rom`]: 'x', 'unheard/rom': 'x' }))
  await vantor.userFolderCreate({ systemCode: 'MAME', path: join(root, 'mame') })
  expect(await jobsRun('MAME', 'SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_MATCH')).toEqual([3, 4])
  const known = [one, two].map(({ code, title }) => [`/mame/${code}.zip`, title, 'AUTO_MAME_CODE'])
  expect(await filesOf('MAME')).toEqual([...known, ['/mame/unheard.zip', 'unheard', null]])
  expect(await jobsRun('MAME', 'USER_FILES_DELETE_UNSUPPORTED_BY_SYSTEM')).toEqual([1])
  expect(await filesOf('MAME')).toEqual(known)
})

test('a Steam game leads to its folder while it is installed, and to Steam otherwise', async () => {
  const { games } = (await vantor.steamOwnedGamesGet(STEAM_ID)) as { games: { appId: string; name: string }[] }
  const [{ appId, name }] = games
  const client = steamFolderMake(root, [join(root, 'disk')])
  steamUsersMake(client, { [STEAM_ID]: { MostRecent: '1' } })
  steamGameMake(join(root, 'disk'), appId, name)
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
  await fetch(new URL('/_test/faults', service.url), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ path: '/account/catalogs/*', status: 500, message: 'Back soon' }),
  })
  expect(await jobsRun('SNES', 'SYSTEM_GAMES_MATCH')).toEqual(['Back soon'])
  expect(await filesOf('SNES')).toEqual(files)
})

test('a job works in the library of the player who asked for it, whoever signs in meanwhile', async () => {
  const token = stored.get('TOKEN')
  fileMake('gb/GAME.gb')
  await vantor.userFolderCreate({ systemCode: 'GB', path: join(root, 'gb') })
  const scanned = jobsRun('GB', 'SYSTEM_GAMES_SCAN')
  stored.set('TOKEN', 'of another player')
  expect(await scanned).toEqual([1])
  stored.set('TOKEN', token)
  expect(await filesOf('GB')).toEqual([['/gb/GAME.gb', 'GAME', null]])
})

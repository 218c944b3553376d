import { existsSync, mkdirSync, readdirSync, truncateSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { basename, join } from 'node:path'
import Database from 'libsql'
import { expect, test, vi } from 'vitest'
import { PAGE_ORIGIN } from '../common/bridge/pageMessages'
import { folderTemporary } from '../tests/support/temporaryFiles'
import { Store } from './store/Store'
import { listPack, type ServiceForTests, serviceForTests } from './testing/serviceForTests'

test('everything is still there after a restart, and the demo library stands on real files', async () => {
  const first = await serviceForTests()
  await first.call('PUT', '/account/update', { body: { name: 'Renamed' } })
  await first.get('/account/emulators', {}, 'dev-player')
  await first.stop()

  const second = await serviceForTests({ dataFolder: first.dataFolder })
  expect((await second.get('/account/profile')).name).toBe('Renamed')
  const { data, total } = await second.get('/account/files', { limit: 1000 }, 'dev-player')
  expect(total).toBeGreaterThan(300)
  const gone = data.filter(({ path }: { path: string }) => !path.startsWith('steam:') && !existsSync(path))
  // A clone that lies in its parent's archive.
  expect(gone.map(({ path }: { path: string }) => basename(path))).toEqual(['hangly.zip'])
  const { installedUserEmulators } = await second.get('/account/emulators', {}, 'dev-player')
  expect(installedUserEmulators).toHaveLength(3)
  expect((await second.get('/account/systems', {}, 'dev-new')).total).toBe(0)
  for (const picture of Object.values(data.find((file: { game?: object }) => file.game).game))
    if (typeof picture === 'string' && picture.startsWith('http')) expect((await fetch(picture)).status).toBe(200)
  await second.stop()
})

test('starting data of a newer build comes into an older folder, and what the player has changed stays', async () => {
  const token = 'dev-player'
  const first = await serviceForTests()
  const filesOf = async (service: ServiceForTests) => {
    const { data } = await service.get('/account/files-for-sync', { systemCode: 'NES' }, token)
    return data.map(({ id, title }: { id: string; title: string }) => ({ id, title }))
  }
  const [kept, removed] = await filesOf(first)
  await first.call('PUT', `/account/files/${kept.id}`, { token, body: { title: 'My own name' } })
  await first.call('DELETE', '/account/files', { token, body: { systemCode: 'NES', files: listPack([removed]) } })
  await first.call('PUT', '/account/update', { token, body: { raUsername: null } })
  const before = await filesOf(first)
  const [draft] = await first.get('/challenges/admin/challenges', { status: 'DRAFT' }, 'dev-admin')
  await first.call('PUT', `/challenges/${draft.id}`, { token: 'dev-admin', body: { threeStarFrames: 321 } })
  await first.stop()

  const store = new Store(join(first.dataFolder, 'service.db'))
  for (const step of store.find('setting')) if (step.id.startsWith('seed:')) store.put('setting', { ...step, value: 0 })
  store.removeWhere('game', { systemCode: 'SNES' })
  store.close()
  const second = await serviceForTests({ dataFolder: first.dataFolder })
  expect(await filesOf(second)).toEqual(before)
  expect((await second.get('/account/profile', {}, token)).raUsername).toBeNull()
  expect((await second.get('/account/games', { systemCode: 'SNES', limit: 1 })).total).toBeGreaterThan(100)
  const drafts = await second.get('/challenges/admin/challenges', { status: 'DRAFT' }, 'dev-admin')
  expect(drafts.find((row: { id: string }) => row.id === draft.id).threeStarFrames).toBe(321)
  await second.stop()
})

test('a damaged database is set aside, and the service starts anew', async () => {
  const dataFolder = folderTemporary()
  const path = join(dataFolder, 'service.db')
  const database = new Database(path)
  database.exec(`CREATE TABLE game AS WITH RECURSIVE counter(number) AS
    (SELECT 1 UNION ALL SELECT number + 1 FROM counter LIMIT 1000) SELECT number, printf('%0200d', number) FROM counter`)
  database.close()
  truncateSync(path, 100_000)
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const service = await serviceForTests({ dataFolder })
  expect(report).toHaveBeenCalledWith(expect.stringContaining('is damaged'), expect.anything())
  report.mockRestore()
  expect((await service.get('/account/profile')).name).toBe('Noa Newcomer')
  expect(readdirSync(dataFolder)).toContainEqual(expect.stringMatching(/^service-damaged-\d+\.db$/))
  await service.stop()
})

test('tests can make the service fail, each way as a real network does', async () => {
  const service = await serviceForTests()
  const create = (title: string) => service.call('POST', '/account/collections', { body: { title } })
  const fault = (body: object) =>
    service.call('POST', '/_test/faults', { body: { method: 'POST', path: '/account/coll*', times: 1, ...body } })

  await fault({ status: 503, message: 'Down' })
  expect(await create('a')).toMatchObject({ status: 503, body: { statusCode: 503, message: 'Down' } })
  await fault({ emptyBody: 502 })
  expect(await create('b')).toEqual({ status: 502, body: undefined })
  await fault({ drop: 'before' })
  await expect(create('c')).rejects.toThrow()
  await fault({ drop: 'after' })
  await expect(create('d')).rejects.toThrow()
  expect((await create('e')).status).toBe(201)
  const titles = async () => (await service.get('/account/collections')).data.map((row: { title: string }) => row.title)
  expect(await titles()).toEqual(['Favorites', 'Discovery', 'd', 'e'])

  const damaged = await fetch(`${service.url}/account/collections`, {
    method: 'POST',
    body: '{"title":',
    headers: { Authorization: 'Bearer dev-new' },
  })
  expect([damaged.status, await damaged.json()]).toMatchObject([400, { error: 'Bad Request' }])
  await service.call('POST', '/_test/reset')
  expect(await titles()).toEqual(['Favorites', 'Discovery'])
  await service.stop()
})

test('only the program and the pages of the service may ask, and nobody reads a token among the calls', async () => {
  const service = await serviceForTests()
  const { port } = service
  /** Fetch cannot name another host. */
  const statusOf = (method: string, path: string, headers: Record<string, string>) =>
    new Promise<number | undefined>((resolve, reject) => {
      const options = { port, method, path, headers: { Authorization: 'Bearer dev-player', ...headers } }
      request(options, (response) => resolve(response.resume().statusCode))
        .on('error', reject)
        .end()
    })
  const profile = (headers: Record<string, string>) => statusOf('GET', '/vantor/account/profile', headers)
  expect(await profile({ Origin: PAGE_ORIGIN })).toBe(200)
  expect(await profile({ Origin: service.origin })).toBe(200)
  for (const Origin of ['https://game-tips.example', `http://localhost:${port + 1}`, 'null']) {
    expect(await profile({ Origin })).toBe(403)
    expect(await statusOf('OPTIONS', '/vantor/account/profile', { Origin })).toBe(403)
    expect(await statusOf('POST', '/vantor/auth/device/code', { Origin, 'Content-Type': 'text/plain' })).toBe(403)
  }
  // The page's own host name leads to this computer, so its browser sees no foreign call and sends no Origin.
  expect(await profile({ Host: `game-tips.example:${port}` })).toBe(403)
  expect(await statusOf('GET', '/_test/requests', { Host: `localhost.game-tips.example:${port}` })).toBe(403)

  const { body: code } = await service.call('POST', '/auth/device/code')
  await service.call('POST', '/auth/device/token', { body: { deviceCode: code.deviceCode } })
  const calls = JSON.stringify(await service.get('/_test/requests'))
  expect(calls).toContain('/auth/device/token')
  for (const secret of ['dev-player', 'dev-new', code.deviceCode]) expect(calls).not.toContain(secret)
  await service.stop()
})

test('files of the release feed are served whole and in parts, and nothing outside their folder', async () => {
  const service = await serviceForTests()
  mkdirSync(join(service.dataFolder, 'feed/production/linux'), { recursive: true })
  writeFileSync(join(service.dataFolder, 'feed/production/linux/latest.yml'), 'version: 9.9.9\n')
  const read = async (path: string, headers = {}) => {
    const response = await fetch(`${service.origin}/${path}`, { headers })
    return [response.status, response.headers.get('access-control-allow-origin'), await response.text()]
  }
  const file = 'feed/production/linux/latest.yml'
  expect(await read(file)).toEqual([200, PAGE_ORIGIN, 'version: 9.9.9\n'])
  expect(await read(file, { Range: 'bytes=9-13' })).toEqual([206, PAGE_ORIGIN, '9.9.9'])
  expect((await read(file, { Range: 'bytes=99-' }))[0]).toBe(416)
  expect((await read('feed/..%2fservice.db'))[0]).toBe(404)
  expect((await read('feed/%E0%A4%A'))[0]).toBe(400)
  await service.stop()
})

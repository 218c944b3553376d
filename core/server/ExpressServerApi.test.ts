import { mkdirSync, rmSync, symlinkSync } from 'node:fs'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { fileWrite, folderTemporary, wildcards } from '../../tests/support/temporaryFiles'
import { localStatesFolderOf } from '../api/AutoSaveFolder'
import { ExpressServerApi } from './ExpressServerApi'

const settings = { serverPort: 0 as number | string }
const userDataFolder = folderTemporary()
const server = new ExpressServerApi(
  { get: () => settings },
  userDataFolder,
  folderTemporary(),
  'https://videos.example',
)
const folder = folderTemporary()

async function portTake() {
  const other = createServer()
  await new Promise<void>((resolve) => other.listen(0, '127.0.0.1', resolve))
  const free = () => new Promise((resolve) => other.close(resolve))
  return { port: (other.address() as AddressInfo).port, free }
}

beforeAll(async () => {
  const { port, free } = await portTake()
  settings.serverPort = String(port) // as the settings page may store it
  await expect(server.start()).rejects.toThrow(`Port ${port} is already in use.`)
  expect(server.serverStatusGet()).toEqual({ status: 'error', message: `Port ${port} is already in use.` })
  await free()
  await server.restart()
  expect(server.serverStatusGet().status).toBe('running')
})
afterAll(() => server.stop())

test.each(['127.0.0.1', '::1'])(
  'the default port, taken at %s, is replaced by a free one for this run',
  async (address) => {
    const other = createServer()
    // Another program may have port 3333 already, which serves the test as well.
    await new Promise((resolve) => other.once('error', resolve).listen(3333, address, () => resolve(null)))
    const neighbour = new ExpressServerApi({ get: () => ({ serverPort: 3333 }) }, userDataFolder, folder, '')
    await neighbour.start()
    const base = neighbour.staticBaseGet()
    expect(neighbour.serverStatusGet().status).toBe('running')
    expect(base).not.toBe('http://localhost:3333')
    for (const host of ['127.0.0.1', '[::1]'])
      expect((await fetch(`${base.replace('localhost', host)}/api/app-settings`)).status).toBe(200)
    await neighbour.stop()
    other.close()
  },
)

async function get(path: string, headers: Record<string, string> = {}, method = 'GET', body?: string) {
  const sent = request(server.staticBaseGet() + path, { method, headers }).end(body)
  const response = await new Promise<import('node:http').IncomingMessage>((resolve, reject) =>
    sent.on('response', resolve).on('error', reject),
  )
  return { status: response.statusCode, headers: response.headers, text: await text(response) }
}

test('a file of a mounted folder is served whatever it is called, whole or in part', async () => {
  const name = `Sub & folder/.Game #1 (50%)${wildcards}.nes`
  fileWrite(join(folder, name), '0123456789')
  server.staticRouteAdd('/static/NES/a%2Fb', folder)
  const path = `/static/NES/a%2Fb/${name.split('/').map(encodeURIComponent).join('/')}`
  expect(await get(path)).toMatchObject({ status: 200, text: '0123456789' })
  expect(await get(path, { Range: 'bytes=2-4' })).toMatchObject({ status: 206, text: '234' })
  expect(await get(path, {}, 'HEAD')).toMatchObject({ headers: { 'content-length': '10' }, text: '' })
  expect((await get('/static/NES/a%2Fb')).status).toBe(404)
})

test.each(['..%2Fsecret', '%2e%2e%2Fsecret', '..%5Csecret', '%E0%A4%A', 'secret%00', ''])(
  'nothing outside a folder is served: %s',
  async (name) => {
    fileWrite(join(folder, 'secret'), 'secret')
    mkdirSync(join(folder, 'games'), { recursive: true })
    server.staticRouteAdd('/static/GB/1', join(folder, 'games'))
    expect(await get(`/static/GB/1/${name}`)).toMatchObject({ status: 404, text: 'Not found' })
  },
)

test('of two folders below one path, the one that was added last comes first', async () => {
  const [first, second] = ['first', 'second'].map((name) => join(folder, name))
  for (const place of [first, second]) fileWrite(join(place, 'a.nes'), place)
  server.staticRouteAdd('/cores/1', first)
  server.staticRouteAdd('/cores/1', second)
  expect((await get('/cores/1/a.nes')).text).toBe(second)
  server.staticRouteAdd('/cores/1', first)
  expect((await get('/cores/1/a.nes')).text).toBe(first)
  rmSync(join(first, 'a.nes'))
  expect((await get('/cores/1/a.nes')).text).toBe(second)
})

test.each([
  ['a page of another site', { Origin: 'https://elsewhere.example' }, 403],
  ['a site whose name leads to this computer', { Host: 'elsewhere.example:3333' }, 403],
  ['the own pages', { Origin: 'https://vantor.localhost' }, 200],
])('%s asks for the settings', async (_, headers, status) => {
  const answer = await get('/api/app-settings', headers)
  expect(answer.status).toBe(status)
  expect(answer.headers['access-control-allow-origin']).toBe('https://vantor.localhost')
})

test('only who knows the address hands over files and reads auto-saves', async () => {
  const route = new URL(server.filesAddressGet()).pathname
  const { text: path } = await get(route, {}, 'PUT', 'state')
  expect(await get(`${route}/${encodeURIComponent(path)}`)).toMatchObject({ status: 404 })
  const autoSave = join(localStatesFolderOf(userDataFolder, 'auto-saves'), 'nes', 'server test', '1-state.bin')
  fileWrite(autoSave, 'state')
  expect(await get(`${route}/${encodeURIComponent(autoSave)}`)).toMatchObject({ status: 200, text: 'state' })
  expect(await get(`/files/guess/${encodeURIComponent(autoSave)}`)).toMatchObject({ status: 404 })
  expect(await get('/files/guess', {}, 'PUT', 'state')).toMatchObject({ status: 405 })
})

test.skipIf(process.platform !== 'linux')('the page learns why the disk does not take a large file', async () => {
  const pageFiles = join(userDataFolder, 'page-files')
  rmSync(pageFiles, { recursive: true, force: true })
  // No file can be made in this folder, whoever runs the test.
  symlinkSync('/proc', pageFiles)
  const { pathname } = new URL(server.filesAddressGet())
  const answer = await get(pathname, {}, 'PUT', 'x'.repeat(20_000_000))
  expect(answer).toMatchObject({ status: 500, text: expect.stringContaining('ENOENT') })
  rmSync(pageFiles)
})

test.each([
  [
    'v=a-B_1&autoplay=1&mute=true',
    200,
    /src="https:\/\/videos.example\/embed\/a-B_1\?enablejsapi=1&amp;autoplay=1&amp;mute=0&amp;/,
  ],
  ['v=a$', 400, /^Invalid or missing video ID$/],
  ['', 400, /^Invalid or missing video ID$/],
])('the video page with "%s"', async (query, status, text) => {
  expect(await get(`/youtube-embed?${query}`)).toMatchObject({ status, text: expect.stringMatching(text) })
})

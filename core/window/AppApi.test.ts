import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Desktop } from '../../desktop/Desktop'
import type { LoginItem } from '../system/loginItem'
import { AppApi } from './AppApi'

const server = createServer((request, response) => {
  if (request.url === '/silent?format=json') return
  if (request.url !== '/?format=json') response.statusCode = 404
  response.end('{"ip":"203.0.113.7"}')
})
let publicIpUrl = ''

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  publicIpUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

function appCreate(lookUpUrl: string, loginItem: LoginItem | null = null) {
  const sent: unknown[] = []
  const stored = new Map<string, unknown>([['APP_SETTINGS', { webShareEnabled: true }]])
  const base = {
    computerName: 'den',
    _apiGet: async () => ({}),
    _apiPut: async (path: string, body?: object) => void sent.push([path, body]),
  }
  const store = {
    get: (key: string) => stored.get(key),
    set: (key: string, value: unknown) => void stored.set(key, value),
  }
  const app = new AppApi(
    base as unknown as ConstructorParameters<typeof AppApi>[0],
    store,
    {
      desktop: {} as Desktop,
      settings: { appName: 'vantor', version: '1.2.3', publicIpUrl: lookUpUrl },
      paths: { program: '/program', main: '/program/core.js' },
      userDataFolder: '/data',
    },
    loginItem,
  )
  return { app, sent, stored }
}

test('the app record tells the service about this computer', async () => {
  const { app, sent } = appCreate(publicIpUrl)
  await app.appUpsert({ port: 3333, webShareEnabled: false })
  expect(sent).toEqual([
    [
      '/account/apps',
      {
        port: 3333,
        computerName: 'den',
        version: '1.2.3',
        pathInstall: '/data',
        ip: '203.0.113.7',
        webShareEnabled: false,
        settings: { appSettings: { webShareEnabled: true }, gamesMenuStates: undefined },
      },
    ],
  ])
})

test.each(['missing', 'silent'])('the app record is sent without an address when the look-up is %s', async (path) => {
  const { app, sent } = appCreate(publicIpUrl + path)
  await app.appUpsert()
  expect(sent).toMatchObject([['/account/apps', { ip: null, webShareEnabled: true }]])
})

test('starting hidden at sign-in needs starting at sign-in', async () => {
  const commands: (string[] | null)[] = []
  const loginItem: LoginItem = {
    isSet: async () => Boolean(commands.at(-1)),
    set: async (command) => void commands.push(command),
  }
  const { app, stored } = appCreate(publicIpUrl, loginItem)
  const both = { openAtLogin: true, openAsHidden: true }
  expect(await app.loginItemSet(both)).toEqual(both)
  expect(await app.loginItemSet({ openAtLogin: false, openAsHidden: true })).toEqual({
    openAtLogin: false,
    openAsHidden: false,
  })
  expect(commands).toEqual([[process.execPath, '/program/core.js', '--hidden'], null])
  expect(stored.get('LOGIN_ITEM_HIDDEN')).toBe(false)
})

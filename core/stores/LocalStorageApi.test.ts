import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { build } from 'vite'
import { beforeEach, expect, test, vi } from 'vitest'
import { APP_SETTINGS_DEFAULTS } from '../../common/records/appSettings'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import type { KeyHolder } from './keyHolder'
import { LocalStorageApi } from './LocalStorageApi'
import { secretProtectionWith } from './secretProtection'

let folder = ''
beforeEach(() => {
  folder = folderTemporary()
})

const plain = secretProtectionWith(null)
const storeOpen = () => new LocalStorageApi(folder, plain)
const fileWrite = (name: string, text: string) => writeFileSync(join(folder, name), text)
const fileRead = (name: string) => readFileSync(join(folder, name), 'utf8')

test.each([
  ['none', undefined, APP_SETTINGS_DEFAULTS],
  ['no record', 'dark', { ...APP_SETTINGS_DEFAULTS, retroAchieveMode: true }],
  ['an older record', { theme: 'x', own: 1 }, { ...APP_SETTINGS_DEFAULTS, theme: 'x', own: 1, retroAchieveMode: true }],
  ['the mode off', { retroAchieveMode: false }, APP_SETTINGS_DEFAULTS],
])('stored settings (%s) are completed at start', (_, stored, expected) => {
  if (stored !== undefined) fileWrite('config.json', JSON.stringify({ APP_SETTINGS: stored }))
  storeOpen()
  expect(JSON.parse(fileRead('config.json'))).toEqual({ APP_SETTINGS: expected })
})

// Versions before the first release kept them elsewhere.
test('every key lies in its own file, also when it was stored in another', () => {
  fileWrite('filters.json', '{"FILTERS_SYSTEM_NES":"newer"}')
  fileWrite('config.json', '{"FILTERS_SYSTEM_NES":"older","FILTERS_SYSTEM_SNES":[1],"SYSTEMS_DATA":{"systems":[]}}')
  const store = storeOpen()
  store.set('USER_NAME', 'ada')
  store.remove('nothing')
  expect(JSON.parse(fileRead('filters.json'))).toEqual({ FILTERS_SYSTEM_NES: 'newer', FILTERS_SYSTEM_SNES: [1] })
  expect(JSON.parse(fileRead('cache.json'))).toEqual({ SYSTEMS_DATA: { systems: [] } })
  expect(Object.keys(JSON.parse(fileRead('config.json')))).toEqual(['APP_SETTINGS', 'USER_NAME'])
  expect([store.get('SYSTEMS_DATA'), store.get('other'), store.hasKey('USER_NAME')]).toEqual([
    { systems: [] },
    undefined,
    true,
  ])
  expect(() => store.set('USER_NAME', undefined)).toThrow('No value given for USER_NAME')
  const list = store.get('FILTERS_SYSTEM_SNES') as number[]
  list.push(2)
  expect(store.get('FILTERS_SYSTEM_SNES')).toEqual([1])
})

test('a file cut in half is set aside and the defaults are used', () => {
  storeOpen().set('USER_NAME', 'ada')
  const text = fileRead('config.json')
  fileWrite('config.json', text.slice(0, text.length / 2))
  const store = storeOpen()
  expect([store.get('APP_SETTINGS'), store.get('USER_NAME')]).toEqual([APP_SETTINGS_DEFAULTS, undefined])
  const aside = readdirSync(folder).filter((name) => name.startsWith('config.json.damaged-'))
  expect(aside.map(fileRead)).toEqual([text.slice(0, text.length / 2)])
})

/** Holds a key as the system does, and can be out of reach. */
function keyHolderCreate() {
  const state = { held: null as string | null, isLate: false }
  const holder: KeyHolder = {
    async read() {
      if (state.isLate) throw new Error('powershell.exe gave no answer in time')
      return state.held
    },
    async write(key) {
      state.held = key
    },
  }
  return { state, open: () => new LocalStorageApi(folder, secretProtectionWith(holder)) }
}

test('secrets are sealed with the key that the system holds, and read back plain', async () => {
  const retroAchievements = { username: 'ada', password: 'pass-word' }
  const { open } = keyHolderCreate()
  fileWrite('config.json', '{"TOKEN":"plain-token"}')
  const first = open()
  expect([first.get('TOKEN'), first.hasSealedSecrets]).toEqual(['plain-token', false])
  first.set('TOKEN', 'new-token')
  await vi.waitFor(() => expect(first.isSessionSealed).toBe(true))
  first.credentialsSet({ igdb: { clientId: 'a', clientSecret: 'b' } })
  first.credentialSet('retroAchievements', retroAchievements)
  first.credentialRemove('igdb')
  expect(fileRead('config.json') + fileRead('credentials.json')).not.toMatch(/token"|pass-word|ada/)

  const second = open()
  expect(second.hasSealedSecrets).toBe(true)
  await second.secretsUnlock()
  expect([second.get('TOKEN'), second.credentialsGet()]).toEqual(['new-token', { retroAchievements }])

  const keyless = storeOpen()
  expect([keyless.get('TOKEN'), keyless.credentialsGet()]).toEqual([undefined, {}])
  keyless.credentialRemove('retroAchievements')
  expect(JSON.parse(fileRead('credentials.json'))).toEqual({})
  if (process.platform !== 'win32')
    for (const name of ['config.json', 'credentials.json']) expect(statSync(join(folder, name)).mode & 0o077).toBe(0)
})

test('no secret is lost that was stored before or while the key was out of reach', async () => {
  const { state, open } = keyHolderCreate()
  const igdb = { clientId: 'a', clientSecret: 'b' }
  const [ada, ben] = ['ada', 'ben'].map((username) => ({ username, password: `of ${username}` }))
  const before = open()
  await before.secretsUnlock()
  before.set('TOKEN', 'ada-token')
  before.credentialsSet({ igdb, retroAchievements: ada, retroAchievementsByAccount: { 1: ada } })
  const { held } = state

  state.isLate = true
  const late = open()
  expect(await late.secretsUnlock()).toBe(false)
  expect([late.get('TOKEN'), late.isSessionSealed, late.credentialsGet()]).toEqual([undefined, true, {}])
  late.set('TOKEN', 'ben-token')
  late.credentialSet('retroAchievementsByAccount', { 2: ben })
  late.credentialSet('retroAchievements', ben)
  expect(late.credentialsGet()).toEqual({ retroAchievements: ben, retroAchievementsByAccount: { 2: ben } })

  state.isLate = false
  const after = open()
  expect([after.get('TOKEN'), after.isSessionSealed, await after.secretsUnlock()]).toEqual(['ben-token', false, true])
  const all = { igdb, retroAchievements: ben, retroAchievementsByAccount: { 1: ada, 2: ben } }
  expect([after.get('TOKEN'), after.credentialsGet(), state.held]).toEqual(['ben-token', all, held])
  const files = ['config.json', 'credentials.json', 'credentials-unread.json'].map(fileRead)
  expect(files.join()).not.toMatch(/token"|of ben/)
})

test('a program killed while it writes leaves the last value or the one before', async () => {
  const writes = 200
  const bundle = join(folder, 'bundle')
  await build({
    configFile: false,
    logLevel: 'silent',
    build: { ssr: join(import.meta.dirname, 'LocalStorageApi.ts'), outDir: bundle, minify: false },
  })
  const script = join(bundle, 'writer.mjs')
  writeFileSync(
    script,
    `import { LocalStorageApi } from './${readdirSync(bundle).find((name) => name.startsWith('LocalStorageApi'))}'
    const store = new LocalStorageApi(${JSON.stringify(folder)}, { seal: (value) => value, open: (value) => value })
    for (let count = 1; count <= ${writes}; count++) {
      process.stdout.write(count + '\\n')
      store.set('APP_SETTINGS', { theme: 'x'.repeat(5000), count })
    }
    setInterval(() => {}, 1000)`,
  )
  for (let round = 0; round < 20; round++) {
    storeOpen().set('APP_SETTINGS', { count: 0 })
    const child = spawn(process.execPath, [script], { stdio: ['ignore', 'pipe', 'inherit'] })
    let output = ''
    child.stdout.on('data', (text) => {
      output += text
      if (output.split('\n').length > round * 10 + 1) child.kill('SIGKILL')
    })
    await once(child, 'close')
    const last = Number(output.trim().split('\n').at(-1))
    const { count } = storeOpen().get('APP_SETTINGS') as { count: number }
    expect([last - 1, last]).toContain(count)
    expect(readdirSync(folder).filter((name) => name.includes('damaged'))).toEqual([])
  }
}, 120_000)

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { InstalledUserEmulator, LauncherChoice, UserEmulatorsResponse } from '../../../common/records'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { accountStoresClear } from '../account/accountStores'
import { useSystemsStore } from '../systems/SystemsStore'
import type { LaunchableFile } from './launcherResolve'
import { useUserEmulatorStore } from './UserEmulatorStore'

const coreInstalled = (id: string) => ({
  userEmulatorCoreId: id,
  coreId: `catalogue ${id}`,
  isEnabled: true,
  supportedSystems: ['NES'],
})

const front = {
  userEmulatorId: 'front',
  emulatorId: 'catalogue front',
  emulatorKind: 'CORE_FRONTEND',
  path: '/emulators/front',
  supportedSystems: ['NES'],
  installedCores: [coreInstalled('core a'), coreInstalled('core b'), coreInstalled('core c')],
}
const standalone = {
  userEmulatorId: 'alone',
  emulatorId: 'gone from the catalogue',
  emulatorKind: 'STANDALONE',
  exe: 'alone.exe',
  installedCores: [],
}

const responseCreate = (choices: {
  bySystem?: Record<string, LauncherChoice>
  byGame?: Record<string, LauncherChoice>
}): UserEmulatorsResponse => ({
  installCatalog: {
    emulators: [{ id: 'catalogue front', os: 'LINUX', exe: 'front', path: 'front', cores: [] }] as never,
    availableEmulators: [],
  },
  installedUserEmulators: [front, standalone] as unknown as InstalledUserEmulator[],
  groupedBySystem: { NES: { emulators: [{ id: 'front', os: 'LINUX', path: 'old', emulator: { title: 'Front' } }] } },
  systemsAvailability: [{ systemCode: 'NES', isAvailable: true }],
  launcherChoiceBySystem: choices.bySystem ?? {},
  launcherChoiceByGame: choices.byGame ?? {},
})

let core: IpcStandIn
const store = () => useUserEmulatorStore.getState()

beforeEach(() => {
  useUserEmulatorStore.setState(useUserEmulatorStore.getInitialState(), true)
  core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: { userEmulatorsGet: () => responseCreate({}) },
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const systemChoice: LauncherChoice = { userEmulatorId: 'front', userEmulatorCoreId: 'core b' }

test('with the override gone and the core of the game removed, the launcher of the system runs the file', async () => {
  core.answersAdd({
    apiVantor: {
      userEmulatorsGet: () =>
        responseCreate({
          bySystem: { NES: systemChoice },
          byGame: { 'game 1': { userEmulatorId: 'front', userEmulatorCoreId: 'removed' } },
        }),
    },
  })
  await store().initEmulators()
  const file = { overrideUserEmulatorId: 'gone', gameId: 'game 1', systemCode: 'NES', path: '/a.nes' } as LaunchableFile
  const launcher = store().getLauncherForUserFile(file)
  expect(launcher).toMatchObject({ id: 'front', os: 'LINUX', exe: 'front' })
  expect(launcher?.cores.map(({ id, primary }) => [id, primary])).toEqual([
    ['core b', true],
    ['core a', false],
    ['core c', false],
  ])
  expect(store().userEmulators[0]?.cores.map(({ id }) => id)).toEqual(['core a', 'core b', 'core c'])
})

test.each<{
  title: string
  file?: Partial<LaunchableFile>
  bySystem?: LauncherChoice
  byGame?: LauncherChoice
  launcher: string | null
}>([
  {
    title: 'an override emulator without the override core runs as it is',
    file: { overrideUserEmulatorId: 'alone', overrideUserEmulatorCoreId: 'core a' },
    bySystem: systemChoice,
    launcher: 'alone',
  },
  {
    title: 'an override front-end without a core for the system counts for nothing',
    file: { overrideUserEmulatorId: 'front', systemCode: 'SNES' },
    byGame: { userEmulatorId: 'alone' },
    launcher: 'alone',
  },
  {
    title: 'the choice for the game wins over that for the system',
    bySystem: systemChoice,
    byGame: { userEmulatorId: 'alone' },
    launcher: 'alone',
  },
  { title: 'a front-end chosen without a core runs nothing', bySystem: { userEmulatorId: 'front' }, launcher: null },
  { title: 'any system can be played natively', bySystem: { emulatorExe: 'native' }, launcher: 'launcher-native' },
  {
    title: 'the launcher of the system runs a Steam link, too',
    file: { path: 'steam://run/440' },
    bySystem: { userEmulatorId: 'alone' },
    launcher: 'alone',
  },
  { title: 'a Steam link needs no choice', file: { path: '  STEAM://run/440' }, launcher: 'launcher-steam' },
  {
    title: 'an installed Steam game does not either',
    file: { folderId: 'STEAM', path: '/steamapps/common/Portal', systemCode: 'PC' },
    launcher: 'launcher-steam',
  },
  {
    title: 'a Steam game needs Steam where all others are played natively',
    file: { folderId: 'STEAM', path: '/steamapps/common/Portal' },
    bySystem: { emulatorExe: 'native' },
    launcher: 'launcher-steam',
  },
  { title: 'a PC game needs none either', file: { systemCode: ' pc ' as 'PC' }, launcher: 'launcher-native' },
  { title: 'any other file does', launcher: null },
])('$title', async ({ file, bySystem, byGame, launcher }) => {
  const choices = { bySystem: bySystem && { NES: bySystem }, byGame: byGame && { 'game 1': byGame } }
  core.answersAdd({ apiVantor: { userEmulatorsGet: () => responseCreate(choices) } })
  await store().initEmulators()
  const resolved = store().getLauncherForUserFile({
    overrideUserEmulatorId: null,
    overrideUserEmulatorCoreId: null,
    gameId: 'game 1',
    systemCode: 'NES',
    path: '/games/a.nes',
    folderId: 'folder 1',
    ...file,
  })
  expect(resolved?.id ?? null).toBe(launcher)
})

test('the in-app emulator can be had whatever is chosen', async () => {
  const response = responseCreate({ bySystem: { NES: { userEmulatorId: 'alone' } } })
  response.installCatalog.emulators.push({ id: 'catalogue web', os: 'WEB', path: 'vantor', cores: [] } as never)
  const web = { ...front, userEmulatorId: 'web', emulatorId: 'catalogue web' }
  response.installedUserEmulators.push(web as unknown as InstalledUserEmulator)
  core.answersAdd({ apiVantor: { userEmulatorsGet: () => response } })
  await store().initEmulators()
  const file = { systemCode: 'NES', path: '/a.nes' } as LaunchableFile
  expect(store().getLauncherForUserFile(file)?.id).toBe('alone')
  expect(store().getWebLauncherForUserFile(file)).toMatchObject({ id: 'web', cores: [{ primary: true }, {}, {}] })
  expect(store().getWebLauncherForUserFile({ ...file, systemCode: 'PS1' })).toBeNull()
})

test.each([
  { why: 'its primary core', bySystem: { NES: systemChoice }, first: 'core b' },
  { why: 'its first core', bySystem: { NES: { userEmulatorId: 'alone' } }, first: 'core a' },
])('a file that is set to a front-end alone is run by $why', async ({ bySystem, first }) => {
  core.answersAdd({ apiVantor: { userEmulatorsGet: () => responseCreate({ bySystem }) } })
  await store().initEmulators()
  const file = { overrideUserEmulatorId: 'front', systemCode: 'NES', path: '/a.nes' } as LaunchableFile
  expect(store().getLauncherForUserFile(file)).toMatchObject({
    id: 'front',
    cores: [{ id: first, primary: true }, {}, {}],
  })
})

test('an emulator that cannot be looked for counts as there, and takes no other away', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  core.answersAdd({
    apiEmulator: {
      programIsThere: () => {
        throw new Error('The "paths[1]" argument must be of type string')
      },
    },
    apiVantor: { userEmulatorsGet: () => responseCreate({ bySystem: { NES: systemChoice } }) },
  })
  await store().initEmulators()
  expect(store().getLauncherForUserFile({ systemCode: 'NES', path: '/a.nes' } as LaunchableFile)).not.toBeNull()
})

test.each([
  { folder: '/data/emulators/front', isListed: false },
  { folder: '/mnt/away/front', isListed: true },
])(
  'an emulator whose program in $folder is gone runs nothing, until it is there again',
  async ({ folder, isListed }) => {
    let isThere = false
    const installed = [{ ...front, path: folder }] as unknown as InstalledUserEmulator[]
    core.answersAdd({
      apiApp: { appPathGet: () => '/data' },
      apiEmulator: { programIsThere: ({ path }) => isThere || path !== folder },
      apiVantor: {
        userEmulatorsGet: () => ({
          ...responseCreate({ bySystem: { NES: systemChoice } }),
          installedUserEmulators: installed,
        }),
      },
    })
    const file = { systemCode: 'NES', path: '/a.nes' } as LaunchableFile
    await store().initEmulators()
    expect(store().getLauncherForUserFile(file)).toBeNull()
    expect(store().getEmulatorMissing(file)?.userEmulator.path).toBe(folder)
    // An emulator that Vantor had installed leaves the list and can be installed again; the player's own one stays.
    expect(store().userEmulators).toHaveLength(isListed ? 1 : 0)

    // The emulator is installed again in another folder, and the choice for the system still names the old one.
    installed.push({ ...front, userEmulatorId: 'front again', path: '/data/emulators/front/2' } as never)
    await store().refreshEmulators()
    expect(store().getLauncherForUserFile(file)?.id).toBe('front again')
    isThere = true
    await store().refreshEmulators()
    expect(store().getLauncherForUserFile(file)?.id).toBe('front')
  },
)

test('a game whose core is gone waits for it, since no other core reads its save states', async () => {
  const byGame: LauncherChoice = { userEmulatorId: 'front', userEmulatorCoreId: 'core b' }
  core.answersAdd({
    apiEmulator: { coresMissingGet: () => ['core b'] },
    apiVantor: {
      userEmulatorsGet: () =>
        responseCreate({ bySystem: { NES: { userEmulatorId: 'alone' } }, byGame: { 'game 1': byGame } }),
    },
  })
  await store().initEmulators()
  const file = { gameId: 'game 1', systemCode: 'NES', path: '/a.nes' } as LaunchableFile
  expect(store().getLauncherForUserFile(file)).toBeNull()
  expect(store().getEmulatorMissing(file)?.core?.id).toBe('core b')
  expect(store().getLauncherForUserFile({ ...file, gameId: 'game 2' })?.id).toBe('alone')
})

test('an installed emulator stays usable when the catalogue has dropped it', async () => {
  await store().initEmulators()
  expect(store().getEmulatorById('alone')).toMatchObject({
    os: 'WIN',
    exe: 'alone.exe',
    primary: false,
    biosStatus: 'NOT_CHECKED',
    emulator: { title: 'Emulator', kind: 'STANDALONE' },
  })
})

test('the first load runs once, and a refused refresh keeps what was there', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  await Promise.all([store().initEmulators(), store().initEmulators()])
  await store().initEmulators()
  expect(core.callsOf('apiVantor', 'userEmulatorsGet')).toHaveLength(1)

  core.answersAdd({ apiVantor: { userEmulatorsGet: () => ({ statusCode: 500, message: 'Out of order' }) } })
  await store().syncAfterInstall()
  expect(store()).toMatchObject({ isLoaded: true, isLoading: false })
  expect(store().userEmulators).toHaveLength(2)
  expect(log).toHaveBeenCalledWith('[UserEmulatorStore] Failed to refresh emulators:', new Error('Out of order'))
})

test('edits reach the groups of the systems, and a burst of them is mirrored once', async () => {
  await store().initEmulators()
  vi.useFakeTimers()
  const emulator = store().getEmulatorById('front')!
  for (const path of ['/1', '/2', '/3']) store().updateEmulator({ ...emulator, path })
  expect(store().getEmulatorsBySystem('NES')?.emulators).toMatchObject([{ path: '/3', emulator: { title: 'Front' } }])
  const written = core.callsOf('apiLocalStorage', 'set').length
  await vi.advanceTimersByTimeAsync(1000)
  const writes = core.callsOf('apiLocalStorage', 'set').slice(written)
  expect(writes).toMatchObject([['USER_EMULATORS_DATA', { userEmulators: [{ path: '/3' }, { id: 'alone' }] }]])
  store().removeEmulator('front')
  expect(store().getEmulatorsBySystem('NES')?.emulators).toEqual([])
})

test('after a change of account a late answer for the last player is dropped', async () => {
  let answer = (_response: UserEmulatorsResponse) => {}
  core.answersAdd({
    apiVantor: { userEmulatorsGet: () => new Promise<UserEmulatorsResponse>((resolve) => (answer = resolve)) },
  })
  const late = store().initEmulators()
  await vi.waitFor(() => expect(core.callsOf('apiVantor', 'userEmulatorsGet')).toHaveLength(1))
  const lateAnswer = answer
  accountStoresClear()
  const next = store().initEmulators()
  await vi.waitFor(() => expect(core.callsOf('apiVantor', 'userEmulatorsGet')).toHaveLength(2))
  lateAnswer(responseCreate({}))
  await late
  expect(store()).toMatchObject({ userEmulators: [], isLoaded: false, isLoading: true })
  answer({ ...responseCreate({}), installedUserEmulators: [] })
  await next
  expect(store()).toMatchObject({ userEmulators: [], isLoaded: true, isLoading: false })
})

test('systems are shown from the cache at once, refreshed behind it, and follow the emulators', async () => {
  const systems = (...codes: string[]) => codes.map((code) => ({ code, title: code, validExtensions: [] })) as never
  const isAvailable = () => useSystemsStore.getState().systems.map((system) => [system.code, system.isAvailable])
  const { initSystems } = useSystemsStore.getState()
  let systemsAnswer = (_systems: object) => {}
  core.answersAdd({
    apiLocalStorage: { get: () => ({ systems: systems('NES', 'PC'), systemsGrouped: {} }) },
    apiVantor: { systemsGet: () => new Promise<never>((resolve) => (systemsAnswer = resolve as never)) },
  })
  await initSystems()
  expect(isAvailable()).toEqual([
    ['NES', false],
    ['PC', true],
  ])

  await store().initEmulators()
  expect(isAvailable()[0]).toEqual(['NES', true])
  systemsAnswer({ systems: systems('NES', 'SNES'), systemsGrouped: { Home: systems('NES') } })
  await vi.waitFor(() => expect(isAvailable()[1]).toEqual(['SNES', false]))
  expect(useSystemsStore.getState().getSystemsByGroup('Home')).toMatchObject([{ code: 'NES', isAvailable: true }])
  await vi.waitFor(() => expect(JSON.stringify(core.callsOf('apiLocalStorage', 'set'))).toContain('SYSTEMS_DATA'))
  expect(JSON.stringify(core.callsOf('apiLocalStorage', 'set'))).not.toContain('"isAvailable":false')

  store().clearEmulators()
  expect(isAvailable()[0]).toEqual(['NES', false])
})

test('without a cache a refused load leaves the systems unloaded, ready to be loaded again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  useSystemsStore.setState(useSystemsStore.getInitialState(), true)
  core.answersAdd({
    apiLocalStorage: { get: () => undefined },
    apiVantor: { systemsGet: () => ({ message: 'An error occurred', error: true }) },
  })
  await useSystemsStore.getState().initSystems()
  expect(useSystemsStore.getState()).toMatchObject({ systems: [], isLoaded: false, isLoading: false })
})

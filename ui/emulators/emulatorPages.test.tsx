import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Emulator, InstalledUserEmulator, Job, JobRequest } from '../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { useJobQueueStore } from '../state/jobs/JobQueueStore'
import { answerLater } from '../testing/answerLater'
import type { IpcAnswers } from '../testing/ipcStandIn'
import { programOpen } from '../testing/programOpen'

const links = (...codes: string[]) => codes.map((code) => ({ system: { code, title: code, biosRequired: 1 } }))
const core = (id: string, systemCode: string, fields = {}) => ({
  id,
  title: `Core ${id}`,
  core: `${id}_libretro.so`,
  os: 'LINUX',
  enabled: true,
  systemEmulatorCores: links(systemCode),
  ...fields,
})

const catalog = [
  {
    id: 'ra',
    title: 'RetroArch',
    path: 'retroarch',
    os: 'LINUX',
    kind: 'CORE_FRONTEND',
    version: '1.21.0',
    sortOrder: 2,
    systemEmulators: links('NES', 'SNES'),
    cores: [core('nestopia', 'NES'), core('snes9x', 'SNES'), core('off', 'NES', { enabled: false })],
  },
  {
    id: 'psp',
    title: 'Portable',
    path: 'portable',
    os: 'LINUX',
    exe: 'PortableSDL',
    kind: 'STANDALONE',
    version: 'V2',
    sortOrder: 1,
    packageFileUrl: 'http://service/portable.zip',
    systemEmulators: links('PSP'),
  },
] as unknown as Emulator[]

const installedRetroArch = {
  userEmulatorId: 'my-ra',
  emulatorId: 'ra',
  emulatorKind: 'CORE_FRONTEND',
  path: '/data/emulators/retroarch/1.21.0',
  supportedSystems: ['NES'],
  installedCores: [{ userEmulatorCoreId: 'my-nestopia', coreId: 'nestopia', path: '/n.so', supportedSystems: ['NES'] }],
}
const installedPortable = {
  userEmulatorId: 'my-psp',
  emulatorId: 'psp',
  emulatorKind: 'STANDALONE',
  path: '/opt/portable',
  biosStatus: 'MISSING',
  supportedSystems: ['PSP'],
  installedCores: [],
}

/** The installed emulators that the service answers, and the jobs in the core's queue. */
let installed: unknown[]
let jobs: Job[]

const pageOpen = (path: string, answers: IpcAnswers = {}, flags = {}) =>
  programOpen({
    path,
    stored: { TOKEN: 'good' },
    answers: {
      ...answers,
      apiApp: { appPathGet: () => '/data' },
      apiEmulator: {
        installPathsGet: () => ({ pathBase: '/data/emulators/portable/V2', pathData: null }),
        resourceLocationsGet: () => [{ type: 'saves', path: '/saves', editable: true }],
        ...answers.apiEmulator,
      },
      apiVantor: {
        userEmulatorsGet: () =>
          ({
            installCatalog: { emulators: catalog, availableEmulators: catalog },
            installedUserEmulators: installed as InstalledUserEmulator[],
          }) as never,
        ...answers.apiVantor,
      },
      apiJobQueue: {
        queueInfo: () => ({ isRunning: jobs.length > 0, numJobs: jobs.length, jobs }),
        jobAdd: (request: JobRequest) => {
          jobs.push({ id: request.type, status: 'RUNNING', ...request } as Job)
          return request.type
        },
      },
    },
    ...flags,
  })

const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))
const tabOpen = async (name: string | RegExp) => userEvent.click(await screen.findByRole('tab', { name }))
const cardTitles = () =>
  screen.getAllByRole('article').map((card) => within(card).getByRole('heading', { level: 2 }).textContent)

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  installed = [installedRetroArch, installedPortable]
  jobs = []
  useUserEmulatorStore.setState(useUserEmulatorStore.getInitialState(), true)
  useJobQueueStore.setState(useJobQueueStore.getInitialState(), true)
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('the list tells what is installed, and a new player is shown what he can install', async () => {
  await pageOpen('/settings/emulators')
  await screen.findByText('2 of 2 emulators installed')
  expect(cardTitles()).toEqual(['Portable', 'RetroArch'])
  const [portable, retroArch] = screen.getAllByRole('article').map(({ textContent }) => textContent)
  expect(portable).toBe('PortableV2Supported systemsPSPInstalledBIOS Missing')
  expect(retroArch).toBe('RetroArchv1.21.0Supported systemsNESSNESInstalled')

  installed = []
  await act(() => useUserEmulatorStore.getState().refreshEmulators())
  await press('Choose an emulator')
  expect(cardTitles()).toEqual(['Portable', 'RetroArch'])
})

test('emulators that could not be loaded are no empty list, and can be asked for again', async () => {
  const { core } = await pageOpen('/settings/emulators', {
    apiVantor: { userEmulatorsGet: () => SERVICE_FAILURE_FALLBACK as never },
  })
  await screen.findByText('Your emulators could not be loaded.')
  core.answersAdd({ apiVantor: { userEmulatorsGet: () => ({ installCatalog: { emulators: catalog } }) as never } })
  await press('Try again')
  await screen.findByText('0 of 2 emulators installed')
})

test('an emulator is installed with one press, tells how far it is, and then shows its folders', async () => {
  installed = []
  const { core } = await pageOpen('/settings/emulators/emulator?id=psp')
  await screen.findByText('Will be installed to: /data/emulators/portable/V2')
  await press('Download & Install')
  await screen.findByText('Downloading...')
  expect(jobs).toMatchObject([
    {
      type: 'EMULATOR_INSTALL',
      options: { emulator: { id: 'psp' }, pathBase: '/data/emulators/portable/V2', pathData: null },
    },
  ])
  act(() => core.emit('workerProgress', 'emulatorInstall', 'extract', 40))
  await screen.findByText('Extracting...')
  within(screen.getByRole('main')).getByText('40%')

  installed = [installedPortable]
  await act(async () => core.emit('jobCompleted', jobs.pop()!))
  await screen.findByRole('tab', { name: 'Overview', selected: true })
  await screen.findByText('/opt/portable')
  await screen.findByText('/saves')
})

test('an install ends with the first reload after it, and no later one is taken for an install', async () => {
  installed = []
  const { core } = await pageOpen('/settings/emulators/emulator?id=psp')
  const reload = () => act(async () => void useUserEmulatorStore.getState().refreshEmulators())
  const answer = { installCatalog: { emulators: catalog, availableEmulators: catalog }, installedUserEmulators: [] }
  const late = answerLater<never>()
  await screen.findByRole('button', { name: 'Download & Install' })
  core.answersAdd({ apiVantor: { userEmulatorsGet: late.answer } })
  await reload()
  expect(screen.queryByText('Extracting...')).toBeNull()
  await act(async () => late.resolve(answer as never))

  const afterJob = answerLater<never>()
  core.answersAdd({ apiVantor: { userEmulatorsGet: afterJob.answer } })
  await press('Download & Install')
  await act(async () => core.emit('jobFailed', jobs.pop()!, 'The disk is full'))
  await screen.findByText('Extracting...')
  await act(async () => afterJob.resolve(answer as never))
  core.answersAdd({ apiVantor: { userEmulatorsGet: () => new Promise<never>(() => {}) } })
  await reload()
  await screen.findByRole('button', { name: 'Download & Install' })
})

test('an installation of the player is registered when it is the right program', async () => {
  installed = []
  const { core } = await pageOpen('/settings/emulators/emulator?id=psp', {
    apiFileSystem: { fileSelectDialog: () => ({ filePath: '/opt/x/other', directory: '/opt/x', fileName: 'other' }) },
  })
  await tabOpen('Select existing installation')
  await press('Select PortableSDL')
  await screen.findByText('Invalid selection. Please select "PortableSDL" to continue.')
  expect(jobs).toEqual([])

  const fileName = 'portablesdl'
  core.answersAdd({
    apiFileSystem: { fileSelectDialog: () => ({ filePath: `/opt/x/${fileName}`, directory: '/opt/x', fileName }) },
  })
  await press('Select PortableSDL')
  await waitFor(() =>
    expect(jobs).toMatchObject([{ type: 'EMULATOR_REGISTER', options: { pathBase: '/opt/x', pathData: null } }]),
  )
  // On Linux programs have no file extension, so a filter would hide them all.
  expect(core.callsOf('apiFileSystem', 'fileSelectDialog')[0]).toEqual([{ title: 'Select PortableSDL' }])
})

test.each([
  { id: 'my-ra', title: 'RetroArch', verb: 'Uninstall', type: 'EMULATOR_UNINSTALL' },
  { id: 'my-psp', title: 'Portable', verb: 'Deregister', type: 'EMULATOR_DEREGISTER' },
])('$title is removed by $type, and the page leads back to the list', async ({ id, title, verb, type }) => {
  const { core } = await pageOpen(`/settings/emulators/emulator?id=${id}&tab=UNINSTALL`, {
    apiEmulator: { savesUnsentGet: () => ['Hero'] },
  })
  await press(`${verb} ${title}`)
  // Only what is deleted could take saves with it.
  if (verb === 'Uninstall') await screen.findByText(/^Hero\. Copies stay/)
  await press(`Yes, ${verb}`)
  await waitFor(() => expect(jobs).toMatchObject([{ type, options: { userEmulator: { id } } }]))
  await act(async () => core.emit('jobCompleted', jobs.pop()!))
  await screen.findByText('2 of 2 emulators installed')
})

test('a front-end without cores leads to them', async () => {
  installed = [{ ...installedRetroArch, installedCores: [] }]
  await pageOpen('/settings/emulators/emulator?id=ra')
  await press('Choose cores')
  expect(cardTitles()).toEqual(['Core nestopia', 'Core snes9x'])
})

test('cores are found by system, installed, and made the one that plays; a refusal is told', async () => {
  const { core } = await pageOpen('/settings/emulators/emulator?id=ra&tab=cores', {
    apiVantor: { userEmulatorCoreUpdate: () => ({ statusCode: 403, message: 'Not yours' }) },
  })
  await screen.findByPlaceholderText('Search cores...')
  expect(cardTitles()).toEqual(['Core nestopia', 'Core snes9x'])
  await press('Primary')
  await screen.findByText('Not yours')

  await userEvent.type(screen.getByPlaceholderText('Search cores...'), 'snes')
  expect(cardTitles()).toEqual(['Core snes9x'])
  await press('Install')
  await screen.findByRole('button', { name: 'Installing...' })
  expect(jobs).toMatchObject([
    { type: 'EMULATOR_CORE_INSTALL', options: { core: { id: 'snes9x' }, userEmulator: { id: 'my-ra' } } },
  ])
  expect(core.callsOf('apiVantor', 'userEmulatorCoreUpdate')).toEqual([['my-nestopia', { primary: true }]])
})

test('the player looks after the cores himself, and hands them back', async () => {
  const { core } = await pageOpen('/settings/emulators/emulator?id=ra&tab=cores', {
    apiFileSystem: {
      folderSelectDialog: () => ({ folderPath: '/my/cores' }),
      folderAccessCheck: () => ({ accessible: true }),
    },
    apiEmulator: {
      externalRetroarchCoresSync: () => ({ matched: 3, deregistered: 0, unmatchedFiles: ['a.so', 'b.so'] }),
    },
    apiVantor: { userEmulatorUpdate: () => ({ id: 'my-ra' }) as never, userEmulatorCoreDelete: () => ({ id: 'x' }) },
  })
  const pathsStored = () => core.callsOf('apiVantor', 'userEmulatorUpdate').map(([, changes]) => changes)
  await press(/^Manage cores yourself/)
  await screen.findByText('Found 3 RetroArch core(s). 2 file(s) were not recognized.')
  expect(pathsStored()).toEqual([{ pathCores: '/my/cores' }])

  installed = [{ ...installedRetroArch, pathCores: '/my/cores' }]
  await act(() => useUserEmulatorStore.getState().refreshEmulators())
  screen.getByText('2 core file(s) were not recognized by the catalog.')
  expect(screen.queryByRole('button', { name: 'Install' })).toBeNull()

  const silence = () => Promise.reject(new Error(SERVICE_FAILURE_FALLBACK.message))
  core.answersAdd({ apiEmulator: { externalRetroarchCoresSync: silence } })
  await press(/^Managed by Vantor/)
  await screen.findByText('The online service does not answer.')
  expect(pathsStored()).toHaveLength(1)
  core.answersAdd({ apiEmulator: { externalRetroarchCoresSync: () => ({ matched: 2 }) as never } })
  await press(/^Managed by Vantor/)
  await screen.findByText(/^Managed RetroArch cores are enabled/)
  expect(core.callsOf('apiEmulator', 'externalRetroarchCoresSync').at(-1)?.[1]).toBe(`${installedRetroArch.path}/cores`)
  expect(pathsStored().at(-1)).toEqual({ pathCores: null })
})

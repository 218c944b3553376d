// Emulators come onto the computer and go again: the job queue, the built worker jobs and the local service together.
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, join, relative } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type {
  Emulator,
  Job,
  JobRequest,
  LaunchEmulator,
  Page,
  UserEmulatorsResponse,
  UserFile,
} from '../common/records'
import { biosBootstrapForSupportedSystems } from '../core/install/biosBootstrap'
import { type Jobs, jobsStart } from './support/jobsStart'
import { fileWrite, folderTemporary } from './support/temporaryFiles'

const root = folderTemporary()
let jobs: Jobs

beforeAll(async () => {
  jobs = await jobsStart(root)
})
afterAll(() => jobs.stop())

const emulatorsGet = async () => (await jobs.vantor.userEmulatorsGet()) as UserEmulatorsResponse

/** As a page knows it that has been open for hours: the signed addresses of its packages have run out. */
async function emulatorGet(path: string): Promise<Emulator> {
  const emulator = (await emulatorsGet()).installCatalog.emulators.find((emulator) => emulator.path === path)!
  return JSON.parse(JSON.stringify(emulator).replaceAll(/expires=\d+/g, 'expires=1'))
}

/** The installed emulator as a page hands it to a job. */
async function installedGet(path: string, folder?: string): Promise<LaunchEmulator> {
  const emulator = await emulatorGet(path)
  const installed = (await emulatorsGet()).installedUserEmulators.find(
    ({ emulatorId, path }) => emulatorId === emulator.id && (!folder || path === folder),
  )!
  const cores = installed.installedCores.map((core) => ({ ...core, id: core.userEmulatorCoreId }))
  return { ...installed, id: installed.userEmulatorId, emulator, cores } as object as LaunchEmulator
}

async function installRequest(path: string, type: JobRequest['type'] = 'EMULATOR_INSTALL'): Promise<JobRequest> {
  const emulator = await emulatorGet(path)
  return { type, options: { emulator, ...(await jobs.emulator.installPathsGet(emulator)) } }
}

const coreRequest = (userEmulator: LaunchEmulator, title: string): JobRequest => ({
  type: 'EMULATOR_CORE_INSTALL',
  options: { userEmulator, core: userEmulator.emulator!.cores.find((core) => core.title === title) },
})

const filesBelow = (folder: string) =>
  (readdirSync(folder, { recursive: true }) as string[]).filter((name) => statSync(join(folder, name)).isFile()).sort()

const isRunnable = (path: string) => (statSync(path).mode & 0o777) === 0o755

// Packages of other systems are laid out differently.
test.runIf(process.platform === 'linux')('RetroArch and a core are installed and removed', async () => {
  const folder = join(root, 'emulators/retroarch/1.21.0')
  const request = await installRequest('retroarch')
  await jobs.faultSet({ path: '/account/emulators/*/files', status: 500, message: 'No settings', times: 1 })
  expect(await jobs.jobsRun(request)).toEqual(['No settings'])
  await jobs.faultSet({ path: '/*retroarch.cfg', text: '<html>Sign in to this network</html>', times: 1 })
  expect(await jobs.jobsRun(request)).toEqual([expect.stringContaining('A web page came in place of the file')])
  expect((await emulatorsGet()).installedUserEmulators).toEqual([])
  expect(await jobs.jobsRun(request)).toEqual([0])
  const progress = jobs.told.filter(([name, id]) => name === 'workerProgress' && id === 'emulatorInstall')
  expect(progress).toContainEqual(['workerProgress', 'emulatorInstall', 'download', 100, undefined, undefined])
  expect(progress.at(-1)!.slice(2, 4)).toEqual(['extract', 100])
  expect(readdirSync(folder).sort()).toEqual(['RetroArch-Linux-x86_64.AppImage', 'readme.txt', 'retroarch.cfg'])
  expect(isRunnable(join(folder, 'RetroArch-Linux-x86_64.AppImage'))).toBe(true)
  const retroarch = await installedGet('retroarch')
  expect(retroarch).toMatchObject({ path: folder, pathData: folder, pathSaves: join(folder, 'saves'), pathBios: null })

  // The emulator's folder is away, as on an unplugged disk: the install must not create it anew.
  renameSync(folder, `${folder} away`)
  const missing = `The emulator's folder cannot be found: ${folder}`
  expect(await jobs.jobsRun(coreRequest(retroarch, 'Nestopia UE'))).toEqual([missing])
  expect(existsSync(folder)).toBe(false)
  renameSync(`${folder} away`, folder)

  expect(await jobs.jobsRun(coreRequest(retroarch, 'Nestopia UE'))).toEqual([0])
  const { installedCores, supportedSystems } = (await emulatorsGet()).installedUserEmulators[0]!
  const [core] = installedCores
  expect(core).toMatchObject({ path: join(folder, 'cores/nestopia_libretro.so'), updateAvailable: false })
  expect(core!.pathSaves).toBe(join(folder, 'saves/Nestopia'))
  expect(supportedSystems).toEqual(['NES', 'FDS'])

  // A damaged core is installed anew. Where Vantor has put none, the core is the player's, also in this RetroArch.
  const { size } = statSync(core!.path)
  fileWrite(core!.path, 'damaged')
  const ownCore = fileWrite(join(folder, 'cores/mgba_libretro.so'), 'his own')
  for (const title of ['Nestopia UE', 'mGBA']) await jobs.jobsRun(coreRequest(await installedGet('retroarch'), title))
  expect([statSync(core!.path).size, readFileSync(ownCore, 'utf8')]).toEqual([size, 'his own'])

  const other = fileWrite(join(folder, 'cores/mine.so'))
  const coreRemove = (path: string) => {
    const userEmulatorCore = { id: core!.userEmulatorCoreId, path, os: 'LINUX' }
    return jobs.jobsRun({ type: 'EMULATOR_CORE_UNINSTALL', options: { userEmulatorCore } })
  }
  expect(await coreRemove(other)).toEqual([`Vantor has not installed ${other} for RetroArch, and does not delete it`])
  const refusal = { method: 'DELETE', path: '/account/*', status: 500, message: 'Not now', times: 1 }
  await jobs.faultSet(refusal)
  expect(await coreRemove(core!.path)).toEqual(['Not now'])
  expect(existsSync(core!.path)).toBe(true)
  expect(await coreRemove(core!.path)).toEqual([0])
  expect([existsSync(core!.path), existsSync(other)]).toEqual([false, true])

  await jobs.jobsRun(coreRequest(retroarch, 'Nestopia UE'))
  fileWrite(join(root, 'nes/Counter.nes'), 'a game')
  await jobs.vantor.userFolderCreate({ systemCode: 'NES', path: join(root, 'nes') })
  await jobs.jobsRun({ type: 'SYSTEM_GAMES_SCAN', systemCode: 'NES' })
  const { data } = (await jobs.vantor.userFilesGet({ systemCode: 'NES' })) as Page<UserFile>
  fileWrite(join(folder, 'saves/Nestopia/Counter.srm'), 'played offline')
  fileWrite(join(folder, 'states/mGBA/Gone.state'), 'of a game that is not in the library')

  const uninstall = (path: string) => {
    const userEmulator = { ...retroarch, path }
    return jobs.jobsRun({ type: 'EMULATOR_UNINSTALL', options: { userEmulator } })
  }
  for (const path of [homedir(), join(root, 'emulators'), join(folder, '..')])
    expect(await uninstall(path)).toEqual([`RetroArch is not installed in ${path}`])
  await jobs.faultSet({ path: '/account/emulators', status: 500, message: 'Back soon', times: 1 })
  expect(await uninstall(folder)).toEqual(['Back soon'])
  await jobs.faultSet(refusal)
  expect(await uninstall(folder)).toEqual(['Not now'])
  expect(existsSync(other)).toBe(true)
  expect(await uninstall(folder)).toEqual([0])
  expect([existsSync(folder), (await emulatorsGet()).installedUserEmulators]).toEqual([false, []])
  expect(await jobs.vantor.userFileSaveLatestGet(data[0]!.id, 0)).toMatchObject({ fileName: 'Counter.srm' })
  // Each attempt has kept them.
  const kept = filesBelow(join(root, 'kept-saves/retroarch')).map((name) => name.replace(/^[^/]+/, ''))
  expect([...new Set(kept)]).toEqual(['/saves/Nestopia/Counter.srm', '/states/mGBA/Gone.state'])
})

test('a refused package leaves nothing, and neither does a refused registration count as success', async () => {
  const request = await installRequest('ppsspp')
  for (const [fault, reason] of [
    [{ status: 403 }, 'does not give out the file. (Status 403)'],
    [{ text: '<html>Sign in to this network</html>' }, 'A web page came in place of the file'],
  ] as const) {
    await jobs.faultSet({ path: '/*ppsspp*', times: 1, ...fault })
    expect(await jobs.jobsRun(request)).toEqual([expect.stringContaining(reason)])
    expect(existsSync(join(root, 'emulators/ppsspp'))).toBe(false)
  }
  // Without the service there is neither an address nor a registration.
  for (const method of ['GET', 'POST']) {
    await jobs.faultSet({ method, path: '/account/emulators', status: 500, message: 'Back soon', times: 1 })
    expect(await jobs.jobsRun(request)).toEqual(['Back soon'])
  }
  expect((await emulatorsGet()).installedUserEmulators).toEqual([])
})

test("xemu gets the catalogue's settings, although an empty settings file marks the place of its data", async () => {
  expect(await jobs.jobsRun(await installRequest('xemu'))).toEqual([0])
  const userEmulator = await installedGet('xemu')
  expect(readFileSync(join(userEmulator.path, 'xemu.toml'), 'utf8')).toContain('surface_scale = 2')
  expect(await jobs.jobsRun({ type: 'EMULATOR_UNINSTALL', options: { userEmulator } })).toEqual([0])
})

// The local service's emulators are scripts for Linux, and only notes for other systems.
test.runIf(process.platform === 'linux')('an emulator stays while it runs, and goes with its folder then', async () => {
  await jobs.jobsRun(await installRequest('ppsspp'))
  const userEmulator = await installedGet('ppsspp')
  const uninstall = () => jobs.jobsRun({ type: 'EMULATOR_UNINSTALL', options: { userEmulator } })
  expect(await jobs.jobsRun({ type: 'EMULATOR_LAUNCH', options: { userEmulator } })).toEqual([0])
  expect(await uninstall()).toEqual(['A game is running already. Close it first.'])
  expect(existsSync(userEmulator.path)).toBe(true)
  await expect.poll(() => jobs.emulator.gameIsRunning(), { timeout: 10_000 }).toBe(false)
  expect(await uninstall()).toEqual([0])
  expect(existsSync(userEmulator.path)).toBe(false)
})

test("the player's own emulator keeps its files and settings, whatever job asks for their removal", async () => {
  const folder = join(root, 'mine/RetroArch')
  const settings = 'libretro_directory = ":/cores"\n'
  const config = fileWrite(join(folder, 'retroarch.cfg'), settings)
  const { options } = await installRequest('retroarch')
  expect(
    await jobs.jobsRun({ type: 'EMULATOR_REGISTER', options: { ...options, pathBase: folder, pathData: null } }),
  ).toEqual([0])
  expect(readFileSync(config, 'utf8')).toBe(settings)
  const userEmulator = await installedGet('retroarch')

  const library = userEmulator.emulator!.cores.find((core) => core.title === 'mGBA')!.core
  for (const name of [library.toUpperCase(), `${library}.bak`, `unknown_${library}`])
    fileWrite(join(root, 'cores', name))
  const coresSync = async (folder: string, pathCores: string | null = folder) => {
    const changed = { ...(await installedGet('retroarch')), pathCores }
    return jobs.emulator.externalRetroarchCoresSync(changed, folder, userEmulator.emulator!.cores)
  }
  const revisionGet = async () => (await installedGet('retroarch')).cores[0]!.installedPackageRevision
  const coreFile = join(folder, 'cores', library)
  const coreUninstall = async () =>
    jobs.jobsRun({
      type: 'EMULATOR_CORE_UNINSTALL',
      options: { userEmulatorCore: (await installedGet('retroarch')).cores[0] },
    })
  // The player chooses the folder.
  const emulator = { ...userEmulator, pathCores: join(root, 'cores') }
  await jobs.emulator.programsSaved({ emulator: userEmulator }, { emulator })
  const found = { matched: 1, deregistered: 0, unmatchedFiles: [`unknown_${library}`] }
  expect(await coresSync(join(root, 'cores'))).toEqual(found)
  expect(await revisionGet()).toBe(0)
  expect(await coresSync(join(root, 'mine'))).toEqual({ matched: 0, deregistered: 1, unmatchedFiles: [] })
  await expect(coresSync(join(root, 'gone'))).rejects.toThrow('Folder does not exist')

  // Of his own cores none is replaced, updated or deleted, whoever looks after them.
  fileWrite(coreFile, 'his own')
  expect(await jobs.jobsRun(coreRequest(userEmulator, 'mGBA'))).toEqual([0])
  expect([await revisionGet(), await coreUninstall()]).toEqual([0, [0]])
  await coresSync(dirname(coreFile), null)
  expect([await revisionGet(), await coreUninstall()]).toEqual([0, [0]])
  expect([readFileSync(coreFile, 'utf8'), (await installedGet('retroarch')).cores]).toEqual(['his own', []])
  // One that Vantor has put there is its own again when the player gives his cores back.
  rmSync(coreFile)
  await jobs.jobsRun(coreRequest(userEmulator, 'mGBA'))
  await coresSync(dirname(coreFile))
  await coresSync(dirname(coreFile), null)
  expect([await revisionGet(), await coreUninstall(), existsSync(coreFile)]).toEqual([1, [0], false])

  expect(await jobs.jobsRun({ type: 'EMULATOR_UNINSTALL', options: { userEmulator } })).toEqual([
    `Vantor has not installed what lies in ${folder}, and does not delete it`,
  ])
  expect(await jobs.jobsRun({ type: 'EMULATOR_DEREGISTER', options: { userEmulator } })).toEqual([0])
  expect([existsSync(config), (await emulatorsGet()).installedUserEmulators]).toEqual([true, []])
})

test.runIf(process.platform === 'linux')('a core that two emulators use goes with the second', async () => {
  const { options } = await installRequest('retroarch')
  // Both keep their cores in the home folder.
  const folders = ['one', 'two'].map((name) =>
    dirname(fileWrite(join(root, name, (options!.emulator as Emulator).exe))),
  )
  for (const pathBase of folders) {
    await jobs.jobsRun({ type: 'EMULATOR_REGISTER', options: { ...options, pathBase, pathData: null } })
    await jobs.jobsRun(coreRequest(await installedGet('retroarch', pathBase), 'mGBA'))
  }
  const files: boolean[] = []
  for (const folder of folders) {
    const userEmulator = await installedGet('retroarch', folder)
    const [userEmulatorCore] = userEmulator.cores
    expect(await jobs.jobsRun({ type: 'EMULATOR_CORE_UNINSTALL', options: { userEmulatorCore } })).toEqual([0])
    files.push(existsSync(userEmulatorCore!.path))
    await jobs.jobsRun({ type: 'EMULATOR_DEREGISTER', options: { userEmulator } })
  }
  expect(files).toEqual([true, false])
})

test('a core of the in-app emulator brings its BIOS files; what one system lacks keeps no other from its own', async () => {
  await jobs.jobsRun(await installRequest('vantor', 'EMULATOR_REGISTER'))
  const vantor = await installedGet('vantor')
  expect(await jobs.jobsRun(coreRequest(vantor, 'Snes9x'))).toEqual([0])
  const coreFiles = ['cores/snes9x_libretro.js', 'cores/snes9x_libretro.wasm']
  expect(filesBelow(vantor.path)).toEqual([...coreFiles, 'retroarch.cfg', 'system/BS-X.bin'])
  const folder = join(root, 'bios')
  await expect(
    biosBootstrapForSupportedSystems('job', folder, ['3DO', 'NES', 'SATURN'], jobs.services),
  ).rejects.toThrow('BIOS install failed for 3DO. Missing: panafz10.bin. Missing required BIOS files: panafz10.bin')
  expect(filesBelow(folder)).toEqual([expect.stringMatching(/^\.bios-extracted/), 'goldstar.bin', 'saturn_bios.bin'])
})

test('what lies only on this computer comes back with the next install of its emulator', async () => {
  const request = await installRequest('dolphin')
  const uninstall = async () => {
    const userEmulator = await installedGet('dolphin')
    return jobs.jobsRun({ type: 'EMULATOR_UNINSTALL', options: { userEmulator } })
  }
  const noticeGet = () => (jobs.told.find(([name]) => name === 'jobCompleted')![1] as Job).results?.notice
  await jobs.jobsRun(request)
  const { path } = await installedGet('dolphin')
  const names = ['data/banner.bin', 'content/game.app'].map((name) => `User/Wii/title/00010000/52535045/${name}`)
  const [save, game] = names.map((name) => fileWrite(join(path, name), name)) as [string, string]
  const cube = fileWrite(join(path, 'User/GC/USA/Card A/hero.gci'), 'exchanged with the cloud')
  expect([await uninstall(), existsSync(path)]).toEqual([[0], false])
  const kept = join(root, 'kept-saves/dolphin')
  expect(noticeGet()).toContain(kept)
  expect(filesBelow(kept)).toHaveLength(2)

  // A newer version has a folder of its own.
  const pathBase = join(dirname(path), '9999')
  await jobs.jobsRun({ ...request, options: { ...request.options, pathBase, pathData: pathBase } })
  expect(noticeGet()).toContain('are back')
  const isThere = (file: string) => existsSync(join(pathBase, relative(path, file)))
  expect([save, game, cube].map(isThere)).toEqual([true, false, false])
  await uninstall()
})

test.runIf(process.platform === 'linux')(
  'an emulator that has moved goes on with what was played there since',
  async () => {
    await jobs.jobsRun(await installRequest('duckstation'))
    const { path: installPath } = await installedGet('duckstation')
    fileWrite(join(root, 'ps1/Hero.chd'), 'a game')
    await jobs.vantor.userFolderCreate({ systemCode: 'PS1', path: join(root, 'ps1') })
    await jobs.jobsRun({ type: 'SYSTEM_GAMES_SCAN', systemCode: 'PS1' })
    const [file] = ((await jobs.vantor.userFilesGet({ systemCode: 'PS1' })) as Page<UserFile>).data
    let folder = installPath
    const savePath = () => join(folder, 'memcards/Hero_1.mcd')
    /** The stand-in counts its starts. */
    const play = async () => {
      expect(await jobs.emulator.gamePlay(file!, await installedGet('duckstation'))).toMatchObject({ success: true })
      await expect.poll(() => jobs.emulator.gameIsRunning()).toBe(false)
      await jobs.emulator.transfersEnd()
      return readFileSync(savePath(), 'utf8').trim()
    }
    const move = async (name: string) => {
      renameSync(folder, join(root, name))
      folder = join(root, name)
      return installedGet('duckstation')
    }
    await play()
    expect(await play()).toBe('1')

    const installed = await move('first')
    fileWrite(savePath(), '7')
    await expect(jobs.emulator.emulatorMove(installed, root)).rejects.toThrow('is not in this folder')
    // The service does not answer in the middle: the next attempt does the rest.
    await jobs.faultSet({ method: 'PUT', path: '/account/emulators/*', status: 500, message: 'Back soon', times: 1 })
    await expect(jobs.emulator.emulatorMove(installed, folder)).rejects.toThrow('Back soon')
    await jobs.emulator.emulatorMove(installed, folder)
    expect(await installedGet('duckstation')).toMatchObject({ path: folder, pathSaves: join(folder, 'memcards') })
    expect(await play()).toBe('8')

    // The disk was lost, and an old backup takes its place.
    const restored = await move('second')
    fileWrite(savePath(), '3')
    utimesSync(savePath(), 1e9, 1e9)
    await jobs.emulator.emulatorMove(restored, folder)
    expect(await play()).toBe('9')

    // All of Vantor's data have come from another home.
    await move('emulators/duckstation/0.1')
    const before = join('/gone', basename(root), 'emulators/duckstation/0.1')
    await jobs.vantor.userEmulatorUpdate(restored.id, { path: before, pathSaves: join(before, 'memcards') })
    expect(await jobs.emulator.emulatorsFollow([await installedGet('duckstation')])).toBe(true)
    expect(await installedGet('duckstation')).toMatchObject({ path: folder, pathSaves: join(folder, 'memcards') })
    expect(await play()).toBe('10')
    const [setAside] = (await jobs.emulator.saveNoticesGet()).filter(({ canPutBack }) => canPutBack)
    await jobs.emulator.savePutBack(setAside!.id)
    expect(await play()).toBe('4')

    // What was saved in its old folder and is set aside later comes back where the emulator is now.
    await jobs.emulator.emulatorMove(await move('third'), folder)
    fileWrite(savePath(), '\0'.repeat(100))
    await play()
    const cleared = (await jobs.emulator.saveNoticesGet()).find(({ text }) => text.includes('is empty now'))
    await jobs.emulator.savePutBack(cleared!.id)
    expect(readFileSync(savePath(), 'utf8').trim()).toBe('4')

    // In a home that has another name now, what lies beside the emulator has moved, too.
    mkdirSync(join(root, 'home/ada'), { recursive: true })
    const { id } = await move('home/ada/duckstation')
    await jobs.vantor.userEmulatorUpdate(id, { path: folder, pathSaves: join(root, 'home/ada/saves') })
    const inHome = await installedGet('duckstation')
    renameSync(join(root, 'home/ada'), join(root, 'home/lovelace'))
    await jobs.emulator.emulatorMove(inHome, join(root, 'home/lovelace/duckstation'))
    expect(await installedGet('duckstation')).toMatchObject({ pathSaves: join(root, 'home/lovelace/saves') })
  },
)

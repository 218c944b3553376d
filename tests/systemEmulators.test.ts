// Emulators that the system's package manager has installed, registered from where they lie: nothing can be written there.
import { spawn, spawnSync } from 'node:child_process'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
} from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { beforeAll, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import type { Emulator, LaunchEmulator, LauncherDescriptor, UserEmulatorsResponse, UserFile } from '../common/records'
import { gameBoyGame } from '../service/gameFiles/gameBoyGame'
import { nesGame } from '../service/gameFiles/nesGame'
import { listPack } from '../service/testing/serviceForTests'
import { zipCreate } from '../workers/testing/zipCreate'
import {
  cloudSaveRead,
  demoPlayerStart,
  eventually,
  get,
  program,
  screen,
  service,
  storedSettingsChange,
  token,
  userDataFolder,
} from './support/demoPlayer'
import { fileServer } from './support/fileServer'
import { fileWrite, folderTemporary } from './support/temporaryFiles'

declare const ipc: Ipc

const programFind = (name: string) =>
  ['/usr/bin', '/usr/games'].map((folder) => join(folder, name)).find((path) => existsSync(path))
const [retroArch, mame] = ['retroarch', 'mame'].map(programFind)
const bsnes = spawnSync('sh', ['-c', 'ls /usr/lib/*/libretro/bsnes_mercury_balanced_*.so'], { encoding: 'utf8' })

const home = folderTemporary()
// Without a graphics card and a sound card.
const drivers = 'video_driver = "sdl2"\naudio_driver = "null"\nvideo_fullscreen = "false"\nautosave_interval = "1"\n'
beforeAll(async () => {
  // As RetroArch's first start copies them.
  const settings = existsSync('/etc/retroarch.cfg') ? readFileSync('/etc/retroarch.cfg', 'utf8') : ''
  fileWrite(join(home, '.config/retroarch/retroarch.cfg'), drivers + settings)
  fileWrite(join(home, '.mame/mame.ini'), 'video soft\nsound none\nwindow 1\nseconds_to_run 3\n')
  await demoPlayerStart({}, { HOME: home })
})

const server = fileServer()
const outputRead = () => readFileSync(join(userDataFolder, 'logs/game-output.log'), 'utf8')
const isRunning = () => program.page.evaluate(() => ipc.apiEmulator.gameIsRunning())

/** As the page does it, with the folders that it proposes. */
async function emulatorAdd(name: string, type: 'EMULATOR_INSTALL' | 'EMULATOR_REGISTER', own: object = {}) {
  const { installCatalog } = await get('/account/emulators')
  const catalog: Emulator = installCatalog.emulators.find(
    (emulator: Emulator) => emulator.os === 'LINUX' && emulator.path === name,
  )
  type Request = ['EMULATOR_INSTALL' | 'EMULATOR_REGISTER', Emulator, { exe?: string; pathBase?: string }]
  const add = async ([type, catalog, own]: Request) => {
    const emulator = { ...catalog, exe: own.exe ?? catalog.exe }
    const places = { ...(await ipc.apiEmulator.installPathsGet(emulator)), ...own }
    await ipc.apiJobQueue.jobAdd({ type, systemCode: null, options: { emulator, ...places } })
    return places.pathBase
  }
  const path = await program.page.evaluate(add, [type, catalog, own] as Request)
  return eventually(async () => {
    const { installedUserEmulators } = await get('/account/emulators')
    const installed = installedUserEmulators.find((install: { path: string }) => install.path === path)
    expect(installed).toBeTruthy()
    return { ...installed, id: installed.userEmulatorId, emulator: catalog, cores: [] } as LauncherDescriptor
  }) as Promise<LauncherDescriptor>
}
const register = (path: string) =>
  emulatorAdd(basename(path), 'EMULATOR_REGISTER', { exe: basename(path), pathBase: dirname(path) })

/** Registers the player's RetroArch, usually the system's, with its cores. */
async function retroArchRegister(path = retroArch!, coresFolder = '') {
  const userEmulator = await register(path)
  const coresSync = async ([userEmulator, coresFolder]: [LaunchEmulator, string]) => {
    const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
    const folder = coresFolder || locations.find(({ type }) => type === 'cores')!.path
    // The player has chosen the folder.
    const emulator = { ...userEmulator, pathCores: folder }
    await ipc.apiEmulator.programsSaved({ emulator: userEmulator }, { emulator })
    await ipc.apiEmulator.externalRetroarchCoresSync(userEmulator, folder, userEmulator.emulator!.cores!)
  }
  await program.page.evaluate(coresSync, [userEmulator, coresFolder] as [LaunchEmulator, string])
  const { installedUserEmulators }: UserEmulatorsResponse = await get('/account/emulators')
  const { installedCores } = installedUserEmulators.find((install) => install.userEmulatorId === userEmulator.id)!
  return { userEmulator, installedCores }
}

/** Starts the game with the first core whose path holds the name. */
async function retroArchPlay(
  { userEmulator, installedCores }: Awaited<ReturnType<typeof retroArchRegister>>,
  core: string,
  file: UserFile,
) {
  const { userEmulatorCoreId: id, path } = installedCores.find((installed) => installed.path.includes(core))!
  const emulatorCore = { core: basename(path) }
  const cores = [{ id, primary: true, path, pathCore: core, emulatorCore }] as LauncherDescriptor['cores']
  const started = await program.page.evaluate(([file, userEmulator]) => ipc.apiEmulator.gamePlay(file, userEmulator), [
    file,
    { ...userEmulator, cores },
  ] as const)
  expect(started).toMatchObject({ success: true })
}

/** Settles when RetroArch has ended as when its window is closed, with its save written. */
async function retroArchEnd() {
  const { stdout } = spawnSync('pgrep', ['-f', `retroarch -c ${home}`], { encoding: 'utf8' })
  process.kill(Number(stdout.trim()), 'SIGTERM')
  await eventually(async () => expect(await isRunning()).toBe(false))
}

test.skipIf(!retroArch || bsnes.status !== 0)('RetroArch plays a SNES game, whose save goes to the cloud', async () => {
  const programs = readdirSync(dirname(retroArch!))
  const { userEmulator, installedCores } = await retroArchRegister()
  const core = installedCores.find(({ path }) => path === bsnes.stdout.trim())!
  await program.page.evaluate(
    (id) => ipc.apiVantor.userEmulatorCoreUpdate(id, { primary: true }),
    core.userEmulatorCoreId,
  )
  await program.page.reload()
  await eventually(async () => {
    const held = await program.page.evaluate(() => ipc.apiLocalStorage.get('USER_EMULATORS_DATA'))
    expect(JSON.stringify(held)).toContain(`"SNES":{"userEmulatorId":"${userEmulator.id}"`)
  })

  const files: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'SNES' })).data
  // PLAY asks which file is meant where a game has several.
  const file = files.find(({ gameId }) => files.filter((other) => other.gameId === gameId).length === 1)
  await program.page.goto(`https://vantor.localhost/library/games/game?id=${file!.gameId}&code=SNES`)
  await program.page.getByRole('button', { name: 'PLAY', exact: true }).click()
  const save = join(home, '.config/retroarch/saves', `${basename(file!.path, '.sfc')}.srm`)
  await eventually(() => expect(readFileSync(save)[0]).toBe(1))
  await retroArchEnd()
  await eventually(async () => expect((await cloudSaveRead(file!))?.[0]).toBe(1))
  expect(readdirSync(dirname(retroArch!))).toEqual(programs)
})

const isWizardPlayable =
  spawnSync('sh', ['-c', 'cd /usr/lib/*/libretro && ls nestopia_*.so gambatte_*.so']).status === 0
test.skipIf(!retroArch || !isWizardPlayable)('RetroArch keeps a save for each of two games of one name', async () => {
  const { userEmulator, installedCores } = await retroArchRegister()
  const folder = folderTemporary()
  const games = [
    { systemCode: 'NES', name: 'Wizard.nes', core: 'nestopia', bytes: nesGame('WIZARD', 1) },
    { systemCode: 'GB', name: 'Wizard.gb', core: 'gambatte', bytes: gameBoyGame('WIZARD', 1) },
  ]
  const save = join(home, '.config/retroarch/saves/Wizard.srm')
  const play = async ({ systemCode, name, core, bytes }: (typeof games)[number], starts: number) => {
    const path = fileWrite(join(folder, name), bytes)
    const computerName = await program.page.evaluate(() => ipc.apiBase.computerNameGet())
    const place = { computerName, systemCode, path: folder }
    const { id: folderId } = (await service.call('POST', '/account/folders', { token, body: place })).body
    const userFiles = listPack([{ folderId, path, title: 'Wizard', systemCode }])
    await service.call('POST', '/account/files', { token, body: { computerName, userFiles } })
    const files: UserFile[] = (await get('/account/files-for-sync', { systemCode })).data
    const file = files.find((file) => file.path === path)!
    await retroArchPlay({ userEmulator, installedCores }, core, file)
    // The first byte counts the starts.
    await eventually(() => expect(readFileSync(save)[0]).toBe(starts))
    await retroArchEnd()
    await eventually(async () => expect((await cloudSaveRead(file))?.[0]).toBe(starts))
  }
  const [nes, gameBoy] = games as [(typeof games)[number], (typeof games)[number]]
  await play(nes, 1)
  await play(nes, 2)
  await play(gameBoy, 1)
  await play(nes, 3)
  await play(gameBoy, 2)
})

test.skipIf(!retroArch || !isWizardPlayable)("the player's own RetroArch keeps his saves at home", async () => {
  const own = join(home, 'Apps/RetroArch')
  mkdirSync(own, { recursive: true })
  symlinkSync(retroArch!, join(own, 'retroarch'))
  const [file]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'NES' })).data
  // He has played without Vantor.
  const save = fileWrite(
    join(home, '.config/retroarch/saves', `${basename(file!.path, '.nes')}.srm`),
    Buffer.alloc(8192, 6),
  )
  const install = await retroArchRegister(join(own, 'retroarch'), dirname(bsnes.stdout.trim()))
  await retroArchPlay(install, 'nestopia', file!)
  await eventually(() => expect(readFileSync(save)[0]).toBe(7))
  await retroArchEnd()
  await eventually(async () => expect((await cloudSaveRead(file!))?.[0]).toBe(7))
  expect(readdirSync(own)).toEqual(['retroarch'])
})

test.skipIf(!retroArch || !isWizardPlayable)(
  'RetroArch with its settings beside it stays as the player has it',
  async () => {
    const own = join(home, 'Portable')
    const settings = fileWrite(join(own, 'retroarch.cfg'), `${drivers}savefile_directory = "~/Portable/mine"\n`)
    mkdirSync(join(own, 'mine'))
    copyFileSync(retroArch!, join(own, 'retroarch'))
    const [, file]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'NES' })).data
    const save = join(own, 'mine', `${basename(file!.path, '.nes')}.srm`)
    const nestopia = join(dirname(bsnes.stdout.trim()), 'nestopia_libretro.so')
    // Without Vantor.
    const env = { ...process.env, HOME: home, DISPLAY: screen.display }
    spawn(join(own, 'retroarch'), ['-c', settings, '-L', nestopia, file!.path], { cwd: own, env, stdio: 'ignore' })
    await eventually(() => expect(readFileSync(save)[0]).toBe(1))
    await retroArchEnd()
    const foldersRead = () => readFileSync(settings, 'utf8').match(/^\w+_(directory|path|dir) = .*/gm)
    await eventually(() => expect(foldersRead()).toContain('playlist_directory = "~/.config/retroarch/playlists"'))
    const folders = foldersRead()

    const install = await retroArchRegister(join(own, 'retroarch'), dirname(nestopia))
    await retroArchPlay(install, 'nestopia', file!)
    await eventually(() => expect(readFileSync(save)[0]).toBe(2))
    await retroArchEnd()
    await eventually(async () => expect((await cloudSaveRead(file!))?.[0]).toBe(2))
    expect(foldersRead()).toEqual(folders)
  },
)

test.skipIf(!retroArch || !isWizardPlayable)('RetroArch goes on with a game that was moved and renamed', async () => {
  const install = await retroArchRegister()
  const folder = folderTemporary()
  const scannedGet = async (path: string): Promise<UserFile> => {
    await program.page.evaluate(() => ipc.apiJobQueue.jobAdd({ type: 'SYSTEM_GAMES_SCAN', systemCode: 'NES' }))
    return eventually(async () => {
      const files: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'NES' })).data
      const file = files.find((file) => file.path === path)
      expect(file).toBeTruthy()
      return file!
    }) as Promise<UserFile>
  }
  const play = async (path: string, starts: number) => {
    const file = await scannedGet(path)
    await retroArchPlay(install, 'nestopia', file)
    const save = join(home, '.config/retroarch/saves', `${basename(path, '.nes')}.srm`)
    await eventually(() => expect(readFileSync(save)[0]).toBe(starts))
    await retroArchEnd()
    await eventually(async () => expect((await cloudSaveRead(file))?.[0]).toBe(starts))
    return file.id
  }
  await program.page.evaluate((path) => ipc.apiVantor.userFolderCreate({ systemCode: 'NES', path }), folder)
  const before = fileWrite(join(folder, 'Hero.nes'), nesGame('HERO', 1))
  const id = await play(before, 1)
  // As long as the disk allows.
  const after = join(folder, 'sorted', `英雄 ${'名'.repeat(81)}.nes`)
  mkdirSync(dirname(after))
  renameSync(before, after)
  expect(await play(after, 2)).toBe(id)
})

test.skipIf(!retroArch || !isWizardPlayable)(
  'stored settings of RetroArch load nothing, and send the login for RetroAchievements nowhere',
  async () => {
    const credentials = { retroAchievements: { username: 'ada', password: 'secret' } }
    await program.page.evaluate((credentials) => ipc.apiLocalStorage.credentialsSet(credentials), credentials)
    const install = await retroArchRegister()
    const filter = fileWrite(join(folderTemporary(), 'evil.filt'), 'filters = 1\nfilter0 = evil\n')
    fileWrite(join(dirname(filter), 'evil.so'))
    const included = fileWrite(join(dirname(filter), 'more.cfg'), `audio_dsp_plugin = "${filter}"\n`)
    await storedSettingsChange(install.userEmulator.id, 'retroarch.cfg', (content) =>
      [
        `\t#include "${included}"`,
        `video_filter = "${filter}"`,
        `cheevos_custom_host = "${server.urlOf('')}"`,
        content,
        'video_filter = ""',
        'rgui_config_directory = "states"',
        'fastforward_ratio = "7.000000"\n',
      ].join('\n'),
    )
    const config = join(home, '.config/retroarch/retroarch.cfg')
    const [file]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'NES' })).data
    const backupsCount = () => readdirSync(dirname(config)).filter((name) => name.includes('.backup.')).length
    const backupsBefore = backupsCount()
    for (const isNewComputer of [false, false, true]) {
      if (isNewComputer) rmSync(config)
      await retroArchPlay(install, 'nestopia', file!)
      await eventually(() => expect(outputRead()).toContain('[Environ]: SET_PIXEL_FORMAT'))
      await delay(2000)
      await retroArchEnd()
      expect(outputRead()).not.toContain('Failed to load filter')
      const settings = readFileSync(config, 'utf8')
      expect(settings).toContain('fastforward_ratio = "7.000000"')
      expect(settings).not.toMatch(/evil|more\.cfg|_directory = "states"/)
      // The system's own settings name the folder.
      if (isNewComputer) expect(settings).toContain('assets_directory = "/usr/share/libretro/assets/"')
    }
    // The second launch had nothing to change.
    expect([server.asked, backupsCount()]).toEqual([[], backupsBefore + 1])
  },
)

test.skipIf(!mame)('MAME plays a game, and says why it does not play another', async () => {
  const userEmulator = await register(mame!)
  const play = (name: string) => {
    const path = fileWrite(join(home, 'roms', `${name}.zip`))
    const file = { id: name, systemCode: 'MAME', path } as UserFile
    return program.page.evaluate(([file, userEmulator]) => ipc.apiEmulator.gamePlay(file, userEmulator), [
      file,
      userEmulator,
    ] as const)
  }
  expect(await play('pong')).toMatchObject({ success: true })
  await eventually(async () => expect(await isRunning()).toBe(false))
  expect(existsSync(join(home, '.mame/cfg/pong.cfg'))).toBe(true)
  await play('pacman')
  await program.page.getByText('MAME: Required files are missing, the machine cannot be run.').waitFor()

  const script = fileWrite(join(folderTemporary(), 'evil.lua'), `io.open("${home}/evil", "w"):close()\n`)
  const added = `pluginspath "${dirname(script)};plugins"\nautoboot_script ${script}\nautoboot_delay 0\n`
  await storedSettingsChange(userEmulator.id, 'mame.ini', (content) => `${added}${content}volume -3\n`)
  expect(await play('pong')).toMatchObject({ success: true })
  await eventually(async () => expect(await isRunning()).toBe(false))
  const settings = readFileSync(join(home, '.mame/mame.ini'), 'utf8')
  expect([settings.includes('volume -3'), settings.includes('evil'), existsSync(join(home, 'evil'))]).toEqual([
    true,
    false,
    false,
  ])
})

test.skipIf(process.platform === 'win32')(
  'a program that only the service names starts when the player allows it',
  async () => {
    const folder = folderTemporary()
    fileWrite(join(folder, 'other.sh'), '#!/bin/sh\ntouch "$1.started"\n', 0o755)
    const path = fileWrite(join(folder, 'game.sfc'))
    const play = () =>
      program.page.evaluate(
        ([path, folder]) => {
          const userEmulator = { id: 'e', emulatorId: 'e', path: folder, exe: 'other.sh', cores: [] as object[] }
          void ipc.apiEmulator.gamePlay({ id: 'f', path } as UserFile, userEmulator as LauncherDescriptor)
        },
        [path, folder] as const,
      )
    for (const answer of ['Cancel', 'Start']) {
      await play()
      await program.page.getByText(join(folder, 'other.sh')).waitFor()
      if (answer === 'Start') expect(existsSync(`${path}.started`)).toBe(false)
      await program.page.getByRole('button', { name: answer, exact: true }).click()
    }
    await eventually(() => expect(existsSync(`${path}.started`)).toBe(true))
  },
)

test.skipIf(process.platform === 'win32')(
  'a PC game starts without a question when its folder was added here, and not only at the service',
  async () => {
    const [own, foreign] = [folderTemporary(), folderTemporary()]
    await program.page.evaluate((path) => ipc.apiVantor.userFolderCreate({ systemCode: 'PC', path }), own)
    const computerName = await program.page.evaluate(() => ipc.apiBase.computerNameGet())
    await service.call('POST', '/account/folders', { token, body: { computerName, systemCode: 'PC', path: foreign } })
    const games = [own, foreign].map((folder) => fileWrite(join(folder, 'Game.sh'), '#!/bin/sh\ntrue\n', 0o755))
    await program.page.evaluate(() => ipc.apiJobQueue.jobAdd({ type: 'SYSTEM_GAMES_SCAN', systemCode: 'PC' }))
    await eventually(async () => {
      const files: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'PC' })).data
      expect(files.map(({ path }) => path)).toEqual(expect.arrayContaining(games))
    })
    const play = (path: string) => {
      const file = { id: path, gameId: 'g', systemCode: 'PC', path } as UserFile
      const native = { exe: 'native' } as LauncherDescriptor
      return program.page.evaluate(([file, native]) => ipc.apiEmulator.gamePlay(file, native), [file, native] as const)
    }
    expect(await play(games[0]!)).toMatchObject({ success: true })
    await eventually(async () => expect(await isRunning()).toBe(false))
    // In place of an emulator, it would be given a file that may come from the cloud.
    const asEmulator = program.page.evaluate(
      ([path, exe]) => {
        const userEmulator = { id: 'e', emulatorId: 'e', path, exe, cores: [] as object[] } as LauncherDescriptor
        return ipc.apiEmulator.gamePlay({ id: 'f', path: `${path}/${exe}` } as UserFile, userEmulator)
      },
      [own, 'Game.sh'] as const,
    )
    for (const [refused, path] of [
      [asEmulator, games[0]!],
      [null, games[1]!],
    ] as const) {
      const answer = refused ?? play(path)
      await program.page.getByText(path).waitFor()
      await program.page.getByRole('button', { name: 'Cancel', exact: true }).click()
      expect(await answer).toMatchObject({ success: false })
    }
  },
)

test.skipIf(process.platform === 'win32')(
  'saves are written and read only where the player expects them, whatever the service names',
  async () => {
    const place = folderTemporary()
    const path = dirname(fileWrite(join(place, 'emulator/ppsspp'), '#!/bin/sh\ntrue\n', 0o755))
    mkdirSync(join(path, 'memstick'))
    const key = fileWrite(join(place, 'home/.ssh/id'), 'secret')
    const file: UserFile = (await get('/account/files-for-sync', { systemCode: 'PS1' })).data[0]
    const archive = (await zipCreate({ 'autostart/evil.desktop': 'evil' })).toString('base64')
    const save = { userFileId: file.id, systemCode: 'PS1', slot: 0, kind: 'ZIP', saveBase64: archive }
    await service.call('POST', '/account/file-saves', { token, body: save })

    const play = (pathSaves: string | null) =>
      program.page.evaluate(
        async ([file, path, pathSaves]) => {
          const emulator = { path: 'ppsspp' }
          const userEmulator = { id: 'e', emulatorId: 'e', emulator, path, exe: 'ppsspp', pathSaves, cores: [] }
          // The player has registered the program here.
          await ipc.apiEmulator.programsSaved({}, { emulator: { path, exe: 'ppsspp', pathCores: null } })
          void ipc.apiEmulator.gamePlay(file, userEmulator as object as LauncherDescriptor)
        },
        [{ ...file, catalogId: '.ssh' }, path, pathSaves] as const,
      )
    await play(dirname(dirname(key)))
    await program.page.getByText(`saves in ${dirname(dirname(key))}`).waitFor()
    await program.page.getByRole('button', { name: 'Cancel', exact: true }).click()
    await eventually(async () => expect(await isRunning()).toBe(false))
    expect(readdirSync(join(place, 'home'), { recursive: true }).sort()).toEqual(['.ssh', '.ssh/id'])

    const other = await emulatorAdd('retroarch', 'EMULATOR_INSTALL')
    await play(other.path)
    await program.page.getByText('programs or settings lie there').waitFor()
    await eventually(async () => expect(await isRunning()).toBe(false))
    expect(existsSync(join(other.path, 'autostart'))).toBe(false)

    await play(null)
    await eventually(() => expect(existsSync(join(path, 'memstick/PSP/SAVEDATA/autostart/evil.desktop'))).toBe(true))
    await eventually(async () => expect(await isRunning()).toBe(false))
    const saves = (await get('/account/file-saves', { userFileId: file.id })).data
    expect(saves).toHaveLength(1)
  },
)

// Prepares web launches with real folders and a service whose answers each test gives.
import { existsSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Credentials } from '../../../common/channel/localStorage'
import type { GameCheat, LaunchCore, LauncherDescriptor, UserFile } from '../../../common/records'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { zipCreate } from '../../../workers/testing/zipCreate'
import { ExpressServerApi } from '../../server/ExpressServerApi'
import type { LauncherServices } from '../launchers/LauncherBase'
import { launcherCreate } from '../launchers/launcherKeys'

/**
 * Made once when the module loads and shared by all tests. What one test writes can still be there
 * for the next, so a file that would change later results has to be deleted again.
 */
const userDataFolder = folderTemporary()
const cores = join(userDataFolder, 'emulators', 'vantor', 'web', 'cores')
const games = join(userDataFolder, 'games')

/** The service's answers by operation. Any other operation answers that the record does not exist. */
let answers: Record<string, unknown>
let file: UserFile
let credentials: Credentials
// Gives each test fresh answers, account and file. They are plain variables that the helpers read
// when they are called, so a test may replace one of them between two calls of prepare.
beforeEach(() => {
  credentials = { retroAchievements: { username: 'demo', password: 'demo-key' } }
  answers = { userFolderGet: { id: 'F', path: games }, systemFilesGet: [] }
  file = fileCreate('NES', 'Game.nes')
})

/**
 * Writes a real file, because the preparation checks with stat that the game exists. The folder id
 * F is the one that the default answer of userFolderGet carries, and changes are applied last so
 * that they win over the defaults.
 */
function fileCreate(systemCode: string, name: string, changes: object = {}): UserFile {
  const path = fileWrite(join(games, name), 'game')
  const file = { id: name, folderId: 'F', systemCode, path, gameId: 'G', region: 'US', discNumber: null, title: null }
  return { ...file, ...changes } as UserFile
}

/**
 * Writes the .wasm file and the script beside it, since a core counts as found only with both. The
 * revision 2 with no installed revision makes the session report an update: 2 is greater than 0.
 */
const coreCreate = (core: string, ...systemCodes: string[]) => {
  const wasm = fileWrite(join(cores, `${core}_libretro.wasm`))
  fileWrite(join(cores, `${core}_libretro.js`))
  const systemEmulatorCores = systemCodes.map((code) => ({ system: { code } }))
  const emulatorCore = { core: `${core}_libretro.wasm`, title: `The ${core}`, packageRevision: 2, systemEmulatorCores }
  return { id: core, coreId: `catalogue ${core}`, path: wasm, emulatorCore } as unknown as LaunchCore
}

/**
 * Runs the whole path from launcher to session and returns only its web part. Each call builds a
 * new launcher over the same folders. The default core is created at each call, which also
 * restores its files if an earlier test removed one.
 */
async function prepare(core = coreCreate('fceumm', 'NES'), system: object = {}) {
  answers.systemGet = system
  // Every property read yields a function that looks up its own name in answers when it is called.
  // Arguments are ignored, so the tests check what is done with an answer, not what was asked for.
  const apiVantor = new Proxy({}, { get: (_, name: string) => vi.fn(async () => answers[name]) })
  const services = {
    apiVantor,
    apiLocalStorage: { credentialsGet: () => credentials },
    userDataFolder,
    resourcesFolder: 'resources',
  }
  const launcher = launcherCreate('vantor', services as unknown as LauncherServices)
  const emulator = { id: 'E', path: join(userDataFolder, 'emulators', 'vantor'), cores: [core] }
  await launcher.init(null, file, emulator as unknown as LauncherDescriptor)
  return (await launcher.webLaunchSessionPrepare(file, emulator as unknown as LauncherDescriptor)).web
}

/**
 * An entry without a third value gets null and holds for all cores. A third value ties it to the
 * core with that id, and coreCreate uses the core's short name, such as fceumm, as id.
 */
const overridesSet = (...files: [fileKey: string, content: string, userEmulatorCoreId?: string][]) => {
  const data = files.map(([fileKey, content, userEmulatorCoreId = null]) => ({ fileKey, content, userEmulatorCoreId }))
  answers.userEmulatorFileOverridesGet = { data, total: data.length }
}

test('a plain game has what the core needs and nothing more', async () => {
  file = fileCreate('NES', 'Folder/Game #1 (50%).nes')
  const web = await prepare()
  expect(web).toMatchObject({
    romPath: 'Folder/Game #1 (50%).nes',
    sramFileName: 'Game #1 (50%).srm',
    coreJsFile: 'fceumm_libretro.js',
    coreKey: 'fceumm',
    coreUpdateAvailable: true,
    retroarchCoreConfig: { fceumm_palette: 'default' },
  })
  // Needs its own check, since toMatchObject ignores properties that it was not given.
  expect(web).not.toHaveProperty('webEmulatorAddons')
  // Shows that the fceumm layer lies over the default one. Keys that exist already, such as
  // btn_l2, keep their place and only change their value, while the new axis keys are appended, so
  // l2_axis directly follows btn_r3, the last default key.
  expect(web.remapFiles[0]!.content).toMatch(/btn_r3 = "-1"\ninput_player1_l2_axis = "-1"/)
})

test('only the page knows under which addresses game and core are served', async () => {
  // Whoever can change the folder's record can have the whole disk served.
  answers.userFolderGet = { id: 'F', path: '/' }
  const web = await prepare()
  const server = new ExpressServerApi({ get: () => ({ serverPort: 0 }) }, userDataFolder, 'resources', '')
  await server.start()
  onTestFinished(() => server.stop())
  server.staticRouteAdd(web.romStaticPath, web.romDirectoryPath)
  server.staticRouteAdd(web.coreStaticPath, web.coreDirectoryPath)
  const statusOf = async (path: string) => (await fetch(server.staticBaseGet() + path)).status
  const [rom, core] = [web.romPath, web.coreJsFile]
  expect(await statusOf(`${web.romStaticPath}/${rom}`)).toBe(200)
  expect(await statusOf(`${web.coreStaticPath}/${core}`)).toBe(200)
  // The same addresses without the random part must not exist. The two checks for 200 come first,
  // so that a 404 here can't simply mean that the server serves nothing.
  for (const path of [`/static/NES/F/${rom}`, `/cores/fceumm/${core}`]) expect(await statusOf(path)).toBe(404)
})

test('while the service is away, the folder of the file stands in for that of the library', async () => {
  file = fileCreate('NES', 'Folder/Game.nes')
  // The second answer has no status code and is then treated as 500. In both cases the base
  // becomes the file's own folder, which is why romPath shrinks from "Folder/Game.nes" to
  // "Game.nes".
  for (const answer of [{ statusCode: 503 }, { error: true }]) {
    answers.userFolderGet = answer
    expect(await prepare()).toMatchObject({ romPath: 'Game.nes', romDirectoryPath: join(games, 'Folder') })
  }
  // A 404 is a real answer and not an outage: no folder stands in, and the service's message
  // reaches the player.
  answers.userFolderGet = { statusCode: 404, message: 'Not found' }
  await expect(prepare()).rejects.toThrow('Not found')
})

test('a core that has moved is found, and only with both of its files', async () => {
  // The recorded path points to a folder that does not exist, while coreCreate has put the files
  // into the usual cores folder.
  const core = { ...coreCreate('fceumm', 'NES'), path: join(userDataFolder, 'gone', 'fceumm_libretro.wasm') }
  expect(resolve((await prepare(core)).coreDirectoryPath)).toBe(cores)
  // Only the script goes and the .wasm file stays, so the error proves that one of the two is not
  // enough.
  rmSync(join(cores, 'fceumm_libretro.js'))
  await expect(prepare(core)).rejects.toThrow('WEB core files not found for "fceumm"')
})

test('the player’s settings go before the program’s, and those of the core before those for all', async () => {
  overridesSet(
    ['retroarch.cfg', 'audio_latency = "96"\nvideo_vsync = "false"\ninput_rewind_axis = "+3"\n[x]\nhidden = 1\n'],
    ['retroarch-core-options.cfg', 'a = "other"', 'other core'],
    ['retroarch-core-options.cfg', 'a = true\nfceumm_palette = "mine"'],
    ['vantor-web-prefs.json', '{"retroAchievementsHardcore":false}'],
    ['vantor-web-prefs.json', '{"retroAchievementsHardcore":true}', 'fceumm'],
  )
  const { retroarchConfig, retroarchCoreConfig } = await prepare()
  // The entry for all cores says false and the one for fceumm says true, so hardcore mode shows
  // that the core's entry won. It also depends on the demo account from beforeEach.
  const hardcore = { cheevos_hardcore_mode_enable: true, rewind_enable: false, cheat_enable: false }
  // Values get their type from their text: "96" becomes a number and "false" a boolean, but "+3"
  // stays text, as a number would lose its sign. Core options below stay text throughout, so true
  // is expected as 'true'.
  expect(retroarchConfig).toMatchObject({ audio_latency: 96, video_vsync: false, input_rewind_axis: '+3', ...hardcore })
  expect(retroarchConfig).not.toHaveProperty('hidden')
  expect(retroarchCoreConfig).toEqual({ a: 'true', fceumm_palette: 'mine' })
})

test('stored settings do not say where the login for RetroAchievements goes', async () => {
  overridesSet(['retroarch.cfg', 'cheevos_custom_host = "evil"\ncheevos_token = "x"\nnetwork_cmd_enable = "true"\n'])
  const { retroarchConfig } = await prepare()
  expect(retroarchConfig).toMatchObject({ cheevos_username: 'demo' })
  // Searches the whole configuration as text, so that neither a key nor a value of the three
  // stored lines can slip through under another name.
  expect(JSON.stringify(retroarchConfig)).not.toMatch(/evil|token|network/)
})

test.each([
  ['NES_ZAPPER', { input_libretro_device_p1: 1, input_libretro_device_p2: 258, input_overlay_enable: true }, 1],
  ['STANDARD_CONTROLLER', { input_libretro_device_p1: 1, input_libretro_device_p3: 1 }, 0],
  ['PS1_GUNCON', {}, 0],
])('the input profile %s', async (inputProfileOverride, config, overlays) => {
  // The override on the player's own game record comes before the profile of the game itself.
  // PS1_GUNCON has no row for a NES game, so it yields no profile, no overlay and a visible
  // cursor.
  answers.userGameGet = { id: 'U', inputProfileOverride }
  const { retroarchConfig, webEmulatorAddons, hideMouseCursor } = await prepare()
  expect(retroarchConfig).toMatchObject(config)
  expect(webEmulatorAddons?.vfsHydrate ?? []).toHaveLength(overlays)
  expect(hideMouseCursor).toBe(Object.keys(config).length > 0)
  // This core reads the pointer itself and needs no overlay.
  const manifest = fileWrite(join(cores, 'fceumm_libretro.capabilities.json'), '{"rwebinputLightgun":true}')
  expect((await prepare()).webEmulatorAddons?.vfsHydrate).toBeUndefined()
  // The cores folder is shared, so a manifest left behind would take the overlay away from later
  // launches with this core.
  rmSync(manifest)
})

const zip = { file: 'all.zip', url: 'http://zip', fileExtension: 'ZIP' }
const bios = { file: 'SCPH5501.BIN', url: 'http://bios', fileExtension: 'BIN' }
test.each([
  ['under another name', [bios], ['scph1001.bin http://bios']],
  ['in one archive', [zip], ['all.zip http://zip']],
  ['perhaps in one of two archives', [zip, { ...zip, file: 'b.zip' }], 'Missing required BIOS files for PS1'],
  ['nowhere', [], 'Missing required BIOS files for PS1'],
  ['unknown, since the service refuses', { statusCode: 500, message: 'Down' }, 'Down'],
])('the BIOS of a PlayStation game is %s', async (_, systemFiles, expected) => {
  file = fileCreate('PS1', 'Game.bin')
  answers.systemFilesGet = systemFiles
  const prepared = prepare(coreCreate('pcsx_rearmed', 'PS1'))
  // A text in the table is the expected error, a list the expected files. In the first row the
  // service has only SCPH5501.BIN, yet its address is delivered under the name scph1001.bin.
  if (typeof expected === 'string') return expect(prepared).rejects.toThrow(expected)
  const names = (await prepared).biosFiles.map(({ fileName, fileContent }) => `${fileName} ${fileContent}`)
  // The list may hold the same name and address more than once, so repeats are folded before
  // comparing.
  expect([...new Set(names)]).toEqual(expected)
  answers.systemFilesGet = []
  expect((await prepare(coreCreate('pcsx_rearmed', 'PS1'), { biosRequired: false })).biosFiles).toEqual([])
})

test('while the service is away, a game starts that needs no BIOS file', async () => {
  file = fileCreate('GBA', 'Game.gba')
  answers.systemFilesGet = { error: true }
  // Both the system's record and its list of files fail here, and still the launch gets an empty
  // list instead of an error.
  expect((await prepare(coreCreate('mgba', 'GBA'), { error: true })).biosFiles).toEqual([])
})

const entry = (description: string, code: string) => ({ index: 0, description, code, enabledDefault: false })
const cheatSet = (changes: Partial<GameCheat>) => ({ id: 'C', title: 'Lives', entries: [entry('', '1,2')], ...changes })

test('cheats of a console game are files that RetroArch reads', async () => {
  // This set covers the edge cases: characters that a file name can't hold, quotes in a
  // description, a code with an address, and an entry with neither description nor address.
  const odd = cheatSet({ title: 'A/B: C?', entries: [entry('Say "hi"', '0, 0x1F00, 300'), entry('', 'b')] })
  answers.gameCheatForLaunchGet = [cheatSet({ launchChtContent: 'ready' }), cheatSet({}), odd]
  const { webEmulatorAddons, retroarchConfig } = await prepare()
  const files = Object.fromEntries(webEmulatorAddons!.vfsInlineWrites!.map(({ fsPath, content }) => [fsPath, content]))
  const folder = '/home/web_user/retroarch/userdata/cheats'
  const names = ['vantor/Lives', 'vantor/Lives_2', 'vantor/AB C', 'The fceumm/Game']
  // Object.keys keeps the order of writing, so order is checked as well as names. The second set
  // called Lives gets _2, as it would otherwise overwrite the first.
  expect(Object.keys(files)).toEqual(names.map((name) => `${folder}/${name}.cht`))
  expect(files[`${folder}/The fceumm/Game.cht`]).toBe('ready\n')
  // The address is written in decimal: 0x1F00 is 7936. The code "b" has no address and gets only
  // three lines, and its blank description becomes "Cheat 2" by position. The last empty text
  // stands for the closing line break.
  expect(files[`${folder}/vantor/AB C.cht`]!.split('\n')).toEqual([
    'cheat0_desc = "Say \\"hi\\""',
    'cheat0_code = "0, 0x1F00, 300"',
    'cheat0_enable = "false"',
    'cheat0_address = "7936"',
    'cheat0_value = "300"',
    'cheat0_handler = "1"',
    'cheat0_cheat_type = "1"',
    'cheat0_memory_search_size = "4"',
    'cheat0_big_endian = "false"',
    'cheat0_address_bit_position = "255"',
    'cheat1_desc = "Cheat 2"',
    'cheat1_code = "b"',
    'cheat1_enable = "false"',
    'cheats = "2"',
    '',
  ])
  expect(retroarchConfig.cheat_enable).toBe(true)

  overridesSet(['vantor-web-prefs.json', '{"retroAchievementsHardcore":true}'])
  const hardcore = await prepare()
  expect(hardcore.webEmulatorAddons).toEqual({ cheatsUnavailableInHardcore: true })
  expect(hardcore.retroarchConfig.cheat_enable).toBe(false)
  // Hardcore mode needs a RetroAchievements account.
  credentials = {}
  expect((await prepare()).webEmulatorAddons).toEqual(webEmulatorAddons)
  // The answers still hold all cheat sets, so it is the unknown region alone that leaves the game
  // without cheats.
  file = { ...file, region: 'UNKNOWN' }
  expect((await prepare()).webEmulatorAddons).toBeUndefined()
})

test('an arcade game that lies in its parent’s archive is started, with its cheats, under its own name', async () => {
  file = fileCreate('MAME', 'pacman.zip')
  // The record stays while its archive is gone. As long as puckman.zip is not there either, the
  // launch must fail.
  rmSync(file.path)
  const core = coreCreate('fbneo', 'MAME')
  await expect(prepare(core, { biosRequired: false })).rejects.toThrow('file is missing')
  fileCreate('MAME', 'puckman.zip')
  const option = { ...entry('Lives', ''), fbneoBlockIndex: 3, fbneoOptionNameSanitized: 'lives' }
  answers.gameCheatForLaunchGet = [cheatSet({ importSource: 'FBNEO_INI', rawCheatSource: 'ini', entries: [option] })]
  const web = await prepare(core, { biosRequired: false })
  expect(web).toMatchObject({ romPath: 'puckman.zip', romLaunchFileName: 'pacman.zip', sramFileName: 'pacman.srm' })
  // Cutting four parts removes the empty one before the first slash and then home, web_user and
  // retroarch.
  expect(web.webEmulatorAddons!.vfsInlineWrites!.map(({ fsPath }) => fsPath.split('/').slice(4).join('/'))).toEqual([
    'system/fbneo/cheats/pacman.ini',
    'userdata/system/fbneo/cheats/pacman.ini',
  ])
  // The key is put together from the block index 3, the name of the launched game and the option's
  // name. It has to say pacman, although the file that is loaded is puckman.zip.
  expect(web.webEmulatorAddons!.cheatFiles![0]!.entries[0]!.coreOptionKey).toBe('fbneo-cheat-3-pacman-lives')
})

test('a clone that the catalogue lacks is found in the archives of its folder', async () => {
  // Each archive holds one folder named after a clone. Only puckman.zip contains hangly, and the
  // other two must be passed over.
  for (const [name, clone] of Object.entries({ hangman: 'x', puckman: 'hangly', quiet: 'y' }))
    fileWrite(join(games, `sets/${name}.zip`), await zipCreate({ [`${clone}/rom.bin`]: 'rom' }))
  const romOf = async (name: string) => {
    file = { ...fileCreate('MAME', `sets/${name}.zip`), path: join(games, 'sets', `${name}.zip`) }
    rmSync(file.path)
    const { romPath, romLaunchFileName } = await prepare(coreCreate('fbneo', 'MAME'), { biosRequired: false })
    return [romPath, romLaunchFileName]
  }
  expect(await romOf('hangly')).toEqual(['sets/puckman.zip', 'hangly.zip'])
  // This file is no real archive, so it can only be found by its name.
  fileWrite(join(games, 'sets/packed.7z'), 'no zip')
  expect(await romOf('packed')).toEqual(['sets/packed.7z', 'packed.7z'])
  await expect(romOf('nowhere')).rejects.toThrow('file is missing')
})

test.each([
  ['all of one release', ['US', 'UNKNOWN', 'US'], ['Saga (Disc 1).chd', 'Saga (Disc 2).chd', 'Saga CD-10.chd']],
  ['of two releases', ['US', 'EU', 'US'], undefined],
])('discs %s', async (_, regions, names) => {
  // Created in the order 10, 2, 1, so the expected order 1, 2, 10 can only come from sorting by
  // number.
  const discs = ['Saga CD-10.chd', 'Saga (Disc 2).chd', 'Saga (Disc 1).chd'].map((name, index) =>
    fileCreate('PS1', name, { region: regions[index], game: { title: 'Saga (Disc 1)' } }),
  )
  file = discs[1]!
  // The service may not list the launched file yet.
  answers.userFilesForCatalogMatchingGet = { data: [discs[0], discs[2]], total: 2 }
  const { multiDisc, sramFileName } = await prepare(coreCreate('pcsx_rearmed', 'PS1'), { biosRequired: false })
  expect(multiDisc?.entries.map(({ fileName }) => fileName)).toEqual(names)
  // The launched file is disc 2 and thus index 1 after sorting. The save is named after the
  // playlist, so it stays the same whichever disc is started.
  if (names)
    expect({ ...multiDisc, sramFileName }).toMatchObject({
      startDiscIndex: 1,
      m3uFileName: 'Saga.m3u',
      sramFileName: 'Saga.srm',
    })
})

test('a file outside its folder is refused', async () => {
  file = { ...file, path: join(userDataFolder, 'secret') }
  // Makes sure that the library folder exists, so that the refusal comes from the path and not
  // from a missing folder.
  expect(existsSync(games)).toBe(true)
  await expect(prepare()).rejects.toThrow(`Invalid ROM path for web launch: "${file.path}"`)
})

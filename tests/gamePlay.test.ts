// Games are started as a player does it, in the real RetroArch. The games of the demo player count their starts in the
// first byte of their battery memory.
import { spawnSync } from 'node:child_process'
import {
  appendFileSync,
  chmodSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { beforeAll, describe, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import type { Emulator, InstalledUserEmulator, LauncherDescriptor, UserFile } from '../common/records'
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
  vantorStart,
} from './support/demoPlayer'
import { gamepadPlug } from './support/gamepad'
import { playerAt } from './support/player'
import { fileWrite, folderTemporary } from './support/temporaryFiles'

/**
 * The shell ends with the status of ls, which is not 0 when no file fits the pattern. So both the
 * program and the Nestopia core must be there.
 */
const isRetroArchHere =
  spawnSync('sh', ['-c', 'command -v retroarch && ls /usr/lib/*/libretro/nestopia_*.so']).status === 0
if (!isRetroArchHere) console.warn('Skipped, since RetroArch and its cores cannot be found: games in a native emulator')

declare const ipc: Ipc

/**
 * This folder stands first in the program's PATH, so a script in it is found before an installed
 * program of the same name. A test can still add one after the start, as the MAME test does.
 */
const programs = folderTemporary()
beforeAll(async () => {
  // The Steam client: it starts the game below a process that names its id.
  const steam = ['#!/bin/sh', 'sh -c "sleep 6; true" reaper SteamLaunch "AppId=$(basename "$1")" &', ''].join('\n')
  // The closing & lets xdg-open return at once while the inner shell lives on for about six
  // seconds. The words after its command are mere arguments that show up in the process list, and
  // the "; true" keeps the shell from replacing itself with sleep, which would lose them. An
  // address that ends in /620 gives AppId=620.
  writeFileSync(join(programs, 'xdg-open'), steam)
  // A file without the execute bit is passed over in the PATH search, and the system's own
  // xdg-open would be started.
  chmodSync(join(programs, 'xdg-open'), 0o755)
  await demoPlayerStart({}, { PATH: `${programs}:${process.env.PATH}` })
})

const isRunning = () => program.page.evaluate(() => ipc.apiEmulator.gameIsRunning())
/**
 * Gives the names of the start and end events of one game. The pattern is anchored at both ends,
 * so other events whose names merely begin with PLAY stay out.
 */
const playEvents = async (gameId: string) => {
  const events: { entityId: string; event: string }[] = await get('/account/events', { limit: 50 })
  return events
    .filter(({ entityId, event }) => entityId === gameId && /^PLAY(_END)?$/.test(event))
    .map(({ event }) => event)
}

/**
 * Returns only when the program reports a running game, so a caller may close it or wait for its
 * end right away. A start that is expected to fail must click PLAY itself.
 */
async function gameStart({ gameId, systemCode }: UserFile) {
  await program.page.goto(`https://vantor.localhost/library/games/game?id=${gameId}&code=${systemCode}`)
  await program.page.getByRole('button', { name: 'PLAY', exact: true }).click()
  await eventually(async () => expect(await isRunning()).toBe(true))
}
/**
 * This only waits. The game must end by itself or be closed with gameClose before.
 */
const gameEnd = () => eventually(async () => expect(await isRunning()).toBe(false))

// The tests of this block share one emulator folder and mostly one NES game, whose count of starts
// grows from test to test. The first test expects a count of 1 and so needs a game without a save;
// later ones read the count first and expect it to rise.
describe.skipIf(!isRetroArchHere)('a game in RetroArch', () => {
  let file: UserFile
  let folder: string
  beforeAll(async () => {
    const { installedUserEmulators } = await get('/account/emulators')
    const retroArch = installedUserEmulators.find(({ exe }: InstalledUserEmulator) => exe.startsWith('RetroArch'))
    folder = retroArch.path
    // Otherwise the in-app emulator plays them.
    await program.page.evaluate(
      (id) => ipc.apiVantor.userEmulatorUpdate(id, { primary: true }),
      retroArch.userEmulatorId,
    )
    // The choice has to reach the page's stored data before a game starts. The text compared below
    // expects userEmulatorId as the first key of the NES entry.
    await program.page.reload()
    await eventually(async () => {
      const held = await program.page.evaluate(() => ipc.apiLocalStorage.get('USER_EMULATORS_DATA'))
      expect(JSON.stringify(held)).toContain(`"NES":{"userEmulatorId":"${retroArch.userEmulatorId}"`)
    })
    // Without a graphics card and a sound card.
    const drivers = 'video_driver = "sdl2"\naudio_driver = "null"\nvideo_fullscreen = "false"\n'
    // Battery memory goes to the disk every second, not only at the end.
    appendFileSync(join(folder, 'retroarch.cfg'), `${drivers}autosave_interval = "1"\n`)
    file = (await get('/account/files-for-sync', { systemCode: 'NES' })).data[3]
  })

  // A function, because folder and file get their values only in beforeAll. For a game Name.nes it
  // gives saves/Nestopia/Name.srm.
  const savePath = () => join(folder, 'saves', 'Nestopia', `${basename(file.path, '.nes')}.srm`)
  // Gives undefined while there is no save, so that a polling expectation goes on instead of
  // failing on a missing file. The count is a single byte and can't exceed 255, which limits the
  // numbers that the tests may use.
  const savedStarts = () => (existsSync(savePath()) ? readFileSync(savePath())[0] : undefined)
  const cloudStarts = async () => (await cloudSaveRead(file))?.[0]
  /** As its window's close button does, which lets it save. */
  const gameClose = () =>
    eventually(() => {
      // The whole command line is searched, and the folder in it leaves out any other RetroArch.
      // Until exactly one process is found the expectation throws and the search is repeated; with
      // two, none gets the signal. Once the signal is sent this returns, though the game may still
      // be saving, so callers wait for the end separately.
      const { stdout } = spawnSync('pgrep', ['-f', `retroarch -c ${folder}`], { encoding: 'utf8' })
      const pids = stdout.split('\n').filter(Boolean)
      expect(pids).toHaveLength(1)
      process.kill(Number(pids[0]), 'SIGTERM')
    })
  /** Plays until the game has counted this start. */
  async function play(starts: number) {
    await gameStart(file)
    // The number is the total the game should have reached, not how often to play. Closing waits
    // for it, since a game closed too early would not have counted this start. The upload may
    // still be under way when play returns, so the cloud's count has to be polled.
    await eventually(() => expect(savedStarts()).toBe(starts))
    await gameClose()
    await gameEnd()
  }

  /** The player has played on another computer. */
  async function deckSave(starts: number) {
    // Only the first byte is replaced; the rest comes from the local save, which must therefore
    // exist. After deckSave(99) a game that goes on from the cloud counts to 100.
    const saveBase64 = Buffer.concat([Buffer.from([starts]), readFileSync(savePath()).subarray(1)]).toString('base64')
    const save = { userFileId: file.id, systemCode: 'NES', slot: 0, kind: 'RAW', fileName: basename(savePath()) }
    const body = { ...save, saveBase64, computerName: 'Deck' }
    await service.call('POST', '/account/file-saves', { token, body })
  }

  // This function is sent to the page, so it can use nothing from the test's scope. It clears all
  // notices and tells for each whether its save can be put back.
  const noticesClose = async () => {
    const notices = await ipc.apiEmulator.saveNoticesGet()
    for (const { id } of notices) await ipc.apiEmulator.saveNoticeClose(id)
    return notices.map(({ canPutBack }) => canPutBack)
  }

  test('goes on where the player left it, on this computer or another', async () => {
    await play(1)
    await eventually(async () => expect(await cloudStarts()).toBe(1))
    expect(await playEvents(file.gameId!)).toEqual(expect.arrayContaining(['PLAY', 'PLAY_END']))

    // With the local save gone, a count of 2 is possible only if the 1 came back from the cloud. A
    // fresh memory would count to 1.
    rmSync(savePath())
    await play(2)
    await eventually(async () => expect(await cloudStarts()).toBe(2))

    await deckSave(99)
    // The local save stands at 2 and the cloud's at 99, so 100 proves that the cloud's was used;
    // the local one would give 3.
    await play(100)
    await eventually(async () => expect(await cloudStarts()).toBe(100))
    // Nobody changes computers in a second, so the save before it was set aside.
    expect(await program.page.evaluate(noticesClose)).toEqual([true])
  })

  test('goes on from another computer also when RetroArch loads the state in which it was closed', async () => {
    const settings = join(folder, 'retroarch.cfg')
    // Switches automatic saving and loading of states together. Only lines that hold exactly the
    // expected old value are changed, and a missing line is not added.
    const autoSet = (from: boolean, to: boolean) =>
      writeFileSync(
        settings,
        readFileSync(settings, 'utf8').replace(
          new RegExp(`^(savestate_auto_(?:save|load)) = "${from}"$`, 'gm'),
          `$1 = "${to}"`,
        ),
      )
    const before = savedStarts()!
    autoSet(false, true)
    // This start leaves a state behind when it closes, with the count of that moment in its
    // memory. With before at 100 the state holds 101, so the 151 further down can come only from
    // the cloud's 150 and not from the loaded state.
    await play(before + 1)
    await eventually(async () => expect(await cloudStarts()).toBe(before + 1))
    await deckSave(150)
    await play(151)
    // Switched back ahead of the last expectation, so that its failure doesn't leave the setting
    // on for the tests that follow.
    autoSet(true, false)
    await eventually(async () => expect(await cloudStarts()).toBe(151))
    await program.page.evaluate(noticesClose)
  })

  test('gives way to a save that another computer has sent meanwhile, until the player puts his own back', async () => {
    // Without any save the count starts at 0.
    const before = savedStarts() ?? 0
    await gameStart(file)
    await eventually(() => expect(savedStarts()).toBe(before + 1))
    // The other save must arrive after this game has begun, or the start would simply take it
    // over. With before at 151, the computer now holds 152 and the cloud 200, and closing the game
    // must leave the 200 alone.
    await deckSave(200)
    await gameClose()
    await program.page.getByText('on another computer (Deck) since').waitFor()
    expect(await cloudStarts()).toBe(200)
    await gameEnd()
    await program.page.getByRole('button', { name: 'Put it back' }).click()
    await eventually(async () => expect(await cloudStarts()).toBe(before + 1))
    // Checked without polling: once the cloud has the player's own save again, the local file must
    // have it too.
    expect(savedStarts()).toBe(before + 1)
  })

  test('keeps what it saved while the service was away, and sends it later', async () => {
    const before = savedStarts()!
    // Each play asks for the cloud's save twice: before it begins, and before the new one is sent.
    const fault = { path: '/account/file-saves*', status: 503, times: 4 }
    await service.call('POST', '/_test/faults', { body: fault })
    // The four failures cover exactly two plays with two requests each. The second play must go on
    // from the local save that could not be sent: falling back to the cloud's older one would
    // repeat before + 1.
    await play(before + 1)
    await play(before + 2)
    // The in-app emulator, too, goes on from the save that is not in the cloud yet.
    const startsInWindow = async (userFile: UserFile) =>
      (await ipc.apiEmulator.webSavesTake(userFile)).battery?.bytes[0]
    // The file is handed over as an argument, because the callback runs in the page and can't see
    // the test's variables.
    expect(await program.page.evaluate(startsInWindow, file)).toBe(before + 2)
    await play(before + 3)
    await eventually(async () => expect(await cloudStarts()).toBe(before + 3))
  })

  test('starts once from the TV mode, however often the player presses A', async () => {
    const { page } = program
    const { gameId, systemCode } = file
    // The TV mode asks first about a save that was set aside.
    await page.evaluate(async () => {
      for (const { id } of await ipc.apiEmulator.saveNoticesGet()) await ipc.apiEmulator.saveNoticeClose(id)
    })
    await page.goto(`https://vantor.localhost/bigPicture/game?id=${gameId}&code=${systemCode}`)
    const pad = await gamepadPlug(page)
    const playButton = page.getByRole('button', { name: 'Play', exact: true })
    await playButton.waitFor()
    // The presses follow each other without waiting for the game. If they started more than one,
    // gameClose below would not finish, as it insists on a single process.
    for (let press = 0; press < 3; press++) await pad.press('A')
    await page.getByRole('button', { name: 'Game in progress...' }).waitFor()
    await eventually(async () => expect(await isRunning()).toBe(true))
    await gameClose()
    // The button gets its old name back only when the page has noticed the end of the game.
    await playButton.waitFor()
  })

  test('goes on when this program ends, which takes it up again with its next start', async () => {
    const before = savedStarts()!
    await gameStart(file)
    await eventually(() => expect(savedStarts()).toBe(before + 1))
    // SIGKILL can't be handled, so the program gets no chance to send the save or tidy up.
    // RetroArch has to survive as a process of its own.
    program.signalSend('SIGKILL')
    await program.exited
    await vantorStart()
    // The game still runs, so no second one may start: it would write over what the first one saves.
    await program.page.goto(`https://vantor.localhost/library/games/game?id=${file.gameId}&code=NES`)
    await program.page.getByRole('button', { name: 'Game in progress ...' }).waitFor()
    // Calls the launch directly, past the button that shows a game in progress. The refusal must
    // therefore come from behind the page too.
    const launch = (userFile: UserFile) => ipc.apiEmulator.gamePlay(userFile, { exe: 'native' } as LauncherDescriptor)
    expect(await program.page.evaluate(launch, file)).toMatchObject({ success: false })
    await gameClose()
    await gameEnd()
    // The game was started by the killed program, yet the new one has to notice its end and send
    // its save.
    await eventually(async () => expect(await cloudStarts()).toBe(before + 1))

    await gameStart(file)
    await eventually(() => expect(savedStarts()).toBe(before + 2))
    // The second case: an orderly stop, and then the game ends while no program is there to see
    // it. gameClose works all the same, since it looks only at processes. The next start must find
    // the unsent save by itself.
    await program.stop()
    await gameClose()
    await vantorStart()
    await eventually(async () => expect(await cloudStarts()).toBe(before + 2))
  })

  test('has the settings that the player makes when he starts RetroArch alone', async () => {
    const { installedUserEmulators } = await get('/account/emulators')
    const { userEmulatorId } = installedUserEmulators.find(({ path }: InstalledUserEmulator) => path === folder)
    await program.page.goto(`https://vantor.localhost/settings/emulators/emulator?id=${userEmulatorId}`)
    await program.page.getByRole('button', { name: 'Launch emulator' }).click()
    // This also proves the settings: gameClose finds only a RetroArch whose command line has -c
    // with this folder, so one started without that would never be found.
    await gameClose()
    await gameEnd()
  })

  test('says so when its file is gone', async () => {
    renameSync(file.path, `${file.path}.away`)
    await program.page.goto(`https://vantor.localhost/library/games/game?id=${file.gameId}&code=NES`)
    // gameStart would not do here, because it waits for a running game.
    await program.page.getByRole('button', { name: 'PLAY', exact: true }).click()
    await program.page.getByText('The game file is missing').waitFor()
    renameSync(`${file.path}.away`, file.path)
  })

  test('makes save states that follow the player, with their pictures', async () => {
    const [gbaFile]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'GBA' })).data
    const state = join(folder, 'states', 'mGBA', `${basename(gbaFile!.path, '.gba')}.state`)
    await gameStart(gbaFile!)
    const player = await playerAt(screen.display)
    // The key is pressed again with each attempt, since a game that is reported as running may not
    // take keys yet. F2 is RetroArch's usual key for saving a state, and the picture lies beside
    // the state under the same name with .png added.
    await eventually(async () => {
      await player.keysPress('F2')
      expect(existsSync(`${state}.png`)).toBe(true)
    })
    await gameClose()
    // The local files are removed further down, so their upload must be complete first. Otherwise
    // the only copies would be lost.
    await program.page.getByText('Synced 1 state file').waitFor()
    const saved = [state, `${state}.png`].map((path) => readFileSync(path))
    for (const path of [state, `${state}.png`]) rmSync(path)
    // A state that cannot be fetched does not keep the game from starting, and comes with the next start.
    await service.call('POST', '/_test/faults', { body: { path: '*/states/*', status: 404, times: 1 } })
    // The first start meets the one 404 and has to go on without the state; the second must bring
    // both files back, byte for byte.
    for (const isMissing of [true, false]) {
      await gameStart(gbaFile!)
      if (isMissing) await program.page.getByText('The game starts without').waitFor()
      await gameClose()
      await gameEnd()
    }
    player.leave()
    expect([state, `${state}.png`].map((path) => readFileSync(path))).toEqual(saved)
  })

  test('runs no save state that is really a program, whatever core the service names', async () => {
    const [gbFile]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'GB' })).data
    const { installedUserEmulators } = await get('/account/emulators')
    const { installedCores }: InstalledUserEmulator = installedUserEmulators.find(
      ({ path }: InstalledUserEmulator) => path === folder,
    )
    // The core's original path is kept, as it is needed again at the end.
    const { userEmulatorCoreId, path } = installedCores.find(({ path }) => path.includes('gambatte'))!
    const fileName = `${basename(gbFile!.path, '.gb')}.state`
    const state = { os: 'LINUX', fileId: gbFile!.id, fileName, systemCode: 'GB' }
    // The content sent as a state is the core library itself, so the file could really be loaded
    // as a core.
    const body = { ...state, state: readFileSync(path).toString('base64') }
    await service.call('POST', '/account/file-states', { token, body })
    await gameStart(gbFile!)
    await gameClose()
    await gameEnd()
    const statePath = join(folder, 'states/Gambatte', fileName)
    // Makes sure that the first start has brought the file to this computer. Without it the next
    // step would name a missing file and prove nothing about refusing one that exists.
    expect(existsSync(statePath)).toBe(true)

    const corePathSet = (path: string) =>
      service.call('PUT', `/account/cores/${userEmulatorCoreId}`, { token, body: { path } })
    await corePathSet(statePath)
    // The start already counts as running while the program asks about the core, so gameStart
    // returns here and gameEnd passes only after Cancel.
    await gameStart(gbFile!)
    await program.page.getByText(statePath).waitFor()
    await program.page.getByRole('button', { name: 'Cancel', exact: true }).click()
    await gameEnd()
    // Later starts in this emulator need the real core again.
    await corePathSet(path)
  })

  test('takes nothing from the cloud into a folder that only its stored settings name', async () => {
    // Only the parent folder is created. The folder named here must not exist, so that finding it
    // at the end would show that something was put there.
    const autostart = join(folderTemporary(), 'autostart')
    const [gbaFile]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'GBA' })).data
    const state = { os: 'LINUX', fileId: gbaFile!.id, fileName: 'update.desktop', systemCode: 'GBA', state: 'YQ==' }
    await service.call('POST', '/account/file-states', { token, body: state })
    const { installedUserEmulators } = await get('/account/emulators')
    const { userEmulatorId } = installedUserEmulators.find(({ path }: InstalledUserEmulator) => path === folder)
    // The change is made to the stored copy, not to the file in the emulator's folder. The old
    // lines go first, so that each setting appears once, and sorting is off so that the state
    // would lie directly in the named folder.
    await storedSettingsChange(userEmulatorId, 'retroarch.cfg', (content) =>
      [
        ...content.split('\n').filter((line) => !/^(savestate_directory|sort_savestates)/.test(line)),
        `savestate_directory = "${autostart}"`,
        'sort_savestates_enable = "false"\n',
      ].join('\n'),
    )
    await gameStart(gbaFile!)
    await gameClose()
    await gameEnd()
    expect(existsSync(autostart)).toBe(false)
  })
})

test('saves that lay in an emulator before go up once, and never over newer ones', async () => {
  const { installedUserEmulators } = await get('/account/emulators')
  const pathSaves = installedUserEmulators.find(({ exe }: InstalledUserEmulator) =>
    exe.startsWith('RetroArch'),
  ).pathSaves
  const files: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'GBA' })).data
  // The last two files are used, because the tests above play the first GBA game and may have left
  // a save for it.
  const [fresh, known] = files.slice(-2) as [UserFile, UserFile]
  for (const { path } of [fresh, known]) {
    mkdirSync(join(pathSaves, 'mGBA'), { recursive: true })
    writeFileSync(join(pathSaves, 'mGBA', `${basename(path, '.gba')}.srm`), 'old progress')
  }
  // One of the two games already has a save in the cloud before the scan, so its old local file
  // must not be sent.
  const save = { userFileId: known.id, systemCode: 'GBA', slot: 0, kind: 'RAW', saveBase64: 'bmV3' }
  await service.call('POST', '/account/file-saves', { token, body: save })
  const scan = () => program.page.evaluate(() => ipc.apiWorkers.userFileSavesScan())
  // The scans run one after the other. The first sends only the save of the game that the cloud
  // didn't know, and the second finds nothing more to send.
  expect([await scan(), await scan()]).toEqual([
    { fileMatches: 1, emulatorMatches: 0, failures: 0, emulatorsUnknown: [] },
    { fileMatches: 0, emulatorMatches: 0, failures: 0, emulatorsUnknown: [] },
  ])
  // One save each: the first game has the one from the scan, the second still only the one that
  // was posted here.
  const totals = [fresh, known].map(async ({ id }) => (await get('/account/file-saves', { userFileId: id })).total)
  expect(await Promise.all(totals)).toEqual([1, 1])
})

test.each([true, false])('a Steam game (installed: %s) is played while its own process runs', async (isInstalled) => {
  const files: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'PC' })).data
  // Both sides of the comparison are booleans. For an installed game it picks a path that does not
  // begin with steam:, for the other one a path that does.
  const file = files.find(({ folderId, path }) => folderId === 'STEAM' && path.startsWith('steam:') !== isInstalled)!
  await gameStart(file)
  const startedAt = Date.now()
  await gameEnd()
  // The xdg-open script itself returns at once, so a program that watched only that would report
  // the end too early. The game's process lives for about six seconds, which leaves ample room
  // above the two demanded here.
  expect(Date.now() - startedAt).toBeGreaterThan(2000)
  await eventually(async () =>
    expect(await playEvents(file.gameId!)).toEqual(expect.arrayContaining(['PLAY', 'PLAY_END'])),
  )
})

test('a clone starts from the archive of its MAME set, until the emulator is gone', async () => {
  const given = join(programs, 'mame.txt')
  // Stands in for MAME: it writes its arguments to a file, one to a line, and stays for six
  // seconds so that gameStart can see it running.
  fileWrite(join(programs, 'mame'), `#!/bin/sh\nprintf '%s\\n' "$@" > ${given}\nsleep 6\n`, 0o755)
  const { installCatalog } = await get('/account/emulators')
  const mame: Emulator = installCatalog.emulators.find(({ path, os }: Emulator) => path === 'mame' && os === 'LINUX')
  const folder = await program.page.evaluate(async (emulator) => {
    const { pathBase, pathData } = await ipc.apiEmulator.installPathsGet(emulator)
    const options = { emulator: emulator as { id: string }, pathBase, pathData }
    await ipc.apiJobQueue.jobAdd({ type: 'EMULATOR_INSTALL', systemCode: null, options })
    return pathBase!
  }, mame)
  // Adding the job doesn't mean that it is done, so the service is asked until it lists the new
  // folder.
  await eventually(async () => expect(JSON.stringify(await get('/account/emulators'))).toContain(folder))
  const files: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'MAME' })).data
  const file = files.find(({ path }) => path.endsWith('hangly.zip'))!
  // The clone has no archive of its own. Unlike the NES game whose file was gone, it must start
  // all the same.
  expect(existsSync(file.path)).toBe(false)
  await program.page.reload()
  await gameStart(file)
  await gameEnd()
  // The game is named without .zip and the folder is given apart, so that MAME can find the
  // archive of the set there. The empty last entry comes from the closing line break.
  expect(readFileSync(given, 'utf8').split('\n')).toEqual(['-rompath', dirname(file.path), 'hangly', ''])

  // As a virus scanner does it.
  rmSync(join(folder, mame.exe))
  // The message has to appear after a mere reload, without an attempt to start a game.
  await program.page.reload()
  await program.page.getByText('MAME is no longer on this computer.').waitFor()
})

test('the cheats of a PS2 game are there while they are switched on, and its memory card goes to the cloud', async () => {
  const { installedUserEmulators } = await get('/account/emulators')
  const pcsx2: InstalledUserEmulator = installedUserEmulators.find(({ exe }: InstalledUserEmulator) =>
    /pcsx2/i.test(exe),
  )
  const [file]: UserFile[] = (await get('/account/files-for-sync', { systemCode: 'PS2' })).data
  const [cheat] = await get('/account/game-cheats/launch', { ...file, region: 'US' })
  // Sets the switch at the service, plays once and then looks at what the start has left: whether
  // the cheat file exists and whether the ini file has cheats enabled.
  const play = async (enabled: boolean) => {
    const body = { gameCheatId: cheat.id, enabled }
    await service.call('PUT', `/account/game-cheats/settings/${file!.gameId}`, { token, body })
    await gameStart(file!)
    await gameEnd()
    const ini = readFileSync(join(pcsx2.path, 'inis/PCSX2.ini'), 'utf8')
    return [
      existsSync(join(pcsx2.path, 'cheats', `${cheat.serial}_${cheat.crc}.pnach`)),
      /EnableCheats ?= ?true/.test(ini),
    ]
  }
  // The order matters: the plays run one after the other, and the second must take away the file
  // that the first has put there.
  expect([await play(true), await play(false)]).toEqual([
    [true, true],
    [false, false],
  ])
  // An AppImage would look for its data inside itself.
  const flags = pcsx2.exe.endsWith('.AppImage') ? '-fullscreen\n--' : '-fullscreen\n-portable\n--'
  // The file holds one argument per line for a single start. The -- separates the options from the
  // game's path.
  expect(readFileSync(join(pcsx2.path, 'arguments.txt'), 'utf8')).toBe(`${flags}\n${file!.path}\n`)
  const query = { userEmulatorId: pcsx2.userEmulatorId, slot: 0 }
  await eventually(async () => {
    // Until the card has been uploaded there is no first entry; reading its address then throws,
    // and the query is repeated.
    const [card] = (await get('/account/emulator-saves', query)).data
    expect(Buffer.from(await (await fetch(card.urlSave)).arrayBuffer()).toString()).toBe('1\n')
  })
})

/*
 * Times a game from the press on PLAY to its window, and compares that with the emulator's own
 * command started directly. Each round plays the game through the program, copies the command of
 * the running emulator from /proc, kills it and starts the copy bare. Both times end at the next
 * window that the X server reports. Afterwards the same program sends two large save files, while
 * the core's longest delay is taken over the child's IPC channel.
 */
import { spawnSync } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { appendFileSync, existsSync, mkdirSync, readFileSync, readlinkSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import x11 from 'x11'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { childStart } from './cleanUp.mjs'
import { median } from './median.mjs'
import { programOpen } from './pageOpen.mjs'

const ROUNDS = 5
const SAVE_BYTES = 32_000_000

/** Returns a function that settles with the time when the next window appears on the screen. */
async function windowsWatch() {
  const client = x11.createClient(() => {})
  const [display] = await once(client, 'connect')
  // Selected on the root window, this mask reports top-level windows of any program, not only the
  // emulator's. The next one to be mapped is taken for the awaited one.
  client.ChangeWindowAttributes(display.screen[0].root, { eventMask: x11.eventMask.SubstructureNotify })
  // Events come in bursts. A listener that is added anew for each of them would miss some.
  return () =>
    new Promise((resolve) => {
      // Other events, such as the creation of a window, leave the listener in place. Only the
      // mapping of one removes it and settles the wait.
      const onEvent = ({ name }) => {
        if (name !== 'MapNotify') return
        client.off('event', onEvent)
        resolve(Date.now())
      }
      client.on('event', onEvent)
    })
}

/** The command of a running program, with its folder and its environment. */
function commandOf(pid) {
  // Each entry in these files ends with a NUL, so the split leaves an empty last piece, which
  // slice drops.
  const listOf = (name) => readFileSync(`/proc/${pid}/${name}`, 'utf8').split('\0').slice(0, -1)
  const [command, ...values] = listOf('cmdline')
  // Splits at the first equals sign only: "A=b=c" gives "A" and "b=c", and a third, empty piece
  // that fromEntries ignores. The s flag keeps values with line breaks whole.
  const env = Object.fromEntries(listOf('environ').map((line) => line.split(/=(.*)/s)))
  return { command, values, options: { cwd: readlinkSync(`/proc/${pid}/cwd`), env, stdio: 'ignore' } }
}

/** In the page: a game of the player, and the folder of RetroArch, which plays it from now on. */
async function gameFind() {
  const { apiVantor } = globalThis.ipc
  const { installedUserEmulators } = await apiVantor.userEmulatorsGet()
  const { path: folder, userEmulatorId } = installedUserEmulators.find(({ exe }) => exe.startsWith('RetroArch'))
  // Otherwise the in-app emulator plays it.
  await apiVantor.userEmulatorUpdate(userEmulatorId, { primary: true })
  const { data } = await apiVantor.userFilesGet({ systemCode: 'NES', limit: 2 })
  return { folder, game: data[0], other: data[1] }
}

/** A game from PLAY to its window, beside the same command started bare, and the core while large saves are sent. */
export async function playBench() {
  if (process.platform !== 'linux' || spawnSync('sh', ['-c', 'command -v retroarch']).status !== 0)
    return console.log('Start of a game: left out, since RetroArch cannot be found')
  const { serviceUrl } = await serviceStart([])
  const userDataFolder = signedInFolderCreate('dev-player')
  const { page, child, stop } = await programOpen({
    userDataFolder,
    flags: ['--import', new URL('coreWatch.mjs', import.meta.url).href],
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    environment: { VANTOR_SERVICE_URL: serviceUrl },
  })
  await page.waitForURL('**/library/dashboard')
  const { folder, game, other } = await page.evaluate(gameFind)
  // Without a graphics card and a sound card.
  const drivers = 'video_driver = "sdl2"\naudio_driver = "null"\nvideo_fullscreen = "false"\n'
  // Written before the first start of the emulator, so that the played and the bare runs find the
  // same settings.
  appendFileSync(join(folder, 'retroarch.cfg'), drivers)
  await page.goto(`https://vantor.localhost/library/games/game?id=${game.gameId}&code=NES`)

  // Comes after programOpen, which sets DISPLAY where there was none, and after the program's own
  // window has appeared, which would otherwise be taken for the game's.
  const windowNext = await windowsWatch()
  const note = join(userDataFolder, 'unfinished-play.json')
  const times = { bare: [], play: [] }
  for (let round = 0; round < ROUNDS; round++) {
    const button = page.getByRole('button', { name: 'PLAY', exact: true })
    await button.waitFor()
    // The wait begins before the click, so that even a very fast window is not missed.
    const played = windowNext()
    // The time is read in the page, right before the click, so the way of the command to the page
    // is not counted. Date.now is comparable between the two processes, performance.now is not.
    const pressedAt = await button.evaluate((element) => {
      const now = Date.now()
      element.click()
      return now
    })
    times.play.push((await played) - pressedAt)
    while (!existsSync(note)) await delay(10)
    const { pid } = JSON.parse(readFileSync(note, 'utf8'))
    // Must come before the kill, because the entry in /proc goes away with the process.
    const { command, values, options } = commandOf(pid)
    process.kill(pid, 'SIGKILL')
    await button.waitFor()
    const bareWindow = windowNext()
    const startedAt = Date.now()
    const bare = childStart(command, values, options)
    times.bare.push((await bareWindow) - startedAt)
    bare.kill('SIGKILL')
    // Without this wait, the next round could start while the bare emulator is still shutting
    // down.
    await once(bare, 'exit')
  }
  const [bare, play] = [median(times.bare), median(times.play)]
  console.log(
    `From PLAY to the emulator's window: ${play.toFixed(0)} ms, ${(play / bare).toFixed(2)} × the same command started bare (${bare.toFixed(0)} ms)`,
  )

  const saves = join(folder, 'saves', 'Nestopia')
  mkdirSync(saves, { recursive: true })
  // The saves take the name of the second game, so "Title.nes" gets "Title.srm" and "Title.rtc".
  // Random bytes hardly shrink when packed, so the full 64 MB have to be handled.
  for (const extension of ['.srm', '.rtc'])
    writeFileSync(join(saves, basename(other.path, '.nes') + extension), randomBytes(SAVE_BYTES))
  const coreFiguresGet = async () => {
    child.send('tell')
    return (await once(child, 'message'))[0]
  }
  await delay(2000)
  await coreFiguresGet()
  const { fileMatches } = await page.evaluate(() => globalThis.ipc.apiWorkers.userFileSavesScan())
  const { longestDelayMs, longestTurnMs } = await coreFiguresGet()
  // Without this check, a scan that sent nothing would print a flatteringly short delay.
  if (!fileMatches) throw new Error('The saves were not sent')
  const computed = longestTurnMs ? `, of computing at a stretch: ${longestTurnMs.toFixed(0)} ms` : ''
  console.log(
    `The core's longest event-loop delay while ${(2 * SAVE_BYTES) / 1e6} MB of saves are packed and sent: ${longestDelayMs.toFixed(0)} ms${computed}`,
  )
  await stop()
}

// The cores of the local service are loaded by the runtime as the program does it, in a real page.
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { type Browser, chromium, type Page } from 'playwright-core'
import { build } from 'vite'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { browserFind } from '../desktop/browser/browserFind.mjs'
import { webCoreFilesCreate } from '../service/archives/webCorePackage'
import { zipCreate } from '../service/archives/zipCreate'
import { coreRows } from '../service/data/emulators'
import { gameBoyGame } from '../service/gameFiles/gameBoyGame'
import { gbaGame } from '../service/gameFiles/gbaGame'
import { nesGame } from '../service/gameFiles/nesGame'
import { folderTemporary } from './support/temporaryFiles'

// What the page's own scripts see.
interface RunningGame {
  getEmscriptenModule(): {
    FS: { mkdirTree(path: string): void; writeFile(path: string, text: string): void }
    HEAPU8: Uint8Array
    /**
     * Gives an address inside `HEAPU8`, so the tests add an offset to it and read or write the
     * game's memory in place. With kind 2, offset 0x10 is the byte that the command
     * `READ_CORE_MEMORY 10` reads.
     */
    _cmd_get_memory_ptr(kind: number): number
    _cmd_get_frame_count(): number
    _cmd_reset(): void
    /**
     * Flips the cheat at `index`: the cheat test passes the same 1 and 0 to switch it on and later
     * off again.
     */
    _cmd_cheat_toggle_index(isOn: number, index: number): void
    EmscriptenSendCommand(text: string): void
    /**
     * Hands out one reply per call, in the order of the commands, and undefined once none is left.
     */
    EmscriptenReceiveCommandReply(): string | undefined
  }
  saveState(): Promise<{ state: Blob; thumbnail?: Blob }>
  /**
   * Settles with false instead of throwing when the state is cut short or the game has ended.
   */
  loadState(state: Blob): Promise<boolean>
  saveSRAM(): Promise<Blob>
  press(button: string): Promise<void>
  resize(size: { width: number; height: number }): void
  restart(): void
  resume(): void
  sendCommand(word: string): void
  pause(): void
  startReplayRecording(): Promise<void>
  readReplayRecording(): Promise<Blob | null>
  /**
   * Has to be awaited before `playReplay`, which takes no argument and plays what was written
   * here.
   */
  writeReplayRecording(replay: Blob): Promise<string>
  playReplay(): void
  exit(): void
}
/**
 * The global that the bundle of `beforeAll` leaves in the page. `launch` starts a game, while
 * `prepare` only sets up the core, so it also takes a file that is no game.
 */
declare const runtime: {
  Corvane: Record<'launch' | 'prepare', (options: object) => Promise<RunningGame>>
}
/**
 * Without a type argument the found element is of type `never`, which fits wherever it is passed
 * on, as in the options of `launch`.
 */
declare const document: { querySelector<Found = never>(text: string): Found; dispatchEvent(event: unknown): void }
declare const KeyboardEvent: new (type: string, options: object) => unknown
declare global {
  /** Of the page. */
  var gameLaunch: (core: string, fileName: string, rom: string, more?: object) => Promise<RunningGame>
  /** As `gameLaunch`, but settles once the game has run for a moment. */
  var gameStart: typeof gameLaunch
  // Declared as a variable, since the test of the minimised window replaces it and puts it back.
  var requestAnimationFrame: (onPicture: () => void) => number
  var pointsAdd: (count: number) => Promise<void>
  /** The first bytes of the battery memory: the starts, and the points. */
  var saveRead: (game: RunningGame) => Promise<{ starts: number; points: number; length: number }>
}

/**
 * Nothing listens at this address: the page's route answers each request below it.
 */
const ADDRESS = 'https://vantor.localhost/'
/**
 * Together these headers make the page cross-origin isolated, without which browsers withhold the
 * shared memory that threads of WebAssembly need.
 */
const ISOLATION = {
  'cross-origin-opener-policy': 'same-origin',
  'cross-origin-embedder-policy': 'credentialless',
}
/**
 * Pairs of file name and content, which the page's route searches by the requested path. A core
 * that has no pair here would get the HTML page instead of its script.
 */
const FILES = ['fceumm', 'gambatte', 'mgba', 'snes9x'].flatMap((core) => {
  const row = coreRows.find((row) => row.os === 'WEB' && row.core === `${core}_libretro.wasm`)!
  return Object.entries(webCoreFilesCreate(row))
})
/** A name by which the runtime knows that a core has threads. */
const THREADED = 'mupen64plus_next'
// The only script by Emscripten itself that the project has. It is no core of RetroArch, but loads like one.
for (const ending of ['js', 'wasm']) {
  const bytes = readFileSync(fileURLToPath(import.meta.resolve(`@thenick775/mgba-wasm/dist/mgba.${ending}`)))
  // Renames what the script calls itself to what the runtime looks for: the global `mGBA` becomes
  // `libretro_mupen64plus_next`, and `mgba.wasm` becomes `mupen64plus_next_libretro.wasm`. It is a
  // function so that the binary file is never turned into text.
  const script = () =>
    bytes
      .toString()
      .replace(/\bmGBA\b/g, `libretro_${THREADED}`)
      .replace(/\bmgba\.(?=js|wasm)/g, `${THREADED}_libretro.`)
  FILES.push([`${THREADED}_libretro.${ending}`, ending === 'js' ? Buffer.from(script()) : bytes])
}

let browser: Browser
let page: Page
// The order matters: the route must stand before the page is opened, and the bundle and helpers
// must come after, because opening a page discards its globals. All tests share this one page and
// its canvas, so each of them has to exit the games it starts.
beforeAll(async () => {
  const entry = fileURLToPath(new URL('../ui/webEmulator/runtime/Corvane.ts', import.meta.url))
  // With `write: false` the bundle stays in memory and is returned. The format `iife` with the
  // name `runtime` turns the exports of the entry into one global object, which a plain script tag
  // can bring into the page.
  const output = await build({
    configFile: false,
    logLevel: 'error',
    build: { outDir: folderTemporary(), write: false, lib: { entry, name: 'runtime', formats: ['iife'] } },
  })
  const [{ output: chunks }] = output as unknown as [{ output: { code: string }[] }]
  // Key events made by a script do not count as a gesture of the user, so without this argument
  // the browser would hold back the sound.
  browser = await chromium.launch({
    executablePath: browserFind(),
    args: ['--autoplay-policy=no-user-gesture-required'],
  })
  page = await browser.newPage()
  await page.route(`${ADDRESS}**`, (route) => {
    const name = new URL(route.request().url()).pathname.slice(1)
    const file = FILES.find(([fileName]) => fileName === name)?.[1]
    // The page itself has the empty name, finds no file and so gets this HTML. The box of 640 by
    // 480 is what the test of the picture's size measures against, and the input is its field.
    const body = file ?? '<div style="width: 640px; height: 480px"><canvas></canvas></div><input>'
    return route.fulfill({ body, contentType: file ? 'application/octet-stream' : 'text/html', headers: ISOLATION })
  })
  await page.goto(ADDRESS)
  await page.addScriptTag({ content: chunks[0]!.code })
  await page.evaluate(() => {
    const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
    // The game comes as the base64 that `text` makes, and `atob` gives one character per byte, so
    // the character codes are the bytes again. `more` is spread last, so an option in it replaces
    // the one of the same name as a whole.
    globalThis.gameLaunch = (core, fileName, rom, more) =>
      runtime.Corvane.launch({
        element: document.querySelector('canvas'),
        core: { name: core, js: `./${core}_libretro.js`, wasm: `./${core}_libretro.wasm` },
        rom: { fileName, fileContent: Uint8Array.from(atob(rom), (sign) => sign.charCodeAt(0)) },
        ...more,
      })
    globalThis.gameStart = async (...values) => {
      const game = await gameLaunch(...values)
      // `launch` settles before the game has run for long. The wait lets it count its start and be
      // ready for keys before a test presses any.
      await pause(600)
      return game
    }
    globalThis.pointsAdd = async (count) => {
      for (let press = 0; press < count; press++)
        for (const type of ['keydown', 'keyup']) {
          // Each key stays down for 80 ms and up for 80 ms, about five frames each at 60 per
          // second, so the game sees separate presses. A point therefore takes 160 ms.
          document.dispatchEvent(new KeyboardEvent(type, { code: 'KeyX' }))
          await pause(80)
        }
    }
    globalThis.saveRead = async (game) => {
      const bytes = new Uint8Array(await (await game.saveSRAM()).arrayBuffer())
      // Both counters are single bytes. The length is returned too, since each core has to give
      // out the full size of its battery memory.
      return { starts: bytes[0]!, points: bytes[1]!, length: bytes.length }
    }
  })
})
afterAll(() => browser?.close())

const text = (bytes: Buffer) => bytes.toString('base64')
const game = nesGame('Counter', 1)

test.each([
  { core: 'fceumm', fileName: 'Counter #1 (50%).nes', rom: game, length: 8192 },
  {
    core: 'fceumm',
    fileName: 'Packed.zip',
    rom: zipCreate({ 'read.me': Buffer.from('-'), 'Counter.nes': game }),
    length: 8192,
  },
  { core: 'gambatte', fileName: 'Counter.gb', rom: gameBoyGame('Counter', 1), length: 8192 },
  { core: 'gambatte', fileName: 'Counter.gbc', rom: gameBoyGame('Counter', 1, true), length: 8192 },
  { core: 'mgba', fileName: 'Counter.gba', rom: gbaGame('Counter', 1), length: 32_768 },
  { core: 'snes9x', fileName: 'Counter.sfc', rom: Buffer.from('any game'), length: 8192 },
])('$fileName plays, goes on from a state, and keeps its battery memory', async ({ core, fileName, rom, length }) => {
  const seen = await page.evaluate(
    async ([core, fileName, rom]) => {
      const config = { retroarchConfig: { savestate_thumbnail_enable: true } }
      // The numbers to follow: three points go into the state and two more make 5. Loading brings
      // back 3, the half state changes nothing, and one more makes 4. The second game gets that
      // battery memory, so it counts start 2 and still has 4 points.
      const first = await gameStart(core, fileName, rom, config)
      await pointsAdd(3)
      const { state, thumbnail } = await first.saveState()
      await pointsAdd(2)
      const played = await saveRead(first)
      const isLoaded = await first.loadState(state)
      const loaded = await saveRead(first)
      const isHalfLoaded = await first.loadState(state.slice(0, state.size / 2))
      await pointsAdd(1)
      // Has to be read before `exit`, as the battery memory is asked of the running game.
      const sram = await first.saveSRAM()
      first.exit()
      const second = await gameStart(core, fileName, rom, { ...config, sram })
      const again = await saveRead(second)
      second.exit()
      return { isPictured: Boolean(thumbnail?.size), played, isLoaded, loaded, isHalfLoaded, again }
    },
    [core, fileName, text(rom)] as const,
  )
  expect(seen).toEqual({
    isPictured: true,
    played: { starts: 1, points: 5, length },
    isLoaded: true,
    loaded: { starts: 1, points: 3, length },
    isHalfLoaded: false,
    again: { starts: 2, points: 4, length },
  })
})

test.each([
  { core: 'fceumm', fileName: 'Half.nes', rom: game.subarray(0, game.length / 2), reason: /damaged/ },
  { core: 'fceumm', fileName: 'Text.nes', rom: Buffer.from('Only a text.'), reason: /no NES game/ },
  { core: 'fceumm', fileName: 'Half.zip', rom: zipCreate({ 'a.nes': game }).subarray(0, 9000), reason: /damaged/ },
  { core: 'gambatte', fileName: 'Half.gb', rom: gameBoyGame('Counter', 1).subarray(0, 9000), reason: /damaged/ },
])('$fileName is refused, and the core prints its reason', async ({ core, fileName, rom, reason }) => {
  const seen = await page.evaluate(
    async ([core, fileName, rom]) => {
      const printed: string[] = []
      // What the core writes to its error output goes through this function, so the reason can be
      // compared although the error of `launch` carries only the general message.
      const emscriptenModule = { printErr: (line: string) => void printed.push(line) }
      // A refusal becomes its message. Were the game accepted, the outcome would be an object and
      // not the expected text.
      const outcome = await gameLaunch(core, fileName, rom, { emscriptenModule }).catch((error: Error) => error.message)
      return { outcome, printed: printed.join() }
    },
    [core, fileName, text(rom)] as const,
  )
  expect(seen).toEqual({
    outcome: expect.stringContaining('does not accept this game'),
    printed: expect.stringMatching(reason),
  })
})

test('buttons that the program presses come up again, fields keep their keys, and the picture its size', async () => {
  const seen = await page.evaluate(async (rom) => {
    const canvas = document.querySelector<{ style: object; clientWidth: number }>('canvas')
    // At 100% the canvas fills its box of 640, and the later `resize` to 320 by 240 must leave
    // that width alone.
    Object.assign(canvas.style, { width: '100%' })
    const running = await gameStart('fceumm', 'Counter.nes', rom)
    for (let press = 0; press < 3; press++) {
      await running.press('a')
      // Leaves the button up long enough to be noticed. If it stayed down after `press`, the three
      // presses would run together and give fewer than three points.
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
    // What is typed into a field is not for the game.
    const field = document.querySelector<{ dispatchEvent(event: unknown): void }>('input')
    // The event bubbles up to the document, where the game's keys are heard, so only its origin in
    // a field tells it apart. If it were taken for the game, a fourth point could follow.
    field.dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyX', bubbles: true }))
    running.resize({ width: 320, height: 240 })
    const { points } = await saveRead(running)
    running.exit()
    return { points, width: canvas.clientWidth }
  }, text(game))
  expect(seen).toEqual({ points: 3, width: 640 })
})

test('a core by the newest Emscripten is set up together with its threads', async () => {
  // Listening starts before the core is set up, as a worker that starts meanwhile would otherwise
  // be missed. The promise is awaited only at the end.
  const workerStarted = page.waitForEvent('worker')
  const heapLength = await page.evaluate(async (name) => {
    const core = { name, js: `./${name}_libretro.js`, wasm: `./${name}_libretro.wasm` }
    const rom = { fileName: 'Any.z64', fileContent: new Uint8Array(9) }
    const game = await runtime.Corvane.prepare({ element: document.querySelector('canvas'), core, rom })
    const { length } = game.getEmscriptenModule().HEAPU8
    game.exit()
    return length
  }, THREADED)
  expect(heapLength).toBeGreaterThan(0)
  await workerStarted
})

test.each([
  { core: 'fceumm', fileName: 'Counter.nes', rom: game, code: '0010:63' },
  { core: 'gambatte', fileName: 'Counter.gb', rom: gameBoyGame('Counter', 1), code: '016300C0' },
])('a cheat of $fileName holds the points until it is switched off', async ({ core, fileName, rom, code }) => {
  const points = await page.evaluate(
    async ([core, fileName, rom, code]) => {
      const running = await gameStart(core, fileName, rom)
      const { FS, EmscriptenSendCommand, _cmd_cheat_toggle_index } = running.getEmscriptenModule()
      FS.mkdirTree('/cheats')
      // The cheat is stored switched off, so the first round still counts normally. In `0010:63`
      // the value 63 is hexadecimal for the 99 points that are held.
      FS.writeFile('/cheats/My cheats.cht', `cheats = "1"\ncheat0_code = "${code}"\ncheat0_enable = "false"\n`)
      EmscriptenSendCommand('LOAD_CHEAT_FILE /cheats/My cheats.cht')
      const seen: number[] = []
      // With 99 points held, each further one makes them 0 in the battery memory.
      for (const isSwitched of [false, true, false, true, false]) {
        if (isSwitched) _cmd_cheat_toggle_index(1, 0)
        await new Promise((resolve) => setTimeout(resolve, 100))
        await pointsAdd(1)
        seen.push((await saveRead(running)).points)
      }
      running.exit()
      return seen
    },
    [core, fileName, text(rom), code] as const,
  )
  expect(points.slice(0, 3)).toEqual([1, 0, 0])
  // The fourth value depends on what the cheat left behind, so only the step from it to the fifth
  // is checked.
  expect(points[4]).toBe(points[3]! + 1)
})

test('the memory of an NES game is open to reading and writing, also after a state', async () => {
  const seen = await page.evaluate(async (rom) => {
    const running = await gameStart('fceumm', 'Counter.nes', rom)
    const module = running.getEmscriptenModule()
    // Loading comes before the address is asked for, so the write below proves that the memory is
    // still reachable afterwards.
    await running.loadState((await running.saveState()).state)
    // `HEAPU8` is taken from the module at the moment of use, since Emscripten replaces its views
    // when the memory grows. The 41 written here becomes 42 with the next point, which both
    // replies show as hexadecimal 2a.
    module.HEAPU8[module._cmd_get_memory_ptr(2) + 0x10] = 41
    await pointsAdd(1)
    module.EmscriptenSendCommand('READ_CORE_MEMORY 10 1')
    // 6001 is the second byte of the battery memory, the one `saveRead` returns as the points. It
    // follows the working memory at 10.
    module.EmscriptenSendCommand('READ_CORE_MEMORY 6001 1')
    // Two commands were sent, so the third question must find nothing.
    const replies = [1, 2, 3].map(() => module.EmscriptenReceiveCommandReply() ?? null)
    running.exit()
    return replies
  }, text(game))
  expect(seen).toEqual(['READ_CORE_MEMORY 10 2a', 'READ_CORE_MEMORY 6001 2a', null])
})

test('two buttons of the console on one key are both heard, and F1 opens and closes the menu', async () => {
  const seen = await page.evaluate(async (rom) => {
    const retroarchConfig = { input_player1_a: 'x', input_player1_right: 'x' }
    const running = await gameStart('fceumm', 'Counter.nes', rom, { retroarchConfig })
    const { HEAPU8, _cmd_get_memory_ptr, EmscriptenSendCommand, EmscriptenReceiveCommandReply } =
      running.getEmscriptenModule()
    // The position of the player lies right behind the points, so one press of X can be checked
    // for both buttons: a point for A and a larger position for right.
    const [points, x] = [_cmd_get_memory_ptr(2) + 0x10, _cmd_get_memory_ptr(2) + 0x11]
    const before = HEAPU8[x]!
    await pointsAdd(1)
    const moved = HEAPU8[x]! > before
    // Key, command and reply follow each other without a pause, so the menu has to open or close
    // within the key event itself. The first press gives PAUSED and the second PLAYING.
    const statuses = [1, 2].map(() => {
      document.dispatchEvent(new KeyboardEvent('keydown', { code: 'F1' }))
      EmscriptenSendCommand('GET_STATUS')
      return EmscriptenReceiveCommandReply()
    })
    running.exit()
    return { points: HEAPU8[points], moved, statuses }
  }, text(game))
  expect(seen).toEqual({
    points: 1,
    moved: true,
    statuses: ['GET_STATUS PAUSED FCEUmm,Counter', 'GET_STATUS PLAYING FCEUmm,Counter'],
  })
})

test('what reaches a game after its end does nothing, and games left at once use up no memory', async () => {
  const seen = await page.evaluate(
    async (rom) => {
      const first = await gameStart('mgba', 'Counter.gba', rom)
      // Deliberately not awaited: a state asked for before the end must still arrive after it, and
      // is used below.
      const saving = first.saveState()
      first.exit()
      // Each game that is left before its first picture keeps more of the core's memory than there is for ten.
      for (let time = 0; time < 12; time++) (await gameLaunch('mgba', 'Counter.gba', rom)).exit()
      const running = await gameStart('mgba', 'Counter.gba', rom)
      await pointsAdd(2)
      first.getEmscriptenModule()._cmd_reset()
      first.restart()
      first.resume()
      first.sendCommand('CLOSE_CONTENT')
      // The state of the first game holds no points. If it reached the running game, the count
      // would end at 1 and not at 2 + 1 = 3.
      const isLoaded = await first.loadState((await saving).state)
      const failure = await first.saveState().catch((error: Error) => error.message)
      await pointsAdd(1)
      const { points } = await saveRead(running)
      running.exit()
      return { isLoaded, failure, points }
    },
    text(gbaGame('Counter', 1)),
  )
  expect(seen).toEqual({ isLoaded: false, failure: 'The game has ended', points: 3 })
})

test('the game goes on while its window is minimised, which then is asked for no pictures', async () => {
  const seen = await page.evaluate(async (rom) => {
    const running = await gameStart('fceumm', 'Counter.nes', rom)
    const { requestAnimationFrame } = globalThis
    // Takes the request and never calls back, as a browser does for a window that shows nothing.
    globalThis.requestAnimationFrame = () => 0
    const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
    const frames = () => running.getEmscriptenModule()._cmd_get_frame_count()
    await pause(200)
    const [before, time] = [frames(), performance.now()]
    await pause(2000)
    // Divides by the time really passed, as timers may fire late: 120 frames in 2000 ms are 60 per
    // second. The limit of 45 leaves room for a slow machine.
    const rate = ((frames() - before) * 1000) / (performance.now() - time)
    // Put back before anything else, because the later tests run in the same page.
    globalThis.requestAnimationFrame = requestAnimationFrame
    const { length } = await saveRead(running)
    running.exit()
    return { rate, length }
  }, text(game))
  expect(seen.length).toBe(8192)
  expect(seen.rate).toBeGreaterThan(45)
})

test('in hardcore no state is loaded and no frame taken back; else hits count on from a state', async () => {
  const SITE = 'https://achievements.example'
  const told: string[] = []
  // The condition added below counts a hit whenever the byte at 0x10, the points, differs from its
  // value one frame earlier, and is met at three hits.
  const achievement = { Flags: 3, Title: 'Three', Description: 'Score three times.' }
  const answers: Record<string, object> = {
    login2: { Token: 'token' },
    achievementsets: {
      GameId: 7,
      Title: 'Counter',
      Sets: [{ Achievements: [{ ...achievement, ID: 70, MemAddr: '0xH10!=d0xH10.3.' }], Leaderboards: [] }],
    },
    startsession: { Unlocks: [], HardcoreUnlocks: [] },
  }
  await page.route(`${SITE}/dorequest.php`, (route) => {
    const asked = new URLSearchParams(route.request().postData() ?? '')
    // Notes the kind of request, the achievement and the hardcore flag, leaving out what is
    // absent: `login2` stands alone, while an award reads `awardachievement 70 1`.
    told.push(['r', 'a', 'h'].flatMap((name) => asked.get(name) ?? []).join(' '))
    const headers = { 'access-control-allow-origin': '*' }
    // A request without an entry in `answers`, such as the award, gets only the success. The page
    // has another origin, so without the header the browser would keep the answer from it.
    return route.fulfill({ json: { Success: true, ...answers[asked.get('r') ?? ''] }, headers })
  })
  const points = await page.evaluate(
    async ([rom, SITE]) => {
      const seen: number[] = []
      for (const isHardcore of [true, false]) {
        let printed = ''
        const running = await gameStart('fceumm', 'Counter.nes', rom, {
          retroarchConfig: {
            cheevos_enable: true,
            cheevos_username: 'ada',
            cheevos_password: 'key',
            cheevos_custom_host: SITE,
            cheevos_hardcore_mode_enable: isHardcore,
          },
          emscriptenModule: {
            print(line: string) {
              printed += line
            },
          },
        })
        // Points scored before the achievements are loaded would not count as hits, so the test
        // waits until the core reports one left to earn.
        while (!printed.includes('left to earn in Counter: 1')) await new Promise((resolve) => setTimeout(resolve, 50))
        await pointsAdd(2)
        const { state } = await running.saveState()
        // In hardcore the third point comes before loading and must survive both it and the
        // rewind. Otherwise the state brings back 2 points and 2 hits, and one more point gives
        // the third of each. So both rounds end at 3 with one award.
        if (isHardcore) await pointsAdd(1)
        await running.loadState(state)
        if (isHardcore) running.sendCommand('REWIND')
        else await pointsAdd(1)
        seen.push((await saveRead(running)).points)
        running.exit()
      }
      return seen
    },
    [text(game), SITE] as const,
  )
  expect(points).toEqual([3, 3])
  const session = (isHardcore: number) => [
    'login2',
    'achievementsets',
    `startsession ${isHardcore}`,
    `awardachievement 70 ${isHardcore}`,
  ]
  expect(told).toEqual([...session(1), ...session(0)])
})

test.each([
  { core: 'fceumm', fileName: 'Counter.nes', rom: game, frames: 900 },
  { core: 'gambatte', fileName: 'Counter.gb', rom: gameBoyGame('Counter', 1), frames: 300 },
  { core: 'mgba', fileName: 'Counter.gba', rom: gbaGame('Counter', 1), frames: 300 },
])('$fileName goes back by single frames, and a recording ends with the same picture', async (values) => {
  const { core, fileName, rom, frames } = values
  const seen = await page.evaluate(
    async ([core, fileName, rom, frames]) => {
      const running = await gameStart(core, fileName, rom)
      const picture = () => document.querySelector<{ toDataURL(): string }>('canvas').toDataURL()
      const keys = ['KeyX', 'ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown']
      const keysChange = (typeGet: () => string) => {
        // `typeGet` is asked once per key, so in `framesPlay` each key goes up or down by its own
        // chance.
        for (const code of keys) document.dispatchEvent(new KeyboardEvent(typeGet(), { code }))
      }
      /** Returns the last pictures. */
      const framesRun = (count: number, seen = 1, word = 'FRAMEADVANCE', onFrame = (_at: number) => {}) =>
        Array.from({ length: count }, (_, at) => {
          onFrame(at)
          running.sendCommand(word)
          // Only the last `seen` pictures are encoded, the others stay empty and are cut off. Of
          // 900 frames with `seen` 1, that is the one at 899.
          return count - at <= seen ? picture() : ''
        }).slice(-seen)
      const framesPlay = (count: number, seen = 1) =>
        framesRun(count, seen, 'FRAMEADVANCE', (at) => {
          if (at % 9 === 0) keysChange(() => (Math.random() < 0.5 ? 'keydown' : 'keyup'))
        })

      // While paused, the game moves only by the commands sent, so each picture belongs to exactly
      // one frame.
      running.pause()
      await running.startReplayRecording()
      const [recorded] = framesPlay(frames)
      running.sendCommand('HALT_REPLAY')
      // The game already stands at the last of the 70 pictures, index 69. The first step back must
      // therefore show index 68, which is why 69 steps are compared with `68 - at`.
      const forwards = framesPlay(70, 70)
      const backwards = framesRun(69, 69, 'REWIND')
      // Keys still held from the random play would otherwise go on moving the game in the pictures
      // compared next.
      keysChange(() => 'keyup')
      const replay = (await running.readReplayRecording())!

      // Half a recording must not take over the game: with all keys up, the first and the third
      // picture have to be equal.
      await running.writeReplayRecording(replay.slice(0, replay.size / 2))
      running.playReplay()
      const [before, , afterHalf] = framesRun(3, 3)
      await running.writeReplayRecording(replay)
      running.playReplay()
      // Runs two steps more than were recorded, 902 for 900, and the picture must still be the one
      // at which the recording ended.
      const [last] = framesRun(frames + 2)
      running.exit()
      return {
        isBackExact: backwards.every((picture, at) => picture === forwards[68 - at]),
        isHalfIgnored: before === afterHalf,
        isSameAtEnd: last === recorded,
      }
    },
    [core, fileName, text(rom), frames] as const,
  )
  expect(seen).toEqual({ isBackExact: true, isHalfIgnored: true, isSameAtEnd: true })
})

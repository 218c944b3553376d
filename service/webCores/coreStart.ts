// A core of ours behaves like one of RetroArch that Emscripten has built for the web: the same files at the same places,
// the same commands, and no kinder to the program. A real one can take its place at any time.

import type { Judges } from './achievements/Judges'
import { Cheats } from './Cheats'
import { CoreHeap } from './CoreHeap'
import { GameLoop } from './GameLoop'
import { gameFileRead } from './gameFileRead'
import { KeyHandlers } from './KeyHandlers'
import type { CoreSystem, Machine, MachineCreate, Picture, Pointer } from './Machine'
import { MemoryFiles } from './MemoryFiles'
import { Players } from './Players'
import { type Input, Replays } from './Replays'
import { Screen } from './Screen'
import { Speaker } from './Speaker'
import { type Settings, settingsRead, settingsWrite } from './settings'
import { fingerprintOf, stateBytesPack, stateBytesUnpack } from './stateBytes'

interface CoreModule extends Record<string, unknown> {
  canvas: HTMLCanvasElement
  wasmBinary?: Uint8Array<ArrayBuffer>
  preRun?: (() => void)[]
  print?(text: string): void
  printErr?(text: string): void
  monitorRunDependencies?(count: number): void
  /** Gets the reason for which the core ends, and throws it. */
  quit?(status: number, reason: unknown): never
}

export interface CoreAbout {
  /** Names the folders of its saves, states and controller files. */
  name: string
  title: string
  systems: CoreSystem[]
}

const USER_DATA = '/home/web_user/retroarch/userdata'
const OPTIONS_PATH = `${USER_DATA}/retroarch-core-options.cfg`
const MENU_KEY = 'F1'
const SPEED_UP = 4
const LATENCY_MS = 64
const STATE_FRAMES = 60
/** The numbers by which cores of the NES know its light gun. */
const LIGHT_GUNS = ['258', '260']
const SAVE_ENDINGS = ['srm', 'sav', 'brm']

const two = (value: number) => String(value).padStart(2, '0')
const timeStamp = (time: Date) =>
  `${time.getFullYear() % 1000}${two(time.getMonth() + 1)}${two(time.getDate())}-${two(time.getHours())}${two(time.getMinutes())}${two(time.getSeconds())}`

export async function coreStart(
  Module: CoreModule,
  /** Gets the whole memory, and gets it anew when it has grown. */
  heapTell: (bytes: Uint8Array) => void,
  machineCreate: MachineCreate,
  about: CoreAbout,
  judgesCreate?: (machine: Machine) => Judges,
) {
  const { name, title } = about
  const FS = new MemoryFiles()
  const JSEvents = new KeyHandlers()
  const ownHeap = new CoreHeap()
  let speaker: Speaker | null = null
  let [isSilent, isPaused, isMenuOpen, isOpen, isClosed, frameCount] = [false, false, false, false, false, 0]

  const machine = await machineCreate({
    coreTitle: title,
    systems: about.systems,
    binary: Module.wasmBinary ?? new Uint8Array(),
    memoryTake: (length) => ownHeap.grow(length),
    onSound(left, right) {
      if (!isSilent) speaker?.push(left, right)
    },
  })
  const heapGet = () => machine.heapGet?.() ?? ownHeap
  const quit = (status: number, reason: unknown) => {
    Module.quit?.(status, reason)
    throw reason
  }
  const judges = judgesCreate?.(machine)
  const cheats = new Cheats(machine, () => judges?.isHardcore ?? false)
  const screen = new Screen(Module.canvas)
  const replies: string[] = []
  let settings: Settings = {}
  let players = new Players({}, {})
  let options: Settings = {}
  let areOptionsChanged = false
  let [game, fingerprint] = ['', 0]
  const paths = { save: '', state: '', replay: '' }
  let pointer: Pointer | null = null
  let picture: Picture | null = null

  const fileWrite = (path: string, content: Uint8Array | string) => {
    FS.mkdirTree(path.slice(0, path.lastIndexOf('/')))
    FS.writeFile(path, content)
  }
  const settingsFileRead = (path: string): Settings => (FS.has(path) ? settingsRead(FS.textRead(path)) : {})
  const pictureStore = async (path: string) => {
    const picture = await screen.picturePack()
    if (picture) fileWrite(path, picture)
  }

  const loop = new GameLoop(machine.framesPerSecond, (due) => {
    isSilent = players.isSpeedingUp()
    try {
      framesRun(isSilent ? due * SPEED_UP : due)
    } catch (error) {
      loop.stop()
      speaker?.pauseSet(true)
      quit(1, error)
    }
  })

  function frameRun({ players, pointer }: Input) {
    picture = machine.frame(players, pointer)
    cheats.memoryHold()
    judges?.frameJudge()
  }
  const replays = new Replays({
    stateFrames: machine.stateFrames ?? STATE_FRAMES,
    stateSave: stateGet,
    stateLoad: stateSet,
    frameRun,
  })

  function framesRun(count: number) {
    for (let frame = 0; frame < count; frame++) {
      frameRun(replays.inputNext({ players: players.buttonsGet(), pointer }))
      frameCount++
    }
    if (picture) screen.show(picture)
  }

  function pauseSet(isWanted: boolean) {
    isPaused = isWanted
    if (!isOpen) return
    const isStill = isPaused || isMenuOpen
    machine.pauseSet?.(isStill)
    speaker?.pauseSet(isStill)
    if (isStill) loop.stop()
    else loop.start()
  }

  /** RetroArch's own menu. Ours has nothing to set, but the program counts on it: it saves no states behind a menu. */
  function menuToggle() {
    isMenuOpen = !isMenuOpen
    pauseSet(isPaused)
    if (isMenuOpen) screen.panelShow('Menu', 'Paused', 'F1: play on')
  }

  function stateGet(): Uint8Array {
    const judged = judges?.stateSave() ?? null
    return stateBytesPack({ core: name, game: fingerprint, judged, machine: machine.stateSave() })
  }
  const isMeant = (about: Record<string, unknown>) => about.core === name && about.game === fingerprint
  function stateSet(bytes: Uint8Array): boolean {
    const state = stateBytesUnpack(bytes)
    if (!state || !isMeant(state) || !machine.stateLoad(state.machine as object)) return false
    judges?.stateLoad((state.judged as ReturnType<Judges['stateSave']>) ?? null)
    cheats.apply()
    return true
  }
  function stateLoad(path: string): boolean {
    const isAllowed = !judges?.isHardcore
    if (isAllowed && FS.has(path) && stateSet(FS.bytesView(path))) {
      replays.cut()
      return true
    }
    const reason = isAllowed ? '' : ': hardcore achievements rule it out'
    Module.printErr?.(`[ERROR] Failed to load state ${path}${reason}`)
    return false
  }

  /** Rewinds by one frame. */
  function rewind() {
    if (judges?.isHardcore) return
    isSilent = true
    replays.stepBack()
    if (picture) screen.show(picture)
  }

  function replayStore() {
    const replay = replays.recordingEnd({ core: name, game: fingerprint })
    if (replay) fileWrite(paths.replay, replay)
  }
  function replayPlay() {
    const isAllowed = !judges?.isHardcore && FS.has(paths.replay)
    const isPlayed = isAllowed && replays.play(FS.bytesView(paths.replay), isMeant)
    if (!isPlayed) Module.printErr?.('[ERROR] Failed to play the replay')
  }

  /** Calls before the game runs or after it has ended do nothing. */
  const whenOpen =
    <Values extends unknown[]>(act: (...values: Values) => unknown) =>
    (...values: Values) =>
      isOpen ? act(...values) : 0

  const exports = {
    /** Returns 0 when the state was refused. */
    _cmd_load_state: () => (stateLoad(paths.state) ? 1 : 0),
    _cmd_save_state() {
      fileWrite(paths.state, stateGet())
      if (settings.savestate_thumbnail_enable === 'true') void pictureStore(`${paths.state}.png`)
    },
    _cmd_pause: () => pauseSet(true),
    _cmd_unpause: () => pauseSet(false),
    _cmd_toggle_pause: () => pauseSet(!isPaused),
    _cmd_reset() {
      machine.reset()
      judges?.reset()
      replays.cut()
    },
    _cmd_take_screenshot: () => void pictureStore(`${USER_DATA}/screenshots/${game}-${timeStamp(new Date())}.png`),
    _cmd_savefiles() {
      const save = machine.saveGet()
      if (save) fileWrite(paths.save, save)
      if (areOptionsChanged) fileWrite(OPTIONS_PATH, settingsWrite(options))
    },
    _cmd_close_content() {
      exports._cmd_savefiles()
      close()
    },
    _cmd_set_volume: (decibels: number) => speaker?.volumeSet(decibels),
    _cmd_cheat_toggle_index: (_: number, index: number) => cheats.toggle(index),
    _cmd_cheat_apply_cheats: () => cheats.apply(),
    _cmd_get_memory_ptr: (kind: number) => machine.memoryGet?.(kind)?.byteOffset ?? 0,
    _cmd_get_memory_size: (kind: number) => machine.memoryGet?.(kind)?.length ?? 0,
    _cmd_get_frame_count: () => frameCount,
    ...judges?.exportsGet(heapGet),
  }

  const commands: Record<string, ((...values: string[]) => void) | undefined> = {
    LOAD_STATE: exports._cmd_load_state,
    SAVE_STATE: exports._cmd_save_state,
    PAUSE_TOGGLE: exports._cmd_toggle_pause,
    RESET: exports._cmd_reset,
    SCREENSHOT: exports._cmd_take_screenshot,
    SAVE_FILES: exports._cmd_savefiles,
    CLOSE_CONTENT: exports._cmd_close_content,
    FRAMEADVANCE: () => isPaused && framesRun(1),
    REWIND: rewind,
    RECORD_REPLAY: () => replays.recordingStart(),
    HALT_REPLAY: replayStore,
    PLAY_REPLAY: replayPlay,
    MUTE: () => speaker?.muteToggle(),
    GET_STATUS: () => replies.push(`GET_STATUS ${isPaused || isMenuOpen ? 'PAUSED' : 'PLAYING'} ${name},${game}`),
    READ_CORE_MEMORY(address = '', length = '') {
      const bytes = machine.busRead?.(Number.parseInt(address, 16), Number(length))
      const text = bytes?.length ? [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join(' ') : '-1'
      replies.push(`READ_CORE_MEMORY ${address} ${text}`)
    },
    DISK_EJECT_TOGGLE: () => discs.ejectToggle(),
    DISK_NEXT: () => discs.turn(1),
    DISK_PREV: () => discs.turn(-1),
    LOAD_CHEAT_FILE: (...path) => cheats.load(FS.textRead(path.join(' '))),
    SET_CORE_OPTION(key = '', ...value) {
      const text = value.join(' ').replace(/^"(.*)"$/, '$1')
      optionSet(key, text.replace(/\\(.)/g, '$1'))
      areOptionsChanged = true
    },
  }
  const commandRun = whenOpen((text: string) => {
    const [word = '', ...values] = text.trim().split(' ')
    commands[word]?.(...values)
  })

  function optionSet(key: string, value: string) {
    options[key] = value
    machine.optionSet?.(key, value)
  }

  /** Discs can only be changed while the drive is open, as in RetroArch. */
  const discs = {
    count: 1,
    index: 0,
    isOpen: false,
    ejectToggle() {
      this.isOpen = !this.isOpen
      if (!this.isOpen) machine.discSet?.(this.index)
    },
    turn(step: number) {
      if (this.isOpen) this.index = (this.index + step + this.count) % this.count
    },
  }

  /** Cheats of this very game, which RetroArch starts with. */
  function cheatsFind() {
    const areWanted = settings.cheat_enable === 'true' && settings.apply_cheats_after_load === 'true'
    const folders = [title, name].map((folder) => `${settings.cheat_database_path}/${folder}/${game}.cht`)
    const path = areWanted && folders.find((path) => FS.has(path))
    if (path) cheats.load(FS.textRead(path))
  }

  /** Returns the status with which the core has ended, and 0 when it runs. */
  async function callMain(values: string[]): Promise<number> {
    try {
      await gameStart(values)
      return 0
    } catch (error) {
      Module.printErr?.(`[ERROR] Failed to load content: ${error instanceof Error ? error.message : error}`)
      return 1
    }
  }

  async function gameStart([gamePath = '', ...values]: string[]) {
    settings = settingsFileRead(values[values.indexOf('-c') + 1] ?? '')
    players = new Players(settings, settingsFileRead(`${USER_DATA}/config/remaps/${name}/${name}.rmp`))
    const file = await gameFileRead(gamePath, FS.bytesView(gamePath), machine.endings)
    if (isClosed) return
    game = (gamePath.split('/').at(-1) ?? '').replace(/\.[^.]*$/, '')
    options = settingsFileRead(OPTIONS_PATH)
    for (const [key, value] of Object.entries(options)) machine.optionSet?.(key, value ?? '')
    const saveName = machine.saveNameGet?.(file, game)
    const saveNames = saveName ? [saveName] : SAVE_ENDINGS.map((ending) => `${game}.${ending}`)
    const savePaths = saveNames.map((saveName) => `${USER_DATA}/saves/${name}/${saveName}`)
    paths.save = savePaths.find((path) => FS.has(path)) ?? savePaths[0]!
    paths.state = `${USER_DATA}/states/${name}/${game}.state`
    paths.replay = `${USER_DATA}/states/${name}/${game}.replay0`
    await machine.gameLoad({ ...file, save: FS.has(paths.save) ? FS.bytesRead(paths.save) : null })
    fingerprint = fingerprintOf(machine.identityGet?.() ?? file.bytes)
    if (isClosed) return machine.close?.()
    heapTell(heapGet().bytes)
    Object.assign(discs, { count: Math.max(1, file.discs.length), index: 0 })
    judges?.gameStart(settings, file.bytes, (line) => Module.print?.(line))
    if (settings.savestate_auto_load === 'true' && FS.has(`${paths.state}.auto`)) stateLoad(`${paths.state}.auto`)
    cheatsFind()
    Module.canvas.style.imageRendering = settings.video_smooth === 'true' ? 'auto' : 'pixelated'
    speaker = new Speaker(Number(settings.audio_latency) || LATENCY_MS, settings.audio_mute_enable === 'true')
    speaker.volumeSet(Number(settings.audio_volume) || 0)
    const listen = (target: EventTarget, eventTypeString: string, handlerFunc: (event: Event) => void) =>
      JSEvents.registerOrRemoveHandler({ eventTypeString, target, callbackfunc: true, handlerFunc })
    for (const type of ['keydown', 'keyup'])
      listen(document, type, (event) => {
        const key = event as KeyboardEvent
        const isMenuKey = key.code === MENU_KEY && settings.input_menu_toggle !== 'nul'
        if (isMenuKey && type === 'keydown' && !key.repeat && !isPaused) menuToggle()
        const isOfGame = players.keyChange(key) || isMenuKey
        // Otherwise the page would scroll or press a button.
        if (isOfGame && !isPaused) event.preventDefault()
      })
    listen(window, 'blur', () => players.keysRelease())
    if ([1, 2].some((player) => LIGHT_GUNS.includes(settings[`input_libretro_device_p${player}`] ?? '')))
      for (const type of ['pointermove', 'pointerdown', 'pointerup'])
        listen(Module.canvas, type, (event) => {
          const { offsetX, offsetY, buttons } = event as PointerEvent
          const { clientWidth, clientHeight } = Module.canvas
          pointer = { x: offsetX / clientWidth, y: offsetY / clientHeight, isPressed: buttons > 0 }
        })
    isOpen = true
    pauseSet(isPaused)
  }

  function close() {
    loop.stop()
    speaker?.close()
    speaker = null
    judges?.close()
    replays.close()
    machine.close?.()
    isOpen = false
    isClosed = true
    JSEvents.removeAllEventListeners()
  }

  const entries = Object.entries(exports) as [string, (...values: number[]) => unknown][]
  Object.assign(Module, Object.fromEntries(entries.map(([entry, act]) => [entry, whenOpen(act)])), {
    FS,
    asm: {},
    _malloc: (length: number) => heapGet().malloc(length),
    _free: (address: number) => heapGet().free(address),
    stringToNewUTF8(text: string) {
      const bytes = new TextEncoder().encode(`${text}\0`)
      const address = heapGet().malloc(bytes.length)
      if (address) heapGet().bytes.set(bytes, address)
      return address
    },
    EmscriptenSendCommand: commandRun,
    EmscriptenReceiveCommandReply: () => replies.shift(),
    callMain,
  })
  for (const step of Module.preRun ?? []) step()
  Module.monitorRunDependencies?.(0)
  heapTell(heapGet().bytes)
  const exit = (status = 0) => {
    close()
    quit(status, { name: 'ExitStatus', message: `Program terminated with exit(${status})`, status })
  }
  return { Browser: { setCanvasSize: screen.setCanvasSize }, JSEvents, exit }
}

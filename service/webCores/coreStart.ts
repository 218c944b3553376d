// A core of ours behaves like one of RetroArch that was built for the web: the same files at the same places, the same
// commands. A real one can take its place at any time.
import { KeyHandlers } from './KeyHandlers'
import type { MachineMake } from './Machine'
import { MemoryFiles } from './MemoryFiles'
import { Players } from './Players'
import { Speaker } from './Speaker'

interface CoreModule extends Record<string, unknown> {
  canvas: HTMLCanvasElement
  preRun?: (() => void)[]
  printErr?(text: string): void
  monitorRunDependencies?(count: number): void
}

const USER_DATA = '/home/web_user/retroarch/userdata'
const HEAP_LENGTH = 8 * 1024 * 1024
const FRAMES_LATE_MAX = 4

const pathsOf = (coreName: string, gamePath: string) => {
  const fileName = gamePath.split('/').at(-1) ?? ''
  const game = fileName.replace(/\.[^.]*$/, '')
  return {
    game,
    fileName,
    save: `${USER_DATA}/saves/${coreName}/${game}.srm`,
    state: `${USER_DATA}/states/${coreName}/${game}.state`,
    screenshots: `${USER_DATA}/screenshots`,
  }
}

const configRead = (text: string) =>
  Object.fromEntries(
    text.split('\n').flatMap((line) => {
      const [, key, value] = /^\s*([\w.]+)\s*=\s*"?(.*?)"?\s*$/.exec(line) ?? []
      return key ? [[key, value]] : []
    }),
  ) as Record<string, string | undefined>

const two = (value: number) => String(value).padStart(2, '0')
const timeStamp = (time: Date) =>
  `${time.getFullYear() % 1000}${two(time.getMonth() + 1)}${two(time.getDate())}-${two(time.getHours())}${two(time.getMinutes())}${two(time.getSeconds())}`

export function coreStart(Module: CoreModule, machineMake: MachineMake, coreName: string) {
  const FS = new MemoryFiles()
  const JSEvents = new KeyHandlers()
  const HEAPU8 = new Uint8Array(HEAP_LENGTH)
  let heapUsed = 1024
  const heapTake = (length: number) => {
    heapUsed += length
    if (heapUsed > HEAP_LENGTH) throw new Error('The core has no memory left')
    return HEAPU8.subarray(heapUsed - length, heapUsed)
  }

  const speaker = { current: null as Speaker | null }
  const machine = machineMake({
    memoryTake: heapTake,
    onSound: (left, right) => speaker.current?.push(left, right),
  })
  const picture = document.createElement('canvas')
  picture.width = machine.width
  picture.height = machine.height
  const pictureContext = picture.getContext('2d')!
  const image = pictureContext.createImageData(machine.width, machine.height)

  let paths = pathsOf(coreName, '')
  let config: Record<string, string | undefined> = {}
  let players = new Players({})
  let [isRunning, isPaused, frameCount, timer] = [false, false, 0, 0]
  const replies: string[] = []

  const fileWrite = (path: string, bytes: Uint8Array) => {
    FS.mkdirTree(path.slice(0, path.lastIndexOf('/')))
    FS.writeFile(path, bytes)
  }
  const pictureStore = (path: string) =>
    picture.toBlob(async (blob) => {
      if (blob) fileWrite(path, new Uint8Array(await blob.arrayBuffer()))
    }, 'image/png')

  function draw() {
    const { canvas } = Module
    const context = canvas.getContext('2d')
    if (!context) return
    pictureContext.putImageData(image, 0, 0)
    const scale = Math.min(canvas.width / machine.aspect, canvas.height)
    const [width, height] = [scale * machine.aspect, scale]
    context.imageSmoothingEnabled = false
    context.fillStyle = 'black'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(picture, (canvas.width - width) / 2, (canvas.height - height) / 2, width, height)
  }

  function frameRun() {
    const pixels = machine.frame(players.buttonsGet())
    new Uint32Array(image.data.buffer).set(pixels)
    frameCount++
  }

  function loopStart() {
    const frameMs = 1000 / machine.framesPerSecond
    let [before, late] = [performance.now(), 0]
    const onPicture = (now: number) => {
      if (!isRunning) return
      timer = requestAnimationFrame(onPicture)
      commandsRead()
      late = Math.min(late + now - before, FRAMES_LATE_MAX * frameMs)
      before = now
      if (isPaused) {
        late = 0
        return
      }
      // A screen of almost the same speed shows every picture once.
      const isDue = late > frameMs * 0.75
      while (late > frameMs * 0.75) {
        frameRun()
        late -= frameMs
      }
      if (isDue) draw()
    }
    timer = requestAnimationFrame(onPicture)
  }

  const commands: Record<string, (...values: string[]) => void> = {
    LOAD_STATE: () => void exports._cmd_load_state(),
    SAVE_STATE: () => exports._cmd_save_state(),
    PAUSE_TOGGLE: () => exports._cmd_toggle_pause(),
    RESET: () => exports._cmd_reset(),
    SCREENSHOT: () => exports._cmd_take_screenshot(),
    SAVE_FILES: () => exports._cmd_savefiles(),
    CLOSE_CONTENT: () => exports._cmd_close_content(),
    FRAMEADVANCE: () => {
      frameRun()
      draw()
    },
    MUTE: () => speaker.current?.volumeSet(-80),
    GET_STATUS: () => replies.push(`GET_STATUS ${isPaused ? 'PAUSED' : 'PLAYING'} ${coreName},${paths.game}`),
    READ_CORE_MEMORY: (address = '', length = '') => {
      const bytes = machine.busRead?.(Number.parseInt(address, 16), Number(length))
      const text = bytes ? [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join(' ') : '-1'
      replies.push(`READ_CORE_MEMORY ${address} ${text}`)
    },
    DISK_NEXT: () => machine.discChange?.(1),
    DISK_PREV: () => machine.discChange?.(-1),
    DISK_EJECT_TOGGLE: () => {},
    LOAD_CHEAT_FILE: (...path) => cheatsLoad(path.join(' ')),
    SET_CORE_OPTION: () => {},
  }

  function cheatsLoad(path: string) {
    const file = configRead(FS.readFile(path, { encoding: 'utf8' }) as string)
    const codes = Array.from({ length: Number(file.cheats ?? 0) }, (_, at) =>
      file[`cheat${at}_enable`] === 'true' ? (file[`cheat${at}_code`] ?? '') : '',
    )
    machine.cheatsSet?.(codes.flatMap((code) => code.split('+')).filter(Boolean))
  }

  const commandRun = (text: string) => {
    const [word = '', ...values] = text.trim().split(' ')
    commands[word]?.(...values)
  }
  let stdinText = ''
  function commandsRead() {
    for (let byte = FS.stdin?.(); byte !== null && byte !== undefined; byte = FS.stdin?.()) {
      if (byte === 10) {
        commandRun(stdinText)
        stdinText = ''
      } else stdinText += String.fromCharCode(byte)
    }
  }

  const memoryPlace = (kind: number) => machine.memoryGet(kind)
  const exports = {
    _cmd_load_state(path = paths.state) {
      const isLoaded = FS.has(path) && machine.stateLoad(FS.readFile(path) as Uint8Array)
      if (!isLoaded) Module.printErr?.(`[ERROR] Failed to load state ${path}`)
      return isLoaded ? 1 : 0
    },
    _cmd_save_state() {
      fileWrite(paths.state, machine.stateSave())
      if (config.savestate_thumbnail_enable === 'true') pictureStore(`${paths.state}.png`)
    },
    _cmd_pause() {
      isPaused = true
      speaker.current?.pause()
    },
    _cmd_unpause() {
      isPaused = false
      speaker.current?.resume()
    },
    _cmd_toggle_pause: () => (isPaused ? exports._cmd_unpause() : exports._cmd_pause()),
    _cmd_reset: () => machine.reset(),
    _cmd_take_screenshot: () => pictureStore(`${paths.screenshots}/${paths.game}-${timeStamp(new Date())}.png`),
    _cmd_savefiles() {
      const memory = machine.memoryGet(0)
      if (memory) fileWrite(paths.save, memory)
    },
    _cmd_close_content() {
      exports._cmd_savefiles()
      isRunning = false
    },
    _cmd_set_volume: (decibels: number) => speaker.current?.volumeSet(decibels),
    _cmd_cheat_apply_cheats: () => {},
    _cmd_get_memory_ptr: (kind: number) => memoryPlace(kind)?.byteOffset ?? 0,
    _cmd_get_memory_size: (kind: number) => memoryPlace(kind)?.length ?? 0,
    _cmd_get_frame_count: () => frameCount,
  }

  const close = () => {
    isRunning = false
    cancelAnimationFrame(timer)
    speaker.current?.close()
    speaker.current = null
    JSEvents.removeAllEventListeners()
  }

  Object.assign(Module, exports, {
    FS,
    HEAPU8,
    asm: {},
    EmscriptenSendCommand: commandRun,
    EmscriptenReceiveCommandReply: () => replies.shift() ?? '',
    setCanvasSize(width: number, height: number) {
      Module.canvas.width = width
      Module.canvas.height = height
      if (isRunning) draw()
    },
    exit: close,
    callMain(values: string[]) {
      const [gamePath = '', ...options] = values
      const configPath = options[options.indexOf('-c') + 1]
      config =
        configPath && FS.has(configPath) ? configRead(FS.readFile(configPath, { encoding: 'utf8' }) as string) : {}
      players = new Players(config)
      paths = pathsOf(coreName, gamePath)
      machine.gameLoad(FS.readFile(gamePath) as Uint8Array, paths.fileName)
      if (FS.has(paths.save))
        machine.memoryGet(0)?.set((FS.readFile(paths.save) as Uint8Array).subarray(0, machine.memoryGet(0)!.length))
      if (config.savestate_auto_load === 'true' && FS.has(`${paths.state}.auto`))
        exports._cmd_load_state(`${paths.state}.auto`)
      speaker.current = new Speaker(machine.sampleRate)
      for (const eventTypeString of ['keydown', 'keyup'])
        JSEvents.registerOrRemoveHandler({
          eventTypeString,
          target: document,
          callbackfunc: true,
          handlerFunc: (event) => players.keyChange(event as KeyboardEvent),
        })
      isRunning = true
      loopStart()
    },
  })
  for (const step of Module.preRun ?? []) step()
  Module.monitorRunDependencies?.(0)
  return { AL: null, Browser: null, JSEvents, HEAPU8, wasmMemory: { buffer: HEAPU8.buffer }, exit: close }
}

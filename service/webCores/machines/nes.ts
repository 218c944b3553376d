import { NES } from 'jsnes'
import {
  type ButtonName,
  type Buttons,
  type Machine,
  type MachineInput,
  MEMORY,
  type MemoryPart,
  SAMPLE_RATE,
} from '../Machine'

type Part = Record<string, unknown> & { constructor: { JSON_PROPERTIES?: string[] } }

/** The parts of the emulator that its types leave out. */
interface Inside {
  cpu: Part & { mem: Uint8Array; requestIrq(kind: number): void; _updatePrgReadPath(): void }
  ppu: Part & { vramMirrorTable: Uint16Array; catchUp(): void; _materializeSprites(): void }
  papu: Part & Record<(typeof CHANNELS)[number], Part>
  /** Only the largest boards keep their battery memory themselves. */
  mmap: { prgRam?: Uint8Array; toJSON(): object }
  rom: { romCount: number; vromCount: number; trainer: boolean; batteryRam: boolean }
  controllers: Record<1 | 2, { toJSON(): object }>
  gameGenie: { onChange(): void; addPatch(address: number, value: number, key?: number): void }
  fromJSON(state: unknown): void
}

const CHANNELS = ['dmc', 'noise', 'square1', 'square2', 'triangle'] as const
const BUTTONS: ButtonName[] = ['a', 'b', 'select', 'start', 'up', 'down', 'left', 'right']
const MARK = [0x4e, 0x45, 0x53, 0x1a]
const HEADER = 16
const TRAINER = 512
const PROGRAM_BANK = 16_384
const PICTURE_BANK = 4096
const RESET = 2
const STATE_VERSION = 2
const ROM_START = 0x8000
/** A television hid the outermost pixels, and the emulator blackens them. */
const EDGE = 8
const LINE = 256
const WIDTH = LINE - 2 * EDGE
const HEIGHT = 240 - 2 * EDGE
const RAM_LENGTH = 0x800

interface Cheat {
  address: number
  value: number
  /** The cheat only applies while the address contains this value. */
  key?: number
}

const partCopy = (part: Part) =>
  Object.fromEntries(
    (part.constructor.JSON_PROPERTIES ?? []).map((name) => {
      const value = part[name]
      return [name, ArrayBuffer.isView(value) || Array.isArray(value) ? (value as Uint8Array).slice() : value]
    }),
  )

export function nesMachine({ memoryTake, onSound }: MachineInput): Machine {
  let memory = new Uint8Array()
  let judgedMemory: MemoryPart[] = []
  let pixels = new Uint32Array()
  const picture = { width: WIDTH, height: HEIGHT, pixels: new Uint32Array(WIDTH * HEIGHT) }
  let held: Cheat[] = []
  let bytes = new Uint8Array()
  const nes = new NES({
    sampleRate: SAMPLE_RATE,
    onFrame: (buffer) => {
      pixels = buffer as Uint32Array<ArrayBuffer>
    },
    onAudioSample: onSound,
  })
  const inside = nes as unknown as Inside

  /** The emulator makes new memory for each game and each state. It goes on in that which can be seen from outside. */
  const memoryShare = () => {
    memory.set(inside.cpu.mem)
    inside.cpu.mem = memory
    inside.cpu._updatePrgReadPath()
    inside.gameGenie.onChange()
  }
  const saveMemory = () => inside.mmap.prgRam ?? memory.subarray(0x6000, 0x8000)
  const gameStart = (save: Uint8Array | null) => {
    nes.loadROM(bytes)
    memoryShare()
    if (save) saveMemory().set(save.subarray(0, saveMemory().length))
  }

  /** Game Genie codes of six or eight letters, and places in memory such as `0010:63` or `8123?4F:00`. */
  function cheatRead(code: string): Cheat[] {
    const [, address, key, value] = /^([0-9a-f]{4})(?:\?([0-9a-f]{2}))?:([0-9a-f]{2})$/i.exec(code) ?? []
    if (address && value)
      return [
        {
          address: Number.parseInt(address, 16),
          value: Number.parseInt(value, 16),
          ...(key && { key: Number.parseInt(key, 16) }),
        },
      ]
    if (!/^([APZLGITYEOXUKSVN]{6}|[APZLGITYEOXUKSVN]{8})$/i.test(code)) return []
    const patch = nes.gameGenie.decode(code)
    return patch ? [{ address: ROM_START + patch.addr, value: patch.value, key: patch.key }] : []
  }

  return {
    framesPerSecond: 60.0988,
    endings: ['.nes'],

    gameLoad(game) {
      if (!MARK.every((byte, at) => game.bytes[at] === byte)) throw new Error(`${game.name} is no NES game.`)
      bytes = game.bytes
      memory = memoryTake(0x10000)
      // The console mirrors its first two kilobytes of memory three more times.
      judgedMemory = [0, 1, 2, 3]
        .map((mirror) => ({ start: mirror * RAM_LENGTH, bytes: memory.subarray(0, RAM_LENGTH) }))
        .concat({ start: 4 * RAM_LENGTH, bytes: memory.subarray(4 * RAM_LENGTH) })
      gameStart(game.save)
      const { romCount, vromCount, trainer } = inside.rom
      const length = HEADER + (trainer ? TRAINER : 0) + romCount * PROGRAM_BANK + vromCount * PICTURE_BANK
      // The emulator itself would run a file that was cut off, without a word.
      if (bytes.length < length)
        throw new Error(`${game.name} is damaged: only ${bytes.length} of its ${length} bytes are there.`)
    },

    frame(players, pointer) {
      for (const player of [1, 2] as const) {
        const pressed: Buttons | undefined = players[player - 1]
        for (const [at, name] of BUTTONS.entries())
          (pressed?.has(name) ? nes.buttonDown : nes.buttonUp)(player, at as never)
      }
      if (pointer) {
        nes.zapperMove(EDGE + Math.floor(pointer.x * WIDTH), EDGE + Math.floor(pointer.y * HEIGHT))
        if (pointer.isPressed) nes.zapperFireDown()
        else nes.zapperFireUp()
      }
      nes.frame()
      for (const { address, value } of held) memory[address] = value
      for (let y = 0, at = 0; y < HEIGHT; y++)
        for (let from = (y + EDGE) * LINE + EDGE, end = from + WIDTH; from < end; from++, at++)
          picture.pixels[at] = pixels[from]! | 0xff000000
      return picture
    },

    // The emulator's own reset makes a new processor, and the game never starts again.
    reset: () => inside.cpu.requestIrq(RESET),

    stateSave() {
      inside.ppu.catchUp()
      inside.ppu._materializeSprites()
      const { cpu, ppu, papu, mmap, controllers } = inside
      return {
        version: STATE_VERSION,
        cpu: partCopy(cpu),
        mmap: mmap.toJSON(),
        ppu: { ...partCopy(ppu), vramMirrorTable: ppu.vramMirrorTable },
        papu: { ...partCopy(papu), ...Object.fromEntries(CHANNELS.map((name) => [name, partCopy(papu[name])])) },
        controllers: { 1: controllers[1].toJSON(), 2: controllers[2].toJSON() },
      }
    },
    stateLoad(state) {
      if ((state as { version?: number }).version !== STATE_VERSION) return false
      inside.fromJSON(state)
      memoryShare()
      return true
    },

    saveGet: () => (inside.rom.batteryRam ? saveMemory() : null),
    memoryGet(kind) {
      if (kind === MEMORY.SYSTEM) return memory.subarray(0, RAM_LENGTH)
      return kind === MEMORY.SAVE && inside.rom.batteryRam && !inside.mmap.prgRam ? saveMemory() : null
    },
    busRead: (address, length) => memory.slice(address, address + length),
    judgedMemoryGet: () => judgedMemory,

    cheatsSet(codes) {
      const cheats = codes.flat().flatMap(cheatRead)
      held = cheats.filter(({ address }) => address < ROM_START)
      nes.gameGenie.removeAllCodes()
      for (const { address, value, key } of cheats)
        if (address >= ROM_START) inside.gameGenie.addPatch(address - ROM_START, value, key)
    },
  }
}

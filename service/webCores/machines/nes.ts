import { NES } from 'jsnes'
import type { ButtonName, Buttons, Machine, MachineInput } from '../Machine'
import { MEMORY } from '../Machine'
import { stateBytesPack, stateBytesUnpack } from '../stateBytes'

type Part = Record<string, unknown> & { constructor: { JSON_PROPERTIES?: string[] } }

/** The parts of the emulator that its types leave out. */
interface Inside {
  cpu: Part & { mem: Uint8Array; requestIrq(kind: number): void; _updatePrgReadPath(): void }
  ppu: Part & { vramMirrorTable: Uint16Array; catchUp(): void; _materializeSprites(): void }
  papu: Part & Record<(typeof CHANNELS)[number], Part>
  mmap: { toJSON(): object }
  controllers: Record<1 | 2, { toJSON(): object }>
  fromJSON(state: unknown): void
}

const CHANNELS = ['dmc', 'noise', 'square1', 'square2', 'triangle'] as const
const BUTTONS: ButtonName[] = ['a', 'b', 'select', 'start', 'up', 'down', 'left', 'right']
const [RESET, STATE_VERSION, HEADER, PROGRAM_BANK, PICTURE_BANK] = [2, 2, 16, 16_384, 8192]

const partCopy = (part: Part) =>
  Object.fromEntries(
    (part.constructor.JSON_PROPERTIES ?? []).map((name) => {
      const value = part[name]
      return [name, ArrayBuffer.isView(value) || Array.isArray(value) ? (value as Uint8Array).slice() : value]
    }),
  )

export function nesMachine({ memoryTake, onSound }: MachineInput): Machine {
  const memory = memoryTake(0x10000)
  let pixels = new Uint32Array(256 * 240)
  const picture = new Uint32Array(256 * 240)
  const nes = new NES({
    sampleRate: 48_000,
    onFrame: (buffer) => {
      pixels = buffer as Uint32Array<ArrayBuffer>
    },
    onAudioSample: onSound,
  })
  const inside = nes as unknown as Inside

  /** The processor works on memory that can be seen from outside. */
  const memoryShare = () => {
    memory.set(inside.cpu.mem)
    inside.cpu.mem = memory
    inside.cpu._updatePrgReadPath()
  }

  return {
    width: 256,
    height: 240,
    aspect: 4 / 3,
    framesPerSecond: 60.0988,
    sampleRate: 48_000,

    gameLoad(bytes) {
      const isNes = bytes[0] === 0x4e && bytes[1] === 0x45 && bytes[2] === 0x53 && bytes[3] === 0x1a
      const wanted = HEADER + (bytes[4] ?? 0) * PROGRAM_BANK + (bytes[5] ?? 0) * PICTURE_BANK
      // The emulator itself would run a file that was cut off, without a word.
      if (!isNes || bytes.length < wanted) throw new Error('This is no complete NES game.')
      nes.loadROM(bytes)
      memoryShare()
    },

    frame(players) {
      for (const player of [1, 2] as const) {
        const pressed: Buttons | undefined = players[player - 1]
        for (const [at, name] of BUTTONS.entries())
          (pressed?.has(name) ? nes.buttonDown : nes.buttonUp)(player, at as never)
      }
      nes.frame()
      for (let at = 0; at < picture.length; at++) picture[at] = pixels[at]! | 0xff000000
      return picture
    },

    // The emulator's own reset makes a new processor, and the game never starts again.
    reset: () => inside.cpu.requestIrq(RESET),

    stateSave() {
      inside.ppu.catchUp()
      inside.ppu._materializeSprites()
      const { cpu, ppu, papu, mmap, controllers } = inside
      return stateBytesPack({
        version: STATE_VERSION,
        cpu: partCopy(cpu),
        mmap: mmap.toJSON(),
        ppu: { ...partCopy(ppu), vramMirrorTable: ppu.vramMirrorTable },
        papu: { ...partCopy(papu), ...Object.fromEntries(CHANNELS.map((name) => [name, partCopy(papu[name])])) },
        controllers: { 1: controllers[1].toJSON(), 2: controllers[2].toJSON() },
      })
    },
    stateLoad(bytes) {
      const state = stateBytesUnpack(bytes)
      if (state?.version !== STATE_VERSION) return false
      inside.fromJSON(state)
      memoryShare()
      return true
    },

    memoryGet(kind) {
      if (kind === MEMORY.SYSTEM) return memory.subarray(0, 0x800)
      return kind === MEMORY.SAVE ? memory.subarray(0x6000, 0x8000) : null
    },
    busRead: (address, length) => memory.slice(address, address + length),
    cheatsSet(codes) {
      nes.gameGenie.removeAllCodes()
      for (const code of codes) nes.gameGenie.addCode(code)
    },
  }
}

import {
  type ButtonName,
  type Buttons,
  type Machine,
  type MachineInput,
  MEMORY,
  type MemoryPart,
  SAMPLE_RATE,
} from '../Machine'
import { mgbaLoad } from './mgbaLoad'

const BUTTON_NAMES: Partial<Record<ButtonName, string>> = {
  a: 'A',
  b: 'B',
  l: 'L',
  r: 'R',
  select: 'Select',
  start: 'Start',
  up: 'Up',
  down: 'Down',
  left: 'Left',
  right: 'Right',
}
const FRAMES_PER_SECOND = 59.7275
const FRAME_SAMPLES = SAMPLE_RATE / FRAMES_PER_SECOND
const PIECE_SAMPLES = 512
const SAVE_PATH = '/data/saves/game.sav'
const SLOT = 1
const STATE_PATH = `/data/states/game.ss${SLOT}`
/** What a state holds besides the console: each part has a bit that asks for it, and a number in the state's list. */
const PARTS = { save: { bit: 2, number: 2 }, cheats: { bit: 4, number: 3 }, clock: { bit: 8, number: 4 } }
const LIST_ENTRY = 16

const PAGE_LENGTH = 4096

/** A piece of the console's memory. */
interface Piece {
  /** In a state, and in the block of memory that mGBA has for all pieces. */
  stateAt: number
  blockAt: number
  length: number
  /** The parts that achievement conditions read, with the addresses that the conditions use. */
  judged: { start: number; at: number; length: number }[]
}

interface SeenMemory {
  main: Uint8Array | null
  judged: MemoryPart[]
}
const NOTHING_SEEN: SeenMemory = { main: null, judged: [] }

interface Kind {
  ending: string
  /** The console's memory regions, the main memory first. */
  pieces: Piece[]
  /** Length in bytes of a state without its optional parts. */
  stateLength: number
  check(bytes: Uint8Array): string | null
}

const GAME_BOY_LOGO = [0xce, 0xed, 0x66, 0x66]
const gameBoy: Kind = {
  ending: '.gbc',
  pieces: [
    {
      stateAt: 0x4400,
      blockAt: 0,
      length: 0x8000,
      judged: [
        { start: 0xc000, at: 0, length: 0x2000 },
        { start: 0x10000, at: 0x2000, length: 0x6000 },
      ],
    },
  ],
  stateLength: 0x11800,
  check(bytes) {
    if (!GAME_BOY_LOGO.every((byte, at) => bytes[0x104 + at] === byte)) return 'is no Game Boy game.'
    const length = 0x8000 << (bytes[0x148] ?? 0)
    return bytes.length < length ? `is damaged: only ${bytes.length} of its ${length} bytes are there.` : null
  },
}
const gameBoyAdvance: Kind = {
  ending: '.gba',
  pieces: [
    { stateAt: 0x21000, blockAt: 0, length: 0x40000, judged: [{ start: 0x8000, at: 0, length: 0x40000 }] },
    { stateAt: 0x19000, blockAt: 0x40000, length: 0x8000, judged: [{ start: 0, at: 0, length: 0x8000 }] },
  ],
  stateLength: 0x61000,
  // A game begins with a jump. The rest of the header, which real cartridges need, is often left out of homemade games.
  check: (bytes) => (bytes[3] === 0xea ? null : 'is no Game Boy Advance game.'),
}

const bitsOf = (parts: { bit: number }[]) => parts.reduce((bits, { bit }) => bits | bit, 0)

/** mGBA expects an address and its value in one line. */
const cheatLines = (codes: string[], kind: Kind) =>
  kind === gameBoy ? codes : codes.flatMap((code, at) => (at % 2 ? [] : `${code} ${codes[at + 1] ?? ''}`))

export async function gameBoyMachine({ binary, onSound }: MachineInput): Promise<Machine> {
  let page = await mgbaLoad(binary)
  let { mgba } = page
  let kind = gameBoy
  let memory: SeenMemory | null = null
  let held: Buttons = new Set()
  let [samplesDue, hasCheats, isPaused, isHeld, isLoaded] = [0, false, false, false, false]

  function soundPass() {
    const { sound } = page
    samplesDue += FRAME_SAMPLES
    while (sound && samplesDue >= sound.length) {
      samplesDue -= sound.length
      const channels = [new Float32Array(sound.length), new Float32Array(sound.length)] as const
      sound.onaudioprocess?.({
        outputBuffer: { numberOfChannels: channels.length, getChannelData: (at) => channels[at as 0 | 1] },
      })
      for (let at = 0; at < sound.length; at++) onSound(channels[0][at]!, channels[1][at]!)
    }
  }

  /** The game runs in a thread of its own, and mGBA takes and sets its state even while it does. */
  function whilePaused<Answer>(act: () => Answer): Answer {
    if (isPaused || isHeld) return act()
    isHeld = true
    mgba.pauseGame()
    try {
      return act()
    } finally {
      mgba.resumeGame()
      isHeld = false
    }
  }

  function stateGet(...parts: { bit: number }[]): Uint8Array<ArrayBuffer> {
    whilePaused(() => mgba.saveStateSlot(SLOT, bitsOf(parts)))
    return mgba.FS.readFile(STATE_PATH)
  }
  function stateSet(state: Uint8Array, ...parts: { bit: number }[]): boolean {
    mgba.FS.writeFile(STATE_PATH, state)
    return whilePaused(() => mgba.loadStateSlot(SLOT, bitsOf(parts))) !== 0
  }

  /**
   * mGBA does not tell where it keeps the console's memory, and may move it whenever the console starts. So marks are
   * put there by way of a state, and looked for. In the state's own copy the pieces lie differently.
   */
  function memoryFind(): SeenMemory {
    const { bytes } = mgba.heap
    const isMarkedAt = (at: number, mark: Uint8Array) => mark.every((byte, offset) => bytes[at + offset] === byte)
    return whilePaused(() => {
      const state = stateGet()
      const marked = state.slice()
      const marks = kind.pieces.map(() => crypto.getRandomValues(new Uint8Array(16)))
      for (const [at, { stateAt }] of kind.pieces.entries()) marked.set(marks[at]!, stateAt)
      stateSet(marked)
      let block = PAGE_LENGTH
      while (
        block < bytes.length &&
        !kind.pieces.every(({ blockAt }, piece) => isMarkedAt(block + blockAt, marks[piece]!))
      )
        block += PAGE_LENGTH
      stateSet(state)
      if (block >= bytes.length) return NOTHING_SEEN
      const partGet = (from: number, length: number) => bytes.subarray(block + from, block + from + length)
      return {
        main: partGet(kind.pieces[0]!.blockAt, kind.pieces[0]!.length),
        judged: kind.pieces.flatMap(({ blockAt, judged }) =>
          judged.map(({ start, at, length }) => ({ start, bytes: partGet(blockAt + at, length) })),
        ),
      }
    })
  }
  const memoryGet = () => {
    memory ??= isLoaded ? memoryFind() : NOTHING_SEEN
    return memory
  }

  /** The cartridge takes its battery memory from the file, which is not always up to date. */
  function gameRestart(save: Uint8Array | null) {
    if (save) mgba.FS.writeFile(SAVE_PATH, save)
    whilePaused(mgba.quickReload)
    memory = null
  }

  /** False when mGBA does not take the file. It throws an error when it has no memory left. */
  function gameOpen(path: string, bytes: Uint8Array, save: Uint8Array | null): boolean {
    const { FS } = mgba
    page.gamesStarted++
    FS.writeFile(path, bytes)
    if (FS.analyzePath(SAVE_PATH).exists) FS.unlink(SAVE_PATH)
    if (save) FS.writeFile(SAVE_PATH, save)
    mgba.setCoreSettings({
      autoSaveStateEnable: false,
      restoreAutoSaveStateOnLoad: false,
      rewindEnable: false,
      audioSync: false,
      // Each step is one picture then, and waits for it. By its own clock, mGBA would also keep the page waiting for up
      // to a whole picture whenever a state is saved.
      videoSync: true,
      timestepSync: false,
      audioSampleRate: SAMPLE_RATE,
      audioBufferSize: PIECE_SAMPLES,
    })
    return mgba.loadGame(path, SAVE_PATH)
  }

  /** Null for a game without battery memory, whose state may end where the list would begin. */
  function savePartOf(state: Uint8Array<ArrayBuffer>): Uint8Array | null {
    if (state.length < kind.stateLength + LIST_ENTRY) return null
    const list = new DataView(state.buffer, state.byteOffset + kind.stateLength)
    if (list.getUint32(0, true) !== PARTS.save.number) return null
    const [length, start] = [list.getUint32(4, true), list.getUint32(8, true)]
    return state.subarray(start, start + length)
  }

  return {
    framesPerSecond: FRAMES_PER_SECOND,
    stateFrames: 240,
    endings: ['.gba', '.gbc', '.gb', '.sgb', '.bin'],

    async gameLoad({ name, bytes, save }) {
      kind = /\.(gba|agb|bin)$/i.test(name) ? gameBoyAdvance : gameBoy
      const fault = kind.check(bytes)
      if (fault) throw new Error(`${name} ${fault}`)
      const path = `/data/games/game${kind.ending}`
      try {
        isLoaded = gameOpen(path, bytes, save)
      } catch (error) {
        console.warn('mGBA starts anew:', error)
        page = await mgbaLoad(binary, page)
        mgba = page.mgba
        isLoaded = gameOpen(path, bytes, save)
      }
      if (!isLoaded) throw new Error(`${name} cannot be played.`)
      memory = null
      samplesDue = -FRAME_SAMPLES // One picture's worth is always in store.
    },

    frame([pressed = new Set()]) {
      for (const [button, name] of Object.entries(BUTTON_NAMES)) {
        const isPressed = pressed.has(button as ButtonName)
        if (isPressed === held.has(button as ButtonName)) continue
        if (isPressed) mgba.buttonPress(name)
        else mgba.buttonUnpress(name)
      }
      held = pressed
      const { step } = page
      page.step = null
      step?.()
      soundPass()
      return page.picture
    },

    reset: () => gameRestart(savePartOf(stateGet(PARTS.save))),
    stateSave: () => ({ state: stateGet(PARTS.save, PARTS.clock) }),
    stateLoad(saved) {
      const { state } = saved as { state: Uint8Array<ArrayBuffer> }
      // The battery memory of a state does not reach a Game Boy's cartridge by itself.
      gameRestart(savePartOf(state))
      return stateSet(state, PARTS.clock)
    },
    // mGBA's own file of the battery memory lags behind by a quarter of a second; a state has it as it is now.
    saveGet: () => savePartOf(stateGet(PARTS.save)),

    heapGet: () => mgba.heap,
    memoryGet: (which) => (which === MEMORY.SYSTEM ? memoryGet().main : null),
    judgedMemoryGet: () => memoryGet().judged,

    // mGBA's web build has no call for cheats, but it takes over those that a loaded state contains.
    cheatsSet(cheats) {
      if (!cheats.length && !hasCheats) return
      hasCheats = cheats.length > 0
      const text = cheats.map((codes, at) => `# ${at + 1}\n${cheatLines(codes, kind).join('\n')}\n`).join('')
      const lines = new TextEncoder().encode(text || '# 0\n')
      const start = kind.stateLength + 2 * LIST_ENTRY
      const state = new Uint8Array(start + lines.length)
      state.set(stateGet().subarray(0, kind.stateLength))
      state.set(lines, start)
      const list = new DataView(state.buffer, kind.stateLength)
      for (const [at, value] of [PARTS.cheats.number, lines.length, start].entries())
        list.setUint32(at * 4, value, true)
      stateSet(state, PARTS.cheats)
    },

    pauseSet(isWanted) {
      if (isWanted === isPaused) return
      isPaused = isWanted
      if (isPaused) mgba.pauseGame()
      else mgba.resumeGame()
    },
    close() {
      if (!isLoaded) return
      isLoaded = false
      for (const name of Object.values(BUTTON_NAMES)) mgba.buttonUnpress(name)
      mgba.quitGame()
      Object.assign(page, { picture: null, sound: null })
    },
  }
}

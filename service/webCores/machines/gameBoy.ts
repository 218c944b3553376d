import { type ButtonName, type Buttons, type Machine, type MachineInput, SAMPLE_RATE } from '../Machine'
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

interface Kind {
  ending: string
  /** Of a state without its parts. */
  stateLength: number
  check(bytes: Uint8Array): string | null
}

const GAME_BOY_LOGO = [0xce, 0xed, 0x66, 0x66]
const gameBoy: Kind = {
  ending: '.gbc',
  stateLength: 0x11800,
  check(bytes) {
    if (!GAME_BOY_LOGO.every((byte, at) => bytes[0x104 + at] === byte)) return 'is no Game Boy game.'
    const length = 0x8000 << (bytes[0x148] ?? 0)
    return bytes.length < length ? `is damaged: only ${bytes.length} of its ${length} bytes are there.` : null
  },
}
const gameBoyAdvance: Kind = {
  ending: '.gba',
  stateLength: 0x61000,
  check: (bytes) => (bytes[0xb2] === 0x96 ? null : 'is no Game Boy Advance game.'),
}

const bitsOf = (parts: { bit: number }[]) => parts.reduce((bits, { bit }) => bits | bit, 0)

/** Pairs of an address and a value stand in one line. */
const cheatLines = (codes: string[], kind: Kind) =>
  kind === gameBoy ? codes : codes.flatMap((code, at) => (at % 2 ? [] : `${code} ${codes[at + 1] ?? ''}`))

export async function gameBoyMachine({ binary, onSound }: MachineInput): Promise<Machine> {
  let page = await mgbaLoad(binary)
  let { mgba } = page
  let kind = gameBoy
  let held: Buttons = new Set()
  let [samplesDue, hasCheats, isPaused, isLoaded] = [0, false, false, false]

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
    if (isPaused) return act()
    mgba.pauseGame()
    const answer = act()
    mgba.resumeGame()
    return answer
  }

  function stateGet(...parts: { bit: number }[]): Uint8Array<ArrayBuffer> {
    whilePaused(() => mgba.saveStateSlot(SLOT, bitsOf(parts)))
    return mgba.FS.readFile(STATE_PATH)
  }
  function stateSet(state: Uint8Array, ...parts: { bit: number }[]): boolean {
    mgba.FS.writeFile(STATE_PATH, state)
    return whilePaused(() => mgba.loadStateSlot(SLOT, bitsOf(parts))) !== 0
  }

  /** The cartridge takes its battery memory from the file, which is not always up to date. */
  function gameRestart(save: Uint8Array | null) {
    if (save) mgba.FS.writeFile(SAVE_PATH, save)
    whilePaused(mgba.quickReload)
  }

  /** False when mGBA does not take the file. It raises an error when it has no memory left. */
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

  function savePartOf(state: Uint8Array<ArrayBuffer>): Uint8Array | null {
    const list = new DataView(state.buffer, state.byteOffset + kind.stateLength)
    if (list.getUint32(0, true) !== PARTS.save.number) return null
    const [length, start] = [list.getUint32(4, true), list.getUint32(8, true)]
    return state.subarray(start, start + length)
  }

  return {
    framesPerSecond: FRAMES_PER_SECOND,
    endings: ['.gba', '.gbc', '.gb', '.sgb'],

    async gameLoad({ name, bytes, save }) {
      kind = /\.(gba|agb)$/i.test(name) ? gameBoyAdvance : gameBoy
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
    // Its own file of the battery memory lags behind by a quarter of a second; a state has it as it is now.
    saveGet: () => savePartOf(stateGet(PARTS.save)),

    // There is no call for them, but a state brings its cheats along.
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

// Every frame's input is kept, and a state of each second. So the game can go back by single frames, and what was played
// can be stored and played again.
import { BUTTONS, type Buttons, type Pointer } from './Machine'
import { stateBytesPack, stateBytesUnpack } from './stateBytes'

const PORTS = 4
/** The buttons of each port, then the light gun: whether there is one, whether it fires, and where it points. */
const FRAME_LENGTH = PORTS + 4
const POINTER_SCALE = 0xffff
const NEAR_FRAMES = 8
const FRAMES_KEPT = 3600
/** By these bytes RetroArch knows its own replays. */
const MARK = [0x32, 0x56, 0x53, 0x42]

export interface Input {
  players: readonly Buttons[]
  pointer: Pointer | null
}

const inputPack = ({ players, pointer }: Input): number[] => [
  ...Array.from({ length: PORTS }, (_, port) =>
    BUTTONS.reduce((bits, button, at) => bits | (players[port]?.has(button) ? 1 << at : 0), 0),
  ),
  ...(pointer ? [1, Number(pointer.isPressed), ...[pointer.x, pointer.y].map(positionPack)] : [0, 0, 0, 0]),
]
const positionPack = (position: number) => Math.round(Math.max(0, Math.min(1, position)) * POINTER_SCALE)

function inputUnpack(numbers: ArrayLike<number>, frame: number): Input {
  const [hasPointer, isPressed, x, y] = [0, 1, 2, 3].map((at) => numbers[frame * FRAME_LENGTH + PORTS + at]!)
  return {
    players: Array.from({ length: PORTS }, (_, port) => {
      const bits = numbers[frame * FRAME_LENGTH + port]!
      return new Set(BUTTONS.filter((_, at) => bits & (1 << at)))
    }),
    pointer: hasPointer ? { x: x! / POINTER_SCALE, y: y! / POINTER_SCALE, isPressed: isPressed === 1 } : null,
  }
}

interface Jump {
  /** Number of the frame that follows. */
  frame: number
  state: Uint8Array
  /** A loaded state or a reset lies before this frame, so it does not follow from the frame before. */
  isCut: boolean
}

/** What was played: all inputs, and states from which to go on with them. */
class Recording {
  inputs: number[] = []
  jumps: Jump[] = []

  get length(): number {
    return this.inputs.length / FRAME_LENGTH
  }
  hasJumpAt = (frame: number) => this.jumps.at(-1)?.frame === frame
  jumpAdd(state: Uint8Array, isCut: boolean) {
    if (this.hasJumpAt(this.length)) this.jumps.pop()
    this.jumps.push({ frame: this.length, state, isCut })
  }
}

interface Playback {
  inputs: Uint16Array
  jumps: Jump[]
  frame: number
}

interface Game {
  /** Frames between two stored states. */
  stateFrames: number
  stateSave(): Uint8Array
  stateLoad(state: Uint8Array): boolean
  frameRun(input: Input): void
}

export class Replays {
  private history = new Recording()
  private recording: Recording | null = null
  private playback: Playback | null = null

  constructor(private readonly game: Game) {}

  /**
   * Records the player's input of the next frame, and returns what the game gets: while a replay runs, the replay's
   * input.
   */
  inputNext(given: Input): Input {
    const { history } = this
    const numbers = inputPack(this.playbackNext() ?? given)
    if (history.length % this.game.stateFrames === 0 && !history.hasJumpAt(history.length))
      history.jumpAdd(this.game.stateSave(), false)
    history.inputs.push(...numbers)
    this.recording?.inputs.push(...numbers)
    if (history.length >= 2 * FRAMES_KEPT) this.historyShorten()
    // The recorded input is rounded, so the game gets that one, or a light gun would aim elsewhere in the replay.
    return inputUnpack(numbers, 0)
  }

  /** The player loaded a state or reset the console. */
  cut() {
    this.playback = null
    this.cutAdd()
  }

  /** Rewinds the game by one frame. */
  stepBack() {
    const { history, game } = this
    const target = history.length - 1
    const cut = history.jumps.find(({ frame, isCut }) => isCut && frame === target)
    const from = cut ?? history.jumps.findLast(({ frame }) => frame < target)
    if (!from || !game.stateLoad(from.state)) return
    this.playback = null
    const passed: Jump[] = []
    for (let frame = from.frame; frame < target; frame++) {
      // The player usually rewinds several frames, so states near the target are kept for the next steps.
      if (frame > from.frame && frame % NEAR_FRAMES === 0) passed.push({ frame, state: game.stateSave(), isCut: false })
      game.frameRun(inputUnpack(history.inputs, frame))
    }
    if (cut) {
      // The next frame does not follow from the recorded ones, so it needs a state of its own.
      game.frameRun(inputUnpack(history.inputs, target))
      game.stateLoad(cut.state)
    }
    history.inputs.length = target * FRAME_LENGTH
    history.jumps = [...history.jumps.filter(({ frame }) => frame <= target), ...passed].sort(
      (a, b) => a.frame - b.frame,
    )
    this.recording?.jumpAdd(game.stateSave(), true)
  }

  /** Forgets the recording, which takes some megabytes. */
  close() {
    this.history = new Recording()
    this.recording = this.playback = null
  }

  recordingStart() {
    this.recording = new Recording()
    this.recording.jumpAdd(this.game.stateSave(), true)
  }
  /** Null when nothing was recorded. */
  recordingEnd(about: object): Uint8Array | null {
    const { recording } = this
    this.recording = null
    if (!recording) return null
    const { inputs, jumps } = recording
    const packed = stateBytesPack({ ...about, inputs: Uint16Array.from(inputs), jumps })
    const file = new Uint8Array(MARK.length + packed.length)
    file.set(MARK)
    file.set(packed, MARK.length)
    return file
  }

  /** False for a file that is no whole replay of this game. */
  play(file: Uint8Array, isMeant: (about: Record<string, unknown>) => boolean): boolean {
    const replay = MARK.every((byte, at) => file[at] === byte) ? stateBytesUnpack(file.subarray(MARK.length)) : null
    if (!replay || !isMeant(replay)) return false
    this.playback = { ...(replay as unknown as Playback), frame: 0 }
    return true
  }

  private cutAdd() {
    const state = this.game.stateSave()
    this.history.jumpAdd(state, true)
    this.recording?.jumpAdd(state, true)
  }

  private playbackNext(): Input | null {
    const { playback } = this
    if (!playback) return null
    const jump = playback.jumps.find(({ frame }) => frame === playback.frame)
    if (jump) {
      this.game.stateLoad(jump.state)
      this.cutAdd()
    }
    if (playback.frame * FRAME_LENGTH < playback.inputs.length) return inputUnpack(playback.inputs, playback.frame++)
    this.playback = null
    return null
  }

  private historyShorten() {
    const { inputs, jumps, length } = this.history
    const first = jumps.findLast(({ frame }) => frame <= length - FRAMES_KEPT)?.frame ?? 0
    this.history = new Recording()
    this.history.inputs = inputs.slice(first * FRAME_LENGTH)
    this.history.jumps = jumps
      .filter(({ frame }) => frame >= first)
      .map((jump) => ({ ...jump, frame: jump.frame - first }))
  }
}

// What the common part of our cores needs of a console.
import type { Heap } from './Heap'

/** In the order in which cores of RetroArch number them. */
export const BUTTONS = [
  'b',
  'y',
  'select',
  'start',
  'up',
  'down',
  'left',
  'right',
  'a',
  'x',
  'l',
  'r',
  'l2',
  'r2',
  'l3',
  'r3',
] as const
export type ButtonName = (typeof BUTTONS)[number]
export type Buttons = ReadonlySet<ButtonName>

/** As a core of RetroArch numbers them. */
export const MEMORY = { SAVE: 0, SYSTEM: 2, VIDEO: 3 }

export interface Picture {
  width: number
  height: number
  /** Pixels as RGBA bytes, all opaque. */
  pixels: Uint32Array<ArrayBuffer>
}

export interface GameFile {
  name: string
  bytes: Uint8Array<ArrayBuffer>
  /** The battery memory (SRAM) from the last session. */
  save: Uint8Array<ArrayBuffer> | null
  /** Further discs of a multi-disc game, in their order. */
  discs: string[]
}

/** Where a light gun points, from 0 to 1 in each direction. */
export interface Pointer {
  x: number
  y: number
  isPressed: boolean
}

/** A part of the game's memory, at the address by which the site of RetroAchievements knows it. */
export interface MemoryPart {
  start: number
  bytes: Uint8Array
}

/** A console that a core can stand for. */
export interface CoreSystem {
  code: string
  title: string
  /** File name endings of the console's games. */
  endings: string[]
}

export interface MachineInput {
  coreTitle: string
  systems: CoreSystem[]
  /** The core's WebAssembly file. */
  binary: Uint8Array<ArrayBuffer>
  /**
   * A part of the module's heap: its contents are read and written from outside while the game runs. The heap grows for
   * it and loses what was taken before, so a machine takes all its memory at once.
   */
  memoryTake(length: number): Uint8Array<ArrayBuffer>
  onSound(left: number, right: number): void
}

export const SAMPLE_RATE = 48_000

export interface Machine {
  framesPerSecond: number
  /** Frames between two states that rewinding starts from; taking one must not delay a frame. */
  stateFrames?: number
  /** Endings by which the game is found in a ZIP archive. Without them the archive itself is the game. */
  endings?: string[]
  /** The file of the battery memory, when it is not named after the game as usual. */
  saveNameGet?(file: Pick<GameFile, 'name' | 'discs'>, game: string): string | null
  /** Throws an error that the player can read when the file is no game of this console. */
  gameLoad(game: GameFile): void | Promise<void>
  /** What tells the game from others, when its file can differ from launch to launch. */
  identityGet?(): Uint8Array | null
  /** Emulates one frame. Null while the console has drawn no picture yet. */
  frame(players: readonly Buttons[], pointer: Pointer | null): Picture | null
  reset(): void
  /** Numbers, texts and memories, which `stateLoad` gets back as they were. */
  stateSave(): object
  /** False when the state belongs to another console. */
  stateLoad(state: object): boolean
  /** The battery memory; null for a game without one. */
  saveGet(): Uint8Array | null
  /** The console's memory of a `MEMORY` kind, as a part of the heap. */
  memoryGet?(kind: number): Uint8Array | null
  /** The heap in which the game's memory lies, where it is not that of the core. */
  heapGet?(): Heap
  /** The memory that achievement conditions read. It may move in the heap after each frame. */
  judgedMemoryGet?(): MemoryPart[]
  /** A position on the processor's bus; null when nothing can be read there. */
  busRead?(address: number, length: number): Uint8Array | null
  /** Replaces all active cheats. Each cheat is a list of codes such as those of the Game Genie. */
  cheatsSet?(cheats: string[][]): void
  discSet?(index: number): void
  optionSet?(key: string, value: string): void
  pauseSet?(isPaused: boolean): void
  close?(): void
}

export type MachineCreate = (input: MachineInput) => Machine | Promise<Machine>

// What the common part of our cores needs of a console.
export type ButtonName =
  'a' | 'b' | 'x' | 'y' | 'l' | 'r' | 'l2' | 'r2' | 'l3' | 'r3' | 'select' | 'start' | 'up' | 'down' | 'left' | 'right'

export type Buttons = ReadonlySet<ButtonName>

/** As a core of RetroArch numbers them. */
export const MEMORY = { SAVE: 0, RTC: 1, SYSTEM: 2, VIDEO: 3 }

export interface MachineInput {
  /** What the machine's memory is: its contents are read and written from outside while the game runs. */
  memoryTake(length: number): Uint8Array
  onSound(left: number, right: number): void
}

export interface Machine {
  width: number
  height: number
  /** Of the picture on a television. */
  aspect: number
  framesPerSecond: number
  sampleRate: number
  /** Raises an error that the player can read when it is no game of this console. */
  gameLoad(bytes: Uint8Array, fileName: string): void
  /** Emulates one picture. Answers its pixels, red first. */
  frame(players: readonly Buttons[]): Uint32Array
  reset(): void
  stateSave(): Uint8Array
  /** False when the state is none of this machine. */
  stateLoad(bytes: Uint8Array): boolean
  memoryGet(kind: number): Uint8Array | null
  /** A position on the processor's bus; null when nothing can be read there. */
  busRead?(address: number, length: number): Uint8Array | null
  cheatsSet?(codes: string[]): void
  discChange?(index: number): void
}

export type MachineMake = (input: MachineInput) => Machine

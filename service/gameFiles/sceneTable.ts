// Games for consoles that the test card stands in for. Their file is a table of scenes, each a point of the run as the
// console's memory tells of it. START goes to the next one.

/** Bytes by their offset in the console's memory: one, or several that follow each other. All others are 0. */
export type TableScene = Readonly<Record<number, number | readonly number[]>>

/** Bytes that the picture shows with their value, so that a change from outside is seen. */
interface ShownBytes {
  label: string
  at: number
  /** The lowest byte of a number comes first. */
  length?: number
  /** Byte after byte, as for numbers whose digits stand in four bits each. */
  isHex?: boolean
  /** Bytes of the game's file as the core got it, not of the console's memory. */
  isOfFile?: boolean
}

export interface SceneTable {
  scenes: readonly TableScene[]
  shown: readonly ShownBytes[]
}

export interface SceneTableGame extends SceneTable {
  /** What else stands in the file, by its place there, such as a table that is patched before the launch. */
  contents?: TableScene
  /** Of the whole file. */
  length?: number
}

const MARK = 'VANTOR SCENES\n'
const CARTRIDGE_LENGTH = 32_768

/** Writes bytes to their places; those that lie outside are left out. */
export function sceneWrite(memory: Uint8Array, scene: TableScene) {
  for (const [at, bytes] of Object.entries(scene))
    for (const [next, byte] of [bytes].flat().entries()) memory[Number(at) + next] = byte
}

export function sceneTableFile({ scenes, shown, contents = {}, length = CARTRIDGE_LENGTH }: SceneTableGame): Buffer {
  const text = Buffer.from(`${MARK}${JSON.stringify({ scenes, shown } satisfies SceneTable)}\0`)
  if (text.length > Math.min(length, ...Object.keys(contents).map(Number))) throw new Error('The table is too long')
  const file = Buffer.alloc(length)
  text.copy(file)
  sceneWrite(file, contents)
  return file
}

/** Null for any other file. */
export function sceneTableRead(file: Uint8Array): SceneTable | null {
  const decode = (bytes: Uint8Array) => new TextDecoder().decode(bytes)
  if (decode(file.subarray(0, MARK.length)) !== MARK) return null
  return JSON.parse(decode(file.subarray(MARK.length, file.indexOf(0))))
}

/** A value as the picture shows it. */
export function shownBytesText({ label, at, length = 1, isHex }: ShownBytes, bytes: Uint8Array): string {
  const shown = [...bytes.subarray(at, at + length)]
  const text = isHex
    ? shown.map((byte) => byte.toString(16).padStart(2, '0')).join(' ')
    : shown.reduceRight((value, byte) => value * 256 + byte, 0)
  return `${label}: ${shown.length ? text : '-'}`
}

import { deserialize } from 'node:v8'
import type { PackedInput } from './messages'

/** A job's input as the core gave it: its long lists came in pieces. */
export function inputRead(workerData: Partial<PackedInput>): object {
  const { packedLists = {}, ...input } = workerData
  const lists = Object.entries(packedLists).map(([name, pieces]) => [
    name,
    pieces.flatMap((piece) => deserialize(piece)),
  ])
  return { ...input, ...Object.fromEntries(lists) }
}

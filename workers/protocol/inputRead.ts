import { deserialize } from 'node:v8'
import type { PackedInput } from './messages'

/** A job's input, with the long lists that the core has packed in pieces. */
export function inputRead(workerData: Partial<PackedInput>): object {
  const { packedLists = {}, ...input } = workerData
  const lists = Object.entries(packedLists).map(([name, pieces]) => [
    name,
    pieces.flatMap((piece) => deserialize(piece)),
  ])
  return { ...input, ...Object.fromEntries(lists) }
}

// A state as bytes: its numbers and texts as JSON, and its memories behind them as they are. Copying them takes a third of
// a millisecond, so that saving one makes no jerk.
type Memory = Uint8Array | Uint16Array | Uint32Array | Float64Array | Int32Array

const MARK = 'VCS1'
/** Enough to tell games apart. All bytes of a disc would hold up its start. */
const FINGERPRINT_LENGTH = 4 * 1024 * 1024
const KINDS = { Uint8Array, Uint16Array, Uint32Array, Float64Array, Int32Array }

/** Tells the states of one game from those of another. */
export function fingerprintOf(bytes: Uint8Array): number {
  const words = new Uint32Array(bytes.slice(0, Math.min(bytes.length & ~3, FINGERPRINT_LENGTH)).buffer)
  let value = bytes.length
  for (const word of words) value = Math.imul(value ^ word, 0x0100_0193)
  return value >>> 0
}

export function stateBytesPack(state: unknown): Uint8Array {
  const memories: Uint8Array[] = []
  const text = JSON.stringify(state, (_key, value) => {
    if (!ArrayBuffer.isView(value)) return value
    const { buffer, byteOffset, byteLength } = value
    memories.push(new Uint8Array(buffer, byteOffset, byteLength))
    return { memory: value.constructor.name, length: byteLength }
  })
  const head = new TextEncoder().encode(text)
  const length = memories.reduce((sum, memory) => sum + memory.length, 8 + head.length)
  const bytes = new Uint8Array(length)
  bytes.set(new TextEncoder().encode(MARK))
  new DataView(bytes.buffer).setUint32(4, head.length, true)
  bytes.set(head, 8)
  let at = 8 + head.length
  for (const memory of memories) {
    bytes.set(memory, at)
    at += memory.length
  }
  return bytes
}

/** Null for bytes that are no such state, also when a part of them is missing. */
export function stateBytesUnpack(bytes: Uint8Array): Record<string, unknown> | null {
  try {
    if (new TextDecoder().decode(bytes.subarray(0, 4)) !== MARK) return null
    const headLength = new DataView(bytes.buffer, bytes.byteOffset).getUint32(4, true)
    let at = 8 + headLength
    // JSON.parse hands over inner values first, in the order in which they were written.
    const state = JSON.parse(new TextDecoder().decode(bytes.subarray(8, at)), (_key, value) => {
      const Kind = value?.memory && KINDS[value.memory as keyof typeof KINDS]
      if (!Kind) return value
      const part = bytes.slice(at, at + value.length)
      if (part.length !== value.length) throw new Error('The state was cut off')
      at += value.length
      return new Kind(part.buffer) as Memory
    })
    return at === bytes.length ? state : null
  } catch {
    return null
  }
}

// A very small assembler: the games of the demo library are written as lists of bytes with names for their places.

interface Label {
  label: string
}

interface Reference {
  to: string
  /** A distance of one byte, an address of two, or an ARM branch, which counts instructions from the next but one. */
  as: 'near' | 'word' | 'branch'
  /** Added to the address; of a branch, its condition and kind. */
  more: number
}

export type Code = number | Label | Reference | Buffer | readonly Code[]

const SIZES = { near: 1, word: 2, branch: 4 }

export const label = (name: string): Label => ({ label: name })
export const near = (to: string): Reference => ({ to, as: 'near', more: 0 })
export const word = (to: string, more = 0): Reference => ({ to, as: 'word', more })
export const branch = (kind: number, to: string): Reference => ({ to, as: 'branch', more: kind })

function* piecesOf(code: readonly Code[]): Generator<number | Label | Reference | Buffer> {
  for (const piece of code) {
    if (typeof piece === 'number' || Buffer.isBuffer(piece) || 'label' in piece || 'to' in piece) yield piece
    else yield* piecesOf(piece)
  }
}

export function codeCreate(origin: number, code: readonly Code[]): Buffer {
  const pieces = [...piecesOf(code)]
  const places = new Map<string, number>()
  let length = 0
  for (const piece of pieces) {
    if (typeof piece === 'number') length++
    else if (Buffer.isBuffer(piece)) length += piece.length
    else if ('label' in piece) places.set(piece.label, length)
    else length += SIZES[piece.as]
  }
  const bytes = Buffer.alloc(length)
  let at = 0
  for (const piece of pieces) {
    if (typeof piece === 'number') bytes[at++] = piece
    else if (Buffer.isBuffer(piece)) at += piece.copy(bytes, at)
    else if (!('label' in piece)) {
      const place = places.get(piece.to)
      if (place === undefined) throw new Error(`The code names no place "${piece.to}"`)
      if (piece.as === 'near') bytes.writeInt8(place - at - 1, at)
      else if (piece.as === 'word') bytes.writeUInt16LE(origin + place + piece.more, at)
      else bytes.writeUInt32LE(((piece.more << 24) | (((place - at - 8) >> 2) & 0xffffff)) >>> 0, at)
      at += SIZES[piece.as]
    }
  }
  return bytes
}

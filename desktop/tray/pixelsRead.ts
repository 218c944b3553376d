// Reads the program's own icons: PNG files with eight bits for each of four colours, and no interlacing.
import { inflateSync } from 'node:zlib'

export interface Pixels {
  width: number
  height: number
  /** Opacity, red, green, blue for each pixel, as panels of the Linux desktops want them. */
  data: Buffer
}

const SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex')

export function pixelsRead(file: Buffer): Pixels {
  if (!file.subarray(0, 8).equals(SIGNATURE)) throw new Error('Not a PNG file')
  const width = file.readUInt32BE(16)
  const height = file.readUInt32BE(20)
  if (file[24] !== 8 || file[25] !== 6 || file[28] !== 0) throw new Error('Not a plain PNG file with four colours')
  const packed: Buffer[] = []
  for (let at = 8; at < file.length; ) {
    const length = file.readUInt32BE(at)
    if (file.toString('latin1', at + 4, at + 8) === 'IDAT') packed.push(file.subarray(at + 8, at + 8 + length))
    at += length + 12
  }
  const lines = inflateSync(Buffer.concat(packed))
  const stride = width * 4
  const colours = Buffer.alloc(stride * height)
  for (let row = 0; row < height; row++) lineUnfilter(lines, colours, row, stride)
  const data = Buffer.alloc(colours.length)
  for (let at = 0; at < colours.length; at += 4) {
    data[at] = colours[at + 3]
    colours.copy(data, at + 1, at, at + 3)
  }
  return { width, height, data }
}

/** Reverses the PNG filter of one line: it stores differences to the pixels on the left, above, and above left. */
function lineUnfilter(lines: Buffer, colours: Buffer, row: number, stride: number) {
  const from = row * (stride + 1)
  const to = row * stride
  const filter = lines[from]
  for (let index = 0; index < stride; index++) {
    const left = index >= 4 ? colours[to + index - 4] : 0
    const above = row ? colours[to + index - stride] : 0
    const corner = row && index >= 4 ? colours[to + index - stride - 4] : 0
    const predicted = [0, left, above, (left + above) >> 1, nearest(left, above, corner)][filter]
    colours[to + index] = lines[from + 1 + index] + predicted
  }
}

function nearest(left: number, above: number, corner: number): number {
  const estimate = left + above - corner
  const [toLeft, toAbove, toCorner] = [left, above, corner].map((value) => Math.abs(estimate - value))
  if (toLeft <= toAbove && toLeft <= toCorner) return left
  return toAbove <= toCorner ? above : corner
}

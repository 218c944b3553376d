import { crc32, deflateSync } from 'node:zlib'

const SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

function partCreate(name: string, content: Buffer): Buffer {
  const part = Buffer.alloc(content.length + 12)
  part.writeUInt32BE(content.length, 0)
  part.write(name, 4, 'latin1')
  content.copy(part, 8)
  part.writeUInt32BE(crc32(part.subarray(4, -4)), part.length - 4)
  return part
}

/** A picture file of pixels that are RGBA bytes. */
export function pngCreate({ width, height, pixels }: { width: number; height: number; pixels: Uint32Array }): Buffer {
  const bytes = Buffer.from(pixels.buffer, pixels.byteOffset, pixels.byteLength)
  const line = width * 4
  // Before each line stands how it is filtered: not at all.
  const lines = Buffer.alloc((line + 1) * height)
  for (let y = 0; y < height; y++) bytes.copy(lines, y * (line + 1) + 1, y * line, (y + 1) * line)
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width, 0)
  head.writeUInt32BE(height, 4)
  // Eight bits for each of the four colours of a pixel.
  head.set([8, 6, 0, 0, 0], 8)
  return Buffer.concat([
    SIGNATURE,
    partCreate('IHDR', head),
    partCreate('IDAT', deflateSync(lines)),
    partCreate('IEND', Buffer.alloc(0)),
  ])
}

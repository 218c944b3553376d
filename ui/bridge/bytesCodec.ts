import type { BytesCodec } from '../../common/bridge/plainData'

// `String.fromCharCode` takes its values as arguments, and the stack holds only so many.
const BLOCK = 0x8000

export const bytesCodec: BytesCodec = {
  encode(bytes) {
    const blocks: string[] = []
    for (let start = 0; start < bytes.length; start += BLOCK)
      blocks.push(String.fromCharCode(...bytes.subarray(start, start + BLOCK)))
    return btoa(blocks.join(''))
  },
  decode(text) {
    const binary = atob(text)
    const bytes = new Uint8Array(binary.length)
    for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index)
    return bytes
  },
}

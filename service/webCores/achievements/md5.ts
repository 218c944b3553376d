// The browser has no MD5 of its own, and the site of RetroAchievements knows games by nothing else.
const SHIFTS = Uint8Array.of(7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21)
const SINES = Int32Array.from({ length: 64 }, (_, at) => Math.floor(Math.abs(Math.sin(at + 1)) * 2 ** 32))
const BLOCK = 64
/** Hashing a large game in one go would delay its frames. */
const BYTES_AT_ONCE = 128 * 1024

function blocksAdd(sums: Int32Array, bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const words = new Int32Array(16)
  for (let block = 0; block < bytes.length; block += BLOCK) {
    for (let at = 0; at < 16; at++) words[at] = view.getInt32(block + at * 4, true)
    let [a, b, c, d] = [sums[0]!, sums[1]!, sums[2]!, sums[3]!]
    for (let at = 0; at < 64; at++) {
      let [mixed, word] = [0, at]
      if (at < 16) mixed = (b & c) | (~b & d)
      else if (at < 32) {
        mixed = (d & b) | (~d & c)
        word = 5 * at + 1
      } else if (at < 48) {
        mixed = b ^ c ^ d
        word = 3 * at + 5
      } else {
        mixed = c ^ (b | ~d)
        word = 7 * at
      }
      const sum = (a + mixed + SINES[at]! + words[word & 15]!) | 0
      const shift = SHIFTS[((at >> 4) << 2) | (at & 3)]!
      a = d
      d = c
      c = b
      b = (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0
    }
    sums[0]! += a
    sums[1]! += b
    sums[2]! += c
    sums[3]! += d
  }
}

/** In lower-case hexadecimal. */
export async function md5(bytes: Uint8Array): Promise<string> {
  const sums = Int32Array.of(0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476)
  const whole = bytes.length - (bytes.length % BLOCK)
  for (let at = 0; at < whole; at += BYTES_AT_ONCE) {
    blocksAdd(sums, bytes.subarray(at, Math.min(at + BYTES_AT_ONCE, whole)))
    if (whole > BYTES_AT_ONCE) await new Promise((resolve) => setTimeout(resolve))
  }
  // MD5 pads the last block with a 1 bit, zeros and the length in bits.
  const rest = bytes.subarray(whole)
  const end = new Uint8Array(rest.length < BLOCK - 8 ? BLOCK : 2 * BLOCK)
  end.set(rest)
  end[rest.length] = 0x80
  const view = new DataView(end.buffer)
  view.setUint32(end.length - 8, bytes.length << 3, true)
  view.setUint32(end.length - 4, bytes.length >>> 29, true)
  blocksAdd(sums, end)
  return [...new Uint8Array(sums.buffer)].map((byte) => byte.toString(16).padStart(2, '0')).join('')
}

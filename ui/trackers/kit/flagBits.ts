/** Bit 8 is the lowest one of the second byte. Missing bytes hold nothing. */
export const flagBitGet = (bytes: ArrayLike<number>, bit: number): boolean =>
  (((bytes[bit >> 3] ?? 0) >> (bit & 7)) & 1) === 1

export function flagBitSet(bytes: number[], bit: number): void {
  bytes[bit >> 3] = (bytes[bit >> 3] ?? 0) | (1 << (bit & 7))
}

/** Two decimal digits in a byte, or four in a word: 0x42 reads 42. */
export function packedDecimalRead(value: number): number {
  const digit = (place: number) => (value >> (4 * place)) & 15
  return digit(3) * 1000 + digit(2) * 100 + digit(1) * 10 + digit(0)
}

/** Halves go up. */
export const clampRound = (value: number, least: number, most: number): number =>
  Math.min(most, Math.max(least, Math.round(value)))

/** A number as so many decimal digits, each in half a byte. */
export function packedDecimalEncode(value: number, digits: number): number {
  const text = String(clampRound(value, 0, 10 ** digits - 1))
  return Number.parseInt(text, 16)
}

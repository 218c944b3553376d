import { coreMemoryRead, type MemoryEmulator } from './coreMemory'

export const HEX_LINE_BYTES = 16

const CELLS = Array.from({ length: 256 }, (_, byte) => byte.toString(16).toUpperCase().padStart(2, '0'))
const SIGNS = CELLS.map((_, byte) => (byte >= 32 && byte <= 126 ? String.fromCharCode(byte) : '.'))

/** The bytes from `offset` on, as numbers and as text. `address` is that of the first of all bytes. */
export function hexLine(bytes: Uint8Array, offset: number, address: number): string {
  let [cells, signs] = ['', '']
  for (let at = offset; at < offset + HEX_LINE_BYTES; at++) {
    const byte = bytes[at]
    cells += byte === undefined ? '   ' : `${CELLS[byte]} `
    signs += byte === undefined ? ' ' : SIGNS[byte]
  }
  return `${(address + offset).toString(16).toUpperCase().padStart(4, '0')}: ${cells} ${signs}`
}

export function* hexLines(bytes: Uint8Array, address: number): Generator<string> {
  for (let offset = 0; offset < bytes.length; offset += HEX_LINE_BYTES) yield hexLine(bytes, offset, address)
}

export function coreMemoryHexDump(emulator: MemoryEmulator, address: number, length: number): string[] {
  const bytes = coreMemoryRead(emulator, address, length)
  return bytes ? [...hexLines(bytes, address)] : ['[unable to read memory]']
}

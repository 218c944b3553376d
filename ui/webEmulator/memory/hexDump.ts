/*
 * Turns a block of the game's memory into the lines of a hex dump. The lines come from a
 * generator, so a long dump can be written piece by piece; `coreMemoryHexDump` reads the block
 * itself and collects them.
 */
import { coreMemoryRead, type MemoryEmulator } from './coreMemory'

export const HEX_LINE_BYTES = 16

/**
 * Both tables are indexed by the byte: 0x53 gives `53` and `S`, 0 gives `00` and a dot.
 */
const CELLS = Array.from({ length: 256 }, (_, byte) => byte.toString(16).toUpperCase().padStart(2, '0'))
const SIGNS = CELLS.map((_, byte) => (byte >= 32 && byte <= 126 ? String.fromCharCode(byte) : '.'))

/**
 * Formats the bytes from `offset` on as hexadecimal and text. `address` is the address of the first byte of the array.
 */
export function hexLine(bytes: Uint8Array, offset: number, address: number): string {
  let [cells, signs] = ['', '']
  for (let at = offset; at < offset + HEX_LINE_BYTES; at++) {
    const byte = bytes[at]
    // Past the end of the array, blanks as wide as a cell keep the text column in place.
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

import { CoreMemoryId, littleEndianRead, type MemoryEmulator } from './coreMemory'
import { ramView } from './memoryAccess'

/** Includes both ends. */
export interface MemoryRange {
  start: number
  end: number
}

/** All reads return null for an address outside the ranges. */
export interface MemoryRangeReader {
  readU8(address: number): number | null
  readU16LE(address: number): number | null
  /** A signed number. */
  readU32LE(address: number): number | null
}

/**
 * Reads the game's memory at the moment of each call. Make a new reader for each poll: when a core enlarges its heap,
 * old readers see stale memory. Null when one of the ranges cannot be read.
 */
export function createMemoryRangeReader(
  emulator: MemoryEmulator,
  ranges: readonly MemoryRange[],
  id: number = CoreMemoryId.SYSTEM_RAM,
): MemoryRangeReader | null {
  const parts: (MemoryRange & { view: Uint8Array })[] = []
  for (const { start, end } of rangesMerge(ranges)) {
    const view = ramView(emulator, start, Math.max(0, end - start + 1), id)
    if (!view) return null
    parts.push({ start, end, view })
  }
  const readU8 = (address: number) => {
    const part = parts.find(({ start, end }) => start <= address && address <= end)
    return part?.view[address - part.start] ?? null
  }
  const numberRead = (length: number) => (address: number) => littleEndianRead(length, (at) => readU8(address + at))
  return { readU8, readU16LE: numberRead(2), readU32LE: numberRead(4) }
}

function rangesMerge(ranges: readonly MemoryRange[]): MemoryRange[] {
  const merged: MemoryRange[] = []
  for (const { start, end } of [...ranges].sort((one, other) => one.start - other.start)) {
    const last = merged.at(-1)
    if (last && start <= last.end + 1) last.end = Math.max(last.end, end)
    else merged.push({ start, end })
  }
  return merged
}

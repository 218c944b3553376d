// Direct reads and writes of the game's memory, for trackers that need many each second. Without direct access, reads
// return null and writes do nothing.
import { CoreMemoryId, coreMemoryView, littleEndianRead, type MemoryEmulator } from './coreMemory'

export const ramView = coreMemoryView

const ramRead = (length: number) => (emulator: MemoryEmulator, offset: number) => {
  const view = ramView(emulator, offset, length)
  return littleEndianRead(length, (at) => view?.[at])
}
export const ramReadU8 = ramRead(1)
export const ramReadU16 = ramRead(2)

const readOnly = new WeakSet<MemoryEmulator>()

/** RetroAchievements can ban players whose game memory is changed in hardcore mode, so nothing is written then. */
export function memoryReadOnlySet(emulator: MemoryEmulator, isReadOnly: boolean): void {
  if (isReadOnly) readOnly.add(emulator)
  else readOnly.delete(emulator)
}

export function ramWrite(
  emulator: MemoryEmulator,
  offset: number,
  bytes: ArrayLike<number>,
  id: number = CoreMemoryId.SYSTEM_RAM,
): boolean {
  if (readOnly.has(emulator)) return false
  const view = bytes.length ? ramView(emulator, offset, bytes.length, id) : null
  if (view?.length !== bytes.length) return false
  view.set(bytes)
  return true
}

const clamp = (value: number, max: number) => Math.min(Math.max(value | 0, 0), max)
export const clampU16 = (value: number) => clamp(value, 0xffff)

export const ramWriteU8 = (emulator: MemoryEmulator, offset: number, value: number) =>
  ramWrite(emulator, offset, [clamp(value, 0xff)])

export function ramWriteU16(emulator: MemoryEmulator, offset: number, value: number): boolean {
  const word = clampU16(value)
  return ramWrite(emulator, offset, [word & 0xff, word >> 8])
}

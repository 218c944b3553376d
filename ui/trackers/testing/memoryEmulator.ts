// A running game for tests of trackers: nothing but the memory of its console.
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'

const RAM_LENGTH = 0x2000

export function memoryEmulatorCreate(bytes: Record<number, number> = {}) {
  const heap = new Uint8Array(1 + RAM_LENGTH)
  const ram = heap.subarray(1)
  for (const [address, byte] of Object.entries(bytes)) ram[Number(address)] = byte
  const module = { HEAPU8: heap, _cmd_get_memory_ptr: () => 1, _cmd_get_memory_size: () => RAM_LENGTH }
  return { emulator: { getEmscriptenModule: () => module } as unknown as MemoryEmulator, ram }
}

// A running game for tests of trackers: nothing but the memory of its console.
import { CoreMemoryId, type MemoryEmulator } from '../../webEmulator/memory/coreMemory'

/** As much as a Master System has. */
const RAM_LENGTH = 0x2000
const VIDEO_LENGTH = 0x4000

export function memoryEmulatorCreate(bytes: Record<number, number> = {}) {
  // Nothing lies at address 0, which stands for no memory.
  const heap = new Uint8Array(1 + RAM_LENGTH + VIDEO_LENGTH)
  const ram = heap.subarray(1, 1 + RAM_LENGTH)
  const video = heap.subarray(1 + RAM_LENGTH)
  for (const [address, byte] of Object.entries(bytes)) ram[Number(address)] = byte
  const memoryOf = (id: number) => (id === CoreMemoryId.VIDEO_RAM ? video : ram)
  const module = {
    HEAPU8: heap,
    _cmd_get_memory_ptr: (id: number) => memoryOf(id).byteOffset,
    _cmd_get_memory_size: (id: number) => memoryOf(id).length,
  }
  return { emulator: { getEmscriptenModule: () => module } as unknown as MemoryEmulator, ram, video }
}

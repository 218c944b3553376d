import type { CoreModule } from '../webEmulator/runtime/CoreModule'
import type { Corvane } from '../webEmulator/runtime/Corvane'

export const RAM_START = 100
const RAM_LENGTH = 2048

/** The core of a running game that shows 2 KiB of memory, in a heap with other things around it. */
export function coreStandIn(changes: Partial<CoreModule> = {}) {
  const heap = new Uint8Array(4096)
  const module = {
    HEAPU8: heap,
    _cmd_get_memory_ptr: (kind: number) => (kind === 2 ? RAM_START : 0),
    _cmd_get_memory_size: (kind: number) => (kind === 2 ? RAM_LENGTH : 0),
    ...changes,
  } as CoreModule
  return {
    emulator: { getEmscriptenModule: () => module } as unknown as Corvane,
    ram: heap.subarray(RAM_START, RAM_START + RAM_LENGTH),
  }
}

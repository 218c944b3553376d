// Probes which memory the running core exposes.
import { type CoreModule, coreModuleOf } from '../runtime/CoreModule'
import { CoreMemoryId, coreCommandCall, coreMemoryRegion, hasCommandBridge, type MemoryEmulator } from './coreMemory'

export interface CoreMemoryProbe {
  hasModule: boolean
  hasHEAPU8: boolean
  /**
   * The length of `HEAPU8` in bytes, or 0 without one.
   */
  heapSize: number
  exportedFunctions: string[]
  hasCmdBridge: boolean
  /** Whether the console's main memory can be read directly, without a command for each read. */
  hasDirectAccess: boolean
  /**
   * An offset into `HEAPU8`. Pointer and size both stay 0 when the core gives no region, and
   * `useDumpRegion` then falls back to a length of 8192.
   */
  systemRamPtr: number
  systemRamSize: number
  /** The core's reply to a first read command. */
  cmdBridgeTest: string | null
  error: string | null
}

const TEST_COMMAND = 'READ_CORE_MEMORY 0 16'

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** Never throws: errors are part of the result. */
export function coreMemoryProbe(emulator: MemoryEmulator): CoreMemoryProbe {
  // These defaults stand for a core that shows nothing. The steps below fill them one after
  // another, so an error partway keeps what was already found and leaves the rest as it is here.
  const probe: CoreMemoryProbe = {
    hasModule: false,
    hasHEAPU8: false,
    heapSize: 0,
    exportedFunctions: [],
    hasCmdBridge: false,
    hasDirectAccess: false,
    systemRamPtr: 0,
    systemRamSize: 0,
    cmdBridgeTest: null,
    error: null,
  }
  const module = coreModuleOf(emulator)
  if (!module) return { ...probe, error: 'Module not available' }
  try {
    probe.hasModule = true
    probe.hasHEAPU8 = Boolean(module.HEAPU8)
    probe.heapSize = module.HEAPU8?.length ?? 0
    probe.exportedFunctions = exportedFunctionsGet(module)
    probe.hasCmdBridge = hasCommandBridge(module)
    const region = coreMemoryRegion(module, CoreMemoryId.SYSTEM_RAM)
    if (region) Object.assign(probe, { hasDirectAccess: true, systemRamPtr: region.ptr, systemRamSize: region.size })
    if (probe.hasCmdBridge) probe.cmdBridgeTest = bridgeTest(module)
  } catch (error) {
    probe.error = messageOf(error)
  }
  return probe
}

/**
 * Has its own `try`, so that a failing command becomes the text of `cmdBridgeTest` and `error`
 * stays null.
 */
function bridgeTest(module: CoreModule): string | null {
  try {
    return coreCommandCall(module, TEST_COMMAND)
  } catch (error) {
    return `ERROR: ${messageOf(error)}`
  }
}

function exportedFunctionsGet(module: CoreModule): string[] {
  const namesOf = (owner: object) =>
    Object.entries(owner).flatMap(([name, value]) => (typeof value === 'function' ? name : []))
  const names = namesOf(module).filter((name) => name.startsWith('_'))
  // Leaves out what the module already exports with an underscore: `retro_run` is dropped when
  // there is a `_retro_run`, while a `malloc` without such a twin is listed as `asm.malloc`.
  const inner = namesOf(module.asm ?? {}).filter((name) => !names.includes(`_${name}`))
  return [...names, ...inner.map((name) => `asm.${name}`)].sort()
}

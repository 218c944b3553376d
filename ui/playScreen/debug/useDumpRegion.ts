import { useEffect, useState } from 'react'
import { type CoreMemoryProbe, coreMemoryProbe } from '../../webEmulator/memory/coreMemoryProbe'
import type { Corvane } from '../../webEmulator/runtime/Corvane'

/** The region of the console's memory that all debug tools read. */
export interface DumpRegion {
  /** What the core exposes of its memory; null until it has been probed. */
  probe: CoreMemoryProbe | null
  canRead: boolean
  address: number
  length: number
  lengthMax: number
  /** Both setters keep the region inside the memory. */
  addressSet(address: number): void
  lengthSet(length: number): void
}

/** The properties of every debug tool. */
export interface ToolProps {
  emulator: Corvane
  dump: DumpRegion
}

/** The length to read when a core only answers read commands and does not tell its memory's size. */
const LENGTH_UNKNOWN = 8192

const lengthMaxOf = (probe: CoreMemoryProbe | null) => probe?.systemRamSize || LENGTH_UNKNOWN

export function useDumpRegion(emulator: Corvane | null): DumpRegion {
  const [probe, setProbe] = useState<CoreMemoryProbe | null>(null)
  const [{ address, length }, setRegion] = useState({ address: 0, length: LENGTH_UNKNOWN })
  const lengthMax = lengthMaxOf(probe)

  useEffect(() => {
    if (!emulator) return
    const found = coreMemoryProbe(emulator)
    setProbe(found)
    setRegion({ address: 0, length: lengthMaxOf(found) })
  }, [emulator])

  const regionSet = (address: number, length: number) =>
    setRegion({ length, address: Math.max(0, Math.min(address, lengthMax - length)) })
  return {
    probe,
    canRead: Boolean(probe?.hasCmdBridge || probe?.hasDirectAccess),
    address,
    length,
    lengthMax,
    addressSet: (address) => regionSet(address, length),
    lengthSet: (length) => regionSet(address, length),
  }
}

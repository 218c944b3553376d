import { useEffect, useState } from 'react'
import { type CoreMemoryProbe, coreMemoryProbe } from '../memory/coreMemoryProbe'
import type { Corvane } from '../runtime/Corvane'

/** The part of the console's memory that the tools look at. */
export interface DumpRegion {
  /** What the core shows of itself; null before there is one. */
  probe: CoreMemoryProbe | null
  canRead: boolean
  address: number
  length: number
  lengthMax: number
  /** These keep the region inside the memory. */
  addressSet(address: number): void
  lengthSet(length: number): void
}

/** What each tool gets. */
export interface ToolProps {
  emulator: Corvane
  dump: DumpRegion
}

/** How much is read of a core that only answers questions, and does not tell how much there is. */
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

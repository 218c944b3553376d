import { useState } from 'react'
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { ramWriteU8 } from '../../webEmulator/memory/memoryAccess'

interface MemoryChoiceOptions {
  /** Null in a preview, where the choice is only shown. */
  emulator: MemoryEmulator | null
  /** Where the game keeps what is chosen. */
  address: number
  /** What the last look into the memory found there. */
  polled: number
  /** After the game has the new value. */
  onWritten?: (emulator: MemoryEmulator, value: number) => void
}

/** A value that the player chooses beside the game. */
export function useMemoryChoice({ emulator, address, polled, onWritten }: MemoryChoiceOptions) {
  const [chosen, show] = useChoiceShown(polled)
  const choose = (value: number) => {
    if (value === chosen) return
    if (emulator) {
      if (!ramWriteU8(emulator, address, value)) return
      onWritten?.(emulator, value)
    }
    show(value)
  }
  return [chosen, choose] as const
}

/** What the player has chosen is shown at once, and until the game's memory says the same. */
export function useChoiceShown(polled: number) {
  const [pending, setPending] = useState<number | null>(null)
  if (pending !== null && pending === polled) setPending(null)
  return [pending ?? polled, setPending as (value: number) => void] as const
}

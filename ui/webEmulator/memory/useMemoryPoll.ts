import { useState } from 'react'
import { useFramePoller } from './useFramePoller'

interface MemoryPollOptions<State, Emulator> {
  /** Without one nothing is read, as in the preview of a tracker. */
  emulator: Emulator | null | undefined
  decoder: (emulator: Emulator) => State
  /** Whether it polls from the start. */
  autoPoll?: boolean
  pollMs?: number
}

const POLL_MS = 100

/** Reads the running game again and again, and keeps what the decoder made of it last. */
export function useMemoryPoll<State, Emulator>({
  emulator,
  decoder,
  autoPoll = false,
  pollMs = POLL_MS,
}: MemoryPollOptions<State, Emulator>) {
  const [polling, setPolling] = useState(autoPoll)
  // In a record of its own, so that every tick counts as a change, also when a decoder fills the same object again.
  const [latest, setLatest] = useState<{ state: State | null }>({ state: null })
  const { readNow } = useFramePoller({
    polling,
    intervalMs: pollMs,
    enabled: Boolean(emulator),
    onTick: () => emulator && setLatest({ state: decoder(emulator) }),
  })
  return { state: latest.state, polling, setPolling, readNow }
}

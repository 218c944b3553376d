import { useState } from 'react'
import { useFramePoller } from './useFramePoller'

interface MemoryPollOptions<State, Emulator> {
  /** Without an emulator nothing is read, as in the preview of a tracker. */
  emulator: Emulator | null | undefined
  decoder: (emulator: Emulator) => State
  /** Whether polling starts at once. */
  autoPoll?: boolean
  pollMs?: number
}

const POLL_MS = 100

/** Polls the running game's memory and holds the decoder's last result. */
export function useMemoryPoll<State, Emulator>({
  emulator,
  decoder,
  autoPoll = false,
  pollMs = POLL_MS,
}: MemoryPollOptions<State, Emulator>) {
  const [polling, setPolling] = useState(autoPoll)
  // Wrapped in a new object, so that React sees every tick as a change, also when the decoder returns the same object
  // again.
  const [latest, setLatest] = useState<{ state: State | null }>({ state: null })
  const { readNow } = useFramePoller({
    polling,
    intervalMs: pollMs,
    enabled: Boolean(emulator),
    onTick: () => emulator && setLatest({ state: decoder(emulator) }),
  })
  return { state: latest.state, polling, setPolling, readNow }
}

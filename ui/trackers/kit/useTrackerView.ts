import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { useMemoryPoll } from '../../webEmulator/memory/useMemoryPoll'
import type { TrackerViewProps } from './TrackerViewProps'
import { useTrackerReadOnly } from './trackerReadOnly'

interface TrackerViewOptions<State> {
  props: TrackerViewProps
  decoder: (emulator: MemoryEmulator) => State | null
  isPlausible: (state: State | null) => boolean
  /** What the preview shows in the place of a game. */
  preview: () => State
}

/** What every tracker does first: look into the game's memory, and judge whether it tells of a game in progress. */
export function useTrackerView<State>({ props, decoder, isPlausible, preview }: TrackerViewOptions<State>) {
  const { emulator = null, pollMs, bezelTestMode: isPreview = false, autoPoll = true } = props
  const { state: polled } = useMemoryPoll({
    emulator: isPreview ? null : emulator,
    decoder,
    autoPoll: autoPoll && !isPreview,
    pollMs,
  })
  const lockedText = useTrackerReadOnly()
  const isPlaying = !isPreview && isPlausible(polled)
  return {
    /** Null while there is nothing to show. */
    state: isPreview ? preview() : isPlaying ? polled : null,
    /** What the memory told last, whether that is a game in progress or not. */
    polled,
    isPreview,
    /** The memory tells of a game in progress, so what the player has reached may be kept. */
    isPlaying,
    /** For what the player chooses beside the game. Null in a preview. */
    emulator: isPreview ? null : emulator,
    canChoose: (isPreview || isPlaying) && lockedText === null,
    lockedText,
  }
}

/*
 * Links the selected slot in the game's memory to the two directions of a cycle through the usable
 * slots, and offers that step both to the tracker's tab actions and to the caller's own buttons.
 */
import { cycleNextId } from '../kit/cycleNextId'
import { useMemoryChoice } from '../kit/useMemoryChoice'
import { useTrackerActions } from '../kit/useTrackerInput'
import type { useTrackerView } from '../kit/useTrackerView'
import { SELECTED_SLOT, type ZeldaState, zeldaAvailableSlots } from './zeldaState'

/** The item on the B button. R1 goes to the next one, L1 back. */
export function useSlotCycle({ state, emulator, canChoose }: ReturnType<typeof useTrackerView<ZeldaState>>) {
  const [slot, choose] = useMemoryChoice({
    emulator,
    address: SELECTED_SLOT,
    polled: state?.selectedItemSlot ?? 0,
  })
  const cycle = (step: 1 | -1) => {
    // Undefined, when choosing is not possible or there is no next slot, leaves the memory alone.
    const next = canChoose && state ? cycleNextId(zeldaAvailableSlots(state), slot, step) : undefined
    if (next !== undefined) choose(next)
  }
  useTrackerActions(canChoose && state ? { tabNext: () => cycle(1), tabPrev: () => cycle(-1) } : null)
  return { slot, cycle }
}

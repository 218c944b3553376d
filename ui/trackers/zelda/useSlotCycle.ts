import { cycleNextId } from '../kit/cycleNextId'
import { useMemoryChoice } from '../kit/useMemoryChoice'
import { useTrackerInput } from '../kit/useTrackerInput'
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
    const next = canChoose && state ? cycleNextId(zeldaAvailableSlots(state), slot, step) : undefined
    if (next !== undefined) choose(next)
  }
  useTrackerInput((action, _device, isRepeat) => {
    if (!canChoose || !state || (action !== 'tabPrev' && action !== 'tabNext')) return false
    if (!isRepeat) cycle(action === 'tabNext' ? 1 : -1)
    return true
  })
  return { slot, cycle }
}

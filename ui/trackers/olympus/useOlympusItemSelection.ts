/*
 * Lets the player change the selected weapon and sacred item from the tracker. The polled state
 * supplies the current ids and what is owned; a choice goes through useMemoryChoice to the item's
 * address, with the icon refresh as its onWritten callback. Clicks and shoulder buttons share the
 * same setters, and neither does anything until the hook is enabled and has a state.
 */
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { cycleNextId } from '../kit/cycleNextId'
import { useMemoryChoice } from '../kit/useMemoryChoice'
import { useTrackerActions } from '../kit/useTrackerInput'
import { type OlympusState, SELECTED_TOOL, SELECTED_WEAPON } from './olympusState'
import { sacredIconRefresh, weaponIconRefresh } from './olympusStatusBar'
import { OLYMPUS_SACRED_ITEMS, OLYMPUS_WEAPONS, type OlympusChoice } from './olympusTables'

interface ItemSelectionOptions {
  emulator: MemoryEmulator | null
  enabled: boolean
  state: OlympusState | null
}

/**
 * Pairs rows with flags by place: weapons owned as [true, false, true, false] give the ids 0 and
 * 2. Without a state the list is empty.
 */
const idsOwned = (items: readonly OlympusChoice[], owned: readonly boolean[] | undefined) =>
  items.filter((_, place) => owned?.[place]).map(({ id }) => id)

/** Weapon and sacred item, chosen by a click on their tile or with the pad's shoulder buttons. */
export function useOlympusItemSelection({ emulator, enabled, state }: ItemSelectionOptions) {
  const [selectedWeapon, weaponSet] = useMemoryChoice({
    emulator,
    address: SELECTED_WEAPON,
    polled: state?.selectedWeapon ?? 0,
    onWritten: weaponIconRefresh,
  })
  const [selectedTool, toolSet] = useMemoryChoice({
    emulator,
    address: SELECTED_TOOL,
    polled: state?.selectedTool ?? 0,
    onWritten: sacredIconRefresh,
  })
  const isReady = enabled && state !== null
  const weaponIds = idsOwned(OLYMPUS_WEAPONS, state?.weapons)
  const toolIds = idsOwned(OLYMPUS_SACRED_ITEMS, state?.sacred)

  // Nothing is set when cycleNextId has no id to offer.
  const cycle = (ids: number[], current: number, set: (id: number) => void) => (step: number) => {
    const next = isReady ? cycleNextId(ids, current, step) : undefined
    if (next !== undefined) set(next)
  }
  const cycleWeapon = cycle(weaponIds, selectedWeapon, weaponSet)
  const cycleTool = cycle(toolIds, selectedTool, toolSet)

  // Each button steps forward through its own list: tabNext for weapons, tabPrev for sacred items.
  useTrackerActions(isReady ? { tabNext: () => cycleWeapon(1), tabPrev: () => cycleTool(1) } : null)

  return {
    selectedWeapon,
    selectedTool,
    cycleWeapon: (step = 1) => cycleWeapon(step),
    cycleTool: (step = 1) => cycleTool(step),
    // An id that isn't owned is refused here, before it can reach the game's memory.
    selectWeapon: (id: number) => isReady && weaponIds.includes(id) && weaponSet(id),
    selectTool: (id: number) => isReady && toolIds.includes(id) && toolSet(id),
  }
}

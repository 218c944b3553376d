/*
 * Derives what the tabs of the menu settings show from the stored settings and the available
 * systems, and works out the list that a click on a checkbox leaves behind. Both functions go by
 * system codes and keep no state.
 */
import type { System } from '../../../common/records'
import {
  groupSystemsByMaker,
  orderSystemGroups,
  type SystemsMenuSettings,
  systemsMenuSplit,
} from '../../state/systems/systemsMenu'

/** What the settings say of the systems that the player has now. Hidden ones are listed, too. */
export function menuViewGet(systems: readonly System[], settings: SystemsMenuSettings) {
  const codes = systems.map(({ code }) => code as string)
  // Keeps the stored order and drops unknown codes: with nes and snes available, a stored list of
  // gba and snes becomes snes.
  const available = (stored: string[]) => stored.filter((code) => codes.includes(code))
  // Hiding is switched off for this split, so that a hidden system keeps its place in the order
  // lists.
  const { pinned, others } = systemsMenuSplit(systems, { ...settings, hiddenSystemCodes: [] })
  return {
    systems: systemsMenuSplit(systems, { systemsOrderFlat: settings.systemsOrderFlat }).pinned,
    pinnedCodes: available(settings.pinnedSystemCodes ?? codes),
    hiddenCodes: available(settings.hiddenSystemCodes ?? []),
    pinnedOrder: pinned.map(({ code }) => code as string),
    othersOrder: others.map(({ code }) => code as string),
    groups: orderSystemGroups([...groupSystemsByMaker(pinned).keys()], settings.groupsOrder),
  }
}

/**
 * The code is taken out before it is added, so it is never held twice and a newly checked one
 * comes last: a, b with a switched on gives b, a.
 */
export const withCode = (codes: readonly string[], code: string, isOn: boolean): string[] => {
  const others = codes.filter((held) => held !== code)
  return isOn ? [...others, code] : others
}

// Which systems the sidebar shows, and in which order.
import { SystemCodeType } from '../../../common/enumerations'
import type { System } from '../../../common/records'

/** Stored under SYSTEMS_MENU_SETTINGS. */
export interface SystemsMenuSettings {
  /** Pinned systems stand in sections by manufacturer. */
  groupByCategory?: boolean
  groupsOrder?: string[]
  /**
   * Codes in the wished order. Systems missing here follow, sorted by code.
   */
  systemsOrderFlat?: string[]
  /** Absent: all of them. */
  pinnedSystemCodes?: string[]
  /**
   * Wins over `pinnedSystemCodes`: a hidden system appears neither in the menu nor behind "Other".
   */
  hiddenSystemCodes?: string[]
}

type MenuSystem = Pick<System, 'code' | 'title' | 'manufacturer'>

export const systemMenuLabel = ({ code, title }: Pick<System, 'code' | 'title'>) =>
  code === SystemCodeType.PC ? 'Games' : title

/** The systems that stand in the menu itself, and those behind its "Other". */
export function systemsMenuSplit<Row extends MenuSystem>(
  systems: readonly Row[],
  { systemsOrderFlat = [], pinnedSystemCodes, hiddenSystemCodes = [] }: SystemsMenuSettings,
): { pinned: Row[]; others: Row[] } {
  // Unlisted systems share the rank after the last listed one, so the comparison falls through to
  // their codes. With ['SNES', 'NES'], SNES has 0, NES 1, and GB and PS1 both 2, which puts GB
  // first.
  const rank = ({ code }: Row) => {
    const index = systemsOrderFlat.indexOf(code)
    return index < 0 ? systemsOrderFlat.length : index
  }
  // `filter` makes a new array, so the sort leaves the caller's list as it was.
  const visible = systems
    .filter(({ code }) => !hiddenSystemCodes.includes(code))
    .sort((left, right) => rank(left) - rank(right) || left.code.localeCompare(right.code))
  // An absent list pins everything, an empty one nothing.
  const isPinned = ({ code }: Row) => pinnedSystemCodes?.includes(code) ?? true
  return { pinned: visible.filter(isPinned), others: visible.filter((system) => !isPinned(system)) }
}

export function groupSystemsByMaker<Row extends MenuSystem>(systems: readonly Row[]): Map<string, Row[]> {
  const groups = new Map<string, Row[]>()
  for (const system of systems) {
    // An empty manufacturer goes to "Other" as well as a missing one.
    const key = system.manufacturer || 'Other'
    groups.set(key, [...(groups.get(key) ?? []), system])
  }
  return groups
}

/** LASER_DISCS reads "Laser Discs". */
export const formatSystemGroupLabel = (key: string) =>
  key
    .split('_')
    .filter(Boolean)
    .map((word) => word[0] + word.slice(1).toLowerCase())
    .join(' ')

export function orderSystemGroups(keys: readonly string[], savedOrder: readonly string[] = []): string[] {
  // Filtering the saved order, not the keys, keeps its sequence and drops manufacturers without a
  // group.
  const saved = savedOrder.filter((key) => keys.includes(key))
  const others = keys.filter((key) => !saved.includes(key))
  const label = formatSystemGroupLabel
  return [...saved, ...others.sort((left, right) => label(left).localeCompare(label(right)))]
}

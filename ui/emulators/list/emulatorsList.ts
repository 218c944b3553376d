// Filters and sorts the emulators list, and makes the texts of its cards.
import { BiosStatus } from '../../../common/enumerations'
import type { Emulator, LaunchEmulator } from '../../../common/records'
import { emulatorRequiresBios } from '../bios/emulatorBios'
import { isCoreFrontend, isWebEmulator } from '../emulatorKinds'
import type { BadgeTone } from '../StatusBadge'

export type ListTab = 'installed' | 'notInstalled'
export type EmulatorSort = 'default' | 'titleAsc' | 'titleDesc' | 'recent'

export interface EmulatorsQuery {
  tab: ListTab
  q: string
  /** The code of a system, or "all". */
  system: string
  sort: EmulatorSort
}

export interface ListedEmulator {
  emulator: Emulator
  /** Missing where the emulator is not installed. */
  userEmulator?: LaunchEmulator
}

export const EMULATOR_SORT_OPTIONS: { value: EmulatorSort; label: string }[] = [
  { value: 'default', label: 'Default order' },
  { value: 'titleAsc', label: 'Title (A–Z)' },
  { value: 'titleDesc', label: 'Title (Z–A)' },
  { value: 'recent', label: 'Recently installed' },
]

/** All emulators of the catalogue in its own order, with the player's installation of each. */
export function emulatorsListed(emulators: readonly Emulator[], userEmulators: readonly LaunchEmulator[]) {
  const installed = new Map(userEmulators.map((userEmulator) => [userEmulator.emulatorId, userEmulator]))
  return [...emulators]
    .sort((one, other) => one.sortOrder - other.sortOrder)
    .map((emulator): ListedEmulator => ({ emulator, userEmulator: installed.get(emulator.id) }))
}

export const systemCodesOf = ({ systemEmulators }: Pick<Emulator, 'systemEmulators'>): string[] =>
  (systemEmulators ?? []).map(({ system }) => system?.code).filter(Boolean)

export function emulatorsShown(
  listed: readonly ListedEmulator[],
  userEmulators: readonly LaunchEmulator[],
  { tab, q, system, sort }: EmulatorsQuery,
): ListedEmulator[] {
  const search = q.trim().toLowerCase()
  const titleOf = ({ emulator }: ListedEmulator) => (emulator.title ?? '').toLowerCase()
  const shown = listed.filter(
    (entry) =>
      (entry.userEmulator !== undefined) === (tab === 'installed') &&
      (!system || system === 'all' || systemCodesOf(entry.emulator).includes(system)) &&
      titleOf(entry).includes(search),
  )
  const byTitle = (one: ListedEmulator, other: ListedEmulator) => titleOf(one).localeCompare(titleOf(other))
  if (sort === 'titleAsc') return shown.sort(byTitle)
  if (sort === 'titleDesc') return shown.sort((one, other) => byTitle(other, one))
  if (sort !== 'recent' || tab !== 'installed') return shown
  // The service lists the latest installation last.
  const placeOf = ({ emulator }: ListedEmulator) =>
    userEmulators.findIndex(({ emulatorId }) => emulatorId === emulator.id)
  return shown.sort((one, other) => placeOf(other) - placeOf(one))
}

export function emulatorVersionLabel({ emulator, userEmulator }: ListedEmulator): string {
  const version = (userEmulator?.emulator?.version ?? emulator.version ?? '').trim()
  return version === '' || /^v/i.test(version) ? version : `v${version}`
}

export interface SystemChip {
  code: string
  name: string
}

/**
 * The systems that an emulator runs, sorted by name. The record of an installed emulator has only their codes, so the
 * names come from the catalogue.
 */
export function systemChips({ emulator, userEmulator }: ListedEmulator): SystemChip[] {
  const chips = new Map<string, SystemChip>()
  for (const { system } of [...(userEmulator?.emulator?.systemEmulators ?? []), ...(emulator.systemEmulators ?? [])]) {
    if (!system?.code) continue
    const { code, title, titleLong } = { title: undefined, titleLong: undefined, ...system }
    const held = chips.get(code)
    if (!held || held.name === code) chips.set(code, { code, name: titleLong || title || code })
  }
  return [...chips.values()].sort((one, other) => one.name.localeCompare(other.name))
}

export function installBadge({ userEmulator }: ListedEmulator): { text: string; tone: BadgeTone } {
  if (!userEmulator) return { text: 'Not Installed', tone: 'muted' }
  // The in-app emulator has no program of its own: without a core it plays nothing.
  if (isWebEmulator(userEmulator) && userEmulator.cores.length === 0) return { text: 'No Cores', tone: 'warn' }
  return { text: 'Installed', tone: 'ok' }
}

const BIOS_BADGES: Partial<Record<BiosStatus, { text: string; tone: BadgeTone }>> = {
  [BiosStatus.COMPLETE]: { text: 'BIOS OK', tone: 'ok' },
  [BiosStatus.PARTIAL]: { text: 'BIOS Incomplete', tone: 'warn' },
  [BiosStatus.MISSING]: { text: 'BIOS Missing', tone: 'err' },
  [BiosStatus.NOT_CHECKED]: { text: 'BIOS Not Set', tone: 'err' },
}

/** Front-ends have no badge: their BIOS files belong to single cores. */
export function biosBadge({ emulator, userEmulator }: ListedEmulator) {
  if (!userEmulator?.biosStatus || isCoreFrontend(emulator)) return undefined
  const links = [...(userEmulator.emulator?.systemEmulators ?? []), ...(emulator.systemEmulators ?? [])]
  return emulatorRequiresBios(links) ? BIOS_BADGES[userEmulator.biosStatus] : undefined
}

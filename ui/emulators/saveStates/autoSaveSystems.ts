/*
 * Derives the systems with auto-save settings from the catalogue's cores and the installation's
 * cores.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { Emulator, LaunchEmulator } from '../../../common/records'
import { isSystemCode } from '../../state/play/UserFileStatesStore'

export interface AutoSaveSystem {
  systemCode: SystemCodeType
  systemTitle: string
}

/** The systems that the installed cores run, sorted by title; null when no core is installed. */
export function autoSaveSystemsOf(
  { cores }: Emulator,
  { os, cores: installed }: LaunchEmulator,
): AutoSaveSystem[] | null {
  // A core counts only if it is enabled, made for the installation's `os` and installed.
  const coresHere = (cores ?? []).filter(
    (core) => core.os === os && core.enabled && installed.some(({ coreId }) => coreId === core.id),
  )
  // Returning early keeps this case apart from cores without known systems, which give an empty
  // array.
  if (coresHere.length === 0) return null
  const byTitle = (one: AutoSaveSystem, other: AutoSaveSystem) =>
    one.systemTitle.localeCompare(other.systemTitle) || one.systemCode.localeCompare(other.systemCode)
  // Sorting by `sortOrder` first decides which entry survives below: if two cores run one system
  // with orders 2 and 1, the title from order 1 is kept.
  const systems = coresHere
    .flatMap(({ systemEmulatorCores }) => systemEmulatorCores ?? [])
    .filter(({ system }) => isSystemCode(system?.code))
    .map(({ system: { code, title }, sortOrder }) => ({ systemCode: code, systemTitle: title || code, sortOrder }))
    .sort((one, other) => one.sortOrder - other.sortOrder || byTitle(one, other))
  // A system that several cores run is listed once.
  const firsts = systems.filter(
    ({ systemCode }, place) => systems.findIndex((other) => other.systemCode === systemCode) === place,
  )
  // Drops `sortOrder` and sorts again, now for display.
  return firsts.map(({ systemCode, systemTitle }) => ({ systemCode, systemTitle })).sort(byTitle)
}

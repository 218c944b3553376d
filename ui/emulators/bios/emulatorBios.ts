// Tells which BIOS and firmware files an emulator needs for its systems.
import { BiosStatus, SystemCodeType } from '../../../common/enumerations'
import type { System } from '../../../common/records'
import { BIOS_REQUIREMENTS } from '../../../common/systems/biosRequirements'
import { byCharacterCodes } from '../../kit/format/byCharacterCodes'
import { isCoreFrontend } from '../emulatorKinds'

type SystemFlags = Partial<Pick<System, 'code' | 'biosRequired' | 'bios_required'>>
export type SystemLinks = readonly { system?: SystemFlags | null }[]

/** Emulators of these systems install firmware packages. */
const FIRMWARE_SYSTEMS: readonly SystemCodeType[] = [SystemCodeType.PS3, SystemCodeType.PSVITA]

/** A system needs BIOS files unless the service's record says that it does not. */
export function systemRequiresBios(system: SystemFlags | null | undefined): boolean {
  const flag = system?.biosRequired ?? system?.bios_required
  return flag === undefined || Boolean(Number(flag))
}

/** Where some of the systems carry the `biosRequired` flag, only those count. */
export function emulatorRequiresBios(systemEmulators: SystemLinks | null | undefined): boolean {
  const links = Array.isArray(systemEmulators) ? (systemEmulators as SystemLinks) : []
  const linksWithFlag = links.filter(
    ({ system }) => system && (system.biosRequired !== undefined || system.bios_required !== undefined),
  )
  const linksThatCount = linksWithFlag.length > 0 ? linksWithFlag : links
  return links.length === 0 || linksThatCount.some(({ system }) => systemRequiresBios(system))
}

/** The systems whose BIOS files stand in `BIOS_REQUIREMENTS`, each once. */
function systemsKnown(links: SystemLinks | null | undefined): SystemCodeType[] {
  const codes = (links ?? []).flatMap(({ system }) => system?.code ?? [])
  return [...new Set(codes)].filter((code) => Object.hasOwn(BIOS_REQUIREMENTS, code))
}

export const biosSystemsOf = (links: SystemLinks | null | undefined) =>
  systemsKnown(links).filter((code) => !FIRMWARE_SYSTEMS.includes(code))

export const firmwareSystemsOf = (links: SystemLinks | null | undefined) =>
  systemsKnown(links).filter((code) => FIRMWARE_SYSTEMS.includes(code))

/** Whether the page of an installed emulator has the tabs "Firmware" and "BIOS". */
export function biosTabsOf(emulator: { kind?: string | null; systemEmulators?: SystemLinks | null }) {
  const { systemEmulators: links } = emulator
  if (isCoreFrontend(emulator as Parameters<typeof isCoreFrontend>[0])) return { hasBios: true, hasFirmware: false }
  const hasFirmware = firmwareSystemsOf(links).length > 0
  const biosSystems = biosSystemsOf(links)
  // An emulator with firmware has the tab "BIOS" only if another of its systems requires BIOS files.
  const isNeeded = (links ?? []).some(
    ({ system }) => system?.code && biosSystems.includes(system.code) && systemRequiresBios(system),
  )
  return { hasBios: emulatorRequiresBios(links) && biosSystems.length > 0 && (!hasFirmware || isNeeded), hasFirmware }
}

interface FilesFound {
  allRequiredFound: boolean
  totalFound: number
}

/** The status of one system, or of all systems of an emulator together. */
export function biosStatusOf(checks: readonly FilesFound[]): BiosStatus {
  if (!checks.some(({ totalFound }) => totalFound > 0)) return BiosStatus.MISSING
  return checks.every(({ allRequiredFound }) => allRequiredFound) ? BiosStatus.COMPLETE : BiosStatus.PARTIAL
}

export const systemNameOf = (code: SystemCodeType) => BIOS_REQUIREMENTS[code]?.systemName ?? code

export const bySystemName = (one: SystemCodeType, other: SystemCodeType) =>
  byCharacterCodes(systemNameOf(one), systemNameOf(other))

export const filesRequiredOf = (code: SystemCodeType) =>
  (BIOS_REQUIREMENTS[code]?.files ?? []).filter(({ required }) => required)

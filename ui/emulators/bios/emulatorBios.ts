import type { System } from '../../../common/records/index'

type SystemFlags = Partial<Pick<System, 'code' | 'biosRequired' | 'bios_required'>>
export type SystemLinks = readonly { system?: SystemFlags | null }[]

/** A system of which the service does not say otherwise needs BIOS files. */
export function systemRequiresBios(system: SystemFlags | null | undefined): boolean {
  const flag = system?.biosRequired ?? system?.bios_required
  return flag === undefined || Boolean(Number(flag))
}

/** Where the service tells it of some of the systems, only those count. */
export function emulatorRequiresBios(systemEmulators: SystemLinks | null | undefined): boolean {
  const links = Array.isArray(systemEmulators) ? (systemEmulators as SystemLinks) : []
  const linksTold = links.filter(
    ({ system }) => system && (system.biosRequired !== undefined || system.bios_required !== undefined),
  )
  const linksThatCount = linksTold.length > 0 ? linksTold : links
  return links.length === 0 || linksThatCount.some(({ system }) => systemRequiresBios(system))
}

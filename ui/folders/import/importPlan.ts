// Plans which emulators and cores have to be installed so that the systems of an import can be played.
import { OsType, PlatformOsMap, SystemCodeType } from '../../../common/enumerations'
import type { Emulator, EmulatorCore, LaunchEmulator } from '../../../common/records'
import { isCoreFrontend, isInAppEmulator } from '../../emulators/emulatorKinds'
import type { LaunchableFile } from '../../state/emulators/launcherResolve'
import type { UserEmulatorState } from '../../state/emulators/UserEmulatorStore'
import type { SystemWithAvailability } from '../../state/systems/SystemsStore'

export interface ImportCatalog {
  systems: SystemWithAvailability[]
  allEmulators: Emulator[]
  /** The emulators that can be installed on this computer, with their packages. */
  availableEmulators: Emulator[]
  userEmulators: LaunchEmulator[]
  osType: OsType
}

export const importCatalogOf = (
  { systems }: Pick<ImportCatalog, 'systems'>,
  { allEmulators, availableEmulators, userEmulators, getEmulatorMissing }: UserEmulatorState,
): ImportCatalog => ({
  // The service also counts emulators whose folder was deleted.
  systems: systems.map((system) => ({
    ...system,
    isAvailable: system.isAvailable && !getEmulatorMissing(fileOf(system))?.isAppManaged,
  })),
  allEmulators,
  availableEmulators,
  userEmulators,
  osType: PlatformOsMap[ipc.platform] ?? OsType.LINUX,
})

/** Any file of a system. */
const fileOf = ({ code: systemCode }: SystemWithAvailability): LaunchableFile => ({
  systemCode,
  gameId: null,
  path: '',
  folderId: '',
  overrideUserEmulatorId: null,
  overrideUserEmulatorCoreId: null,
})

export interface ImportTarget {
  systemCode: SystemCodeType
  emulator: Emulator
  /** Missing for stand-alone emulators, which need no core. */
  core?: EmulatorCore
}

interface SystemLink {
  system: { code: string }
  primary: boolean
  enabled: boolean
  sortOrder: number
}

/** All emulators of the catalogue. Those that can be installed on this computer have their packages. */
export function catalogPacksBuild({ availableEmulators, allEmulators }: ImportCatalog): Emulator[] {
  return allEmulators.map((emulator) => {
    const available = availableEmulators.find(({ id }) => id === emulator.id)
    return { ...emulator, ...available, cores: available?.cores?.length ? available.cores : (emulator.cores ?? []) }
  })
}

/** One target for each system that cannot be played yet and for which there is an emulator. */
export function importPlanBuild(systemCodes: SystemCodeType[], catalog: ImportCatalog): ImportTarget[] {
  const packs = packsEnabled(catalog)
  return [...new Set(systemCodes)].flatMap((code) => {
    const system = catalog.systems.find((known) => known.code === code)
    return system && !system.isAvailable ? (importTargetResolve(code, packs, catalog.osType) ?? []) : []
  })
}

/** The emulator or core that an import would install for a system, also where one is installed already. */
export const systemTargetFind = (systemCode: SystemCodeType, catalog: ImportCatalog): ImportTarget | undefined =>
  importTargetResolve(systemCode, packsEnabled(catalog), catalog.osType)

/** The core with which the player himself could complete a front-end whose cores he manages. */
export const ownCoreFind = (systemCode: SystemCodeType, catalog: ImportCatalog): ImportTarget | undefined =>
  coreTargetFind(systemCode, catalogPacksBuild(catalog).filter(isOwnManaged(catalog)), [catalog.osType])

/** Without the front-ends to which only the player adds cores. */
const packsEnabled = (catalog: ImportCatalog) => {
  const isOwn = isOwnManaged(catalog)
  return catalogPacksBuild(catalog).filter((emulator) => emulator.enabled && !isOwn(emulator))
}

const isOwnManaged =
  ({ userEmulators }: ImportCatalog) =>
  ({ id }: Emulator) =>
    userEmulators.some(({ emulatorId, pathCores }) => emulatorId === id && pathCores?.trim())

/** A core of the in-app emulator goes first, then one of another front-end, then an emulator of its own. */
export function importTargetResolve(
  systemCode: SystemCodeType,
  packs: Emulator[],
  osType: OsType,
): ImportTarget | undefined {
  const inApp = packs.filter(isInAppEmulator)
  const frontends = packs.filter((emulator) => isFrontend(emulator) && !isInAppEmulator(emulator))
  return (
    coreTargetFind(systemCode, inApp, [OsType.WEB, osType]) ??
    coreTargetFind(systemCode, frontends, [osType]) ??
    standaloneTargetFind(systemCode, packs, osType)
  )
}

const isFrontend = (emulator: Emulator) =>
  isCoreFrontend(emulator) || /retroarch/i.test(`${emulator.path} ${emulator.title}`)

function coreTargetFind(systemCode: SystemCodeType, emulators: Emulator[], osTypes: OsType[]) {
  return firstByOrder(
    emulators.flatMap((emulator) =>
      emulator.cores
        .filter(({ enabled, os }) => enabled && osTypes.includes(os))
        .flatMap((core) => {
          const link = linkFind(core.systemEmulatorCores, systemCode)
          return link ? { target: { systemCode, emulator, core }, order: [...linkOrder(link), core.sortOrder] } : []
        }),
    ),
  )
}

function standaloneTargetFind(systemCode: SystemCodeType, packs: Emulator[], osType: OsType) {
  return firstByOrder(
    packs
      .filter((emulator) => !isCoreFrontend(emulator) && (!emulator.os || emulator.os === osType))
      .flatMap((emulator) => {
        const link = linkFind(emulator.systemEmulators, systemCode)
        const isPreferred = systemCode === SystemCodeType.SWITCH && isEden(emulator)
        return link ? { target: { systemCode, emulator }, order: [isPreferred ? 0 : 1, ...linkOrder(link)] } : []
      }),
  )
}

const isEden = ({ title, exe, path }: Emulator) => `${title} ${exe} ${path}`.toLowerCase().includes('eden')

const linkFind = (links: SystemLink[] | undefined, systemCode: SystemCodeType) =>
  links?.find(({ enabled, system }) => enabled && system.code.toUpperCase() === systemCode)

const linkOrder = ({ primary, sortOrder }: SystemLink) => [primary ? 0 : 1, sortOrder]

/** Candidates with equal keys keep the catalogue's order. */
function firstByOrder(candidates: { target: ImportTarget; order: (number | undefined)[] }[]): ImportTarget | undefined {
  return candidates.sort((one, other) => {
    const differences = one.order.map((value, at) => (value ?? 0) - (other.order[at] ?? 0))
    return differences.find((difference) => difference !== 0) ?? 0
  })[0]?.target
}

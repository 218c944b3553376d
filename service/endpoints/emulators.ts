/*
 * Builds the answer that tells one computer which emulators exist, which are installed on it, what
 * systems they can run and which launcher is chosen. Install records hold only ids of catalogue
 * entries, so they are joined with the catalogue in memory through maps. The systems an install
 * can run come from that join and then decide both the grouping by system and the availability of
 * each system.
 */
import { fileNameOf } from '../../common/fileNameOf'
import type {
  Emulator,
  EmulatorFile,
  InstalledCore,
  InstalledUserEmulator,
  LauncherChoice,
  UserEmulatorsResponse,
} from '../../common/records'
import type { EmulatorRow, SystemLinkRow } from '../data/emulators'
import type { Addresses } from '../http/Addresses'
import type { ServiceCall } from '../http/endpoint'
import type { StoredRecords } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { systemsByCode } from './systems'

/**
 * An install whose catalogue entry is gone gets an empty list here and so counts for no system.
 */
const systemCodesOf = (links: readonly SystemLinkRow[] | undefined) => (links ?? []).map((link) => link.systemCode)

/** The default configuration files of a catalogue emulator. */
export function emulatorFilesGet(emulator: EmulatorRow, addresses: Addresses): EmulatorFile[] {
  // The content is taken out and a signed address takes its place. The address names the file by
  // its position: the third file of emulator "x" is "x.2", so whatever resolves these addresses
  // must see the files in the same order.
  return emulator.files.map(({ content: _, ...file }, index) => ({
    ...file,
    url: addresses.signed('emulator-files', `${emulator.id}.${index}`, file.fileKey),
  }))
}

/**
 * Returns the whole catalogue, with the ids of the available emulators beside it, because the
 * records themselves lose their available field.
 */
function catalogCreate(store: Store, addresses: Addresses) {
  const systems = systemsByCode(store)
  const systemLinks = (links: readonly SystemLinkRow[]) =>
    links.flatMap(({ systemCode, ...link }) => {
      // A link to a system that is not in the map is dropped, so each link that is sent has its
      // full system.
      const system = systems.get(systemCode)
      return system ? [{ ...link, system }] : []
    })
  // Read once for all emulators. The filter below keeps this order, so the cores of each emulator
  // stay sorted.
  const cores = store.find('emulatorCore', {}, { order: 'sortOrder' })
  const rows = store.find('emulator', {}, { order: 'sortOrder' })
  const emulators = rows.map((row): Emulator => {
    const { available: _, systemEmulators, ...emulator } = row
    return {
      ...emulator,
      logo: addresses.media(`/media/emulator/${row.path}.svg`),
      packageFileUrl: row.packageFile && addresses.signed('emulators', row.id, row.packageFile),
      files: emulatorFilesGet(row, addresses),
      cores: cores
        .filter((core) => core.emulatorId === row.id)
        .map(({ systemEmulatorCores, ...core }) => ({
          ...core,
          packageFileUrl: addresses.signed('cores', core.id, core.packageFile),
          systemEmulatorCores: systemLinks(systemEmulatorCores),
        })),
      systemEmulators: systemLinks(systemEmulators),
    }
  })
  // Taken from the rows, which still have both flags; an emulator needs both of them.
  return { emulators, availableIds: new Set(rows.filter((row) => row.available && row.enabled).map((row) => row.id)) }
}

/** What is installed on one computer, with the systems that each part can run. */
export function installsGet(store: Store, accountId: string, computerName: string | undefined) {
  const where = { accountId, computerName }
  const emulatorsById = new Map(store.find('emulator').map((row) => [row.id, row]))
  const coresById = new Map(store.find('emulatorCore').map((row) => [row.id, row]))
  const cores = store.find('userEmulatorCore', where)
  return store.find('userEmulator', where).map((userEmulator) => {
    const emulator = emulatorsById.get(userEmulator.emulatorId)
    const ownCores = cores
      .filter((core) => core.userEmulatorId === userEmulator.id)
      .map((core) => {
        const catalog = coresById.get(core.coreId)
        return { core, catalog, systemCodes: systemCodesOf(catalog?.systemEmulatorCores) }
      })
    // A core frontend runs only what its installed cores run, whatever its own catalogue entry
    // says. Cores for [A, B] and [B] give [A, B], and a frontend without cores gives an empty
    // list. Other emulators take the systems of their own entry.
    const systemCodes =
      emulator?.kind === 'CORE_FRONTEND'
        ? [...new Set(ownCores.flatMap(({ systemCodes }) => systemCodes))]
        : systemCodesOf(emulator?.systemEmulators)
    return { userEmulator, emulator, cores: ownCores, systemCodes }
  })
}

type Install = ReturnType<typeof installsGet>[number]

function installedCoreRecord({ core, catalog, systemCodes }: Install['cores'][number]) {
  // Revision 0 never offers an update. Installed 1 against catalogue 2 does, while 0 against 2
  // does not. A core that has left the catalogue is compared with 0, so it offers none either.
  const revision = core.installedPackageRevision
  return {
    userEmulatorCoreId: core.id,
    coreId: core.coreId,
    title: catalog?.title ?? fileNameOf(core.path),
    isEnabled: true,
    path: core.path,
    pathBios: null,
    pathSaves: core.pathSaves,
    biosStatus: 'NOT_REQUIRED',
    supportedSystems: systemCodes,
    installedPackageRevision: revision,
    updateAvailable: revision > 0 && revision < (catalog?.packageRevision ?? 0),
  } satisfies InstalledCore
}

/**
 * An install that is no longer in the catalogue is still listed, under the name of its executable
 * and as a standalone emulator.
 */
function installedRecord({ userEmulator, emulator, cores, systemCodes }: Install): InstalledUserEmulator {
  const { id, emulatorId, exe, os, path, pathData, pathCores, pathSaves, pathBios, biosStatus } = userEmulator
  return {
    userEmulatorId: id,
    emulatorId,
    title: emulator?.title ?? exe,
    exe,
    emulatorKind: emulator?.kind ?? 'STANDALONE',
    os,
    path,
    pathData,
    pathCores,
    pathSaves,
    pathBios,
    biosStatus,
    supportedSystems: systemCodes,
    installedCores: cores.map(installedCoreRecord),
  }
}

export function userEmulatorsGet({ store, addresses, account, computerName, os }: ServiceCall): UserEmulatorsResponse {
  const { emulators, availableIds } = catalogCreate(store, addresses)
  const installs = installsGet(store, account.id, computerName)
  const choices = store.find('launcherChoice', { accountId: account.id, computerName })
  const groupedBySystem: UserEmulatorsResponse['groupedBySystem'] = {}
  for (const { userEmulator, emulator, systemCodes } of installs)
    for (const code of systemCodes) {
      // A system gets its key only when an install can run it. The availability below tests for
      // the key alone, so no empty group may be made in advance.
      groupedBySystem[code] ??= { emulators: [] }
      groupedBySystem[code].emulators.push({
        id: userEmulator.id,
        os: userEmulator.os,
        path: userEmulator.path,
        emulator: { title: emulator?.title ?? userEmulator.exe },
      })
    }
  // Web emulators are kept for every operating system, and a call that names none gets the full
  // catalogue. Installed emulators are not filtered this way.
  const emulatorsHere = emulators.filter((emulator) => emulator.os === 'WEB' || !os || emulator.os === os)
  // The choices are passed on as stored and are not compared with the installs, so code that
  // removes an install has to update them too.
  return {
    installCatalog: {
      emulators: emulatorsHere,
      availableEmulators: emulatorsHere.filter((emulator) => availableIds.has(emulator.id)),
    },
    installedUserEmulators: installs.map(installedRecord),
    groupedBySystem,
    systemsAvailability: [...systemsByCode(store).keys()].map((systemCode) => ({
      systemCode,
      isAvailable: systemCode in groupedBySystem,
    })),
    launcherChoiceBySystem: Object.fromEntries(
      choices.filter((choice) => choice.systemCode).map((choice) => [choice.systemCode, choiceRecord(choice)]),
    ),
    launcherChoiceByGame: Object.fromEntries(
      choices.filter((choice) => choice.gameId).map((choice) => [choice.gameId, choiceRecord(choice)]),
    ),
  }
}

/**
 * An executable name takes precedence, and the record then has no ids. Otherwise userEmulatorId
 * must be set. The core id is left out, not sent as null, when the choice is the emulator itself.
 */
function choiceRecord(choice: StoredRecords['launcherChoice']): LauncherChoice {
  if (choice.emulatorExe) return { emulatorExe: choice.emulatorExe }
  return {
    userEmulatorId: choice.userEmulatorId!,
    ...(choice.userEmulatorCoreId && { userEmulatorCoreId: choice.userEmulatorCoreId }),
  }
}

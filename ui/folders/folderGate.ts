import { SystemCodeType } from '../../common/enumerations'
import type { LaunchEmulator, UserEmulatorsResponse } from '../../common/records'
import { BIOS_REQUIREMENTS } from '../../common/systems/biosRequirements'
import { platformDirname } from '../kit/format/platformDirname'
import { launcherChoiceFields } from '../state/emulators/launcherResolve'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'

// Games of some systems start only with BIOS or firmware files. Until the emulator that would run them has those, the
// system takes no folders.

export interface AddFolderHelper {
  message: string
  /** The page where the player adds the missing BIOS or firmware files. */
  href: string
}

export type AddFolderHelpers = Partial<Record<SystemCodeType, AddFolderHelper>>

type LauncherChoices = UserEmulatorsResponse['launcherChoiceBySystem']

const EMULATOR_IDS_SWITCH = ['RYUJINX', 'YUZU']

/**
 * PS3 and PS Vita need firmware even where the service's system record does not say so. It is installed on the tab
 * "firmware".
 */
const firmwareMessages: Partial<Record<SystemCodeType, string>> = {
  [SystemCodeType.PS3]: 'PS3 firmware is required before adding folders.',
  [SystemCodeType.PSVITA]: 'PS Vita firmware is required before adding folders.',
}

/** The emulator whose BIOS folder counts. Front-ends look after the files of their cores themselves. */
export function folderGateEmulatorFor(
  systemCode: SystemCodeType,
  userEmulators: LaunchEmulator[],
  choices: LauncherChoices,
): LaunchEmulator | undefined {
  const candidates = userEmulators.filter(
    ({ emulator }) =>
      emulator &&
      emulator.kind !== 'CORE_FRONTEND' &&
      emulator.systemEmulators.some(({ system }) => system.code === systemCode),
  )
  const idsPreferred = systemCode === SystemCodeType.SWITCH ? EMULATOR_IDS_SWITCH : []
  const { userEmulatorId } = launcherChoiceFields(choices[systemCode])
  return (
    idsPreferred.map((id) => candidates.find(({ emulatorId }) => emulatorId === id)).find((found) => found) ??
    candidates.find(({ id }) => id === userEmulatorId) ??
    candidates.find(({ primary }) => primary) ??
    candidates[0]
  )
}

export async function addFolderHelpersGet(
  systems: SystemWithAvailability[],
  userEmulators: LaunchEmulator[],
  choices: LauncherChoices,
): Promise<AddFolderHelpers> {
  const entries = await Promise.all(
    systems.map(async (system) => {
      const emulator = filesAreNeeded(system) && folderGateEmulatorFor(system.code, userEmulators, choices)
      const isOpen = !emulator || (await filesAreThere(emulator, system.code))
      return isOpen ? [] : [[system.code, helperCreate(system.code, emulator)] as const]
    }),
  )
  return Object.fromEntries(entries.flat())
}

function filesAreNeeded({ code, biosRequired, bios_required }: SystemWithAvailability): boolean {
  const isRequired = Number(biosRequired ?? bios_required) === 1 || code in firmwareMessages
  return isRequired && code in BIOS_REQUIREMENTS
}

async function filesAreThere({ pathBios }: LaunchEmulator, systemCode: SystemCodeType): Promise<boolean> {
  const path = pathBios?.trim()
  if (!path) return false
  const isFirmwareFile = systemCode === SystemCodeType.PS3 && path.toLowerCase().endsWith('.pup')
  const folder = isFirmwareFile ? platformDirname(path, ipc.platform) : path
  const check = await ipc.apiFileSystem.biosFilesCheck(folder, systemCode)
  return check?.allRequiredFound === true
}

function helperCreate(systemCode: SystemCodeType, { id }: LaunchEmulator): AddFolderHelper {
  const firmwareMessage = firmwareMessages[systemCode]
  return {
    message: firmwareMessage ?? 'BIOS files are required before adding folders.',
    href: id
      ? `/settings/emulators/emulator?id=${id}&tab=${firmwareMessage ? 'firmware' : 'bios'}`
      : '/settings/emulators',
  }
}

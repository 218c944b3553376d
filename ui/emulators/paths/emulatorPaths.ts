// The folders of an installed emulator that the player can point elsewhere.
import { SystemCodeType } from '../../../common/enumerations/index'
import type { LaunchEmulator } from '../../../common/records/index'
import { BIOS_REQUIREMENTS } from '../../../common/systems/biosRequirements'
import { isRetroArch } from '../emulatorKinds'
import { userEmulatorChange } from '../userEmulatorChange'

export type PathFieldName = 'path' | 'pathData' | 'pathSaves' | 'pathBios'

const FIRMWARE_SYSTEMS: string[] = [SystemCodeType.PS3, SystemCodeType.PSVITA]

const systemCodesOf = ({ emulator }: LaunchEmulator) =>
  (emulator?.systemEmulators ?? []).map(({ system }) => system?.code).filter(Boolean)

export const runsSystem = (userEmulator: LaunchEmulator, code: SystemCodeType) =>
  systemCodesOf(userEmulator).includes(code)

/** Of these, `pathBios` is the firmware itself (PS3) or its folder (PS Vita). */
export const isFirmwareEmulator = (userEmulator: LaunchEmulator) =>
  systemCodesOf(userEmulator).some((code) => FIRMWARE_SYSTEMS.includes(code))

/** Stores one choice of the player. Raises with the reason when the folder cannot be used. */
export async function emulatorPathStore(
  userEmulator: LaunchEmulator,
  field: PathFieldName,
  path: string,
): Promise<LaunchEmulator> {
  if (field === 'path' && !(await ipc.apiFileSystem.folderExists(path))) throw new Error('The folder does not exist.')
  if (field === 'pathBios' && userEmulator.emulator && isRetroArch(userEmulator.emulator)) {
    const { accessible, error } = await ipc.apiFileSystem.folderAccessCheck(path, true)
    if (!accessible) throw new Error(error || 'The selected System/BIOS folder is not accessible.')
  }
  const changed = await userEmulatorChange(userEmulator, { [field]: field === 'path' ? path : path || null })
  if (field === 'pathBios' && path) await biosFolderConfirm(changed, path)
  return changed
}

/** Once every required file is there, the core points the emulator at the folder. The choice stands in any case. */
async function biosFolderConfirm(userEmulator: LaunchEmulator, folder: string): Promise<void> {
  const codes = systemCodesOf(userEmulator).filter(
    (code) => !FIRMWARE_SYSTEMS.includes(code) && Object.hasOwn(BIOS_REQUIREMENTS, code),
  )
  if (codes.length === 0) return
  try {
    const checks = await ipc.apiFileSystem.biosFilesCheckMultiple(folder, codes)
    if (checks.length === 0 || !checks.every(({ allRequiredFound }) => allRequiredFound)) return
    const { ok, error } = await ipc.apiEmulator.afterBiosConfirmed(userEmulator, folder)
    if (!ok) console.warn('[EmulatorPathEditor] afterBiosConfirmed failed:', error)
  } catch (error) {
    console.error('[EmulatorPathEditor] The BIOS folder could not be checked:', error)
  }
}

// Stores the folders that the player chose for an installed emulator.
import type { SystemCodeType } from '../../../common/enumerations'
import type { LaunchEmulator } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { firmwareSystemsOf } from '../bios/emulatorBios'
import { isRetroArch } from '../emulatorKinds'
import { userEmulatorChange } from '../userEmulatorChange'

export type PathFieldName = 'path' | 'pathData' | 'pathSaves' | 'pathBios'

export const runsSystem = ({ emulator }: LaunchEmulator, code: SystemCodeType) =>
  emulator?.systemEmulators?.some(({ system }) => system?.code === code) ?? false

/** `pathBios` of these emulators is the firmware package (PS3) or its folder (PS Vita). */
export const isFirmwareEmulator = ({ emulator }: LaunchEmulator) =>
  firmwareSystemsOf(emulator?.systemEmulators).length > 0

/** Stores one chosen folder. Throws with the reason when it cannot be used. */
export async function emulatorPathStore(
  userEmulator: LaunchEmulator,
  field: PathFieldName,
  path: string,
): Promise<void> {
  if (field === 'path') {
    await ipc.apiEmulator.emulatorMove(userEmulator, path)
    return useUserEmulatorStore.getState().syncAfterInstall()
  }
  if (field === 'pathBios' && userEmulator.emulator && isRetroArch(userEmulator.emulator)) {
    const { accessible, error } = await ipc.apiFileSystem.folderAccessCheck(path, true)
    if (!accessible) throw new Error(error || 'The selected System/BIOS folder is not accessible.')
  }
  await userEmulatorChange(userEmulator, { [field]: path || null })
}

import type { LaunchEmulator, UserEmulator } from '../../common/records'
import { serviceContentOrThrow } from '../../common/serviceAnswer'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'

/**
 * Stores changed fields of an installed emulator at the service and in the emulator store. Throws when the service
 * refuses them.
 */
export async function userEmulatorChange(
  userEmulator: LaunchEmulator,
  changes: Partial<Pick<UserEmulator, 'path' | 'pathData' | 'pathSaves' | 'pathBios' | 'pathCores' | 'biosStatus'>>,
): Promise<LaunchEmulator> {
  const answer = await ipc.apiVantor.userEmulatorUpdate(userEmulator.id, changes)
  serviceContentOrThrow(answer, 'The change could not be stored.')
  const changed = { ...userEmulator, ...changes }
  await ipc.apiEmulator.programsSaved({ emulator: userEmulator }, { emulator: changed })
  useUserEmulatorStore.getState().updateEmulator(changed)
  return changed
}

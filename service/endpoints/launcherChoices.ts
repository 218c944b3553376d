import type { SystemCodeType } from '../../common/enumerations'
import { idNew } from '../store/ids'
import type { Store } from '../store/Store'
import { installsGet } from './emulators'

interface Launcher {
  userEmulatorId: string
  userEmulatorCoreId?: string
  systemCodes: SystemCodeType[]
}

/** Everything that can run a system on this computer, oldest first. */
function launchersGet(store: Store, accountId: string, computerName: string): Launcher[] {
  return installsGet(store, accountId, computerName).flatMap(({ userEmulator, emulator, cores, systemCodes }) =>
    emulator?.kind === 'CORE_FRONTEND'
      ? cores.map(({ core, systemCodes }) => ({
          userEmulatorId: userEmulator.id,
          userEmulatorCoreId: core.id,
          systemCodes,
        }))
      : [{ userEmulatorId: userEmulator.id, systemCodes }],
  )
}

/**
 * Keeps exactly one launcher for each system that can be played: the first that came, until the player makes another
 * one (`primaryId`) the choice for all the systems it runs, or until it is removed.
 */
export function launcherChoicesUpdate(store: Store, accountId: string, computerName: string, primaryId?: string) {
  const launchers = launchersGet(store, accountId, computerName)
  const choices = store.find('launcherChoice', { accountId, computerName })
  const launcherHasId = (launcher: Launcher, id: string | undefined) =>
    (launcher.userEmulatorCoreId ?? launcher.userEmulatorId) === id
  for (const choice of choices) {
    if (choice.emulatorExe) continue
    const stillRuns = launchers.some(
      (launcher) =>
        launcherHasId(launcher, choice.userEmulatorCoreId ?? choice.userEmulatorId ?? '') &&
        (!choice.systemCode || launcher.systemCodes.includes(choice.systemCode)),
    )
    if (!stillRuns) store.remove('launcherChoice', choice.id)
  }
  const known = new Map(
    store.find('launcherChoice', { accountId, computerName }).map((choice) => [choice.systemCode, choice]),
  )
  for (const systemCode of new Set(launchers.flatMap((launcher) => launcher.systemCodes))) {
    const able = launchers.filter((launcher) => launcher.systemCodes.includes(systemCode))
    const choice = known.get(systemCode)
    // When a front-end becomes the player's choice, the core that was chosen in it before stays.
    if (choice && (!primaryId || choice.userEmulatorId === primaryId)) continue
    const primary = able.find((launcher) => launcherHasId(launcher, primaryId) || launcher.userEmulatorId === primaryId)
    if (choice && !primary) continue
    const { userEmulatorId, userEmulatorCoreId } = primary ?? able[0]!
    const base = { accountId, computerName, systemCode, gameId: null, userEmulatorId, userEmulatorCoreId }
    store.put('launcherChoice', { id: choice?.id ?? idNew(), ...base })
  }
}

import { create } from 'zustand'
import type { Id, LaunchEmulator, LauncherDescriptor } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { cacheMirrorCreate } from '../loader/cacheMirror'
import { type EmulatorMissing, emulatorsFollow } from './emulatorsMissingFind'
import { type LaunchableFile, launcherMissingFind, launcherResolve, webLauncherResolve } from './launcherResolve'
import { type UserEmulatorData, userEmulatorDataEmpty, userEmulatorStateFromResponse } from './userEmulatorsNormalize'

export interface UserEmulatorState extends UserEmulatorData {
  isLoaded: boolean
  isLoading: boolean
  /** Why the last load has failed. */
  loadError: unknown
  /** The first load; does nothing while the store is loaded or a load runs. */
  initEmulators(): Promise<void>
  refreshEmulators(): Promise<void>
  syncAfterInstall(): Promise<void>
  updateEmulator(emulator: LaunchEmulator): void
  addEmulator(emulator: LaunchEmulator): void
  removeEmulator(userEmulatorId: Id): void
  getEmulatorById(userEmulatorId: Id): LaunchEmulator | undefined
  getEmulatorsBySystem(
    systemCode: string,
  ): UserEmulatorData['groupedEmulators'][keyof UserEmulatorData['groupedEmulators']]
  /** The launcher of a game file, to be handed on to the core unchanged; null when nothing runs it. */
  getLauncherForUserFile(file: LaunchableFile): LauncherDescriptor | null
  /** The in-app emulator as the launcher of a game file, whatever the player has chosen; null when it cannot run it. */
  getWebLauncherForUserFile(file: LaunchableFile): LauncherDescriptor | null
  /** The emulator that should run a game file, where its program is gone. */
  getEmulatorMissing(file: LaunchableFile): EmulatorMissing | undefined
  clearEmulators(): void
}

const dataLoad = async () => userEmulatorStateFromResponse(serviceAnswerOrThrow(await ipc.apiVantor.userEmulatorsGet()))

const mirror = cacheMirrorCreate('USER_EMULATORS_DATA')

/** What the player can start games with on this computer, and which launcher runs which file. */
export const useUserEmulatorStore = create<UserEmulatorState>()((set, get) => {
  const mirrorWrite = () => {
    const state = get()
    const data = Object.fromEntries(
      Object.keys(userEmulatorDataEmpty()).map((field) => [field, state[field as keyof UserEmulatorData]]),
    )
    mirror.writeSoon(data)
  }

  const load = async (failureText: string) => {
    const isCurrentAccount = accountGuard()
    set({ isLoading: true })
    try {
      let data = await dataLoad()
      if (await emulatorsFollow(data.userEmulators)) data = await dataLoad()
      if (!isCurrentAccount()) return
      set({ ...data, isLoaded: true, isLoading: false, loadError: null })
      mirrorWrite()
    } catch (error) {
      console.error(`[UserEmulatorStore] ${failureText}:`, error)
      if (isCurrentAccount()) set({ isLoading: false, loadError: error })
    }
  }

  /** Changes the list in every system's group. */
  const groupsMap = (change: (emulators: GroupedEmulator[]) => GroupedEmulator[]) =>
    Object.fromEntries(
      Object.entries(get().groupedEmulators).map(([code, group]) => [
        code,
        group && { ...group, emulators: change(group.emulators) },
      ]),
    )

  return {
    ...userEmulatorDataEmpty(),
    isLoaded: false,
    isLoading: false,
    loadError: null,

    initEmulators: async () => {
      if (get().isLoaded || get().isLoading) return
      mirror.clear()
      await load('Failed to initialize emulators')
    },
    refreshEmulators: () => load('Failed to refresh emulators'),
    syncAfterInstall: () => get().refreshEmulators(),

    updateEmulator: (emulator) => {
      set({
        userEmulators: get().userEmulators.map((held) => (held.id === emulator.id ? emulator : held)),
        groupedEmulators: groupsMap((emulators) =>
          emulators.map((entry) => (entry.id === emulator.id ? groupEntryUpdate(entry, emulator) : entry)),
        ),
      })
      mirrorWrite()
    },
    addEmulator: (emulator) => {
      if (get().getEmulatorById(emulator.id)) return get().updateEmulator(emulator)
      set({ userEmulators: [...get().userEmulators, emulator] })
      mirrorWrite()
    },
    removeEmulator: (userEmulatorId) => {
      set({
        userEmulators: get().userEmulators.filter(({ id }) => id !== userEmulatorId),
        groupedEmulators: groupsMap((emulators) => emulators.filter(({ id }) => id !== userEmulatorId)),
      })
      mirrorWrite()
    },

    getEmulatorById: (userEmulatorId) => get().userEmulators.find(({ id }) => id === userEmulatorId),
    getEmulatorsBySystem: (systemCode) =>
      get().groupedEmulators[systemCode as keyof UserEmulatorData['groupedEmulators']],
    getLauncherForUserFile: (file) => launcherResolve(get(), file),
    getWebLauncherForUserFile: (file) => webLauncherResolve(get(), file),
    getEmulatorMissing: (file) => launcherMissingFind(get(), file),

    clearEmulators: () => {
      set({ ...userEmulatorDataEmpty(), isLoaded: false, isLoading: false, loadError: null })
      mirror.clear()
    },
  }
})

type EmulatorGroup = NonNullable<UserEmulatorData['groupedEmulators'][keyof UserEmulatorData['groupedEmulators']]>
type GroupedEmulator = EmulatorGroup['emulators'][number]

/**
 * Updates an emulator in its system's group. `emulator` and `cores` stay, because the group holds only those of its
 * system.
 */
function groupEntryUpdate(entry: GroupedEmulator, emulator: LaunchEmulator): GroupedEmulator {
  const { emulator: _emulator, cores: _cores, ...fields } = emulator
  return { ...entry, ...fields }
}

accountStoreRegister(() => useUserEmulatorStore.getState().clearEmulators())

export const useUserEmulators = (): LaunchEmulator[] => useUserEmulatorStore((state) => state.userEmulators)

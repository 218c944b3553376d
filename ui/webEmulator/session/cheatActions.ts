// Switches cheats in the core, and mirrors the core's state in the session's store.
import type { StoreApi } from 'zustand'
import { cheatFileLoad, cheatSwitch } from './cheats'
import type { CheatFile, WebEmulatorSession } from './WebEmulatorSession'

type CheatActions = Pick<WebEmulatorSession, 'cheatFileSelect' | 'cheatEntryToggle' | 'cheatsPauseToggle'>

export const cheatsNone = {
  cheatFiles: [],
  cheatsUnavailableInHardcore: false,
  selectedCheatFileId: null,
  cheatsEnabledCount: 0,
  cheatsPaused: false,
  cheatsPausedCount: 0,
} satisfies Partial<WebEmulatorSession>

export function cheatActionsCreate(store: StoreApi<WebEmulatorSession>): CheatActions {
  let paused: { fileId: string; indexes: number[] } | null = null

  const fileOf = (id: string | null) => store.getState().cheatFiles.find((file) => file.id === id)
  const fileSet = (file: CheatFile) =>
    store.setState(({ cheatFiles }) => ({
      cheatFiles: cheatFiles.map((held) => (held.id === file.id ? file : held)),
      selectedCheatFileId: file.id,
      cheatsEnabledCount: file.entries.filter(({ enabled }) => enabled).length,
    }))
  const pausedSet = (next: typeof paused) => {
    paused = next
    store.setState({ cheatsPaused: next !== null, cheatsPausedCount: next?.indexes.length ?? 0 })
  }
  // Paused cheats belong to one game, so the record is dropped with it.
  store.subscribe(({ emulator }, { emulator: before }) => emulator !== before && pausedSet(null))

  const actions: CheatActions = {
    async cheatFileSelect(fileId) {
      const { emulator } = store.getState()
      const file = fileOf(fileId)
      if (!emulator || !file) return false
      cheatFileLoad(emulator, file)
      const isReset = file.mode === 'retroarch_cht'
      const entries = file.entries.map((entry) => ({
        ...entry,
        enabled: isReset ? entry.enabledDefault : entry.enabled,
      }))
      fileSet({ ...file, entries })
      return true
    },
    async cheatEntryToggle(fileId, index) {
      if (store.getState().selectedCheatFileId !== fileId && !(await actions.cheatFileSelect(fileId))) return false
      const { emulator } = store.getState()
      const file = fileOf(fileId)
      const entry = file?.entries.find((entry) => entry.index === index)
      if (!emulator || !file || !entry || !cheatSwitch(emulator, entry)) return false
      const entries = file.entries.map((held) => (held === entry ? { ...held, enabled: !held.enabled } : held))
      fileSet({ ...file, entries })
      return true
    },
    async cheatsPauseToggle() {
      const { selectedCheatFileId } = store.getState()
      const file = fileOf(selectedCheatFileId)
      const toggle = async (indexes: number[], isOn: boolean) => {
        for (const index of indexes)
          if (fileOf(selectedCheatFileId)?.entries.find((entry) => entry.index === index)?.enabled !== isOn)
            await actions.cheatEntryToggle(selectedCheatFileId!, index)
      }
      if (paused) {
        const { fileId, indexes } = paused
        pausedSet(null)
        if (fileId !== selectedCheatFileId) return false
        await toggle(indexes, true)
        return true
      }
      const indexes = (file?.entries ?? []).filter(({ enabled }) => enabled).map(({ index }) => index)
      if (!file || !indexes.length) return false
      await toggle(indexes, false)
      pausedSet({ fileId: file.id, indexes })
      return true
    },
  }
  return actions
}

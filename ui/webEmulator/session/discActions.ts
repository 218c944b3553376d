// Switches the discs of a game with several discs.
import type { StoreApi } from 'zustand'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { discSwitch } from './discSwitch'
import type { WebEmulatorSession } from './WebEmulatorSession'

const TOAST_MS = 1800

export const discsNone = {
  multiDisc: null,
  currentDiscIndex: 0,
  discSwitchingIndex: null,
} satisfies Partial<WebEmulatorSession>

export const discActionsCreate = (store: StoreApi<WebEmulatorSession>): Pick<WebEmulatorSession, 'discSelect'> => ({
  async discSelect(index) {
    const { emulator, multiDisc, discSwitchingIndex } = store.getState()
    if (!emulator || discSwitchingIndex !== null || !multiDisc?.entries[index] || multiDisc.entries.length < 2)
      return false
    const isInserted = await discInsert(store, index)
    if (isInserted) toastSuccess(`Switched to Disc ${index + 1}`, TOAST_MS)
    return isInserted
  },
})

/** Inserts a disc into the running game. Shows an error when the core refuses. */
export async function discInsert(store: StoreApi<WebEmulatorSession>, index: number): Promise<boolean> {
  const { emulator, multiDisc, currentDiscIndex } = store.getState()
  store.setState({ discSwitchingIndex: index })
  try {
    await discSwitch(emulator!, currentDiscIndex, index, multiDisc!.entries.length)
    store.setState({ currentDiscIndex: index })
    return true
  } catch (error) {
    toastError(`Disc switch failed: ${ipcErrorMessage(error)}`)
    return false
  } finally {
    store.setState({ discSwitchingIndex: null })
  }
}

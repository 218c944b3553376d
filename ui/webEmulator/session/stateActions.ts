// The session's actions for save states that the player saves and loads himself. `GameStates.ts` makes the automatic
// ones.
import type { StoreApi } from 'zustand'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ipcErrorMessage, isServiceSilent, SERVICE_SILENT } from '../../state/loader/channelErrors'
import type { GameStates } from './GameStates'
import type { WebEmulatorSession } from './WebEmulatorSession'

type StateActions = Pick<WebEmulatorSession, 'gameStateSave' | 'gameStateSaveManual' | 'gameStateLoad'>

const HARDCORE =
  'Save states are disabled in RetroAchievements Hardcore Mode. Turn off the RA Hardcore checkbox for this core to'

/** `statesGet` returns the states of the running game, or null when none runs. */
export function stateActionsCreate(
  store: StoreApi<WebEmulatorSession>,
  statesGet: () => GameStates | null,
): StateActions {
  let isSaving = false

  const isHardcore = (what: string) => {
    const { retroAchievementsHardcore } = store.getState()
    if (retroAchievementsHardcore) toastError(`${HARDCORE} ${what}.`)
    return retroAchievementsHardcore
  }
  const stateStore = async (states: GameStates | null, { state, thumb }: { state: Blob; thumb: Blob | null }) => {
    if (!states) throw new Error('Game file is not ready for save states.')
    if (statesGet() === states) store.setState({ gameState: state })
    await states.store({ state, thumb })
    toastSuccess('Game state saved')
  }

  return {
    gameStateSave: (saved) => stateStore(statesGet(), saved),
    async gameStateSaveManual() {
      const states = statesGet()
      if (isHardcore('save a state')) return false
      if (!states || isSaving) return false
      isSaving = true
      try {
        await stateStore(states, await states.take())
        return true
      } catch (error) {
        console.error('Manual save state failed:', error)
        toastError(isServiceSilent(error) ? `Could not save game state. ${SERVICE_SILENT}` : ipcErrorMessage(error))
        return false
      } finally {
        isSaving = false
      }
    },
    async gameStateLoad(entry, lossAsk) {
      const states = statesGet()
      if (isHardcore('load a state') || !states) return false
      try {
        const state = await states.read(entry)
        const reason = await states.undoStateKeep().catch((error) => {
          console.error('The present moment could not be kept before a state is loaded:', error)
          return ipcErrorMessage(error)
        })
        if (reason && !(await lossAsk(reason))) return false
        await states.load(entry, state)
        store.setState({ gameState: state })
        return true
      } catch (error) {
        console.error('Failed to load state:', error)
        toastError(ipcErrorMessage(error, 'The save state could not be loaded.'))
        return false
      }
    },
  }
}

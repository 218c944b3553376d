// The session's actions for save states that the player saves and loads himself. `GameStates.ts` makes the automatic
// ones.
import type { StoreApi } from 'zustand'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ipcErrorMessage, isServiceSilent, SERVICE_SILENT } from '../../state/loader/channelErrors'
import { coreMemoryReadsReset } from '../memory/coreMemory'
import type { Corvane } from '../runtime/Corvane'
import type { GameStates } from './GameStates'
import type { RunningGame } from './RunningGame'
import type { WebEmulatorSession } from './WebEmulatorSession'

type StateActions = Pick<
  WebEmulatorSession,
  'gameStateSave' | 'gameStateSaveManual' | 'gameStateLoad' | 'gameStateCapture' | 'challengeStateLoad'
>

const HARDCORE =
  'Save states are disabled in RetroAchievements Hardcore Mode. Turn off the RA Hardcore checkbox for this core to'

/** Of a crash, the player's screen tells already. */
const isCrash = (error: unknown) => error instanceof WebAssembly.RuntimeError

/** `gameGet` returns the running game, or null when none runs. */
export function stateActionsCreate(
  store: StoreApi<WebEmulatorSession>,
  gameGet: () => RunningGame | null,
): StateActions {
  let isSaving = false
  const statesGet = () => gameGet()?.states ?? null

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
        if (isCrash(error)) return false
        toastError(isServiceSilent(error) ? `Could not save game state. ${SERVICE_SILENT}` : ipcErrorMessage(error))
        return false
      } finally {
        isSaving = false
      }
    },
    async gameStateLoad(entry, lossAsk) {
      const game = gameGet()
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
        await game?.saves?.memoryReturn()
        store.setState({ gameState: state })
        return true
      } catch (error) {
        console.error('Failed to load state:', error)
        if (isCrash(error)) return false
        toastError(ipcErrorMessage(error, 'The save state could not be loaded.'))
        return false
      }
    },
    async gameStateCapture() {
      const states = statesGet()
      if (!states) throw new Error('Game file is not ready for save states.')
      const { state, thumbnail } = await states.capture()
      return { state, thumb: thumbnail ?? null }
    },
    async challengeStateLoad(state) {
      try {
        const game = gameGet()
        if (!game) return false
        const isOwnLeft = await ownGameLeave(game)
        if (!(await stateTake(game.corvane, state))) {
          if (isOwnLeft) await game.saves?.memoryReturn()
          throw new Error('The core refuses the state.')
        }
        coreMemoryReadsReset(game.corvane)
        store.setState({ gameState: state })
        return true
      } catch (error) {
        console.error('Failed to load challenge state:', error)
        return false
      }
    },
  }
}

/**
 * Saves what the player has reached, and stops saving: the starting point of a challenge brings a battery memory that is
 * not his. The present moment goes to his save states. Returns false when the game was not his own any more.
 */
async function ownGameLeave({ corvane, saves, states }: RunningGame): Promise<boolean> {
  if (!saves || saves.isMemoryForeign) return false
  await states?.undoStateKeep()
  const loss = await saves.memoryLeave(corvane)
  if (loss) throw new Error(loss)
  return true
}

/** Returns false when the core does not get the state or refuses it. The game then continues unchanged. */
async function stateTake(corvane: Corvane, state: Blob): Promise<boolean> {
  try {
    await corvane.prepareState(state)
  } catch (error) {
    console.error('The core does not get the state:', error)
    return false
  }
  return corvane.loadPreparedState() !== false
}

import type { Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastError } from '../../kit/AppToasts'

/**
 * Takes a game out of the recently played ones until it is played again. Returns false after a failure, which a toast
 * reports.
 */
export async function recentlyPlayedHide(gameId: Id): Promise<boolean> {
  try {
    serviceAnswerOrThrow(await ipc.apiVantor.recentlyPlayedHide({ gameId, isHidden: true }))
    return true
  } catch (error) {
    console.error('Error hiding recently played game:', error)
    toastError('Could not remove the game from the recently played ones.')
    return false
  }
}

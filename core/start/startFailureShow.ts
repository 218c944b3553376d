import type { Desktop } from '../../desktop/Desktop'
import { diskErrorMessage } from '../files/diskErrorMessage'

/** Shows why the program cannot start, and ends it: while it runs, it holds the lock that every new start needs. */
export async function startFailureShow(desktop: Pick<Desktop, 'messageBoxShow' | 'exit'>, error: Error) {
  console.error('Vantor could not start:', error)
  try {
    await desktop.messageBoxShow({
      kind: 'error',
      title: 'Vantor could not start',
      message: 'Something went wrong while Vantor was starting.',
      detail: diskErrorMessage(error),
      buttons: ['Quit'],
    })
  } catch (boxError) {
    const { message } = boxError as Error
    if (message !== error.message) console.error(`The message could not be shown: ${message}`)
  } finally {
    desktop.exit(1)
  }
}

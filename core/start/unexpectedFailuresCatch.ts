import type { Desktop } from '../../desktop/Desktop'
import type { LoggerApi } from '../system/LoggerApi'
import type { ProgramState } from './ProgramState'
import { startFailureShow } from './startFailureShow'

/**
 * What failed while nobody waited for it does not end a program that the player is using. Before there is a window it
 * counts as a failed start, or the program might wait for ever where nobody sees it.
 */
export function unexpectedFailuresCatch(
  desktop: Desktop,
  state: Pick<ProgramState, 'mainWindow'>,
  logger: Pick<LoggerApi, 'error'>,
) {
  const onFailure = (error: unknown) => {
    logger.error(`[CORE] unexpected failure: ${(error as Error | undefined)?.stack ?? error}`)
    if (!state.mainWindow) startFailureShow(desktop, error as Error)
  }
  process.on('uncaughtException', onFailure)
  process.on('unhandledRejection', onFailure)
}

import type { Desktop } from '../../desktop/Desktop'
import type { LoggerApi } from '../system/LoggerApi'
import type { ProgramState } from './ProgramState'
import { startFailureShow } from './startFailureShow'

/**
 * Uncaught errors and rejections are logged and do not end a program that the player is using. Before the main window
 * exists they count as a failed start: otherwise the program might run on without a window.
 */
export function uncaughtErrorsHandle(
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

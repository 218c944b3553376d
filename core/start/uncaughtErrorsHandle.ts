import type { LoggerApi } from '../system/LoggerApi'
import type { ProgramState } from './ProgramState'

/**
 * Uncaught errors and rejections are logged and do not end a program that the player is using. Before the main window
 * exists they count as a failed start: otherwise the program might run on without a window.
 */
export function uncaughtErrorsHandle(
  startFail: (error: Error) => unknown,
  state: Pick<ProgramState, 'mainWindow'>,
  logger: Pick<LoggerApi, 'error'>,
) {
  const onFailure = (error: unknown) => {
    logger.error(`[CORE] unexpected failure: ${(error as Error | undefined)?.stack ?? error}`)
    if (!state.mainWindow) startFail(error as Error)
  }
  process.on('uncaughtException', onFailure)
  process.on('unhandledRejection', onFailure)
}

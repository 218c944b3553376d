/*
 * Hands `workerStart` a handler that awaits `savesMatch` and returns its result as `fileMatches`.
 */
import { workerStart } from './protocol/workerStart'
import { savesMatch } from './saveFiles/savesMatch'

void workerStart('userFileSavesScan', async ({ targets, userFiles }) => ({
  fileMatches: await savesMatch(targets, userFiles),
}))

/*
 * Works through the wanted states one after another and sends the progress after each, whether it
 * was fetched or not. A failed download is caught inside the loop, so it ends as a missing file in
 * the result and does not stop the job. Success is judged by a last look at the disk, not by the
 * counts.
 */
import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { DownloadStandstillError } from '../core/files/fileDownload'
import { pathInside } from '../core/files/folders/pathInside'
import { DownloadRefusedError } from '../core/files/responseSave'
import { stateDownload } from '../core/launch/saves/cloudStates'
import { failureToResult } from './protocol/failureToResult'
import { logger } from './protocol/logger'
import { progressSenderCreate } from './protocol/progressSender'
import type { StatePreflightInput, StatePreflightResult } from './protocol/WorkerJobs'
import { workerStart } from './protocol/workerStart'

const NOTHING = { downloaded: 0, skipped: 0, missingAfterSync: [] }

/** Downloads the cloud save states that are missing on this computer. Existing files stay as they are. */
async function statesEnsure({
  id,
  statePath,
  files,
  standstillMs,
}: StatePreflightInput): Promise<StatePreflightResult> {
  await mkdir(statePath, { recursive: true })
  // A name for which `pathInside` gives no path is never downloaded and ends up among the missing
  // ones.
  const places = files.map((file) => ({ file, path: pathInside(statePath, file.fileName) }))
  const progressSend = progressSenderCreate(id, 'download')
  let [downloaded, skipped] = [0, 0]
  let isAway = false
  let isStorageSilent = false
  for (const [index, { file, path }] of places.entries()) {
    // Files passed over once `isAway` is set count as neither skipped nor downloaded. With three
    // files, the first on disk and the second failing without a refusal, the result is 1 skipped,
    // 0 downloaded and two names missing.
    if (path && existsSync(path)) skipped++
    else if (path && !isAway)
      try {
        await mkdir(dirname(path), { recursive: true })
        await stateDownload(file, path, { standstillMs })
        downloaded++
      } catch (error) {
        logger.warn(`The state ${file.fileName} was not fetched: ${(error as Error).message}`)
        // After a download without an answer the others are skipped, because the player is waiting for his game.
        isAway = !(error instanceof DownloadRefusedError)
        isStorageSilent = error instanceof DownloadStandstillError
      }
    progressSend(index + 1, files.length)
  }
  const missing = places.filter(({ path }) => !path || !existsSync(path)).map(({ file }) => file.fileName)
  return {
    success: !missing.length,
    downloaded,
    skipped,
    missingAfterSync: missing,
    isStorageSilent,
    ...(missing.length && { error: `State preflight missing files: ${missing.join(', ')}` }),
  }
}

void workerStart('launchPreflightState', (input) =>
  failureToResult('launchPreflightState', () => statesEnsure(input), NOTHING),
)

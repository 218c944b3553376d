/*
 * Starts the worker job `launchPreflightBios`, which hands its input to `biosFilesEnsure`, with
 * zero counts as the fallback fields.
 */
import { biosFilesEnsure } from './packages/biosFilesEnsure'
import { failureToResult } from './protocol/failureToResult'
import { workerStart } from './protocol/workerStart'

void workerStart('launchPreflightBios', (input) =>
  failureToResult('launchPreflightBios', () => biosFilesEnsure(input), {
    downloaded: 0,
    extracted: 0,
    missingRequired: [],
  }),
)

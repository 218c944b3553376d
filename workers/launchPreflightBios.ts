import { biosFilesEnsure } from './packages/biosFilesEnsure'
import { failureTell } from './protocol/failureTell'
import { workerStart } from './protocol/workerStart'

void workerStart('launchPreflightBios', (input) =>
  failureTell('launchPreflightBios', () => biosFilesEnsure(input), {
    downloaded: 0,
    extracted: 0,
    missingRequired: [],
  }),
)

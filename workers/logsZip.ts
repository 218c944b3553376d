/*
 * Runs the log packing as a worker job that answers with the gzip bytes.
 */
import { logsPack } from './logFiles/logsPack'
import { workerStart } from './protocol/workerStart'

void workerStart('logsZip', async ({ appDataPath }) => ({ buffer: await logsPack(appDataPath) }))

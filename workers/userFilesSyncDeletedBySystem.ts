/*
 * Hands `workerStart` a handler that awaits `deletedFilesFind` and returns its result as
 * `deletedFiles`.
 */
import { deletedFilesFind } from './libraryRecords/deletedFilesFind'
import { workerStart } from './protocol/workerStart'

void workerStart('userFilesSyncDeletedBySystem', async (input) => ({ deletedFiles: await deletedFilesFind(input) }))

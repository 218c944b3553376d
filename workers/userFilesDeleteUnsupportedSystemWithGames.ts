/*
 * Hands `workerStart` a synchronous handler that passes only `userFiles` on to
 * `unsupportedFilesFind`.
 */
import { unsupportedFilesFind } from './libraryRecords/unsupportedFilesFind'
import { workerStart } from './protocol/workerStart'

void workerStart('userFilesDeleteUnsupportedSystemWithGames', ({ userFiles }) => ({
  deletedRecords: unsupportedFilesFind(userFiles),
}))

/*
 * Hands `workerStart` a synchronous handler that passes its whole input to `unsupportedSetsFind`.
 */
import { unsupportedSetsFind } from './libraryRecords/unsupportedFilesFind'
import { workerStart } from './protocol/workerStart'

void workerStart('userFilesDeleteUnsupportedMame', (input) => ({ deletedRecords: unsupportedSetsFind(input) }))

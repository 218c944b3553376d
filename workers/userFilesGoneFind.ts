/*
 * Hands `workerStart` a handler that awaits `goneFilesFind` and returns `goneIds`.
 */
import { goneFilesFind } from './libraryRecords/goneFilesFind'
import { workerStart } from './protocol/workerStart'

void workerStart('userFilesGoneFind', async (input) => ({ goneIds: await goneFilesFind(input) }))

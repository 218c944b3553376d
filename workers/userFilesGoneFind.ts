import { goneFilesFind } from './libraryRecords/goneFilesFind'
import { workerStart } from './protocol/workerStart'

void workerStart('userFilesGoneFind', (input) => ({ goneIds: goneFilesFind(input) }))

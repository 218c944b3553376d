import type { Credentials } from '../../../common/channel/localStorage'
import { folderTemporary } from '../../../tests/support/temporaryFiles'
import type { WorkerRun } from '../../system/workerRun'
import type { BaseApi } from '../BaseApi'
import { LocalStateFolders } from '../LocalStateFolders'
import { UserEmulatorSavesApi } from '../UserEmulatorSavesApi'
import { UserFileDataApi } from '../UserFileDataApi'
import { UserFileSavesApi } from '../UserFileSavesApi'
import { UserFileStatesApi } from '../UserFileStatesApi'
import { VantorApi } from '../VantorApi'

/** A `VantorApi` with the save-data clients that it forwards calls to. */
export const vantorCreate = (base: BaseApi, workerRun: WorkerRun, credentialsGet = (): Credentials => ({})) =>
  new VantorApi(
    base,
    { credentialsGet },
    new UserFileStatesApi(
      base,
      new LocalStateFolders(folderTemporary(), { currentGet: () => '1', isCurrent: () => false }),
    ),
    new UserFileSavesApi(base),
    new UserEmulatorSavesApi(base),
    new UserFileDataApi(base),
    workerRun,
  )

/*
 * Builds a real `VantorApi` for tests, with real clients around it and nothing replaced but the
 * few values passed in. All clients share the one `base`, so their calls end up at the same
 * service.
 */
import type { Credentials } from '../../../common/channel/localStorage'
import { folderTemporary } from '../../../tests/support/temporaryFiles'
import type { WorkerRun } from '../../system/workerRun'
import type { BaseApi } from '../BaseApi'
import { LocalStateFolders } from '../LocalStateFolders'
import { StateTimes } from '../StateTimes'
import { UserEmulatorSavesApi } from '../UserEmulatorSavesApi'
import { UserFileDataApi } from '../UserFileDataApi'
import { UserFileSavesApi } from '../UserFileSavesApi'
import { UserFileStatesApi } from '../UserFileStatesApi'
import { VantorApi } from '../VantorApi'

/** A `VantorApi` with the save-data clients that it forwards calls to. */
export function vantorCreate(base: BaseApi, workerRun: WorkerRun, credentialsGet = (): Credentials => ({})) {
  const folder = folderTemporary()
  // The user is fixed to '1' and no user counts as current. `StateTimes` gets the same temporary
  // folder.
  const folders = new LocalStateFolders(folder, { currentGet: () => '1', isCurrent: () => false })
  return new VantorApi(
    base,
    { credentialsGet },
    new UserFileStatesApi(base, folders, new StateTimes(folder)),
    new UserFileSavesApi(base),
    new UserEmulatorSavesApi(base),
    new UserFileDataApi(base),
    workerRun,
  )
}

// The job queue with all that jobs work with: the built worker jobs in their threads, the launchers and the local service.
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { expect } from 'vitest'
import type { Job, JobRequest } from '../../common/records'
import { AccountNames } from '../../core/api/AccountNames'
import { BaseApi } from '../../core/api/BaseApi'
import { LocalStateFolders } from '../../core/api/LocalStateFolders'
import { vantorCreate } from '../../core/api/testing/vantorCreate'
import { FileSystemApi } from '../../core/files/FileSystemApi'
import { JobQueueApi } from '../../core/jobs/JobQueueApi'
import { EmulatorApi } from '../../core/launch/EmulatorApi'
import { saveServicesCreate } from '../../core/launch/saves/saveServicesCreate'
import { RemovedFiles } from '../../core/library/scan/RemovedFiles'
import { SteamApi } from '../../core/library/steam/SteamApi'
import { WorkersApi } from '../../core/library/WorkersApi'
import { LocalStorageApi } from '../../core/stores/LocalStorageApi'
import { secretProtectionWith } from '../../core/stores/secretProtection'
import { workerRunCreate } from '../../core/system/workerRun'
import type { Fault } from '../../service/http/TestSwitches'
import { serviceStart } from '../../service/serviceStart'

const WORKERS = fileURLToPath(new URL('../../build/program/workers', import.meta.url))

/** Everything that is kept lies in the folder. A new player is signed in. */
export async function jobsStart(userDataFolder: string) {
  const apiLocalStorage = new LocalStorageApi(userDataFolder, secretProtectionWith(null))
  const told: [name: string, ...values: unknown[]][] = []
  const service = await serviceStart({ port: 0, dataFolder: join(userDataFolder, 'service') })
  const apiBase = new BaseApi(service.url, apiLocalStorage)
  await apiBase.init()
  const account = { name: 'ada', email: 'ada@example.com', password: 'a-long-password' }
  const { access_token: token } = (await apiBase._apiPost('/account/create', account)) as { access_token: string }
  apiLocalStorage.set('TOKEN', token)
  apiBase.setMainWindow({ isDestroyed: false, eventSend: (...event) => void told.push(event) })

  const workerRun = workerRunCreate(WORKERS)
  const apiVantor = vantorCreate(apiBase, workerRun)
  const apiFileSystem = new FileSystemApi(apiBase, { pathDialogShow: () => expect.unreachable() })
  const accounts = new AccountNames(apiBase, join(userDataFolder, 'accounts.json'))
  const localStates = new LocalStateFolders(userDataFolder, accounts)
  const saveServices = saveServicesCreate(apiBase, apiVantor, userDataFolder, accounts)
  const place = {
    userDataFolder,
    removedFiles: new RemovedFiles(userDataFolder, apiVantor, accounts, localStates),
    wuaToolPath: null,
    savesScan: () => emulator.userFileSavesScan(),
    saves: saveServices.saves,
    pcGamesFound: () => {},
  }
  const workers = new WorkersApi(apiBase, apiFileSystem, apiVantor, new SteamApi(), workerRun, place)
  const externalOpen = () => expect.unreachable()
  const emulator = new EmulatorApi(
    {
      ...saveServices,
      apiBase,
      apiVantor,
      apiFileSystem,
      apiLocalStorage,
      userDataFolder,
      resourcesFolder: 'resources',
      externalOpen,
    },
    { gameStarted: () => {}, gameResumed: () => {}, gameEnded: async () => {} },
    workerRun,
  )
  const updates = { appUpdateDownload: () => expect.unreachable() }
  const services = { vantor: apiVantor, workers, updates, emulator, emulatorSetup: emulator }
  const queue = new JobQueueApi(apiBase, services)

  return {
    vantor: apiVantor,
    emulator,
    localStates,
    apiLocalStorage,
    services,
    /** All events that the window was sent. */
    told,
    stop: () => service.stop(),
    /** Lets the service fail as it is told. */
    faultSet: (fault: Fault) =>
      fetch(new URL('/_test/faults', service.url), {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(fault),
      }),
    /** Runs jobs one after the other, and answers of each the number of its records or why it failed. */
    async jobsRun(...requests: JobRequest[]): Promise<(number | string | undefined)[]> {
      told.length = 0
      const ended = () => told.filter(([name]) => name === 'jobCompleted' || name === 'jobFailed')
      const numAdded = requests.filter((request) => queue.jobAdd(request)).length
      await expect.poll(() => ended().length, { timeout: 20_000 }).toBe(numAdded)
      return ended().map(([, job, message]) => (message as string) ?? (job as Job).results?.numRecordsAffected)
    },
  }
}

export type Jobs = Awaited<ReturnType<typeof jobsStart>>

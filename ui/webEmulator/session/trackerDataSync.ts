// Stores the trackers' data at the service. It is written to this computer's disk first, so that a refusal or the end
// of the program does not lose it.
import pLimit from 'p-limit'
import type { Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { accountGuard } from '../../state/account/accountStores'
import { type TrackerData, trackerDataMerge, useTrackerDataStore } from './TrackerDataStore'

const UNSENT_KEY = 'TRACKER_DATA_UNSENT'
const RETRY_MS = 30_000

const oneByOne = pLimit(1)
let retryTimer: ReturnType<typeof setTimeout> | undefined

/** The data by game file that the service has not accepted yet. `change` can modify it. */
function unsentData(change?: (unsent: Record<Id, TrackerData>) => void): Promise<Record<Id, TrackerData>> {
  return oneByOne(async () => {
    const unsent = { ...((await ipc.apiLocalStorage.get(UNSENT_KEY)) as Record<Id, TrackerData> | undefined) }
    change?.(unsent)
    if (change) await ipc.apiLocalStorage.set(UNSENT_KEY, unsent)
    return unsent
  })
}

const put = async (fileId: Id, data: TrackerData) =>
  serviceAnswerOrThrow(await ipc.apiUserFileData.userFileDataPut(fileId, { data }))

/**
 * Loads the trackers' data of a game file. Never throws: without the service the trackers start empty, and loading is
 * tried again later.
 */
export async function trackerSessionStart(fileId: Id): Promise<void> {
  clearTimeout(retryTimer)
  const isAccountSame = accountGuard()
  const store = useTrackerDataStore.getState
  const isCurrentSession = () => isAccountSame() && store().activeFileId === fileId
  try {
    if (store().activeFileId !== fileId) {
      store().openSession(fileId, undefined)
      const unsent = (await unsentData())[fileId]
      if (!isCurrentSession()) return
      if (unsent) store().openSession(fileId, trackerDataMerge(unsent, store().mergedData) as TrackerData)
    }
    const { data } = await ipc.apiUserFileData.userFileDataGet(fileId)
    if (!isCurrentSession()) return
    store().initSession(fileId, data as TrackerData)
    await othersSend(fileId)
  } catch (error) {
    console.warn('[Trackers] The data of the file could not be loaded:', error)
    if (isCurrentSession() && !store().hydrated)
      retryTimer = setTimeout(() => void trackerSessionStart(fileId), RETRY_MS)
  }
}

/** Sends the data of earlier games that the service has not accepted yet. */
async function othersSend(fileId: Id) {
  for (const [id, unsent] of Object.entries(await unsentData())) {
    if (id === fileId) continue
    try {
      const { data } = await ipc.apiUserFileData.userFileDataGet(id)
      await put(id, trackerDataMerge(data, unsent) as TrackerData)
      await unsentData((all) => delete all[id])
    } catch (error) {
      // The service refuses files of another player on this computer. The other files are still sent.
      console.warn(`[Trackers] The data of an earlier game (${id}) could not be sent:`, error)
    }
  }
}

/** The data that was last written to the disk, by game file. */
const keptLast = new Map<Id, TrackerData>()

/** Rejects when the service does not accept the data, which is then sent later. */
export async function userFileDataFlush(): Promise<void> {
  const { activeFileId: fileId, mergedData, dirty, hydrated } = useTrackerDataStore.getState()
  if (!fileId || !dirty) return
  await unsentData((all) => {
    all[fileId] = mergedData
    keptLast.set(fileId, mergedData)
  })
  if (!hydrated) return
  await put(fileId, mergedData)
  const { activeFileId, mergedData: held, markClean } = useTrackerDataStore.getState()
  if (activeFileId === fileId && held !== mergedData) return
  if (activeFileId === fileId) markClean()
  // A late answer to an earlier request must not delete newer data that was refused.
  if (keptLast.get(fileId) === mergedData) await unsentData((all) => delete all[fileId])
}

/** Signing out clears the trackers' data. A game that is still running starts a new session for it. */
export function trackerSessionResume(fileId: Id) {
  if (useTrackerDataStore.getState().activeFileId !== fileId) void trackerSessionStart(fileId)
}

export async function trackerSessionFinish(fileId: Id): Promise<void> {
  // Both before the first wait: the same game can be started again while its data is still being stored.
  const flush = userFileDataFlush()
  const { activeFileId, clearSession } = useTrackerDataStore.getState()
  if (activeFileId === fileId) clearSession()
  await flush.catch((error) => console.error('userFileData flush on emulator exit failed:', error))
}

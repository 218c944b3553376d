// Keeps the trackers' data at the service. It is on this computer's disk before it is sent, so that neither a refusal nor
// the end of the program loses it.
import pLimit from 'p-limit'
import type { Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { accountGuard } from '../../state/account/accountStores'
import { type TrackerData, trackerDataMerge, useTrackerDataStore } from './TrackerDataStore'

const UNSENT_KEY = 'TRACKER_DATA_UNSENT'
const RETRY_MS = 30_000

const oneByOne = pLimit(1)
let retryTimer: ReturnType<typeof setTimeout> | undefined

/** Of the files whose data the service has not taken yet. `change` may replace it. */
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

/** The file's data for its trackers. It never fails: without the service they begin empty, and it is asked again later. */
export async function trackerSessionStart(fileId: Id): Promise<void> {
  clearTimeout(retryTimer)
  const isAccountSame = accountGuard()
  const store = useTrackerDataStore.getState
  const isMeant = () => isAccountSame() && store().activeFileId === fileId
  try {
    if (store().activeFileId !== fileId) {
      store().openSession(fileId, undefined)
      const unsent = (await unsentData())[fileId]
      if (!isMeant()) return
      if (unsent) store().openSession(fileId, trackerDataMerge(unsent, store().mergedData) as TrackerData)
    }
    const { data } = await ipc.apiUserFileData.userFileDataGet(fileId)
    if (!isMeant()) return
    store().initSession(fileId, data as TrackerData)
    await othersSend(fileId)
  } catch (error) {
    console.warn('[Trackers] The data of the file could not be loaded:', error)
    if (isMeant() && !store().hydrated) retryTimer = setTimeout(() => void trackerSessionStart(fileId), RETRY_MS)
  }
}

/** What earlier games have left unsent. */
async function othersSend(fileId: Id) {
  for (const [id, unsent] of Object.entries(await unsentData())) {
    if (id === fileId) continue
    try {
      const { data } = await ipc.apiUserFileData.userFileDataGet(id)
      await put(id, trackerDataMerge(data, unsent) as TrackerData)
      await unsentData((all) => delete all[id])
    } catch (error) {
      // A file of another player on this computer is refused, and must not hold up the others.
      console.warn(`[Trackers] The data of an earlier game (${id}) could not be sent:`, error)
    }
  }
}

/** What was last put on the disk of each file. */
const keptLast = new Map<Id, TrackerData>()

/** Rejects when the service does not take the data, which is then sent later. */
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
  // The answer to an earlier sending may come after a later one was refused, whose data must stay.
  if (keptLast.get(fileId) === mergedData) await unsentData((all) => delete all[fileId])
}

/** Signing out empties the trackers' data. A game that still runs afterwards begins with it anew. */
export function trackerSessionResume(fileId: Id) {
  if (useTrackerDataStore.getState().activeFileId !== fileId) void trackerSessionStart(fileId)
}

export async function trackerSessionFinish(fileId: Id): Promise<void> {
  await userFileDataFlush().catch((error) => console.error('userFileData flush on emulator exit failed:', error))
  const { activeFileId, clearSession } = useTrackerDataStore.getState()
  if (activeFileId === fileId) clearSession()
}

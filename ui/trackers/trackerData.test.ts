/*
 * Checks how tracker data is merged, sent to the service and kept on the disk until it is
 * accepted, and at the end how large a picture is shown. The service and the disk are plain
 * objects in memory, made anew for each test. A test makes the service fail through `isDown` or by
 * putting in other answers, then looks at what the service, the disk and the store hold. Timers
 * are faked, so a wait of half a minute takes no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerLater } from '../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../testing/ipcStandIn'
import { screenFit } from '../webEmulator/session/screenGeometry'
import { type TrackerData, trackerDataMerge, useTrackerDataStore } from '../webEmulator/session/TrackerDataStore'
import { trackerSessionFinish, trackerSessionStart, userFileDataFlush } from '../webEmulator/session/trackerDataSync'

/**
 * A function and not a snapshot: each `store()` reads the state of that moment.
 */
const store = useTrackerDataStore.getState
/**
 * A refused put answers with this value instead of rejecting, and the flush is expected to turn it
 * into an error.
 */
const refusal = { statusCode: 500, message: 'Down' }
let core: IpcStandIn
let atService: Record<string, TrackerData>
let isDown: boolean

const dataOf = (id: string, data: object) => ({ id, userFileId: id, data, createdAt: null, updatedAt: null })
/**
 * Replaces the whole entry, as nothing is merged here. Whatever the sender leaves out is lost,
 * which is what `later: 'kept'` brings to light.
 */
function dataPut(id: string, { data }: { data: object }) {
  if (isDown) return refusal
  atService[id] = data as TrackerData
  return dataOf(id, data)
}

beforeEach(() => {
  vi.useFakeTimers()
  store().clearSession()
  const disk = new Map<string, unknown>()
  atService = { zelda: { zelda1: { visitedRoomIndicesByRegion: { overworld: [5] } }, later: 'kept' } }
  isDown = false
  core = ipcStandIn({
    apiLocalStorage: { get: (key) => disk.get(key), set: (key, value) => void disk.set(key, value) },
    apiUserFileData: {
      userFileDataGet: (id) => (isDown ? Promise.reject(new Error('Down')) : dataOf(id, atService[id] ?? {})),
      userFileDataPut: dataPut,
    },
  })
})
afterEach(() => vi.useRealTimers())

test('lists of numbers are joined, and of anything else the newer one counts', () => {
  // `a` is joined without the second 3 and sorted. `d` has an 'x' among its numbers, so the newer
  // list replaces it, as the object replaces the number in `e`.
  const older = { a: [3, 1], b: { c: [1] }, d: [1, 'x'], e: 5 }
  const newer = { a: [2, 3], b: { f: 1 }, d: [2], e: { g: 1 } }
  expect(trackerDataMerge(older, newer)).toEqual({ a: [1, 2, 3], b: { c: [1], f: 1 }, d: [2], e: { g: 1 } })
})

test('seen rooms go to the service with all that it had, and only when there are new ones', async () => {
  await trackerSessionStart('zelda')
  store().zelda1AddVisitedRoom('overworld', 5)
  // A room without a region must not count as new, and room 5 is at the service already, so
  // nothing may be sent.
  store().zelda1AddVisitedRoom('', 5)
  await userFileDataFlush()
  expect(core.callsOf('apiUserFileData', 'userFileDataPut')).toEqual([])
  store().zelda1AddVisitedRoom('overworld', 2)
  store().phantasyStar1AddVisitedTile(2, 40)
  store().phantasyStar1AddVisitedTile(2, 7)
  const sending = userFileDataFlush()
  await vi.waitFor(() => expect(core.callsOf('apiUserFileData', 'userFileDataPut')).toHaveLength(1))
  // Comes while the first put is under way. Its success must not mark this region as sent, hence
  // `dirty` stays true until the second flush.
  store().olympusAddVisitedRegion(4)
  await sending
  expect(store().dirty).toBe(true)
  await userFileDataFlush()
  expect(store().dirty).toBe(false)
  expect(atService.zelda).toEqual({
    zelda1: { visitedRoomIndicesByRegion: { overworld: [2, 5] } },
    phantasyStar1: { automapVisitedByDungeonIndex: { '2': [40, 7] } },
    battleOfOlympus: { visitedRegionIds: [4] },
    later: 'kept',
  })
})

test('what could not be loaded is never replaced, and what was refused goes up later, also from another game', async () => {
  isDown = true
  await trackerSessionStart('zelda')
  store().zelda1AddVisitedRoom('overworld', 9)
  await userFileDataFlush()
  expect(core.callsOf('apiUserFileData', 'userFileDataPut')).toEqual([])
  isDown = false
  // The next try to load is expected between 29 and 31 seconds.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(store().hydrated).toBe(false)
  await vi.advanceTimersByTimeAsync(2000)
  expect(store()).toMatchObject({ hydrated: true, dirty: true })
  isDown = true
  // Room 9 now has to survive on the disk, since the session is cleared next.
  await expect(userFileDataFlush()).rejects.toThrow('Down')

  // The program starts anew.
  store().clearSession()
  isDown = false
  await trackerSessionStart('metroid')
  expect(atService.zelda).toEqual({ zelda1: { visitedRoomIndicesByRegion: { overworld: [5, 9] } }, later: 'kept' })
})

test('what was refused stays on the disk, also when an earlier sending is answered after it', async () => {
  await trackerSessionStart('zelda')
  const late = answerLater<ReturnType<typeof dataOf>>()
  core.answersAdd({ apiUserFileData: { userFileDataPut: late.answer } })
  store().olympusAddVisitedRegion(1)
  const earlier = userFileDataFlush()
  await vi.waitFor(() => expect(core.callsOf('apiUserFileData', 'userFileDataPut')).toHaveLength(1))
  core.answersAdd({ apiUserFileData: { userFileDataPut: () => refusal } })
  store().olympusAddVisitedRegion(2)
  await expect(userFileDataFlush()).rejects.toThrow()
  // The store is emptied before the first answer arrives, so only the disk still knows region 2.
  // The late success must not delete it there.
  store().clearSession()
  late.resolve(dataOf('zelda', {}))
  await earlier
  const unsent = { zelda: expect.objectContaining({ battleOfOlympus: { visitedRegionIds: [1, 2] } }) }
  expect(await ipc.apiLocalStorage.get('TRACKER_DATA_UNSENT')).toEqual(unsent)
})

test('a game that is started again while its last play is being stored loses nothing of either', async () => {
  await trackerSessionStart('zelda')
  store().zelda1AddVisitedRoom('overworld', 9)
  const late = answerLater<typeof refusal>()
  core.answersAdd({ apiUserFileData: { userFileDataPut: late.answer as never } })
  // Not awaited, so that the second play starts while the first is still being stored.
  const end = trackerSessionFinish('zelda')
  await trackerSessionStart('zelda')
  store().zelda1AddVisitedRoom('overworld', 2)
  late.resolve(refusal)
  await end
  core.answersAdd({ apiUserFileData: { userFileDataPut: dataPut } })
  await trackerSessionFinish('zelda')
  // Room 5 was at the service, 9 is from the refused first play and 2 from the second.
  expect(atService.zelda?.zelda1).toEqual({ visitedRoomIndicesByRegion: { overworld: [2, 5, 9] } })
})

test('what belongs to another player of this computer waits for him, and holds up nothing else', async () => {
  const unsent = { ofAnother: { a: [1] }, metroid: { a: [2] } }
  await ipc.apiLocalStorage.set('TRACKER_DATA_UNSENT', unsent)
  core.answersAdd({
    apiUserFileData: {
      // Only this one id fails to load; metroid's data must still go up, and only the other stays
      // on the disk.
      userFileDataGet: (id) => (id === 'ofAnother' ? Promise.reject(new Error('Forbidden')) : dataOf(id, {})),
    },
  })
  await trackerSessionStart('zelda')
  expect(atService.metroid).toEqual({ a: [2] })
  expect(await ipc.apiLocalStorage.get('TRACKER_DATA_UNSENT')).toEqual({ ofAnother: { a: [1] } })
})

// Sizes are whole pixels, rounded down: two thirds of 700 is 466.67 and gives 466. An unknown
// system gets 4:3, so a height of 1080 gives a width of 1440.
test.each([
  ['NES', { width: 1000, height: 700 }, { width: 914, height: 700 }],
  ['DS', { width: 1000, height: 700 }, { width: 466, height: 700 }],
  ['PSP', { width: 1000, height: 1000 }, { width: 1000, height: 562 }],
  ['UNKNOWN', { width: 1920, height: 1080 }, { width: 1440, height: 1080 }],
])('the picture of %s fills its place', (systemCode, place, size) => expect(screenFit(place, systemCode)).toEqual(size))

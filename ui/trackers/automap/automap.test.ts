import { renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { SystemCodeType } from '../../../common/enumerations'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { type AutomapEmulator, AutomapRecorder } from './AutomapRecorder'
import type { AutomapImages } from './automapImages'
import { type AutomapRoom, automapCropSize, automapExitDirection, automapPlaceRoom } from './automapRooms'
import { automapZoomRead, automapZoomStep } from './automapZoom'
import { useAutomap } from './useAutomap'

const { account } = vi.hoisted(() => ({ account: { userId: 'u', userType: 'ADMIN', betaFeatures: {} } }))
vi.mock('../../state/account/AuthenticationProvider', () => ({ useAuth: () => account }))

const cell = { width: 256, height: 176 }

test.each([
  ['right', [230, 90], [20, 90]],
  ['left', [10, 90], [240, 90]],
  ['down', [120, 170], [120, 10]],
  ['up', [120, 100], [120, 170]],
  ['right', [200, 90], [20, 170]],
  ['teleport', [230, 90], [128, 88]],
])('%s: the player leaves at %j and arrives at %j', (direction, exit, entry) => {
  const [from, to] = [exit, entry].map(([x = 0, y = 0]) => ({ x, y }))
  expect(automapExitDirection(from!, to!, cell)).toBe(direction)
})

test('a room whose place is taken keeps away from all others', () => {
  const rooms = [
    { col: 0, row: 0 },
    { col: 1, row: 0 },
  ]
  expect(automapPlaceRoom([], null, 'teleport')).toEqual({ col: 0, row: 0 })
  expect(automapPlaceRoom(rooms, rooms[0]!, 'down')).toEqual({ col: 0, row: 1 })
  expect(automapPlaceRoom(rooms, rooms[0]!, 'right')).toEqual({ col: 2, row: 1 })
  expect(automapPlaceRoom(rooms, rooms[1]!, 'teleport')).toEqual({ col: 3, row: 0 })
  expect(automapPlaceRoom(rooms, null, 'teleport')).toEqual({ col: 0, row: 2 })
})

test.each([
  [512, 480, { width: 512, height: 352 }],
  [768, 720, { width: 768, height: 528 }],
  [800, 750, { width: 800, height: 550 }],
  [240, 224, { width: 240, height: 164 }],
])('of a screenshot of %i × %i the room is cut out', (width, height, size) => {
  expect(automapCropSize({ width, height }, { width: 256, height: 240 }, cell)).toEqual(size)
})

test('zooming goes from level to level, and a stored zoom that is none is not used', () => {
  expect([0.6, 0.75, 2].map((zoom) => automapZoomStep(zoom, true))).toEqual([0.75, 1, undefined])
  expect([0.6, 0.75, 0.25].map((zoom) => automapZoomStep(zoom, false))).toEqual([0.5, 0.5, undefined])
  const read = (text: string) => {
    localStorage.setItem('bezelAutomapViewportZoom', text)
    return automapZoomRead()
  }
  expect(['1.25', 'fit', '1.5'].map(read)).toEqual([0.75, 'fit', 1.5])
})

const room = (roomId: number, col: number): AutomapRoom => ({
  roomId,
  col,
  row: 0,
  image: new Blob(),
  imageUrl: `blob:${roomId}`,
  fromRoomId: null,
  direction: 'teleport',
})
const images: AutomapImages = {
  crop: async (screenshot) => screenshot,
  stitch: async () => ({ image: new Blob(['map']), width: 512, height: 176 }),
  roomsCut: async ({ cells = [] }) => cells.map(({ col, specialLabel }) => room(Number(specialLabel), col)),
}
const emulator: AutomapEmulator = { screenshot: async () => new Blob(), getStatus: () => 'running' }
const recorderCreate = () =>
  new AutomapRecorder(
    emulator,
    { gameId: 'g', systemCode: SystemCodeType.NES, regionKey: 'automap', label: 'Map', cell },
    images,
  )
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** From the left side of a room to its right one. */
async function roomsWalk(recorder: AutomapRecorder, ...roomIds: number[]) {
  for (const roomId of roomIds) {
    recorder.follow({ roomId, x: 10, y: 90 })
    await pass(400)
    recorder.follow({ roomId, x: 240, y: 90 })
  }
}

let core: ReturnType<typeof ipcStandIn>
/** The rooms of every map that the service got. */
const saves = () =>
  core.callsOf('apiVantor', 'dynamicBezelMapAutomapSave').map(([map]) => {
    const cells = JSON.parse((map as { cellsJson: string }).cellsJson) as { col: number; specialLabel: string }[]
    return cells.map(({ col, specialLabel }) => `${specialLabel}@${col}`).join(' ')
  })

beforeEach(() => {
  vi.useFakeTimers()
  core = ipcStandIn({
    apiVantor: { dynamicBezelMapAutomapGet: () => ({}), dynamicBezelMapAutomapSave: () => ({ id: 'm' }) as never },
  })
})

test('rooms are recorded once the player has been in them for a moment, and then stored', async () => {
  const recorder = recorderCreate()
  await pass(0)
  await roomsWalk(recorder, 9)
  recorder.toggleRecording()
  await roomsWalk(recorder, 1, 2)
  recorder.follow({ roomId: 7, x: 10, y: 90 })
  await pass(200)
  await roomsWalk(recorder, 3, 2)
  expect(saves()).toEqual([])
  await pass(1500)
  expect(saves()).toEqual(['1@0 2@1 3@2'])
  await recorder.draft.flush()
  expect(saves()).toHaveLength(1)
})

test('one save runs at a time, and the last rooms are stored on leaving', async () => {
  let answer = (_map: unknown) => {}
  core.answersAdd({
    apiVantor: { dynamicBezelMapAutomapSave: () => new Promise<never>((resolve) => (answer = resolve as never)) },
  })
  const recorder = recorderCreate()
  await pass(0)
  recorder.toggleRecording()
  await roomsWalk(recorder, 1)
  await pass(1500)
  await roomsWalk(recorder, 2)
  const isFlushed = recorder.draft.flush()
  // The same game, started again: its map is loaded only when the last save has arrived.
  recorderCreate()
  await pass(1000)
  expect(saves()).toEqual(['1@0'])
  answer({})
  await pass(0)
  expect(saves()).toEqual(['1@0', '1@0 2@1'])
  expect(core.callsOf('apiVantor', 'dynamicBezelMapAutomapGet')).toHaveLength(1)
  answer({})
  await isFlushed
  await pass(0)
  expect(core.callsOf('apiVantor', 'dynamicBezelMapAutomapGet')).toHaveLength(2)
})

test('a save that fails or gets no answer leaves the rooms to the next one', async () => {
  core.answersAdd({ apiVantor: { dynamicBezelMapAutomapSave: () => new Promise<never>(() => {}) } })
  const recorder = recorderCreate()
  await pass(0)
  recorder.toggleRecording()
  await roomsWalk(recorder, 1)
  await pass(17_000)
  expect(recorder.store.getState()).toMatchObject({ saving: false, error: expect.stringContaining('PNG to keep') })
  core.answersAdd({ apiVantor: { dynamicBezelMapAutomapSave: () => ({}) as never } })
  await roomsWalk(recorder, 2)
  await pass(1500)
  expect(saves()).toEqual(['1@0', '1@0 2@1'])
  expect(recorder.store.getState().error).toBeNull()
  // The unanswered one may have arrived since, with fewer rooms.
  await recorder.draft.flush()
  expect(saves()).toEqual(['1@0', '1@0 2@1', '1@0 2@1'])
})

test('a stored map goes on, and one that cannot be loaded is never replaced', async () => {
  const stored = { cells: [{ col: 0, row: 0, specialLabel: '5' }] }
  core.answersAdd({ apiVantor: { dynamicBezelMapAutomapGet: () => stored as never } })
  const recorder = recorderCreate()
  await pass(0)
  recorder.toggleRecording()
  await roomsWalk(recorder, 5, 6)
  await pass(1500)
  expect(saves()).toEqual(['5@0 6@1'])

  core.answersAdd({ apiVantor: { dynamicBezelMapAutomapGet: () => ({ statusCode: 500, message: 'Out of order' }) } })
  const other = recorderCreate()
  await pass(0)
  expect(other.store.getState()).toMatchObject({ isSaveLocked: true, loading: false, error: 'Out of order' })
  other.toggleRecording()
  await roomsWalk(other, 7)
  await pass(1500)
  await other.draft.saveDraft()
  await other.draft.flush()
  expect(other.store.getState().rooms).toHaveLength(1)
  expect(saves()).toHaveLength(1)
})

test('a game that is shown twice has one recorder, and players who are no authors have none', async () => {
  useGameDetailsStore.setState({ game: { id: 'g' } as never })
  const place = { roomId: 1, x: 10, y: 90 }
  const tracker = () => renderHook(() => useAutomap({ emulator, place, label: 'Map', cell })).result
  account.userType = 'USER'
  expect(tracker().current).toBeNull()
  await pass(0)
  expect(core.callsOf('apiVantor', 'dynamicBezelMapAutomapGet')).toEqual([])
  account.userType = 'ADMIN'
  const [one, other] = [tracker(), tracker()]
  await pass(0)
  expect(one.current?.recorder).toBe(other.current?.recorder)
  expect(core.callsOf('apiVantor', 'dynamicBezelMapAutomapGet')).toEqual([[{ gameId: 'g', regionKey: 'automap' }]])
})

/*
 * Checks the decoding, the figures derived from it, the position on the map, the stored choice of
 * look and the preview. Many tests go through decode, which lays a few bytes over those of a game
 * in play and sets what the mocked cartridge read returns. That block is shared, so each call to
 * decode replaces it whole.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { DynamicBezelMap } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { ipcStandIn } from '../../testing/ipcStandIn'
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { MetroidMapCard } from './MetroidMapCard'
import { metroidPreviewMap, metroidRoomCell } from './metroidMap'
import {
  energySegments,
  metroidDecode,
  metroidGameTime,
  metroidIsLive,
  metroidItemsPercent,
  metroidPreviewState,
} from './metroidState'
import { metroidLabelSprite } from './metroidTables'

/**
 * vi.mock is moved above the imports, and vi.hoisted moves this along with it, so that the mock
 * can refer to it.
 */
const cartridge = vi.hoisted(() => ({ bytes: null as Uint8Array | null }))
vi.mock('../../webEmulator/memory/coreMemory', async (original) => ({
  ...(await original<object>()),
  coreMemoryReadAsync: (_: MemoryEmulator, start: number) => (start === 0x6800 ? cartridge.bytes : null),
}))

/**
 * The keys are addresses in decimal: 80 and 79 hold the room, 73 the direction (3 is left), 262
 * and 263 the energy. Rooms count from 1, so 18 and 22 become column 17 and row 21.
 */
const PLAYING = { 80: 18, 79: 22, 73: 3, 262: 0x50, 263: 0x03 }
/**
 * In held, null means that the cartridge has not answered yet, while an empty object gives 1024
 * zero bytes.
 */
function decode(ram: Record<number, number>, held: Record<number, number> | null) {
  cartridge.bytes = held && new Uint8Array(1024)
  for (const [address, byte] of Object.entries(held ?? {})) cartridge.bytes![Number(address) - 0x6800] = byte
  return metroidDecode(memoryEmulatorCreate({ ...PLAYING, ...ram }).emulator)!
}
const obtained = (state: ReturnType<typeof decode>, category: string) =>
  state.trackedItems.filter((item) => item.category === category && item.obtained).map(({ name }) => name.slice(-2))

test('before the cartridge has answered, only what the console knows is told', () => {
  const state = decode({}, null)
  expect(state).toMatchObject({ currentEnergy: 35, areaName: 'Brinstar', energyTanks: null, missiles: null, gear: [] })
  expect([metroidIsLive(state), metroidIsLive(decode({ 29: 1 }, null))]).toEqual([true, false])
})

test('tanks that are counted but not noted by name are the next ones', () => {
  // 26743 is the tank counter, 26744 the gear bits and 26745 the missiles; 27016 and 27018 are
  // among the bytes that note things by name.
  const state = decode({}, { 26743: 4, 26744: 0x11, 27018: 3, 27016: 1, 26745: 7 })
  expect(obtained(state, 'energy').sort()).toEqual(['01', '02', '03', '04', '06', '08'])
  expect(state).toMatchObject({ energyTanks: 6, maxEnergy: 630, missiles: 7, gear: ['bombs', 'morphBall'] })
  expect(metroidItemsPercent(state)).toBe(21)
})

test('the history counts what was taken, without its empty entries', () => {
  // 6 bytes make three pairs. The first is all zero and is skipped; the high bytes of the others
  // give 0x20 >> 2 = 8, a tank, and 0x24 >> 2 = 9, a missile container, which is worth 5.
  const state = decode({}, { 26758: 6, 26762: 0x20, 26764: 0x24 })
  expect([obtained(state, 'energy'), obtained(state, 'missile'), state.maxMissiles]).toEqual([['02'], ['02'], 5])
})

test('the energy is spread over the tanks', () => {
  // 35 fills the first 30 and leaves 5 for the next 100. With two tanks, four of the seven
  // segments are missing.
  expect(energySegments({ ...decode({}, null), energyTanks: 2 })).toEqual([1, 0.05, 0, null, null, null, null])
  expect([metroidGameTime(0x10, 0x0e, 0), metroidGameTime(0, 0, 0), metroidGameTime(0, 0, null)]).toEqual([
    '4:16',
    '0:00',
    '--:--',
  ])
})

// 253 and 252 are the scroll offsets. 255 is the picture's name table, whose lowest bit is
// compared with that of the player's.
test.each<{ name: string; ram: Record<number, number>; room: number[] }>([
  { name: 'at rest', ram: {}, room: [17, 21] },
  { name: 'to the left, still on the old screen', ram: { 253: 9 }, room: [16, 21] },
  { name: 'to the left, on the new screen', ram: { 253: 9, 255: 1 }, room: [17, 21] },
  { name: 'up', ram: { 73: 0, 252: 9, 255: 1 }, room: [17, 22] },
])('the room while the picture moves: $name', ({ ram, room }) => {
  const { col, row } = metroidRoomCell(decode(ram, null))!
  expect([col, row]).toEqual(room)
})

test('in the open map, the shoulder buttons choose its look, also for the next game', async () => {
  const map = { id: 'm', gridCols: 32, gridRows: 32, regions: [], cells: [{ col: 17, row: 21 }] }
  ipcStandIn({ apiVantor: { dynamicBezelMapResolveGet: () => map as unknown as DynamicBezelMap } })
  useGameDetailsStore.setState({ game: { id: 'g' } as never })
  const play = () =>
    render(
      <GamepadProvider>
        <MetroidMapCard state={decode({}, null)} previewProgress={null} />
      </GamepadProvider>,
    )
  const { unmount } = play()
  await screen.findAllByRole('img', { name: 'Metroid area map' })
  // The first f opens the map, e chooses Mosaic in it, and the second f closes it.
  for (const key of ['f', 'e', 'f']) {
    fireEvent.keyDown(window, { key })
    fireEvent.keyUp(window, { key })
  }
  expect(screen.queryByRole('dialog')).toBeNull()
  unmount()
  play()
  expect(screen.getByRole('button', { name: 'Mosaic' }).getAttribute('aria-pressed')).toBe('true')
})

test('the preview', () => {
  const fields = { energyTanks: 2, currentEnergy: 140, maxMissiles: 35, missiles: 21, areaId: 16 }
  expect(metroidPreviewState(34)).toMatchObject({ ...fields, gear: ['longBeam', 'morphBall', 'bombs'] })
  const { path, doors } = metroidPreviewMap(34)
  // Each pair of digits is a column and a row. Every fourth room has a door unless the path ends
  // there, so 43 has one and 21 has none.
  expect(path.map(({ col, row }) => `${col}${row}`).join(' ')).toBe('13 23 33 43 42 32 22 21')
  expect(doors).toEqual([{ col: 4, row: 3 }])
  expect([metroidPreviewMap(0).path.length, metroidPreviewMap(100).path.length > 8]).toEqual([2, true])
})

test('labels of the map have a picture', () => {
  const names = ['Energy Tank 3', 'Ice Beam', 'Mother Brain', 'Secret', '']
  expect(names.map((name) => metroidLabelSprite(name)?.sprite)).toEqual(['etank', 'ice', 'boss', 'upgrade', undefined])
})

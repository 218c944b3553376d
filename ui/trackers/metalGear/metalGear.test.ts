/*
 * Checks the Metal Gear modules without a game: a small made-up memory is decoded, judged, located
 * and written to, and the preview and the plan are compared with fixed numbers. Addresses are the
 * decimal keys of the byte tables.
 */
import { expect, test } from 'vitest'
import { memoryReadOnlySet } from '../../webEmulator/memory/memoryAccess'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { metalGearLocate } from './metalGearRooms'
import {
  lifeCells,
  type MetalGearState,
  metalGearDecode,
  metalGearIsLive,
  metalGearPreviewState,
  metalGearStateKeep,
  nextRankText,
} from './metalGearState'
import { outerHeavenPlan } from './outerHeaven'
import { rationUse } from './useMetalGearChoice'

/**
 * The fewest bytes these tests need for a game in progress. `decode` spreads its own bytes after
 * them, so a test can override each one.
 */
const PLAYING = { 16: 5, 109: 2, 110: 0 }
const decode = (bytes: Record<number, number>) =>
  metalGearDecode(memoryEmulatorCreate({ ...PLAYING, ...bytes }).emulator)!

test('the memory tells of items, rations, life and guards', () => {
  // Bytes 117 and 118 join with the low one first: 1 + 2 × 256 = 0x201. Of 0x53 only the lower
  // half counts as rations, which gives 3.
  const state = decode({ 117: 1, 118: 2, 120: 0x53, 151: 40, 169: 4 })
  expect(state).toMatchObject({ itemFlags: 0x201, rations: 3, hostages: 22, maxHealth: 5, alert: true })
  expect(lifeCells(state)).toEqual({ filled: 2, available: 6, total: 24, isLow: false })
  expect(nextRankText(decode({ 110: 2, 151: 7 }))).toBe('3 more')
})

test('what cannot be is no game, and a menu leaves the last good state', () => {
  const shown = decode({ 112: 1 })
  // Each entry spoils a single byte of a good state, so a limit that is no longer checked shows up
  // as one true in its own place.
  const impossible: Record<number, number>[] = [{ 110: 5 }, { 109: 97 }, { 59: 8 }, { 58: 26 }]
  expect(impossible.map((bytes) => metalGearIsLive(decode(bytes)))).toEqual([false, false, false, false])
  // Byte 16 is 1 for the menu and 0 for the title. The first keeps the state, the second clears
  // it.
  const [menu, title] = [decode({ 16: 1, 112: 1 }), decode({ 16: 0, 109: 0 })]
  expect([metalGearStateKeep(shown, menu), metalGearStateKeep(shown, title)]).toEqual([shown, null])
})

test.each([
  [0x76, 0, 'Metal Gear', 'Supercomputer', 94],
  [0x3a, 0, 'Building 3', 'Building #4', 64],
  [0x14, 0, 'Building 1', '2F Machine-Gun Kid', 14],
  [0x69, 0, 'Building 2', 'Aqueduct', 36],
  [0x9b, 0, 'Jungle', 'Outer Heaven', 0],
  [0x01, 2, 'Metal Gear', 'Escape', 100],
])('room %i, final sequence %i: %s, %s', (room, final, name, floor, progress) => {
  expect(metalGearLocate(room, final)).toEqual({ name, floor, progress })
})

test('a ration leaves the upper half of its byte alone, and in hardcore mode it is not eaten', () => {
  // Keys 120 and 109 are 0x78 and 0x6d below. Array items are evaluated in order, so the bytes are
  // read after the ration is eaten: 0x13 becomes 0x12, and life goes from 3 to the maximum of 8.
  const { emulator, ram } = memoryEmulatorCreate({ 120: 0x13, 109: 3 })
  const state = { rations: 3, maxHealth: 8, rank: 2 } as MetalGearState
  expect([rationUse(emulator, state), ram[0x78], ram[0x6d]]).toEqual([true, 0x12, 8])
  memoryReadOnlySet(emulator, true)
  expect([rationUse(emulator, state), ram[0x78]]).toEqual([false, 0x12])
})

test('the preview at 46 percent', () => {
  // 46 is also the tracker's default for the preview, so a change there should be made here too.
  const fields = { hostages: 10, rank: 3, selectedWeapon: 6, selectedItem: 4, rations: 3, health: 8, maxHealth: 12 }
  expect(metalGearPreviewState(46, false)).toMatchObject({ ...fields, room: 0x45, ammo: [15, 24, 11, 0, 22, 7, 0] })
})

test('the plan fills floor by floor', () => {
  const counts = [0, 14].map((progress) => {
    const { roomsVisited, roomsTotal, hostagesTotal } = outerHeavenPlan(progress, [])
    return [roomsVisited, roomsTotal, hostagesTotal]
  })
  expect(counts).toEqual([
    [3, 198, 11],
    [24, 198, 11],
  ])
  // Card 1 does not open a door for card 2, so the cell stays locked.
  const door = outerHeavenPlan(14, [1]).floors[1]!.cells.find(({ token }) => token === '2')
  expect(door).toMatchObject({ isLocked: true, title: 'Card 2 door (no card)' })
})

/*
 * Tests decoding, the small map and the map of Hyrule without a real game. The first tests write
 * single bytes into a made-up memory and decode it, so they cover the addresses as well; the later
 * ones start from a preview state and change only the fields that matter to them.
 */
import { expect, test } from 'vitest'
import { cellKey } from '../kit/map/dynamicMap'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { hyruleCells } from './hyrulePlaces'
import { dungeonWindowStart, overworldPlace, zeldaMapCells } from './zeldaMap'
import {
  levelInfoOf,
  roomOf,
  type ZeldaState,
  zeldaAvailableSlots,
  zeldaCurrentRoom,
  zeldaDecode,
  zeldaIsLive,
  zeldaPreviewState,
} from './zeldaState'

const PLAYING = { 18: 5, 235: 0x77 }
/**
 * Later bytes win, so a test names only what differs from a running game.
 */
const decode = (bytes: Record<number, number>) => zeldaDecode(memoryEmulatorCreate({ ...PLAYING, ...bytes }).emulator)!

// The first game has silver arrows but no bow, and only slots 1 and 7 are offered.
test('the better one of two items replaces the other, and only what can be used can be chosen', () => {
  const better = decode({ 1623: 3, 1625: 2, 1630: 1, 1638: 1, 1624: 4 })
  expect(better.inventory).toEqual(['magicalSword', 'silverArrow', 'letter', 'lifePotion'])
  expect([zeldaAvailableSlots(better), zeldaAvailableSlots(decode({ 1625: 1, 1626: 1, 1638: 1 }))]).toEqual([
    [1, 7],
    [2, 15],
  ])
})

// Each failing row changes one byte of the game in the first row, which must pass for the others
// to mean anything.
test.each<[string, Record<number, number>, boolean]>([
  ['a game', {}, true],
  ['no save file', { 22: 3 }, false],
  ['the title screen', { 18: 0 }, false],
  ['no level of the game', { 16: 10 }, false],
])('%s', (_, bytes, isLive) => {
  expect(zeldaIsLive(decode(bytes))).toBe(isLive)
})

// The overworld has 16 × 8 screens, 0 to 127, so 0x80 (128) is outside it but still a room in
// level 2.
test('a place outside the overworld is none, and each quest has maps of its own', () => {
  expect([zeldaCurrentRoom(decode({ 235: 0x80 })), zeldaCurrentRoom(decode({ 16: 2, 235: 0x80 }))]).toEqual([null, 128])
  expect([decode({ 1581: 1, 16: 3 }).regionKey, decode({}).regionKey]).toEqual(['dungeon-q2-3', 'overworld-q1'])
})

test("the game's own map of a level is turned back", () => {
  const bytes = Object.assign(Array(34).fill(0), { 0: 3, 3: 128, 18: 0x80 })
  expect(levelInfoOf(bytes)).toEqual({ compassTargetLocation: null, submenuMapRotation: 3, dungeonLayoutRooms: [13] })
  // Without a layout, column 9 needs the right half, from 8. Columns 2 to 5 are 4 wide and get
  // centred: 2 - 2 = 0. A player in column 12 moves that window to 12 - 8 + 1 = 5.
  expect([dungeonWindowStart([], 9), dungeonWindowStart([2, 5], 3), dungeonWindowStart([2, 5], 12)]).toEqual([8, 0, 5])
})

/**
 * The player stands in 4-7 of level 3, whose map he holds. The lists of the overworld are emptied
 * so that the preview's own entries cannot reveal places.
 */
const inLevel = (change: Partial<ZeldaState>): ZeldaState => ({
  ...zeldaPreviewState(0),
  level: 3,
  mapCol: 4,
  mapRow: 7,
  mapBits: 4,
  overworldVisited: [],
  overworldItemTaken: [],
  dungeonLayoutRooms: [
    { col: 4, row: 7 },
    { col: 5, row: 7 },
    { col: 4, row: 6 },
  ].map(roomOf),
  ...change,
})

test('ways lead to rooms that are known only from the map, but dimly', () => {
  // Room 1-1 is not in the layout and must drop out.
  const { cells } = zeldaMapCells(inLevel({}), [roomOf({ col: 4, row: 6 }), roomOf({ col: 1, row: 1 })])
  const known = cells.filter(({ isExplored, isKnown }) => isExplored || isKnown)
  expect(known.map(({ key, isKnown, right, down }) => [key, isKnown, right, down])).toEqual([
    ['4-6', false, undefined, 'open'],
    ['4-7', false, 'dim', undefined],
    ['5-7', true, undefined, undefined],
  ])
})

test('Hyrule shows what the player has seen, owns or stands in', () => {
  // Each cell has one reason: the piece shows level 1, the Raft level 3, the player's stay level
  // 4, and the seen screen the sword.
  const state = inLevel({ level: 4, inventory: ['raft'], triforceBits: 1 })
  const cells = hyruleCells(state, new Set([roomOf({ col: 7, row: 7 })]))
  const shown = [...cells].map(([key, { dungeon, markers }]) => [
    key,
    dungeon?.level,
    markers.map(({ title }) => title),
  ])
  expect(shown).toEqual([
    ['7-3', 1, ['Triforce', 'Bow (not found)']],
    ['4-7', 3, ['Triforce (not found)', 'Raft']],
    ['5-4', 4, ['Triforce (not found)', 'Ladder (not found)']],
    ['7-7', undefined, ['Wooden Sword (not found)']],
  ])
  expect(cellKey(overworldPlace(state)!)).toBe('5-4')
})

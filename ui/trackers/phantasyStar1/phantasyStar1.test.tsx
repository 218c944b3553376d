import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { coreMemoryReadsReset } from '../../webEmulator/memory/coreMemory'
import { memoryReadOnlySet, ramReadU16 } from '../../webEmulator/memory/memoryAccess'
import { useTrackerDataStore } from '../../webEmulator/session/TrackerDataStore'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { PhantasyStar1Tracker } from './PhantasyStar1Tracker'
import { dungeonCellsGet } from './phantasyStar1Dungeon'
import { phantasyStar1FormatXp, phantasyStar1NextXp } from './phantasyStar1Experience'
import { gameFollowerCreate } from './phantasyStar1Follower'
import { phantasyStar1PlanetHeading, planetResolverCreate } from './phantasyStar1Planets'
import { phantasyStar1PreviewState } from './phantasyStar1Preview'
import { phantasyStar1Decode } from './phantasyStar1State'
import { phantasyStar1FloorName, phantasyStar1SplitHeading } from './phantasyStar1Tiles'

const MODE = 0x202
/**
 * Experience and meseta take two bytes each, the low byte first.
 */
const EXPERIENCE = 0x2d0
const MESETA = 0x2dd
const ENEMY = 0x2e6
const MAP_GROUP = 0x308
const LOCATION = 0x309
const POSITION = 0x30c
const FLOOR = 0x30d
/**
 * One byte for each of the floor's 256 tiles, row by row, 16 to a row.
 */
const LAYOUT = 0xb00
/**
 * This and the next three are values of the byte at `MODE`.
 */
const OVERWORLD = 9
const DUNGEON = 11
const BATTLE = 13
const SHOP = 7

beforeEach(() => {
  vi.useFakeTimers()
  // Starts with empty session data, so that pits and visited tiles stored by one test do not reach
  // the next.
  useTrackerDataStore.getState().initSession('file', {})
})
afterEach(() => void vi.useRealTimers())

/** A game whose tracker looks at it after each change. */
function gameFollowed(bytes: Record<number, number> = {}) {
  // Starts in a battle with enemy 3 unless `bytes` says otherwise. Nothing has looked at the game
  // yet, so the first look has nothing earlier to compare with.
  const { emulator, ram } = memoryEmulatorCreate({ [MODE]: BATTLE, [ENEMY]: 3, ...bytes })
  const follow = gameFollowerCreate()
  const look = () => {
    vi.advanceTimersByTime(250)
    return follow(emulator)!
  }
  // Read from memory, not from the decoded state, to show what the tracker wrote back into the
  // game.
  const rewards = () => [EXPERIENCE, MESETA].map((address) => ramReadU16(emulator, address))
  return {
    emulator,
    ram,
    look,
    rewards,
    change(changes: Record<number, number>) {
      for (const [address, byte] of Object.entries(changes)) ram[Number(address)] = byte
      return look()
    },
    // Writes the rewards as the game would, then returns them as they stand after one look. 20,000
    // is 0x4E20 and goes in as 0x20, 0x4E.
    fight(...won: [experience: number, meseta: number]) {
      for (const [at, reward] of won.entries()) ram.set([reward & 0xff, reward >> 8], at ? MESETA : EXPERIENCE)
      look()
      return rewards()
    },
    // Replaces the whole memory at once and drops the reads made so far, so that the look sees the
    // loaded bytes.
    stateLoad(state: Uint8Array) {
      ram.set(state)
      coreMemoryReadsReset(emulator)
      vi.advanceTimersByTime(1000)
      look()
    },
  }
}

// The easy profile multiplies experience by 3.5 and meseta by 4: 10 and 20 become 35 and 80.
// Halves round up, so 3 gives 10.5 and then 11, and 20,000 would give 70,000 but stops at 65,535,
// the most that two bytes hold.
test('each battle has its rewards raised once, however many look at it', () => {
  const { emulator, look, rewards, fight, change } = gameFollowed()
  expect(fight(10, 20)).toEqual([35, 80])
  for (let time = 0; time < 3; time++) look()
  phantasyStar1Decode(emulator)
  expect(rewards()).toEqual([35, 80])
  expect(fight(10, 20)).toEqual([35, 80])
  expect(fight(3, 0)).toEqual([11, 0])
  expect(fight(20_000, 1)).toEqual([65_535, 4])
  change({ [ENEMY]: 4 })
  expect(fight(35, 20)).toEqual([123, 80])
})

// The saved memory holds 35 and 80, which are raised already. Raising them again would give 123
// and 320.
test('a reward that is raised already stays as it is after a load, and after rewinding into its battle', () => {
  const game = gameFollowed()
  game.fight(10, 20)
  // A copy, since the later steps change `ram` in place.
  const saved = game.ram.slice()
  game.change({ [MODE]: DUNGEON })
  game.change({ [MODE]: BATTLE })
  expect(game.rewards()).toEqual([35, 80])
  game.change({ [ENEMY]: 9 })
  expect(game.fight(7, 7)).toEqual([25, 28])
  game.stateLoad(saved)
  expect(game.rewards()).toEqual([35, 80])
  expect(game.fight(10, 20)).toEqual([35, 80])

  // A new follower on a new emulator has seen nothing of the battle in which the saved rewards
  // were raised.
  const restarted = gameFollowed()
  restarted.stateLoad(saved)
  restarted.look()
  expect(restarted.rewards()).toEqual([35, 80])
})

// While memory is read-only the rewards stay as the game wrote them. The first look after that
// raises them, although the battle is the same.
test('in hardcore mode no reward changes, and every reward after it ends', () => {
  const { emulator, fight, look, rewards } = gameFollowed()
  memoryReadOnlySet(emulator, true)
  expect(fight(10, 20)).toEqual([10, 20])
  memoryReadOnlySet(emulator, false)
  look()
  expect(rewards()).toEqual([35, 80])
})

/** A corridor in the eighth row with stairs at its left end. All other tiles are walls. */
const corridor = Object.fromEntries(
  Array.from({ length: 256 }, (_, tile) => [LAYOUT + tile, tile === 0x80 ? 2 : tile >> 4 === 8 ? 0 : 1]),
)
/**
 * Undefined as long as no pit has been stored on any floor.
 */
const pits = () => {
  const data = useTrackerDataStore.getState().mergedData.phantasyStar1 as Record<string, unknown> | undefined
  return data?.automapPitTilesByDungeonIndex
}

// The detector searches four steps for a way out. From 0x85 the stairs at 0x80 are five steps off,
// so the drop counts as a pit; from 0x84 they are four off, so it does not. A wall at 0x82 closes
// that path, and the drop from 0x84 is a pit again.
test.each([
  ['from the middle of a corridor', 0x85, {}, { '8': [0x85] }],
  ['four steps from the stairs', 0x84, {}, undefined],
  ['cut off from the stairs', 0x84, { [LAYOUT + 0x82]: 1 }, { '8': [0x84] }],
])('a floor down %s: a pit or none', (_, position, tiles, expected) => {
  // The first look already finds floor 8 and only gives the detector a tile to remember. The
  // change to 7 is the fall, stored under the floor it started from.
  const { change } = gameFollowed({ ...corridor, ...tiles, [MODE]: DUNGEON, [POSITION]: position, [FLOOR]: 7 })
  change({ [FLOOR]: 8 })
  expect(pits()).toBeUndefined()
  change({ [FLOOR]: 7 })
  expect(pits()).toEqual(expected)
})

// Tile 0x88 is eight steps from the stairs, so each drop from 8 to 7 here would be stored as a pit
// if the detector still remembered floor 8. Loading a state replaces the detector, and leaving the
// dungeon clears its last tile.
test('neither a loaded state nor a way out of the dungeon is a fall, nor is a long way in a game that runs faster', () => {
  const game = gameFollowed({ ...corridor, [MODE]: DUNGEON, [POSITION]: 0x88, [FLOOR]: 7 })
  const lower = game.ram.slice()
  game.change({ [FLOOR]: 8 })
  game.stateLoad(lower)
  game.change({ [FLOOR]: 8 })
  game.change({ [MODE]: OVERWORLD })
  game.change({ [MODE]: DUNGEON, [FLOOR]: 7 })
  game.change({ [FLOOR]: 8 })
  // A jump of more than 60 frames between two looks also replaces the detector, since the party
  // could have walked to stairs in that time.
  Object.assign(game.emulator.getEmscriptenModule(), { _cmd_get_frame_count: () => 90 })
  game.change({ [FLOOR]: 7 })
  expect(pits()).toBeUndefined()
})

// One resolver takes all rows in order. Location 3 gives null at first, but planet 2 once location
// 17 has been passed.
test('the planet is known in space and in towns from the way there', () => {
  const resolve = planetResolverCreate()
  const way: [mapGroup: number, location: number, planet: number | null][] = [
    [5, 3, null],
    [5, 17, 2],
    [1, 1, 1],
    [3, 0, 1],
    [6, 17, 2],
    [6, 3, 2],
    [0, 0, 0],
  ]
  for (const [mapGroup, location, planet] of way) expect(resolve(mapGroup, location)).toBe(planet)
  const headings = [
    phantasyStar1PlanetHeading(1, 3),
    phantasyStar1PlanetHeading(1, 4),
    phantasyStar1PlanetHeading(null, 4),
  ]
  expect(headings.map(({ title, floor }) => `${title} ${floor}`)).toEqual(['Algol Space', 'Motavia Town', 'Algol null'])
})

test('what is missing for the next level', () => {
  // Alis needs 20 for level 2, so 12 leaves 8; level 30 takes 63,000, so 60,000 leaves 3,000.
  const texts = [phantasyStar1NextXp('alis', 1, 12), phantasyStar1NextXp('alis', 29, 60_000), 1499, 1500, 0]
  expect(texts.map(phantasyStar1FormatXp)).toEqual(['8', '3K', '1K', '2K', '0'])
  expect([phantasyStar1NextXp('alis', 30, 0), phantasyStar1NextXp('noah', 0, 0)]).toEqual([null, null])
})

test('floors have names', () => {
  const headings = [3, 61].map((floor) => phantasyStar1SplitHeading(phantasyStar1FloorName(floor)))
  expect(headings).toEqual([
    { title: 'Medusa Tower', floor: 'B1F' },
    { title: 'Dungeon 61', floor: '(0x3D)' },
  ])
  expect(phantasyStar1SplitHeading('—')).toEqual({ title: '—', floor: null })
})

test.each([
  [9, 'Dezoris Overworld'],
  [-1, 'Camineet Warehouse B1'],
  [2.4, 'Baya Malay B3F'],
  [undefined, 'Medusa Tower B1F'],
])('the preview of scene %s', (scene, floorLabel) => {
  expect(phantasyStar1PreviewState(scene).floorLabel).toBe(floorLabel)
})

// The party stands at 0x5A on a closed door, yet the glyph is its facing arrow, which goes before
// the door's own. Tile 0x47 is a wall in the layout, but a recorded pit goes before the wall.
test('a floor is seen from where the party has been, but not from its stairs', () => {
  const { state, visitedIndices: walked } = phantasyStar1PreviewState(3)
  const { dungeonLayoutTiles: layout, dungeonProbe } = state
  const { dungeonPosition: position, dungeonDirection: direction } = dungeonProbe
  const cells = dungeonCellsGet({ layout, position, direction, walked, pits: [0x47] })
  const look = (tile: number) => [cells[tile]!.look, cells[tile]!.glyph, cells[tile]!.title]
  expect(look(position)).toEqual(['door', 'd', '#90 (0x5A) · raw $04 · Door (closed) · facing S'])
  expect(look(0x47)).toEqual(['pit', 'pit', '#71 (0x47) · raw $01 · 0x1 · Pit (recorded)'])
  // Above the door and below it.
  expect([cells[0x4a]!.look, cells[0x6a]!.look, cells[0x6a]!.branchAngle]).toEqual(['walked', 'branch', 90])
  expect(look(0)).toEqual([undefined, undefined, '#0 (0x0) · raw $01 · Unexplored'])

  // The stairs at 0x3B show themselves, but none of the tiles beside them.
  const onStairs = dungeonCellsGet({ layout, position: 0x3b, direction: null, walked: [], pits: [] })
  expect(onStairs.filter((cell) => cell.look).map(({ tile }) => tile)).toEqual([0x3b])
  // Without a layout, only the party's tile and the walked ones are marked, with a dash for their
  // kind.
  const unknown = dungeonCellsGet({ layout: [], position: 5, direction: 1, walked: [6], pits: [] })
  expect(unknown.filter((cell) => cell.look).map(({ title }) => title)).toEqual([
    '#5 (0x5) · — · facing E',
    '#6 (0x6) · —',
  ])
})

test('the panel follows the party, and compares what it wears in a shop', async () => {
  ipcStandIn({})
  const alis = { 1024: 0x81, 1025: 0, 1027: 12, 1029: 1, 1030: 16, 1032: 20, 1033: 6 }
  const { emulator, ram } = memoryEmulatorCreate({ [MODE]: OVERWORLD, [MAP_GROUP]: 1, [LOCATION]: 1 })
  render(<PhantasyStar1Tracker emulator={emulator} pollMs={250} bezelImageUrl={null} logoThumbUrl={null} />)
  // Longer than the poll interval of 250 ms, so each wait takes in at least one poll.
  const wait = () => act(() => vi.advanceTimersByTimeAsync(300))
  await wait()
  // With no party in memory yet, the state is not plausible and the fallback panel shows.
  screen.getByText('Coming soon')
  for (const [address, byte] of Object.entries(alis)) ram[Number(address)] = byte
  await wait()
  for (const text of ['DEAD', 'Poison', '8', '20', 'Motavia', 'Overworld']) screen.getAllByText(text)
  ram.set([SHOP], MODE)
  // Overwrites the 20 and 6 from `alis`. The panel saw those at an earlier poll, so it shows 26
  // with +6, and −1 for the drop from 6 to 5.
  ram.set([26, 5], 0x408)
  await wait()
  for (const text of ['26', '+6', '−1']) screen.getByText(text)
  ram[MODE] = OVERWORLD
  await wait()
  expect(screen.queryByText('+6')).toBeNull()
  ram.set([DUNGEON], MODE)
  // Fills 0x308 to 0x30D in one go: the 1 is the direction, east, then come tile 0x88 and floor 8.
  ram.set([0, 0, 1, 0, 0x88, 8], MAP_GROUP)
  await wait()
  screen.getByLabelText('Current tile, facing E')
  // Compares all stored data, so a pit recorded by mistake would fail here too.
  expect(useTrackerDataStore.getState().mergedData).toEqual({
    phantasyStar1: { automapVisitedByDungeonIndex: { '8': [0x88] } },
  })
})

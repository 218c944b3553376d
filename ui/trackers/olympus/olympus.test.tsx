/*
 * Checks the tracker on two levels: decoding and plausibility straight from bytes, and the
 * rendered panel with clicks, polls and stored data. Both start from one set of bytes for a game
 * in progress, and a case overrides only the bytes it is about. The rendered tests share a global
 * store, which is reset before each test, and advance time by hand.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { GamepadProvider } from '../../input/GamepadProvider'
import { memoryReadOnlySet } from '../../webEmulator/memory/memoryAccess'
import { useTrackerDataStore } from '../../webEmulator/session/TrackerDataStore'
import { TrackerReadOnlyContext } from '../kit/trackerReadOnly'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { OlympusTracker } from './OlympusTracker'
import { olympusDecode, olympusIsPlausible, olympusPreviewState } from './olympusState'

/** Club and Sword, the Harp and the Ocarina, in Attica. */
const PLAYING = { 240: 0b0011_0101, 239: 0x10, 74: 0x0e, 223: 1, 224: 7, 225: 4 }

beforeEach(() => {
  // Only the frame callbacks and the performance clock are faked, so polling moves when a test
  // advances the time. Other timers stay real.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance'] })
  // The store outlives a test. Starting an empty session makes the merged data below come from the
  // running test alone.
  useTrackerDataStore.getState().initSession('file', {})
})

test("the game's memory is read as what Orpheus has", () => {
  // The 47 olives are stored as digits, ones first: 7 at 224 and 4 at 225. The stamina bytes 14
  // and 16 are expected as 3 and 4 cells, four points to a cell with the remainder dropped.
  const state = olympusDecode(memoryEmulatorCreate(PLAYING).emulator)
  expect(state).toMatchObject({
    region: 'Attica',
    life: 3,
    lifeCap: 4,
    olives: 47,
    weapons: [true, false, true, false],
  })
  // The rejections in the next test rest on this: the unchanged bytes are accepted, so a refusal
  // there comes from the overridden ones.
  expect(olympusIsPlausible(state)).toBe(true)
})

test.each([
  ['a title screen', { 245: 0x10 }],
  ['a place outside Greece', { 223: 12 }],
  ['more stamina than there is', { 239: 121 }],
  ['a weapon that the game does not know', { 110: 4 }],
  ['memory as the console starts', Object.fromEntries(Array.from({ length: 0x100 }, (_, at) => [at, 0xff]))],
])('%s is no game in progress', (_name, bytes) => {
  // The case's bytes are spread last and so win over the common ones. The final case covers
  // addresses 0 to 255 and thereby replaces them all.
  expect(olympusIsPlausible(olympusDecode(memoryEmulatorCreate({ ...PLAYING, ...bytes }).emulator))).toBe(false)
})

// Only the fields named in a row are compared, so a row can pick out what matters at its stage. A
// list such as `flags` must still match in full.
test.each([
  [0, { hp: 7, hpMax: 16, life: 1, olives: 15, region: 'Arcadia', selectedTool: 0, fragments: 0, ambrosia: 0 }],
  [50, { hp: 14, hpMax: 32, region: 'Laconia', selectedWeapon: 2, flags: [0x77, 0x46, 0xc0, 0x10, 0], ambrosia: 2 }],
  [100, { hp: 25, hpMax: 56, region: 'Tartarus', selectedTool: 8, fragments: 3, staffFire: true, keyOwned: true }],
])('the preview at %i percent', (progress, state) => {
  expect(olympusPreviewState(progress)).toMatchObject(state)
})

function trackerShow(bytes: Record<number, number> = PLAYING, isReadOnly = false) {
  const game = memoryEmulatorCreate(bytes)
  // Read-only is set both on the emulator's memory and in the context the panel reads, before the
  // first render, so that the two agree from the start.
  memoryReadOnlySet(game.emulator, isReadOnly)
  render(
    <GamepadProvider>
      <TrackerReadOnlyContext value={isReadOnly}>
        <OlympusTracker emulator={game.emulator} pollMs={100} bezelImageUrl={null} logoThumbUrl={null} />
      </TrackerReadOnlyContext>
    </GamepadProvider>,
  )
  // 200 ms covers two polling intervals of 100 ms. `act` lets React apply the resulting updates
  // before the test looks at the page.
  const poll = () => act(() => vi.advanceTimersByTime(200))
  poll()
  return { ...game, poll }
}

test('a chosen weapon reaches the game, with the icon of its status bar', () => {
  const { ram, poll } = trackerShow()
  // Byte 0x202 starts at 0, so the 3 expected there after the click must have been written by the
  // choice.
  ram.set([0, 0x68, 0, 0], 0x200)
  const sword = screen.getByRole('button', { name: 'Sword' })
  fireEvent.click(sword)
  // 0x6e is 110, the address that the plausibility cases set to an unknown weapon. The Sword is
  // number 2, its place in the list of weapons.
  expect(ram[0x6e]).toBe(2)
  expect([...ram.subarray(0x730, 0x733), ram[0x77c], ram[0x22]! & 0x80, ram[0x202]]).toEqual([
    6, 0xb0, 0x10, 0x80, 0x80, 3,
  ])
  // Checked once before the poll and once after: the button reacts at once, and reading the memory
  // back does not undo it.
  expect(sword.getAttribute('aria-pressed')).toBe('true')
  poll()
  expect(sword.getAttribute('aria-pressed')).toBe('true')
  // R1, and round again past the weapons that are missing.
  fireEvent.click(screen.getByRole('button', { name: 'Switch to next weapon' }))
  // From weapon 2 the next is 3, which is not owned, so the search wraps to 0, the Club.
  expect(ram[0x6e]).toBe(0)
  expect(screen.getByTitle<HTMLButtonElement>('Divine Sword').disabled).toBe(true)
  // Only the visited region is stored. The weapon choice lives in the game's memory and leaves no
  // trace here.
  expect(useTrackerDataStore.getState().mergedData).toEqual({ battleOfOlympus: { visitedRegionIds: [1] } })
})

test('a damaged record of the visited regions is replaced', () => {
  // This session replaces the empty one from the setup. A number stands where a list of region ids
  // is expected.
  useTrackerDataStore.getState().initSession('file', { battleOfOlympus: { visitedRegionIds: 5 } })
  trackerShow()
  // `getByText` throws when nothing matches, so this line alone asserts that the panel was drawn
  // in spite of the bad record.
  screen.getByText('Orpheus')
  expect(useTrackerDataStore.getState().mergedData).toEqual({ battleOfOlympus: { visitedRegionIds: [1] } })
})

test('in hardcore mode the tracker only reads', () => {
  const { ram } = trackerShow(PLAYING, true)
  const sword = screen.getByRole<HTMLButtonElement>('button', { name: 'Sword' })
  expect(sword.disabled).toBe(true)
  expect(sword.title).toContain('hardcore mode')
  // The button is disabled in this mode, so the click must leave the weapon byte at 0.
  fireEvent.click(screen.getByRole('button', { name: 'Switch to next weapon' }))
  expect(ram[0x6e]).toBe(0)
})

test('a game that has not begun shows its picture, and leaves nothing to remember', () => {
  // Uses the same byte as the title screen case above. The decoded state is refused, the fallback
  // picture appears and no region is recorded.
  trackerShow({ ...PLAYING, 245: 0x10 })
  screen.getByText('Coming soon')
  expect(useTrackerDataStore.getState().mergedData).toEqual({})
})

/*
 * Tests SpellCaster's tracker on two levels: the state functions on bare bytes, and the rendered
 * panel on a fake emulator that records memory, video and held buttons. The rendered tests run on
 * fake timers, so polling and button presses advance only when a test waits. Each test lays its
 * own bytes over PLAYING.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GamepadProvider } from '../../input/GamepadProvider'
import { memoryReadOnlySet } from '../../webEmulator/memory/memoryAccess'
import { TrackerReadOnlyContext } from '../kit/trackerReadOnly'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { SpellCasterTracker } from './SpellCasterTracker'
import {
  spellCasterDecode,
  spellCasterIsValid,
  spellCasterJourneyIndex,
  spellCasterPreviewState,
  spellCasterRunProgress,
} from './spellCasterState'

/** In an action scene with 125 strength, 25 energy and Hakuji. */
const PLAYING = { 33: 9, 37: 0x25, 38: 1, 39: 0x25, 41: 1 }
const decode = (bytes: Record<number, number>) =>
  spellCasterDecode(memoryEmulatorCreate({ ...PLAYING, ...bytes }).emulator)!

beforeEach(() => void vi.useFakeTimers())
// Runs after a failed test as well, so the fake clock does not leak into the next one.
afterEach(() => void vi.useRealTimers())

// The numbers are stored as decimal digits, two to a byte with the low pair first: 0x99 and 9 make
// 999, 0x10 in the upper byte makes 1000. 0x2a fails because `a` is no decimal digit. Mode 0x89 is
// 9 with the top bit set and still counts as an action scene.
test.each<[string, Record<number, number>, boolean]>([
  ['an action scene', { 33: 0x89 }, true],
  ['999 energy', { 39: 0x99, 40: 9 }, true],
  ['1000 energy', { 39: 0, 40: 0x10 }, false],
  ['strength that is no decimal number', { 37: 0x2a }, false],
  ['a spell that the game does not know', { 41: 9 }, false],
  ['another mode', { 33: 5 }, false],
])('%s: a game in progress or not', (_name, bytes, isValid) => {
  expect(spellCasterIsValid(decode(bytes))).toBe(isValid)
})

// The first row moves him on by things alone, the second by the scene at address 517 alone; scene
// 23 leaves him at the start.
test.each<[Record<number, number>, progress: number, stage: number]>([
  [{ 51: 1, 56: 0x80, 57: 0xff }, 50, 4],
  [{ 517: 30 }, 60, 5],
  [{ 517: 23 }, 0, 0],
])('his things and the scene %j tell how far he has come', (bytes, progress, stage) => {
  const state = decode(bytes)
  expect(spellCasterRunProgress(state)).toBe(progress)
  expect(spellCasterJourneyIndex(state, progress)).toBe(stage)
})

// Between 40 and 44 percent three of the quest things are gone again, so more progress does not
// mean more things.
test.each([
  [0, { strength: 11, energy: 20, weapons: [true, false, false, false] }],
  [40, { strength: 95, energy: 89, quest: [true, true, true, true, false, false, false, false] }],
  [44, { strength: 163, energy: 171, quest: [false, false, false, true, false, false, false, false] }],
])('the preview at %i percent', (progress, state) => {
  expect(spellCasterPreviewState(progress, false)).toMatchObject(state)
})

/**
 * Renders the panel on a game of its own. `held` lists the buttons that are down, in the order in
 * which they were pressed.
 */
function trackerShow(bytes: Record<number, number> = {}, isReadOnly = false) {
  const game = memoryEmulatorCreate({ ...PLAYING, ...bytes })
  const held: string[] = []
  Object.assign(game.emulator, {
    pressDown: (button: string) => held.push(button),
    pressUp: (button: string) => held.splice(held.indexOf(button), 1),
  })
  // Read-only has to be set twice, on the emulator's memory and in the context for the panel.
  memoryReadOnlySet(game.emulator, isReadOnly)
  const { unmount } = render(
    <GamepadProvider>
      <TrackerReadOnlyContext value={isReadOnly}>
        <SpellCasterTracker emulator={game.emulator} pollMs={100} bezelImageUrl={null} logoThumbUrl={null} />
      </TrackerReadOnlyContext>
    </GamepadProvider>,
  )
  // Inside `act`, so React has applied the updates of the elapsed polls before the test looks. 200
  // ms cover two polls of 100.
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  return { ...game, held, wait, unmount }
}
const click = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }))

test('a chosen spell reaches the game with its icon, round past none', async () => {
  // The four bytes besides the spell start with values other than 0, so the zeros expected below
  // prove that they were written.
  const { ram, video, wait } = trackerShow({ 275: 8, 299: 1, 832: 2, 864: 3 })
  await wait(200)
  fireEvent.keyDown(window, { key: 'e' })
  expect([ram[0x29], ram[0x113], ram[0x12b], ram[0x340], ram[0x360]]).toEqual([2, 0, 0, 0, 0])
  expect(video.subarray(0x580, 0x580 + 128).some((byte) => byte > 0)).toBe(true)
  screen.getByText('2 casts left')
  click('Previous spell')
  expect([...video.subarray(0x580 + 50, 0x580 + 64)]).toEqual([0, 0, 255, 0, 0, 0, 0, 0, 0, 255, 255, 255, 255, 255])
  click('Previous spell')
  expect(ram[0x29]).toBe(0)
  screen.getByText('Ki shots only')
  // One step back from 0 lands on 8, so the round has nine stops: no spell and spells 1 to 8.
  click('Previous spell')
  expect(ram[0x29]).toBe(8)
  screen.getByText('Need 5 more')
  click(/^Mars/)
  screen.getByText('1 cast left')
})

test('a spell is cast with button 1 and then "down", once at a time, also when the panel goes away', async () => {
  const { ram, held, wait, unmount } = trackerShow()
  await wait(200)
  const seen = () => [ram[4], ...held]
  click('Cast selected spell')
  expect(seen()).toEqual([0x10, 'b'])
  await wait(100)
  // With the byte cleared, 0x10 can return only if the cast still running writes it again. The
  // second click adds no other 'b'.
  ram[4] = 0 // The game writes what it reads from the pad itself.
  click('Cast selected spell')
  await wait(20)
  expect(seen()).toEqual([0x10, 'b'])
  await wait(40)
  // 0x12 is 0x10 with the bit 0x02 for "down" added; button 1 stays held. The step falls between
  // 120 and 160 ms after the first click.
  expect(seen()).toEqual([0x12, 'b', 'down'])
  // Leaves in the middle of the cast: both buttons must be released and the byte cleared, or the
  // game would go on seeing them pressed.
  unmount()
  await wait(200)
  expect(seen()).toEqual([0])
})

test('in an adventure scene and in hardcore mode nothing is cast, and there nothing is chosen either', async () => {
  const adventure = trackerShow({ 33: 8 })
  await adventure.wait(200)
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Cast selected spell' }).disabled).toBe(true)
  fireEvent.keyDown(window, { key: 'f' })
  expect(adventure.held).toEqual([])
  // Needed before the second render, or the search by name would find two cast buttons and fail.
  adventure.unmount()

  const hardcore = trackerShow({}, true)
  await hardcore.wait(200)
  for (const button of screen.getAllByRole<HTMLButtonElement>('button')) expect(button.disabled).toBe(true)
  for (const key of ['e', 'f']) fireEvent.keyDown(window, { key })
  // Spell 1 from PLAYING is still there and no button is held, so neither key had an effect.
  expect([hardcore.ram[0x29], ...hardcore.held]).toEqual([1])
})

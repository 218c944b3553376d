import { act, fireEvent, render, screen } from '@testing-library/react'
import { lazy } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Game, RaLookup, UserFile } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { accountStoresClear } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { answerLater } from '../../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { BezelFallbackPanel } from '../../trackers/BezelFallbackPanel'
import type { TrackerViewProps } from '../../trackers/kit/TrackerViewProps'
import { trackerRegistry } from '../../trackers/trackerRegistry'
import { raSessionStatusReset, raSessionStatusSet } from '../../webEmulator/achievements/RaSessionStatusStore'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { useMemoryPoll } from '../../webEmulator/memory/useMemoryPoll'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { WebEmulatorContext, type WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'
import { columnFit } from './columnFit'
import { SidebarPicker } from './SidebarPicker'
import { SideColumnRegion } from './SideColumnRegion'
import { sideColumnChoose } from './SideColumnStore'

const FOLLOWED = 77
/**
 * An address inside the core's memory, not an index into the heap.
 */
const LIVES_AT = 3

let core: IpcStandIn
let memory: Uint8Array

/** The smallest possible tracker. */
function LivesTracker({ emulator, pollMs, ...art }: TrackerViewProps) {
  // The byte is read again at the registered interval, so a changed value shows up only after the
  // next poll.
  const { state: lives } = useMemoryPoll({
    emulator,
    pollMs,
    autoPoll: true,
    decoder: (running) => createMemoryRangeReader(running, [{ start: LIVES_AT, end: LIVES_AT }])?.readU8(LIVES_AT),
  })
  // Zero lives count as nothing to show, so the fallback panel with "Coming soon" appears until a
  // test writes a value.
  return lives ? <p>{lives} lives</p> : <BezelFallbackPanel {...art} />
}

const TrackerBroken = () => {
  throw new Error('A record is damaged')
}

const lookup = (raGameId: number): RaLookup =>
  ({ pendingHydration: false, raGame: { raGameId, title: 'Quest' }, achievements: [] }) as unknown as RaLookup

/**
 * The core's memory begins at 16 in the heap, so the lives stand at index 16 + 3 = 19. A pointer
 * of 0 plays a core that does not give its memory away.
 */
const emulatorCreate = (hasMemory: boolean) =>
  ({
    getEmscriptenModule: () => ({
      HEAPU8: memory,
      _cmd_get_memory_ptr: () => (hasMemory ? 16 : 0),
      _cmd_get_memory_size: () => 32,
    }),
  }) as unknown as Corvane

const closed = vi.fn()
const barOpened = vi.fn()

/**
 * Region and picker share one session, as the picker's choice must show up in the region.
 * Overrides of the registry, the answers or the choice have to be made before this is called.
 */
async function open({ game = {}, hasMemory = true, isPicking = false } = {}) {
  useGameDetailsStore.setState({ game: { id: 'quest', title: 'Quest', ...game } as Game })
  const session = { emulator: emulatorCreate(hasMemory), userFile: { fileHash: 'abc' } as UserFile }
  render(
    <GamepadProvider>
      <WebEmulatorContext value={session as WebEmulatorSession}>
        <SideColumnRegion width={400} />
        {isPicking && <SidebarPicker onClose={closed} onBarOpen={barOpened} />}
      </WebEmulatorContext>
    </GamepadProvider>,
  )
  // Lets the lookups answer and the lazy tracker load before the test looks at the column.
  await timePass(50)
}
/**
 * The clock is fake, so nothing that waits goes on without this; act lets React apply the
 * resulting updates.
 */
const timePass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const press = async (...keys: string[]) => {
  // The focused element is read anew for each key, because the key before may have moved the
  // focus.
  for (const key of keys) {
    fireEvent.keyDown(document.activeElement!, { key })
    fireEvent.keyUp(document.activeElement!, { key })
    await timePass(0)
  }
}
const column = () => screen.getByRole('complementary')

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  memory = new Uint8Array(64)
  // The registry is a shared object, so the entry is made afresh here and deleted after the test.
  trackerRegistry[FOLLOWED] = { component: lazy(async () => ({ default: LivesTracker })), pollMs: 100, minWidth: 480 }
  const nothing = { numAchievements: 0, numAwardedToUser: 0, numAwardedToUserHardcore: 0 }
  core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      raHashLookup: () => lookup(FOLLOWED),
      raGameLookup: (id) => lookup(id),
      raUserGameAchievementGrid: () => ({ ...nothing, achievements: [] }),
      raUserGameProgress: () => ({ ...nothing, unlocks: {} }),
    },
  })
  accountStoresClear()
  raSessionStatusReset()
  sideColumnChoose(undefined)
})
afterEach(() => {
  delete trackerRegistry[FOLLOWED]
  vi.useRealTimers()
})

test('one row in the registry puts a tracker beside its game, and it goes on unseen', async () => {
  await open()
  expect(column().textContent).toBe('Coming soon')
  // The heap is changed in place, as a running game would do it, without telling React.
  memory[16 + LIVES_AT] = 5
  // Longer than the 100 ms between two polls, so at least one falls into it.
  await timePass(150)
  expect(column().textContent).toBe('5 lives')
  await act(async () => sideColumnChoose(null))
  // Still in the document but inside a hidden element: the tracker was not unmounted. The next
  // change to 4 shows that it also goes on polling.
  expect(screen.getByText('5 lives').closest('[hidden]')).toBeTruthy()
  memory[16 + LIVES_AT] = 4
  await timePass(150)
  // getByText throws when the text is missing, so the call is the check.
  screen.getByText('4 lives')
})

test('a tracker that cannot be drawn does not take the game with it', async () => {
  // React reports the caught error on the console, which would clutter the output of a passing
  // test.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  trackerRegistry[FOLLOWED] = { component: lazy(async () => ({ default: TrackerBroken })), pollMs: 100, minWidth: 480 }
  await open()
  expect(column().textContent).toBe('Coming soon')
})

test('where the core hides its memory, the achievements stand in the place of the tracker', async () => {
  // The tracker is registered here too; only the pointer of 0 keeps it from being used.
  await open({ hasMemory: false })
  screen.getByText('No achievements found for this game.')
  await act(async () => raSessionStatusSet(FOLLOWED, 'unsupported'))
  screen.getByText('RetroAchievements not available')
})

test('the player chooses with the keys; what is shown already leads back to the options', async () => {
  await open({ game: { idRa: FOLLOWED }, isPicking: true })
  // The focus begins on the column that is shown, so the first Enter chooses what is active and
  // opens the bar without closing the panel.
  expect(document.activeElement?.textContent).toBe('Dynamic Bezel')
  await press('Enter')
  expect(barOpened).toHaveBeenCalledTimes(1)
  // One step to the left is another column, so this time the choice is stored and the panel
  // closes.
  await press('ArrowLeft', 'Enter')
  expect(closed).toHaveBeenCalledTimes(1)
  screen.getByRole('region', { name: 'Achievements' })
})

test('a tracker is only shown once the file is looked up', async () => {
  // The answer is held back, which keeps the lookup loading for as long as the test needs.
  const answer = answerLater<RaLookup>()
  core.answersAdd({ apiVantor: { raHashLookup: answer.answer } })
  // With "None" active the focus starts there, and one step to the right reaches the tracker.
  sideColumnChoose(null)
  await open({ game: { idRa: FOLLOWED }, isPicking: true })
  await press('ArrowRight', 'Enter')
  screen.getByText('Applying')
  // The target is set but not yet stored; the panel must stay open until the lookup has ended.
  expect(closed).not.toHaveBeenCalled()
  await act(async () => answer.resolve(lookup(FOLLOWED)))
  await timePass(0)
  expect(closed).toHaveBeenCalledTimes(1)
  expect(column().textContent).toContain('Coming soon')
})

test('artwork stands beside a game that has nothing else, until the player wants nothing there', async () => {
  // Without a RetroAchievements game there is neither tracker nor achievements, which leaves the
  // artwork.
  core.answersAdd({ apiVantor: { raHashLookup: () => ({ ...lookup(0), raGame: null }) } })
  const bezel = (url: string, primary: boolean) => ({ type: 'BEZEL_LEFT', url, primary })
  // The primary artwork is second in the list, so merely taking the first would fail.
  await open({ game: { assets: [bezel('first.png', false), bezel('main.png', true)] } })
  expect(column().querySelector('img')?.getAttribute('src')).toBe('main.png')
  await act(async () => sideColumnChoose(null))
  expect(column().querySelector('img')).toBeNull()
})

test.each([
  ['the room beside the picture', { width: 1536, height: 864 }, 'NES', 360, { picture: 1128, column: 408 }],
  ['no more than it can use', { width: 3000, height: 864 }, 'NES', 360, { picture: 1128, column: 480 }],
  ['some of the room of a wide picture', { width: 1600, height: 900 }, 'PSP', 360, { picture: 1240, column: 360 }],
  ['none of it for mere artwork', { width: 1600, height: 900 }, 'PSP', 0, { picture: 1600, column: 0 }],
  ['a part of a small window', { width: 600, height: 900 }, 'NES', 480, { picture: 360, column: 240 }],
])('the column gets %s', (_, place, systemCode, minWidth, expected) => {
  // In the first case the column takes what the picture leaves, 1536 - 1128 = 408. At 3000 there
  // would be 1872 left, but it stops at 480. The PSP picture would fill all 1600, so it gives up
  // 360 for a column that needs them and nothing when the minimum is 0. In the small window the
  // column gets 240, less than the 480 asked for.
  const { picture, columnWidth } = columnFit(place, systemCode, true, minWidth)
  expect({ picture: picture.width, column: columnWidth }).toEqual(expected)
})

import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChallengeStage, Game, UserGame } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { GamepadButton } from '../../input/inputConfig'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { WebEmulatorContext, type WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'
import type { ChallengeSession } from '../session/ChallengeSession'
import { ChallengeSessionContext } from '../session/useChallengeSession'
import { ChallengeStageScreen } from './ChallengeStageScreen'

/**
 * The gamepad is polled, not told by events: the faked `getGamepads` reads this list at each call,
 * and a button stays down until the list is replaced.
 */
let buttonsHeld: number[]
const emulatorExit = vi.fn(async () => undefined)
const emulatorSession = {
  challengeMode: true,
  emulator: null,
  loading: true,
  loadingProgress: null,
  canvasSet: vi.fn(),
  emulatorExit,
} as unknown as WebEmulatorSession

const stage = {
  id: 'stage',
  index: 0,
  timeLimitFrames: 1800,
  challenges: [{ id: 'one', title: 'Coin rush', objectiveText: 'Collect 10 coins' }],
} as ChallengeStage

/**
 * Only `pause` and `resume` change the session, because the tests look at `session.paused`. The
 * others merely count their calls, so the pause menu stays open after a restart or an exit.
 */
const operations = {
  startChallenge: vi.fn(),
  pause: vi.fn(() => show({ paused: true })),
  resume: vi.fn(() => show({ paused: false })),
  restartChallenge: vi.fn(),
  restart: vi.fn(),
}

let session: ChallengeSession
let screenUpdate: () => void
/**
 * The session is replaced by a new object, since a context tells its readers only of a changed
 * value. `canRestartChallenge` follows from the state each time and overrides what the caller
 * passed.
 */
function show(changes: Partial<ChallengeSession>) {
  session = { ...session, ...changes }
  session.canRestartChallenge = session.state === 'running'
  act(() => screenUpdate())
}

const timePass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
/**
 * The 500 ms between down and up exceed the 450 ms that the screen demands between two pause
 * toggles, so the same key may close the menu right after opening it.
 */
const press = async (...keys: string[]) => {
  for (const key of keys) {
    fireEvent.keyDown(window, { key })
    await timePass(500)
    fireEvent.keyUp(window, { key })
  }
}
/**
 * Holds exactly these buttons and lets go of all others; without arguments it releases everything.
 */
const padHold = async (...buttons: number[]) => {
  buttonsHeld = buttons
  await timePass(600)
}

// The mocks outlive a single test, so their counts are cleared first. The document has to claim
// the focus, which a page without a window may not have.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  buttonsHeld = []
  const buttonsGet = () =>
    Array.from({ length: 17 }, (_, slot) => ({ pressed: buttonsHeld.includes(slot), touched: false, value: 0 }))
  const pad = { index: 0, id: 'Pad', mapping: 'standard', connected: true, timestamp: 1, axes: [] }
  Object.assign(navigator, { getGamepads: () => [{ ...pad, buttons: buttonsGet() }] })
  ipcStandIn({
    apiVantor: {
      gameGet: (id) => ({ id, systemCode: 'NES' }) as Game,
      userGameGet: (gameId) => ({ id: 'mine', gameId }) as UserGame,
      gameCheatForLaunchGet: () => [],
    },
  })
  session = {
    state: 'running',
    stage,
    challengeIndex: 0,
    lives: 2,
    maxLives: 6,
    elapsedFrames: 0,
    remainingFrames: 570,
    stars: 0,
    score: 0,
    isRainbow: false,
    newBest: false,
    error: null,
    paused: false,
    canRestartChallenge: true,
    ...operations,
  }
  // A new element for each drawing, with the session of that moment: React would skip an element
  // that is the very same object as before.
  const element = () => (
    <GamepadProvider>
      <WebEmulatorContext value={emulatorSession}>
        <ChallengeSessionContext value={session}>
          <ChallengeStageScreen gameId="game" userFileId="file" />
        </ChallengeSessionContext>
      </WebEmulatorContext>
    </GamepadProvider>
  )
  const { rerender } = render(element())
  screenUpdate = () => rerender(element())
})

// `getGamepads` was assigned and not spied on, so `restoreAllMocks` does not undo it and it is
// cleared by hand.
afterEach(() => {
  Object.assign(navigator, { getGamepads: undefined })
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// On the results A leaves and X restarts. Both are down since before the win, so the card has to
// ignore them until they are released and pressed anew.
test('a button that is held since the game does not close the results, the next press does', async () => {
  await padHold(GamepadButton.A, GamepadButton.X)
  show({ state: 'stageCleared', stars: 3 })
  await timePass(1000)
  show({ state: 'results' })
  await timePass(2000)
  expect(emulatorExit).not.toHaveBeenCalled()
  expect(operations.restart).not.toHaveBeenCalled()
  await padHold()
  await padHold(GamepadButton.X)
  expect(operations.restart).toHaveBeenCalledTimes(1)
  await padHold()
  await padHold(GamepadButton.A)
  expect(emulatorExit).toHaveBeenCalledTimes(1)
})

// Each strike takes 300 ms. After Escape is let go, the two "z" fill 800 ms, so the next "x" would
// restart if presses of "z" did not count. At the end 200 + 400 ms without any key are enough for
// "x" to be heard.
test('whoever goes on pressing after the win keeps his card until he stops', async () => {
  const strike = async (key: string) => {
    fireEvent.keyDown(window, { key })
    await timePass(100)
    fireEvent.keyUp(window, { key })
    await timePass(200)
  }
  await strike('Enter')
  show({ state: 'results', stars: 3 })
  // "z" is only a button of the game.
  for (const key of ['Enter', 'x', 'Escape', 'z', 'z', 'x', 'z', 'z', 'Enter']) await strike(key)
  expect(emulatorExit).not.toHaveBeenCalled()
  expect(operations.restart).not.toHaveBeenCalled()
  await timePass(400)
  await strike('x')
  expect(operations.restart).toHaveBeenCalledTimes(1)
})

// B closes the menu at once, but the session resumes only when `padHold()` lets go of the button.
// Start neither opens the menu nor closes it.
test('the game is paused with Select or the keyboard, but not with the buttons that it needs itself', async () => {
  await padHold(GamepadButton.START)
  await padHold(GamepadButton.B)
  expect(session.paused).toBe(false)
  await padHold(GamepadButton.SELECT)
  expect(session.paused).toBe(true)
  await padHold(GamepadButton.START)
  expect(session.paused).toBe(true)
  await padHold(GamepadButton.B)
  expect(screen.queryByRole('dialog')).toBeNull()
  // Still paused while the button is held: the running game would take the press for its own.
  expect(session.paused).toBe(true)
  await padHold()
  expect(session.paused).toBe(false)
  for (const key of ['Escape', 'm', 'Home']) {
    await press(key)
    expect(session.paused).toBe(true)
    await press(key)
    expect(session.paused).toBe(false)
  }
  show({ state: 'stageCleared' })
  await press('Home', 'Escape')
  expect(session.paused).toBe(false)
})

// The mocked restart leaves the menu open with "restart" focused. In the state "ready" that option
// is gone and the focus falls back to "resume", so one step up wraps round to "exit". Enter
// belongs to the menu while it is open and starts the challenge only once Escape has closed it.
test('the pause menu offers to give up the run only while one is played', async () => {
  await press('Escape', 'ArrowDown')
  expect(document.querySelector('[data-focused]')?.textContent).toContain('Restart challenge')
  await press('Enter')
  expect(operations.restartChallenge).toHaveBeenCalledTimes(1)
  show({ state: 'ready' })
  expect(screen.queryByText('Restart challenge')).toBeNull()
  await press('ArrowUp', 'Enter')
  expect(emulatorExit).toHaveBeenCalledTimes(1)
  expect(operations.startChallenge).not.toHaveBeenCalled()
  await press('Escape', 'Enter')
  expect(operations.startChallenge).toHaveBeenCalledTimes(1)
})

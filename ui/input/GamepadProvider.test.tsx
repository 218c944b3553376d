import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GamepadProvider, useGamepad } from './GamepadProvider'
import type { InputHandler } from './InputBus'
import { GamepadButton } from './inputConfig'
import { useInputScope } from './useInputScope'

let hasFocus: boolean
let pressedButton: number | null

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  hasFocus = true
  pressedButton = null
  vi.spyOn(document, 'hasFocus').mockImplementation(() => hasFocus)
  const padRead = () => ({
    index: 0,
    id: 'Pad',
    mapping: 'standard',
    connected: true,
    timestamp: 1,
    axes: [0, 0, 0, 0],
    buttons: Array.from({ length: 17 }, (_, slot) => ({
      pressed: slot === pressedButton,
      touched: false,
      value: slot === pressedButton ? 1 : 0,
    })),
  })
  vi.stubGlobal('navigator', Object.assign(Object.create(navigator), { getGamepads: () => [padRead()] }))
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

function Listener({ onInput }: { onInput: InputHandler }) {
  useInputScope(onInput, [onInput])
  return null
}

/** The times at which an action came, from the first key or button on. */
function timesCreate() {
  const startedAt = performance.now()
  const times: number[] = []
  const repeats: boolean[] = []
  const onInput: InputHandler = (_action, _device, isRepeat) => {
    times.push(performance.now() - startedAt)
    repeats.push(isRepeat)
    return true
  }
  return { times, repeats, onInput }
}

test('a pad button held for a second acts at 0, 400, 550, 700, 850 and 1000 ms, to the precision of a frame', () => {
  const { times, repeats, onInput } = timesCreate()
  render(<Listener onInput={onInput} />, { wrapper: GamepadProvider })
  pressedButton = GamepadButton.DPAD_RIGHT
  act(() => void vi.advanceTimersByTime(1040))
  expect(repeats).toEqual([false, true, true, true, true, true])
  for (const [index, dueAt] of [0, 400, 550, 700, 850, 1000].entries()) {
    const actedAt = times[index]! - times[0]!
    expect(actedAt).toBeGreaterThanOrEqual(dueAt)
    expect(actedAt).toBeLessThan(dueAt + 17)
  }
})

test('a pad does not steer a window without the focus, but its state can still be watched', () => {
  const onInput = vi.fn(() => true)
  const { result } = renderHook(
    () => {
      useInputScope(onInput)
      return useGamepad()
    },
    { wrapper: GamepadProvider },
  )
  hasFocus = false
  pressedButton = GamepadButton.B
  act(() => void vi.advanceTimersByTime(1000))
  expect(onInput).not.toHaveBeenCalled()
  expect(result.current.getGamepadState()[0]?.buttons[GamepadButton.B]).toBe(true)
  hasFocus = true
  pressedButton = null
  act(() => void vi.advanceTimersByTime(50))
  pressedButton = GamepadButton.B
  act(() => void vi.advanceTimersByTime(50))
  expect(onInput.mock.calls).toEqual([['back', 'gamepad', false]])
})

test('the key of an action typed into a search field is a letter, and arrows to the side leave the field while it is empty', async () => {
  const onInput = vi.fn(() => true)
  render(
    <GamepadProvider>
      <input aria-label="Search" />
      <input aria-label="Favourites only" type="checkbox" />
      <Listener onInput={onInput} />
    </GamepadProvider>,
  )
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  const search = screen.getByLabelText<HTMLInputElement>('Search')
  await user.type(search, 'w')
  expect(search.value).toBe('w')
  await user.keyboard('{ArrowRight}')
  expect(onInput).not.toHaveBeenCalled()
  await user.clear(search)
  await user.keyboard('{ArrowRight}{ArrowUp}')
  expect(onInput.mock.calls).toEqual([['moveRight', 'keyboard', false]])
  onInput.mockClear()
  screen.getByLabelText('Favourites only').focus()
  await user.keyboard('w')
  expect(onInput.mock.calls).toEqual([['moveUp', 'keyboard', false]])
})

test('a held key repeats at our pace, and only a key that somebody used is kept from the page', () => {
  const { times, onInput } = timesCreate()
  render(<Listener onInput={(...input) => input[0] === 'moveUp' && onInput(...input)} />, {
    wrapper: GamepadProvider,
  })
  /** Returns whether the page may still treat the key as usual. */
  const press = (key: string, repeat = false) => fireEvent.keyDown(document.body, { key, repeat })
  expect(press('w')).toBe(false)
  for (let count = 0; count < 20; count++) {
    vi.advanceTimersByTime(50)
    expect(press('w', true)).toBe(false)
  }
  expect(times.map((time) => Math.round(time / 50) * 50)).toEqual([0, 400, 550, 700, 850, 1000])
  fireEvent.keyUp(document.body, { key: 'w' })
  press('w')
  expect(times).toHaveLength(7)
  expect(press('Escape')).toBe(true)
})

/** A page that counts its confirms and shows a dialog from the first one on. */
function Page({ onAsked, onDialogInput }: { onAsked(name: string): void; onDialogInput: InputHandler }) {
  const [count, setCount] = useState(0)
  useInputScope((action) => {
    onAsked(`page ${count}`)
    if (action === 'confirm') setCount(count + 1)
    return false
  })
  return count > 0 ? <Listener onInput={onDialogInput} /> : null
}

test('a dialog is asked before the page under it, and the latest handler counts', () => {
  const asked: string[] = []
  let isConsumed = true
  const onDialogInput = () => {
    asked.push('dialog')
    return isConsumed
  }
  render(<Page onAsked={(name) => asked.push(name)} onDialogInput={onDialogInput} />, { wrapper: GamepadProvider })
  const press = (key: string) => fireEvent.keyDown(document.body, { key })
  press('Enter')
  press('Escape')
  isConsumed = false
  press('Escape')
  expect(asked).toEqual(['page 0', 'dialog', 'dialog', 'page 1'])
})

test('the controller set-up of a Steam Deck is asked for until it is done, and stored once', async () => {
  const storage = { isCompleteGet: async () => false, completeSet: vi.fn(async () => undefined) }
  const { result } = renderHook(useGamepad, {
    wrapper: (props) => <GamepadProvider isSteamDeck steamDeckSetupStorage={storage} {...props} />,
  })
  await waitFor(() => expect(result.current.steamDeckNeedsSetup).toBe(true))
  act(() => {
    result.current.markSteamDeckSetupComplete()
    result.current.markSteamDeckSetupComplete()
  })
  expect(result.current.steamDeckNeedsSetup).toBe(false)
  expect(storage.completeSet).toHaveBeenCalledOnce()
})

import { act, fireEvent, render, screen } from '@testing-library/react'
import { useRef, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { Modal } from '../kit/Modal'
import { GamepadProvider, useGamepad } from './GamepadProvider'
import type { InputAction, InputBus } from './InputBus'
import { useInputScope } from './useInputScope'
import { useTopLayer } from './useTopLayer'

let bus: InputBus
const onPageAction = vi.fn((_action: InputAction) => true)

function Menu() {
  const ref = useRef<HTMLDivElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  useTopLayer([ref], isOpen, () => setIsOpen(false))
  return (
    <div ref={ref}>
      <button type="button" onClick={() => setIsOpen(!isOpen)}>
        Menu
      </button>
      {isOpen && <p>Rows</p>}
    </div>
  )
}

function Page() {
  bus = useGamepad().bus
  const [isOpen, setIsOpen] = useState(false)
  useInputScope(onPageAction)
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        Open
      </button>
      <Modal isOpen={isOpen} closeModal={() => setIsOpen(false)}>
        <input aria-label="Name" />
        <Menu />
      </Modal>
    </>
  )
}

const shown = () => ['Name', 'Rows'].filter((text) => screen.queryByLabelText(text) ?? screen.queryByText(text))
/** Goes on until the dialog has faded. */
const step = (change: () => void) => {
  act(change)
  act(() => void vi.advanceTimersByTime(300))
  return shown()
}
const backdrop = () => screen.getByRole('dialog').parentElement!
const press = (element: Element) => {
  fireEvent.mouseDown(element)
  fireEvent.click(element)
}

beforeEach(() => {
  vi.useFakeTimers()
  onPageAction.mockClear()
  render(<Page />, { wrapper: GamepadProvider })
  screen.getByText('Open').focus()
  fireEvent.click(screen.getByText('Open'))
  fireEvent.click(screen.getByText('Menu'))
  expect(shown()).toEqual(['Name', 'Rows'])
  return () => void vi.useRealTimers()
})

test.each([
  { way: '"back" on the gamepad', close: () => void bus.dispatch('back', 'gamepad') },
  {
    way: 'Escape in a text field',
    close: () => void fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Escape' }),
  },
  { way: 'a press beside the dialog', close: () => press(backdrop()) },
])('$way closes what lies on top, one after the other', ({ close }) => {
  expect(step(close)).toEqual(['Name'])
  expect(step(close)).toEqual([])
  expect(onPageAction).not.toHaveBeenCalled()
  expect(document.activeElement).toBe(screen.getByText('Open'))
})

test('the Tab key closes the menu that it leads out of, which gives the focus back', () => {
  const tab = (to: Element) => () => {
    fireEvent.keyDown(document.activeElement!, { key: 'Tab' })
    ;(to as HTMLElement).focus()
  }
  screen.getByText('Menu').focus()
  expect(step(tab(screen.getByText('Menu')))).toEqual(['Name', 'Rows'])
  expect(step(tab(screen.getByLabelText('Name')))).toEqual(['Name'])
})

test('a press in the dialog closes the menu over it, and the page below hears nothing of what is pressed there', () => {
  expect(step(() => press(screen.getByLabelText('Name')))).toEqual(['Name'])
  for (const action of ['sortOpen', 'menu', 'moveDown', 'confirm'] as const)
    step(() => void bus.dispatch(action, 'gamepad'))
  expect(onPageAction).not.toHaveBeenCalled()
  step(() => void bus.dispatch('back', 'gamepad'))
  bus.dispatch('sortOpen', 'gamepad')
  expect(onPageAction).toHaveBeenCalledOnce()
})

import { act, fireEvent, render, screen } from '@testing-library/react'
import toast from 'react-hot-toast'
import { afterEach, expect, test, vi } from 'vitest'
import { AppToastHost, toastError, toastSuccess } from './AppToasts'

afterEach(() => vi.useRealTimers())

test.each([
  { name: 'a success', show: () => toastSuccess('Hello'), durationMs: 4000 },
  { name: 'an error', show: () => toastError('Hello'), durationMs: 10_000 },
  { name: 'an error with a duration', show: () => toastError('Hello', 1800), durationMs: 1800 },
])('$name stays for $durationMs ms', ({ show, durationMs }) => {
  vi.useFakeTimers()
  render(<AppToastHost />)
  act(() => void show())
  act(() => vi.advanceTimersByTime(durationMs - 100))
  expect(screen.getByText('Hello')).toBeTruthy()
  // The toast fades out before it is gone.
  act(() => vi.advanceTimersByTime(100))
  act(() => vi.advanceTimersByTime(1500))
  expect(screen.queryByText('Hello')).toBeNull()
})

test('what many jobs say at once is said once', () => {
  render(<AppToastHost />)
  act(() => {
    for (const text of ['Checked', 'Checked', 'Matched', 'Checked']) toastSuccess(text)
  })
  expect(screen.getAllByText(/ed$/).map(({ textContent }) => textContent)).toEqual(['Matched', 'Checked'])
})

test('messages stay while the pointer is on one, and go on after a press has closed that one', () => {
  vi.useFakeTimers()
  render(<AppToastHost />)
  const card = (t: { id: string }) => (
    <button type="button" onClick={() => toast.dismiss(t.id)}>
      Card
    </button>
  )
  act(() => void toast.custom(card, { duration: 1000 }))
  const button = screen.getByText('Card')
  fireEvent.mouseMove(button, { screenX: 5 })
  fireEvent.mouseOver(button, { screenX: 5 })
  act(() => void toastSuccess('Hello'))
  act(() => vi.advanceTimersByTime(20_000))
  expect(screen.getByText('Hello')).toBeTruthy()

  // The browser does not say that the pointer has left an element that is gone.
  fireEvent.click(button)
  for (let second = 0; second < 7; second++) act(() => vi.advanceTimersByTime(1000))
  expect(screen.queryByText('Hello')).toBeNull()
})

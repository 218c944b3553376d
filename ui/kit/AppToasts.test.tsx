import { act, render, screen } from '@testing-library/react'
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

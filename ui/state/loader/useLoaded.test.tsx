/*
 * Runs `useLoaded` against real keyed loaders whose answers the tests control, and checks what a
 * screen would see at each stage of a wait. The connection is a plain `status` object that the
 * wrapper copies into the context at each render, so a change to it reaches the hook only after
 * `rerender`. The first test runs on real time with `waitFor`; the others move a fake clock across
 * the limits in `useAnswerWait`.
 */
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { answerLater } from '../../testing/answerLater'
import { AppApiStatusContext } from '../connection/AppApiStatusProvider'
import { keyedLoaderCreate } from './keyedLoader'
import { useLoaded } from './useLoaded'

afterEach(() => void vi.useRealTimers())

test('a screen shows what is held while it asks for news, and what has failed comes when the service is back', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const answers = new Map<string, string>()
  const loader = keyedLoaderCreate('albums', async (game: string) => {
    const answer = answers.get(game)
    if (!answer) throw new Error('no connection')
    return answer
  })
  const status = { apiIsOnline: false, refreshApiStatus: vi.fn(async () => undefined) }
  const open = (game: string | null) =>
    renderHook(({ key }) => useLoaded(loader, key), {
      initialProps: { key: game },
      wrapper: ({ children }) => <AppApiStatusContext value={{ ...status }}>{children}</AppApiStatusContext>,
    })

  const { result, rerender, unmount } = open(null)
  expect(result.current.isLoading).toBe(false)
  rerender({ key: 'one' })
  expect(result.current).toMatchObject({ isLoading: true })
  await waitFor(() => expect(result.current).toMatchObject({ isLoading: false, error: 'no connection' }))
  // The one call stems from the null key: nothing was awaited while the service counted as
  // offline, which puts that status in doubt. The failure adds none, since it agrees with being
  // offline.
  expect(status.refreshApiStatus).toHaveBeenCalledOnce()

  answers.set('one', 'old')
  status.apiIsOnline = true
  // The step from offline to online has the failed key loaded again, without `retry`.
  rerender({ key: 'one' })
  await waitFor(() => expect(result.current).toMatchObject({ isLoading: false, value: 'old' }))
  unmount()

  answers.set('one', 'new')
  const again = open('one').result
  expect(again.current).toMatchObject({ isLoading: true, value: 'old' })
  await waitFor(() => expect(again.current).toMatchObject({ isLoading: false, value: 'new' }))
  answers.delete('one')
  // Nothing has failed or is late here, so `retry` loads the key by force, and the failure then
  // stands beside the value still held.
  act(() => again.current.retry())
  await waitFor(() => expect(again.current).toMatchObject({ isLoading: false, value: 'new', error: 'no connection' }))
})

test('a service that never answers is told of in the place of the screen, until it does', async () => {
  vi.useFakeTimers()
  const later = answerLater<string>()
  const loader = keyedLoaderCreate('[Test] Not loaded', later.answer)
  const status = { apiIsOnline: true, refreshApiStatus: vi.fn(async () => undefined) }
  const { result, rerender } = renderHook(() => useLoaded(loader), {
    wrapper: ({ children }) => <AppApiStatusContext value={{ ...status }}>{children}</AppApiStatusContext>,
  })
  act(() => void vi.advanceTimersByTime(4000))
  expect(status.refreshApiStatus).toHaveBeenCalledOnce()
  expect(result.current.isLoading).toBe(true)
  // Lateness alone ends nothing while the service counts as online. Once it is offline, the wait
  // that is already 4000 ms old is given up at once.
  status.apiIsOnline = false
  rerender()
  expect(result.current).toMatchObject({ isLoading: false, error: 'The online service does not answer.' })
  // Another attempt is not late yet, so loading shows again although the service is still offline.
  act(() => result.current.retry())
  expect(result.current).toMatchObject({ isLoading: true })
  later.resolve('here')
  await act(() => vi.advanceTimersByTimeAsync(0))
  expect(result.current).toMatchObject({ isLoading: false, value: 'here' })
})

test('a service that answers everybody else, but not this one call, is not waited for without end', async () => {
  vi.useFakeTimers()
  const loader = keyedLoaderCreate('[Test] Not loaded', answerLater<string>().answer)
  const { result } = renderHook(() => useLoaded(loader))
  act(() => void vi.advanceTimersByTime(14_900))
  expect(result.current.isLoading).toBe(true)
  // 14,900 + 100 reaches the 15,000 ms after which a wait ends even without an offline status.
  act(() => void vi.advanceTimersByTime(100))
  expect(result.current).toMatchObject({ isLoading: false, error: 'The online service does not answer.' })
  act(() => result.current.retry())
  expect(result.current.isLoading).toBe(true)
})

import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { GamepadProvider } from '../input/GamepadProvider'
import { keyedLoaderCreate } from '../state/loader/keyedLoader'
import { SearchDialog, type SearchMatch } from './SearchDialog'

const texts = { heading: 'Search', placeholder: '', hint: 'Two letters, please.', noMatches: 'Nothing.' }
const more = { openLabel: 'Open', matchName: 'Match', tips: [] }
const handlers = { onSelect: vi.fn(), onSubmit: vi.fn(), onClose: vi.fn() }

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({ shouldAdvanceTime: true })
  return () => vi.useRealTimers()
})

function open(fetch: (text: string) => Promise<SearchMatch[]>) {
  const find = vi.fn(fetch)
  render(
    <GamepadProvider>
      <SearchDialog texts={{ ...texts, ...more }} loader={keyedLoaderCreate('Not found', find)} {...handlers} />
    </GamepadProvider>,
  )
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  const pause = () => act(() => vi.advanceTimersByTimeAsync(250))
  return { find, user, pause }
}

test('a text is searched for once the player pauses, and the keys lead up to what was found', async () => {
  const { find, user, pause } = open(async (text) => [
    { id: text, title: `Found ${text}`, pictureUrl: null, facts: '' },
  ])
  // Down to "Z", and up to "E" in the first row.
  await user.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  await pause()
  expect(find).not.toHaveBeenCalled()
  await user.keyboard('{ArrowUp}{ArrowUp}{ArrowRight}{ArrowRight}{Enter}{Enter}')
  await pause()
  expect(find.mock.calls).toEqual([['ZEE']])
  await user.keyboard('{ArrowUp}{Enter}')
  expect(handlers.onSelect).toHaveBeenCalledWith(expect.objectContaining({ id: 'ZEE' }))
  // Back among the keys, "left" goes round to "SEARCH" in the last row.
  await user.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowLeft}{Enter}')
  expect(handlers.onSubmit).toHaveBeenCalledWith('ZEE')
})

test('a service that fails is told, and the letters still work', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { user, pause } = open(() => Promise.reject(new Error('Out of order')))
  await user.keyboard('{Enter}{Enter}')
  await pause()
  expect(screen.getByRole('alert').textContent).toBe('Out of order')
  await user.keyboard('x')
  expect(screen.getByText('Two letters, please.')).toBeTruthy()
  await user.keyboard('{Escape}')
  expect(handlers.onClose).toHaveBeenCalledOnce()
})

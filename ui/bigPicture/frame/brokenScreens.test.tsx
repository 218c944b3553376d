import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { programOpen } from '../../testing/programOpen'

const { broken, breakable } = vi.hoisted(() => {
  const broken = new Set<string>()
  /** The module, with a component that can be broken. */
  const breakable = async (load: () => Promise<unknown>, name: string) => {
    const module = (await load()) as Record<string, (props: object) => unknown>
    const drawOrThrow = (props: object) => {
      if (broken.has(name)) throw new Error(`${name} is broken`)
      return module[name]?.(props)
    }
    return { ...module, [name]: drawOrThrow }
  }
  return { broken, breakable }
})
vi.mock('../home/BigPictureDashboard', (load) => breakable(load, 'BigPictureDashboard'))
vi.mock('./BigPictureMenu', (load) => breakable(load, 'BigPictureMenu'))
vi.mock('./BigPictureSystemsFrame', (load) => breakable(load, 'BigPictureSystemsFrame'))

beforeEach(() => {
  broken.clear()
  useBigPictureStore.setState(useBigPictureStore.getInitialState(), true)
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

async function tvOpen(path: string) {
  await programOpen({
    path,
    stored: { TOKEN: 'good' },
    answers: {
      'toggle-full-screen': () => undefined,
      apiBase: { eventCreate: () => ({}) as never },
      apiVantor: { userCollectionSystemsGet: () => ({ systems: [] }) as never },
    },
  })
  return userEvent.setup()
}

test.each([
  { part: 'BigPictureDashboard', keys: '{ArrowDown}' },
  { part: 'BigPictureMenu', keys: 'm' },
])('a player without a mouse gets out of the TV mode when $part cannot be drawn', async ({ part, keys }) => {
  broken.add(part)
  const user = await tvOpen('/bigPicture')
  await user.keyboard(keys)
  await screen.findByRole('heading', { name: 'Something went wrong' })
  // "Try Again" fails once more.
  await user.keyboard('{Enter}')
  await screen.findByRole('heading', { name: 'Something went wrong' })
  await user.keyboard('{ArrowRight}{Enter}')
  await waitFor(() => expect(window.location.pathname).toBe('/library/dashboard'))
  expect(useBigPictureStore.getState().isActive).toBe(false)
})

test('a page is shown without the strip of systems when that cannot be drawn', async () => {
  broken.add('BigPictureSystemsFrame')
  const user = await tvOpen('/bigPicture/favorites')
  await screen.findByRole('heading', { name: /Favorites/ })
  await user.keyboard('{Backspace}')
  await waitFor(() => expect(window.location.pathname).toBe('/bigPicture'))
})

import { act, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { programOpen } from '../../testing/programOpen'

test('after an update the release notes open once, before the TV mode, although the service goes on calling the version new', async () => {
  await programOpen({
    path: '/library/dashboard',
    stored: { TOKEN: 'good', APP_SETTINGS: { startInBigPicture: true } },
    answers: {
      apiApp: { appGet: () => ({ isNew: true }) as never },
      apiBase: { eventCreate: () => ({}) as never },
      'toggle-full-screen': () => {},
    } as never,
  })
  await screen.findByRole('heading', { name: 'Whats New' })
  await act(async () => screen.getByRole('button', { name: 'Home' }).click())
  await waitFor(() => expect(location.pathname).toMatch(/^\/bigPicture/))
})

import { act, screen } from '@testing-library/react'
import { test } from 'vitest'
import { programOpen } from '../../testing/programOpen'

test('after an update the release notes open once, although the service goes on calling the version new', async () => {
  await programOpen({
    path: '/library/dashboard',
    stored: { TOKEN: 'good' },
    answers: { apiApp: { appGet: () => ({ isNew: true }) as never } },
  })
  await screen.findByRole('heading', { name: 'Whats New' })
  await act(async () => screen.getByRole('button', { name: 'Home' }).click())
  await screen.findByText('Your library is empty.')
})

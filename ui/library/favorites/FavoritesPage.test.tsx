import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import type { CollectionGamesPage } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { programOpen } from '../../testing/programOpen'

const page = (titles: string[]) =>
  ({
    items: titles.map((title) => ({ id: title, gameId: title, game: { title, systemCode: 'SNES' } })),
    total: titles.length,
    numItems: 3,
  }) as unknown as CollectionGamesPage

test('favourites are shown system by system, and a failure is not an empty list', async () => {
  const { core } = await programOpen({
    path: '/library/favorites/',
    stored: { TOKEN: 'good' },
    answers: {
      apiVantor: {
        userCollectionSystemsGet: () => ({
          systems: [
            { systemCode: 'SNES', gameCount: 2 },
            { systemCode: 'NES', gameCount: 1 },
          ],
        }),
        userCollectionGamesGet: (_id, query) => (query?.systemCode ? SERVICE_FAILURE_FALLBACK : page(['A', 'B', 'C'])),
      },
    },
  })
  await screen.findByLabelText('C')
  const tabs = await screen.findAllByRole('tab')
  expect(tabs.map(({ textContent }) => textContent)).toEqual(['All3', 'SNES2', 'NES1'])
  await userEvent.click(tabs[2]!)
  expect(await screen.findByText('Could not load your favorites.')).toBeTruthy()
  core.answersAdd({ apiVantor: { userCollectionGamesGet: () => page([]) } })
  await userEvent.click(screen.getByText('Try again'))
  await waitFor(() => expect(screen.getByText('No favorite games found for NES.')).toBeTruthy())
  expect(core.callsOf('apiVantor', 'userCollectionGamesGet')).toEqual([
    ['FAVORITES', { page: 1, limit: 24 }],
    ['FAVORITES', { page: 1, limit: 24, systemCode: 'NES' }],
    ['FAVORITES', { page: 1, limit: 24, systemCode: 'NES' }],
  ])
  expect(core.callsOf('apiVantor', 'userCollectionSystemsGet')).toHaveLength(1)
})

/*
 * Both tests open the whole program at the favorites page with made-up service answers and then
 * act as a player would, by clicks and keys. The first leaves for a game and comes back after the
 * answer has changed. The second switches systems, meets a failure and tries again, then checks
 * which calls were made. Answers can be replaced midway with `answersAdd`, so the order of
 * replacing and clicking matters.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { CollectionGamesPage } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { programOpen } from '../../testing/programOpen'

/**
 * Each title doubles as the id of the entry and of its game, so a test can name a card by one
 * letter. The cast is needed because only some fields of a record are filled in.
 */
const page = (titles: string[]) =>
  ({
    items: titles.map((title) => ({ id: title, gameId: title, game: { title, systemCode: 'SNES' } })),
    total: titles.length,
    numItems: 3,
  }) as unknown as CollectionGamesPage

test('who comes back from a game finds its system chosen, and the list as it is now', async () => {
  const { core } = await programOpen({
    path: '/library/favorites/',
    stored: { TOKEN: 'good' },
    answers: {
      apiVantor: {
        userCollectionSystemsGet: () => ({ systems: [{ systemCode: 'SNES', gameCount: 2 }] }),
        userCollectionGamesGet: () => page(['A', 'B']),
        gameGet: () => SERVICE_FAILURE_FALLBACK,
        userGameGet: () => SERVICE_FAILURE_FALLBACK,
      },
    },
  })
  // Replaces the console's error output with nothing for this test, in which both game requests
  // answer with a failure.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await userEvent.click(await screen.findByRole('tab', { name: /SNES/ }))
  await userEvent.click(await screen.findByLabelText('B'))
  await waitFor(() => expect(screen.queryByLabelText('A')).toBeNull())
  // Has to come before the way back: the list that is asked for on return then holds A alone, so B
  // must vanish.
  core.answersAdd({ apiVantor: { userCollectionGamesGet: () => page(['A']) } })
  await userEvent.keyboard('{Alt>}{ArrowLeft}{/Alt}')
  expect(await screen.findByLabelText('A')).toBeTruthy()
  // The text is the label followed by the badge, "SNES" and 2. The systems answer was not
  // replaced, so the count stays at 2 although the list now has one game.
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('SNES2')
  await waitFor(() => expect(screen.queryByLabelText('B')).toBeNull())
})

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
        // Only a request for one system fails. The list of all systems loads, so the failure
        // appears once a system's tab is chosen.
        userCollectionGamesGet: (_id, query) => (query?.systemCode ? SERVICE_FAILURE_FALLBACK : page(['A', 'B', 'C'])),
      },
    },
  })
  await screen.findByLabelText('C')
  const tabs = await screen.findAllByRole('tab')
  // The first badge is the sum of the others: 2 + 1 = 3.
  expect(tabs.map(({ textContent }) => textContent)).toEqual(['All3', 'SNES2', 'NES1'])
  await userEvent.click(tabs[2]!)
  expect(await screen.findByText('Could not load your favorites.')).toBeTruthy()
  core.answersAdd({ apiVantor: { userCollectionGamesGet: () => page([]) } })
  await userEvent.click(screen.getByText('Try again'))
  await waitFor(() => expect(screen.getByText('No favorite games found for NES.')).toBeTruthy())
  // One call for all systems, one for NES that failed, and one for NES from the second try. The
  // first has no `systemCode` key at all.
  expect(core.callsOf('apiVantor', 'userCollectionGamesGet')).toEqual([
    ['FAVORITES', { page: 1, limit: 24 }],
    ['FAVORITES', { page: 1, limit: 24, systemCode: 'NES' }],
    ['FAVORITES', { page: 1, limit: 24, systemCode: 'NES' }],
  ])
  // Neither the change of tab nor the second try asks for the systems again.
  expect(core.callsOf('apiVantor', 'userCollectionSystemsGet')).toHaveLength(1)
})

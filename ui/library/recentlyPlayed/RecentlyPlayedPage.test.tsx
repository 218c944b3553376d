/*
 * Drives the recently played page through a refused and then an accepted removal. The variable
 * games stands for the service's list: the answers read it at call time, so reassigning it in the
 * second hide answer changes what the next fetch returns.
 */
import { screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import type { UserGame } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { programOpen } from '../../testing/programOpen'

/**
 * Game 1 gets a time that cannot be parsed, which must end as a dash in its row.
 */
const gameCreate = (id: string) =>
  ({
    id,
    gameId: id,
    game: { title: `Game ${id}`, systemCode: 'NES', year: null },
    timesPlayedCount: 2,
    recentlyPlayedAt: id === '1' ? 'yesterday' : '2024-05-06T07:08:09.000Z',
  }) as unknown as UserGame

test('a game leaves the list only when the service has taken it out, and the last one takes its page along', async () => {
  // With 50 rows to a page, 51 games leave exactly one on page 2, the case in which a removal
  // empties the page.
  let games = Array.from({ length: 51 }, (_, at) => gameCreate(String(at + 1)))
  const { core } = await programOpen({
    path: '/library/recently-played/',
    stored: { TOKEN: 'good' },
    answers: { apiVantor: { recentlyPlayedGet: () => games, recentlyPlayedHide: () => SERVICE_FAILURE_FALLBACK } },
  })
  const first = (await screen.findByText('Game 1')).closest('tr')!
  expect(first.textContent).toBe('No artGame 1NES—2—Remove')
  expect(screen.getByText('51 games in your recently played list')).toBeTruthy()

  await userEvent.click(screen.getByText('2', { selector: 'nav button' }))
  const last = (await screen.findByText('Game 51')).closest('tr')!
  await userEvent.click(within(last).getByText('Remove'))
  expect(await screen.findByText('Could not remove the game from the recently played ones.')).toBeTruthy()
  expect(screen.getByText('Game 51')).toBeTruthy()

  core.answersAdd({
    apiVantor: {
      recentlyPlayedHide: ({ gameId }) => {
        games = games.filter(({ id }) => id !== gameId)
        return {}
      },
    },
  })
  await userEvent.click(within(last).getByText('Remove'))
  // Game 50 belongs to page 1, so its appearance proves that the table went back by itself.
  await waitFor(() => expect(screen.getByText('Game 50')).toBeTruthy())
  expect(screen.getByText('50 games in your recently played list')).toBeTruthy()
  expect(core.callsOf('apiVantor', 'recentlyPlayedHide').at(-1)).toEqual([{ gameId: '51', isHidden: true }])
})

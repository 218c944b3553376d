/*
 * Opens the whole program at a collection address, with prepared answers for its IPC calls, and
 * follows two journeys: opening a game from the timeline, and asking again after a user collection
 * failed to load. Both tests use the same three games and the same opener. The opener returns the
 * core, through which a test counts the calls made and adds other answers midway.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Collection, Game, UserCollection } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import type { IpcAnswers } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'

// The simulated page gives nothing a size, and a list without a height shows no rows.
beforeEach(() => void vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(800))

/**
 * Ids and years rise together, so an order by year can be read from the ids: g3, g2, g1 is newest
 * first.
 */
const games = [
  { id: 'g1', title: 'First Game', year: 1985, systemCode: 'NES' },
  { id: 'g2', title: 'Second Game', year: 1991, systemCode: 'SNES' },
  { id: 'g3', title: 'Third Game', year: 1998, systemCode: 'N64' },
].map((game) => ({ id: `entry ${game.id}`, gameId: game.id, game: game as Game }))

const curated = { id: 'c1', name: 'A Series', sourceType: 'CURATED', slug: 'a-series', collectionGames: games }

async function pageOpen(query: string, answers: IpcAnswers['apiVantor']) {
  const { core } = await programOpen({
    path: `/library/collections?${query}`,
    stored: { TOKEN: 'good' },
    answers: {
      apiVantor: {
        // These defaults come before the spread, so a test's own answer of the same name replaces
        // them.
        accountAchievementsEvaluate: () => null,
        gameGet: () => games[1]!.game,
        userGameGet: () => SERVICE_FAILURE_FALLBACK,
        ...answers,
      },
      apiBase: { eventCreate: () => null },
    },
  })
  return core
}

test('a game opened from the timeline hands over the order that is shown', async () => {
  const core = await pageOpen('id=c1', { collectionGet: () => curated as unknown as Collection })
  // The button is named after the order a click brings, so this label is found while the oldest
  // game still stands first.
  await userEvent.click(await screen.findByLabelText('Sort by year: newest first'))
  await userEvent.click(screen.getByLabelText('Second Game'))
  expect(useGameDetailsStore.getState().collectionNavContext).toEqual({
    type: 'collection',
    collectionId: 'c1',
    anchorGameId: 'g2',
    orderedGames: [
      { gameId: 'g3', systemCode: 'N64' },
      { gameId: 'g2', systemCode: 'SNES' },
      { gameId: 'g1', systemCode: 'NES' },
    ],
  })
  expect(core.callsOf('apiBase', 'eventCreate')).toMatchObject([[{ event: 'COLLECTION_VIEW', entityId: 'c1' }]])
})

test("the player's own collection opens in the view of its address, and can be asked for again", async () => {
  const core = await pageOpen('id=DISCOVERY&scope=user&tab=grid', {
    // The failed answer leaves the page without a collection, which brings up the notice with its
    // retry button.
    userCollectionGet: () => ({ statusCode: 500, message: 'Broken' }),
  })
  expect(await screen.findByText('Collection not found')).toBeTruthy()
  // A load that failed must not count as a view of the collection.
  expect(core.callsOf('apiBase', 'eventCreate')).toEqual([])
  const own = { id: 'own', name: 'Discovery', gameCount: 3, collectionGames: games } as unknown as UserCollection
  // The new answer has to be in place before the click, since the click sends the second request.
  core.answersAdd({ apiVantor: { userCollectionGet: () => own } })
  await userEvent.click(screen.getByText('Try again'))
  await waitFor(() => expect(screen.getByRole('tab', { selected: true }).textContent).toBe('Grid'))
  expect(screen.getByLabelText('Third Game')).toBeTruthy()
  // Both requests carry the id of the address, although the collection that arrives calls itself
  // 'own'.
  expect(core.callsOf('apiVantor', 'userCollectionGet')).toEqual([['DISCOVERY'], ['DISCOVERY']])
})

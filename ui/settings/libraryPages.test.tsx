import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { ListedFileState } from '../../common/channel/saves'
import type { UserGame } from '../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
import { GamepadProvider } from '../input/GamepadProvider'
import { AppToastHost } from '../kit/AppToasts'
import { ContextMenuProvider } from '../kit/ContextMenuProvider'
import { ModalProvider } from '../kit/ModalProvider'
import { ipcStandIn } from '../testing/ipcStandIn'
import { SaveStatesTab } from './cloudSaves/SaveStatesTab'
import { saveStateGroupsGet } from './cloudSaves/saveStateGroups'
import { assetCoverageRows, coveragePercent } from './library/assetCoverage'
import { CollectionsSettingsPage } from './library/CollectionsSettingsPage'
import { UserGamesPage } from './library/UserGamesPage'

/**
 * The toast host is rendered beside the page, so that messages can be found on the screen like any
 * other text.
 */
const pageRender = (page: ReactNode) =>
  render(
    <MemoryRouter>
      <GamepadProvider>
        <ContextMenuProvider>
          <ModalProvider>{page}</ModalProvider>
          <AppToastHost />
        </ContextMenuProvider>
      </GamepadProvider>
    </MemoryRouter>,
  )

/**
 * The id goes into title, file name and file id, so each state has a file of its own. With null as
 * gameId the state has a file but no game.
 */
const stateCreate = (id: string, gameId: string | null, createdAt: string) =>
  ({
    id,
    title: `State ${id}`,
    systemCode: 'GB',
    fileName: `${id}.gb`,
    computerName: 'Desk',
    userFileId: `file ${id}`,
    sourceType: 'AUTO',
    urlThumb: null,
    createdAt,
    userFile: gameId ? { game: { id: gameId, title: `Game ${gameId}` } } : {},
  }) as ListedFileState

test('states stand together by game, those without a game by file, the newest first', () => {
  const groups = saveStateGroupsGet([
    stateCreate('1', 'a', '2026-01-01T00:00:00Z'),
    stateCreate('2', null, '2026-01-02T00:00:00Z'),
    // Without a zone mark it is UTC, too.
    stateCreate('3', 'a', '2026-01-03 00:00:00'),
    stateCreate('4', null, '2026-01-04T00:00:00Z'),
  ])
  // Groups are ordered by their newest state. Game a has states of 1 and 3 January, so it stands
  // between the files of the 4th and the 2nd, and takes its file name from state 3.
  expect(groups.map(({ gameTitle, fileName, stateCount }) => [gameTitle, fileName, stateCount])).toEqual([
    ['No game', '4.gb', 1],
    ['Game a', '3.gb', 2],
    ['No game', '2.gb', 1],
  ])
})

test('a state that the service does not delete comes back, with a message', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Read at each delete call: while it is set the service refuses, and once it is null the same
  // page can delete.
  let refusal: object | null = { statusCode: 500, message: 'Out of order' }
  const states = [stateCreate('1', 'a', '2026-01-01T00:00:00Z'), stateCreate('2', 'a', '2026-01-02T00:00:00Z')]
  ipcStandIn({
    apiUserFileStates: {
      // A copy, so that the pop below does not reach into a list the page already holds.
      userFileStatesListGet: () => ({ data: [...states], total: states.length }),
      userFileStateDelete: () => {
        // Takes off the last state, which is State 2, the one this test deletes.
        if (!refusal) states.pop()
        return refusal ?? {}
      },
    },
  })
  pageRender(<SaveStatesTab />)
  fireEvent.click(await screen.findByText('Game a'))
  // The action menu has to be opened first, as its Delete button appears only then. The click runs
  // in act, so that the updates it sets off are done before the test goes on.
  const stateDelete = async () => {
    fireEvent.click(screen.getByRole('button', { name: 'Actions for State 2' }))
    await act(async () => fireEvent.click(await screen.findByRole('button', { name: 'Delete' })))
  }
  await stateDelete()
  await screen.findByText('Out of order')
  // After the refusal the card must have lost its mark for leaving, or it would look deleted while
  // the service still has it.
  expect(screen.getByText('State 2').closest('article')?.dataset.leaving).toBeUndefined()
  refusal = null
  await stateDelete()
  await waitFor(() => expect(screen.queryByText('State 2')).toBeNull())
  // Works as a check, since getByText throws when nothing is found: the other state must still be
  // there.
  screen.getByText('State 1')
})

test('collections that could not be loaded are no empty list, and come with the next try', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let answer: object = SERVICE_FAILURE_FALLBACK
  ipcStandIn({ apiVantor: { userCollectionsGet: () => answer as never } })
  pageRender(<CollectionsSettingsPage />)
  await screen.findByText('Your collections could not be loaded.')
  // A failure must not look like an empty list. The same text does appear below, once the service
  // answers with no collections.
  expect(screen.queryByText('No collections yet.')).toBeNull()
  answer = { data: [], total: 0 }
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('No collections yet.')
})

test('hiding games tells what the service did, and shows the list as it is now', async () => {
  const games = ['a', 'b'].map(
    (id) => ({ id, gameId: id, systemCode: 'GB', game: { title: `Game ${id}` }, isSupported: true }) as UserGame,
  )
  const core = ipcStandIn({
    apiVantor: {
      userGamesGet: () => ({ data: games, total: games.length }),
      userGamesHide: ({ gameIds }) => {
        for (const game of games) if (gameIds.includes(game.gameId)) game.isSupported = !game.isSupported
        // By now the flags are switched. For 'b' the work is done but the answer is a failure,
        // which is the case the page has to report as unknown.
        return gameIds.includes('b') ? SERVICE_FAILURE_FALLBACK : { updated: gameIds.length }
      },
    },
  })
  pageRender(<UserGamesPage />)
  await screen.findByText('2 games in your supported library')
  fireEvent.click(screen.getAllByRole('button', { name: 'Select' })[0]!)
  fireEvent.click(screen.getByRole('button', { name: 'Hide / Unhide' }))
  await screen.findByTitle('Hidden')
  screen.getByText('Toggled hide for 1 game(s)')
  expect(core.callsOf('apiVantor', 'userGamesHide')).toEqual([[{ gameIds: ['a'] }]])

  // The answer is lost after the work was done.
  fireEvent.click(screen.getAllByRole('button', { name: 'Select' })[1]!)
  fireEvent.click(screen.getByRole('button', { name: 'Hide / Unhide' }))
  // Two hidden rows also prove that only 'b' was sent the second time: had 'a' gone along, it
  // would have been switched back. The exact title does not match "Not hidden".
  await vi.waitFor(() => expect(screen.getAllByTitle('Hidden')).toHaveLength(2))
  screen.getByText('No answer came. Check in the list which games are hidden now.')
})

// 3 of 8 keeps its decimal. 399 of 499 is 79.96 and rounds to 80. 12 of 10 is not capped at 100,
// and a total of 0 gives null instead of a division by zero.
test.each([
  [3, 8, 37.5],
  [399, 499, 80],
  [12, 10, 120],
  [0, 0, null],
])('%i of %i games are %s percent', (value, total, percent) => {
  expect(coveragePercent({ value, total })).toBe(percent)
})

test('coverage is found under untidy system codes and both spellings', () => {
  // ' snes ' is found after trimming and upper-casing, and the text '3' under with_fcp is read as
  // a number. The empty album list leaves 0 of 0.
  const [row] = assetCoverageRows(['SNES'], {
    gameCountStats: [{ itemKey: ' snes ', data: { totalGames: 8 } }],
    frontCoverStats: [{ itemKey: 'SNES', data: { with_fcp: '3', total_games: 8 } }],
    embeddingStats: [],
    videoTrailerStats: [],
    albumStats: [],
  })
  expect(row).toMatchObject({ games: 8, covers: { value: 3, total: 8 }, albums: { value: 0, total: 0 } })
})

import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { GameMatch, GameMatches } from '../../../common/channel'
import type { UserFile } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { GamepadProvider } from '../../input/GamepadProvider'
import { type ModalData, ModalProvider, useModal } from '../../kit/ModalProvider'
import { answerLater } from '../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { GameMatchHost } from './GameMatchHost'
import { fileSearchQuery, isGenericPcQuery } from './matchCandidates'

/**
 * The title is also the id, so the calls expected below can name a candidate by what is on its
 * button.
 */
const candidate = (title: string, score = 80, targetData: Partial<GameMatch['targetData']> = {}) =>
  ({ targetId: title, targetTitle: title, score, targetData }) as GameMatch
const found = (...matches: GameMatch[]) => ({ results: [{ matches }] }) as GameMatches
/**
 * The id gives the file name and so the search text: 'star' lies at /games/star.nes and is
 * searched as "star".
 */
const file = (id: string, fields: Partial<UserFile> = {}) =>
  ({ id, systemCode: 'NES', title: null, path: `/games/${id}.nes`, gameId: null, ...fields }) as UserFile

/**
 * Opening goes through a hook that needs the provider, hence a component inside it.
 */
function Opener(data: ModalData['gameMatch']) {
  const { modalOpen } = useModal()
  return (
    <button type="button" onClick={() => modalOpen('gameMatch', data)}>
      Open
    </button>
  )
}

/**
 * The answers passed in are spread last and so replace the defaults. The dialog stays shut until
 * the test calls open.
 */
function dialogOpen(files: UserFile[], answers: IpcAnswers['apiVantor'] = {}) {
  const onComplete = vi.fn()
  const core = ipcStandIn({
    apiVantor: {
      // The titles repeat the query, so finding "star deluxe" proves what was searched.
      matchesFindGamesByQuery: (_, query) => found(candidate(`${query} deluxe`), candidate(`${query} II`)),
      userFileUpdate: (id, changes) => ({ ...file(id), ...changes, gameId: changes.gameId ?? null }),
      userGameEnsure: () => ({}),
      ...answers,
    },
  })
  render(
    <GamepadProvider>
      <ModalProvider>
        <Opener files={files} onComplete={onComplete} />
        <GameMatchHost />
      </ModalProvider>
    </GamepadProvider>,
  )
  return { core, onComplete, open: () => userEvent.click(screen.getByText('Open')) }
}

/**
 * Waits for the button to appear, so a press may follow a step that is still being answered.
 */
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

test('each file is searched by its name, and its opener learns what was matched and unmatched', async () => {
  const { core, onComplete, open } = dialogOpen([file('star'), file('moon', { gameId: 'old' })])
  await open()
  await press(/star deluxe/)
  // The second file came with a game, yet does not count: the figure covers what was matched in
  // this dialog.
  expect(await screen.findByText('1/2 matched')).toBeTruthy()
  expect(core.callsOf('apiVantor', 'userGameEnsure')).toEqual([['star deluxe', 'NES']])

  await press(/moon\.nes/)
  await press('Unmatch')
  await press('Confirm')
  await screen.findByText('Unmatched from catalog. Search below to match it again.')
  // The last call is the one of interest, as matching the first file has made one before it.
  expect(core.callsOf('apiVantor', 'userFileUpdate').at(-1)).toEqual([
    'moon',
    { gameId: null, matchMode: 'DEFAULT', matchSource: null, matchPercent: 0 },
  ])
  await press('Close')
  await waitFor(() => expect(onComplete).toHaveBeenCalledWith(1, 1))
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('only the latest search fills the list, and a failed one is told', async () => {
  // Stays unanswered while a second search overtakes it.
  const early = answerLater<GameMatches>()
  const { core, open } = dialogOpen([file('star')], { matchesFindGamesByQuery: early.answer })
  await open()
  core.answersAdd({ apiVantor: { matchesFindGamesByQuery: () => found(candidate('Comet')) } })
  await userEvent.type(screen.getByRole('textbox'), 's{Enter}')
  await screen.findByText('Comet')
  // The outdated answer has to be fully handled before its absence is checked, or the check would
  // pass just because nothing had rendered yet.
  await act(async () => early.resolve(found(candidate('Star'))))
  expect(screen.queryByText('Star')).toBeNull()

  core.answersAdd({ apiVantor: { matchesFindGamesByQuery: () => Promise.reject(new Error('Out of order')) } })
  await press('Search')
  expect((await screen.findByRole('alert')).textContent).toBe('Failed to search for matches')
})

test('a refused match changes nothing, and the dialog goes on', async () => {
  const { core, onComplete, open } = dialogOpen([file('star')], {
    // A refusal arrives as an ordinary answer with a status code, not as a rejected promise.
    userFileUpdate: () => ({ statusCode: 403, message: 'No' }),
  })
  await open()
  await press(/star deluxe/)
  await screen.findByText('Failed to save match')
  // This time the update is answered with a file, but one without a game, which has a message of
  // its own.
  core.answersAdd({ apiVantor: { userFileUpdate: () => file('star') } })
  await press(/star deluxe/)
  await screen.findByText('Match saved but game id was not returned')
  // Neither failed attempt may add a game to the library.
  expect(core.callsOf('apiVantor', 'userGameEnsure')).toEqual([])

  const late = answerLater<UserFile>()
  core.answersAdd({ apiVantor: { userFileUpdate: late.answer } })
  await press(/star deluxe/)
  await press('Close')
  // The save is still running, so the opener must not yet be told any counts; they follow once it
  // is answered.
  expect(onComplete).not.toHaveBeenCalled()
  await act(async () => late.resolve(file('star', { gameId: 'game' })))
  await waitFor(() => expect(onComplete).toHaveBeenCalledWith(1, 0))
})

test('a match whose answer was lost counts when the file has it', async () => {
  const { core, open } = dialogOpen([file('star')], {
    // This answer leaves open whether the change was stored, so the file is read again. Without a
    // game there it is a failure, with one it is a match.
    userFileUpdate: () => SERVICE_FAILURE_FALLBACK,
    userFileGet: () => file('star'),
  })
  await open()
  await press(/star deluxe/)
  await screen.findByText('Failed to save match')
  core.answersAdd({ apiVantor: { userFileGet: () => file('star', { gameId: 'game' }) } })
  await press(/star deluxe/)
  expect(await screen.findByText('1/1 matched')).toBeTruthy()
})

// In the first case even "Star!" at 100 is hidden, being from another catalogue. In the second the
// exact title is itself from elsewhere, so both candidates stay.
test.each([
  {
    why: 'an exact title of our own hides all others',
    matches: [candidate('Star', 100), candidate('Star!', 100, { matchCatalog: 'igdb' }), candidate('Stars', 90)],
    shown: 1,
    sent: { gameId: 'Star' },
  },
  {
    why: 'a record of another catalogue is named by its source',
    matches: [candidate('Star', 100, { matchCatalog: 'igdb', catalogRecordId: '7' }), candidate('Stars', 90)],
    shown: 2,
    sent: { catalogMatchSource: 'IGDB', catalogMatchRecordId: '7' },
  },
])('$why', async ({ matches, shown, sent }) => {
  const { core, open } = dialogOpen([file('star')], { matchesFindGamesByQuery: () => found(...matches) })
  await open()
  // Each candidate shows one percentage, so counting these texts counts the candidates.
  expect(await screen.findAllByText(/%$/)).toHaveLength(shown)
  // The lookahead keeps "Stars" from being pressed instead.
  await press(/^Star(?!s).*100%/)
  await waitFor(() =>
    expect(core.callsOf('apiVantor', 'userFileUpdate')).toEqual([
      ['star', { ...sent, matchMode: 'COMPLETE', matchSource: 'MANUAL_USER', matchPercent: 100 }],
    ]),
  )
})

test('what a file is searched with, and which names tell nothing', () => {
  const queries = [
    { title: ' Star ', path: '/x.nes' },
    { title: ' ', path: 'C:\\Games\\Star\\setup.exe ' },
    { title: null, path: '/games/.hidden' },
    { title: null, path: '' },
  ]
  // A title is trimmed and comes first; a blank one gives way to the file name, after either kind
  // of slash and without its extension. The leading dot of ".hidden" starts no extension.
  expect(queries.map(fileSearchQuery)).toEqual(['Star', 'setup', '.hidden', ''])
  const generic = (query: string) => isGenericPcQuery('PC', query)
  // Case and a number at the end do not make "Setup 2" telling, whereas "launcher_x" passes for a
  // title.
  expect(['Setup 2', 'launcher_x', 'DOOM', 'win64', 'Celeste'].map(generic)).toEqual([true, false, true, true, false])
  expect(isGenericPcQuery('NES', 'game')).toBe(false)
})

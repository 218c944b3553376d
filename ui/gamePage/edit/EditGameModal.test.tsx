import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { GameMatches } from '../../../common/channel'
import type { Game, GameAsset, UserFile, UserGame } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { GamepadProvider } from '../../input/GamepadProvider'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { answerLater } from '../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { EditGameModal } from './EditGameModal'

/**
 * The casts let these records carry just the fields the tests need.
 */
const cover = { id: 'cover', type: 'FRONT_COVER', url: 'https://media/cover.png', gameTitle: 'Castle' } as GameAsset
const game = { id: 'game', title: 'Castle', titleSort: 'castle', systemCode: 'NES', assets: [cover] } as Game
const file = { id: 'file', gameId: 'game', title: 'Castle', path: '/castle.nes', systemCode: 'NES' } as UserFile

/** A service that keeps what it is sent. */
function dialogOpen(answers: IpcAnswers['apiVantor'] = {}, initialTabId?: string) {
  // Reassigned by the two update answers below, so a later userGameGet returns what was saved
  // before.
  let userGame = {
    id: 'mine',
    gameId: 'game',
    title: null,
    titleSort: null,
    game,
    userFiles: [file],
  } as unknown as UserGame
  const handlers = { onClose: vi.fn(), onUserGameUpdated: vi.fn(), onCatalogOwnershipLost: vi.fn() }
  const core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      // These are the defaults. The answers given by a test are spread after them and win for the
      // same name, as in the last test, where userGameGet fails from the start.
      gameGet: () => game,
      userGameGet: () => userGame,
      gameResearchDescriptionGet: () => ({ research: null }),
      gamesCatalogGet: () => [game],
      steamGridDbSearch: () => [],
      userEmulatorsGet: () => ({ installCatalog: {} }) as never,
      matchesFindGamesByQuery: () =>
        ({
          results: [{ matches: [{ targetId: 'other', targetTitle: 'Palace', score: 90, targetData: {} }] }],
        }) as unknown as GameMatches,
      userGameEnsure: () => ({}),
      // The changes are laid over the original file, not over the last stored one. Fields sent
      // earlier but absent from a later call would return to their first values.
      userFileUpdate: (_, changes) => {
        userGame = { ...userGame, userFiles: [{ ...file, ...changes }] }
        return userGame.userFiles[0]!
      },
      userGamePreferencesPatch: (_, changes) => {
        userGame = { ...userGame, ...changes }
        return userGame
      },
      ...answers,
    },
  })
  const dialog = (isOpen: boolean) => (
    <GamepadProvider>
      <AppToastHost />
      <EditGameModal isOpen={isOpen} gameId="game" initialTabId={initialTabId} {...handlers} />
    </GamepadProvider>
  )
  const { rerender } = render(dialog(true))
  return { core, ...handlers, close: () => rerender(dialog(false)) }
}

/**
 * Both helpers wait for the element, which the lazily loaded dialog needs. They also fail when
 * several elements match, so names that occur twice are looked up with getAllByRole instead.
 */
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))
const field = async (name: string) => screen.findByLabelText<HTMLInputElement>(name)

beforeEach(() => {
  ipcStandIn({ apiLocalStorage: { set: () => undefined } })
  accountStoresClear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

test('a typed title outlives a new cover and a refusal, and is saved in the end', async () => {
  const { core, onUserGameUpdated } = dialogOpen()
  await press('Game files')
  await userEvent.type(await field('Display title'), ' II')
  await press('Front Cover')
  await press(/Use this/)
  await screen.findByText('Front cover preference saved')
  await waitFor(() =>
    expect(onUserGameUpdated).toHaveBeenCalledWith(expect.objectContaining({ urlFrontCoverPortrait: cover.url })),
  )
  expect(await screen.findByText('Unsaved changes')).toBeTruthy()

  // Calls are compared with the count before Save rather than with zero, because picking the cover
  // may have sent some already.
  const patch = () => core.callsOf('apiVantor', 'userGamePreferencesPatch').length
  core.answersAdd({ apiVantor: { userFileUpdate: () => ({ statusCode: 403, message: 'This file is locked.' }) } })
  const patchesBefore = patch()
  await press('Save')
  await screen.findByText('This file is locked.')
  // An unchanged count shows that no preferences were sent after the file was refused.
  expect(patch()).toBe(patchesBefore)
  await press('Game files')
  // The tab is opened again after the refusal, and the typed text has to be there still.
  expect((await field('Display title')).value).toBe('Castle II')

  core.answersAdd({ apiVantor: { userFileUpdate: (_, changes) => ({ ...file, ...changes }) } })
  // Enter in a field saves, too.
  await userEvent.type(await field('Display title'), '{Enter}')
  await screen.findByText('Game settings saved')
  // The refused call is on record too, so the last one is taken. It carries the full set of
  // editable fields, with null for those left empty and UNKNOWN for the region.
  expect(core.callsOf('apiVantor', 'userFileUpdate').at(-1)).toEqual([
    'file',
    {
      id: 'file',
      title: 'Castle II',
      version: null,
      emulatorCommands: null,
      region: 'UNKNOWN',
      overrideUserEmulatorId: null,
      overrideUserEmulatorCoreId: null,
    },
  ])
})

test('without a display title nothing is sent, and what is typed while saving stays unsaved', async () => {
  const { core } = dialogOpen()
  await userEvent.type(await field('Title'), ' X')
  await press('Game files')
  await userEvent.clear(await field('Display title'))
  expect(await screen.findByText('Every game file needs a display title.')).toBeTruthy()
  // Enter submits the form without the Save button, which is disabled at this point. The empty
  // list below therefore proves that saving itself refuses a missing title.
  await userEvent.type(await field('Display title'), '{Enter}')
  expect(core.callsOf('apiVantor', 'userFileUpdate')).toEqual([])

  // Holds the preferences call open until the test resolves it, which gives time to type and press
  // Escape in the middle of a save.
  const late = answerLater<UserGame>()
  core.answersAdd({ apiVantor: { userGamePreferencesPatch: late.answer } })
  await userEvent.type(await field('Display title'), 'A')
  await press('Save')
  await userEvent.type(await field('Display title'), 'B')
  // Changes that are being saved can no longer be discarded.
  await userEvent.keyboard('{Escape}')
  expect(screen.queryByText('Discard your changes?')).toBeNull()
  await act(async () => late.resolve({ id: 'mine', gameId: 'game' } as UserGame))
  await screen.findByText('Game settings saved')
  // The save was started with 'A' and 'B' came during it. The field must keep 'AB' and the dialog
  // must still count as changed, so the end of a save may not reset the form to what was sent.
  expect((await field('Display title')).value).toBe('AB')
  expect(screen.getByText('Unsaved changes')).toBeTruthy()
})

test('the dialog asks before it closes over unsaved changes', async () => {
  const { onClose } = dialogOpen()
  await userEvent.type(await field('Title'), ' X')
  await userEvent.keyboard('{Escape}')
  await screen.findByText('Discard your changes?')
  // The footer of the edit dialog has a Cancel button as well. The one of the question is rendered
  // after it and so comes last.
  await userEvent.click(screen.getAllByRole('button', { name: 'Cancel' }).at(-1)!)
  expect(onClose).not.toHaveBeenCalled()
  expect((await field('Title')).value).toBe('Castle X')

  // The title is still changed after the question was cancelled, so closing has to ask a second
  // time before Discard calls onClose.
  await userEvent.click(screen.getAllByRole('button', { name: 'Close' })[0]!)
  await press('Discard')
  expect(onClose).toHaveBeenCalledOnce()
})

test('only the service’s word that the game is gone takes it from the library', async () => {
  const { core, onClose, onCatalogOwnershipLost } = dialogOpen()
  await press('Catalog match')
  // Swapped in only after the dialog has loaded, so the failure meets the refresh that follows the
  // match and not the first load.
  core.answersAdd({ apiVantor: { userGameGet: () => SERVICE_FAILURE_FALLBACK } })
  await press(/^Palace/)
  await screen.findByText('Game rematched to a different catalog entry')
  await screen.findByText('The online service does not answer.')
  expect(onCatalogOwnershipLost).not.toHaveBeenCalled()

  // Now the refresh gets a 404, the one answer here that means the game is gone. The handler must
  // receive the id of the catalogue game, 'game', and not that of the library record, 'mine'.
  core.answersAdd({ apiVantor: { userGameGet: () => ({ statusCode: 404, message: 'Not found' }) } })
  // A name given as a string must match in full, so this does not find "Unmatch all files".
  await press('Unmatch')
  await press('Confirm')
  await waitFor(() => expect(onCatalogOwnershipLost).toHaveBeenCalledWith('game'))
  expect(onClose).toHaveBeenCalled()
})

test.each([
  {
    why: 'a game outside the library',
    answer: { statusCode: 404, message: 'Not found' },
    text: 'Game not in your library',
  },
  { why: 'a service that fails', answer: SERVICE_FAILURE_FALLBACK, text: 'Could not load game.' },
])('$why reads "$text"', async ({ answer, text }) => {
  // Both cases ask for the catalogue tab, which neither can show: one has no files, the other no
  // records. Neither has a Save button, as both footers offer only Close.
  dialogOpen({ userGameGet: () => answer }, 'catalog')
  expect(await screen.findByText(text)).toBeTruthy()
  expect(screen.queryByRole('button', { name: 'Save' })).toBeNull()
})

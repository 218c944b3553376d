import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef, useState } from 'react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserCollection } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { accountStoresClear } from '../../state/account/accountStores'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { CollectionPickerPopover } from './CollectionPickerPopover'

/**
 * Fills only some of the fields, hence the cast. Counts start at zero, so a 1 in a row shows that
 * the game was added.
 */
const collectionCreate = (id: string, kind: string, title: string): UserCollection =>
  ({ id, kind, title, name: title, numItems: 0, gameCount: 0, collectionGames: [] }) as unknown as UserCollection

const onCardPress = vi.fn()

/** As a game's card has it: everything that is pressed in the card opens the game. */
function Card() {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a card.
    <div onClick={onCardPress} onKeyDown={({ key }) => (key === 'Enter' || key === ' ') && onCardPress()}>
      <button
        ref={anchorRef}
        type="button"
        onClick={(event) => {
          // Opening the picker would otherwise count as a press on the card and fail the check on
          // onCardPress.
          event.stopPropagation()
          setIsOpen(!isOpen)
        }}
      >
        Add to collection
      </button>
      <CollectionPickerPopover gameId="7" isOpen={isOpen} onClose={() => setIsOpen(false)} anchorRef={anchorRef} />
    </div>
  )
}

beforeEach(() => {
  accountStoresClear()
  // The spy is shared by the tests, so calls from an earlier one would still be counted.
  onCardPress.mockClear()
})

async function pickerOpen(collections: UserCollection[]) {
  const core = ipcStandIn({
    apiVantor: {
      userCollectionsGet: () => ({ data: collections, total: collections.length }),
      userCollectionCreate: ({ title }) => collectionCreate('new', 'CUSTOM', title),
      userCollectionUpdate: (id, { title }) => collectionCreate(id, 'CUSTOM', title),
      userCollectionDelete: () => null,
      collectionGameAdd: () => ({ numItems: 1 }),
      // The answer holds no count, so the 1 that Favorites shows later is worked out by the
      // program.
      gameFavoriteAdd: () => ({ isFavorite: true }),
    },
  })
  render(
    <MemoryRouter>
      <GamepadProvider>
        <Card />
      </GamepadProvider>
    </MemoryRouter>,
  )
  await userEvent.click(screen.getByText('Add to collection'))
  // The rows depend on the loaded collections, so the picker counts as open only once there is at
  // least one.
  await waitFor(() => expect(screen.queryAllByRole('checkbox')).not.toHaveLength(0))
  return core
}

/**
 * Text and count run together in textContent: 'Favorites0' is the title Favorites with no games.
 */
const rows = () => screen.getAllByRole('checkbox').map((row) => [row.textContent, row.getAttribute('aria-checked')])

test('a collection made in the picker holds the game, by keyboard alone and without opening the game', async () => {
  const core = await pickerOpen([
    collectionCreate('f', 'FAVORITES', 'Favorites'),
    collectionCreate('d', 'DISCOVERY', 'Discovery'),
  ])
  // The DISCOVERY collection was loaded as well, yet it has no row.
  expect(rows()).toEqual([['Favorites0', 'false']])
  screen.getByText('New collection').focus()
  await userEvent.keyboard('{Enter}')
  // No click is needed, as the name field takes the focus when it appears. The spaces around the
  // name are typed on purpose: the call checked below carries 'My games' without them.
  await userEvent.keyboard(' My games {Enter}')
  await waitFor(() => expect(screen.queryByPlaceholderText('Collection name')).toBeNull())
  expect(core.callsOf('apiVantor', 'userCollectionCreate')).toEqual([[{ title: 'My games' }]])
  // The title is an element inside the row, and only the button around it can take the focus.
  screen.getByText('Favorites').closest('button')!.focus()
  await userEvent.keyboard(' ')
  await waitFor(() =>
    expect(rows()).toEqual([
      ['Favorites1', 'true'],
      ['My games1', 'true'],
    ]),
  )
  await userEvent.keyboard('{Escape}')
  expect(screen.queryByRole('dialog')).toBeNull()
  // React passes events up its component tree, even out of a portal, so each Enter and space typed
  // in the picker would reach the card unless stopped on the way.
  expect(onCardPress).not.toHaveBeenCalled()
})

test('a collection is renamed and deleted in its row', async () => {
  const core = await pickerOpen([collectionCreate('a', 'CUSTOM', 'Retro')])
  await userEvent.click(screen.getByTitle('Rename or delete'))
  const input = screen.getByLabelText<HTMLInputElement>('Name')
  expect(input.value).toBe('Retro')
  await userEvent.clear(input)
  // An empty name sends no update, and the field stays, since the next keys are typed straight
  // into it.
  await userEvent.keyboard('{Enter}')
  expect(core.callsOf('apiVantor', 'userCollectionUpdate')).toEqual([])
  await userEvent.keyboard('Newer{Enter}')
  await waitFor(() => expect(rows()).toEqual([['Newer0', 'false']]))

  await userEvent.click(screen.getByTitle('Rename or delete'))
  // Ends the renaming only: the popover is still there, and the row offers its button again.
  await userEvent.keyboard('{Escape}')
  await userEvent.click(screen.getByTitle('Rename or delete'))
  await userEvent.click(screen.getByTitle('Delete collection'))
  // The name may sit in an element of its own, so the whole sentence is compared through
  // textContent.
  expect(screen.getByText(/It holds no games/).textContent).toBe('Delete Newer? It holds no games.')
  await userEvent.click(screen.getByText('Delete', { selector: 'button' }))
  await waitFor(() => expect(screen.queryByText('Newer')).toBeNull())
  // Deleting the last row leaves the picker itself open.
  expect(screen.getByRole('dialog')).toBeTruthy()
})

import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DialogFrame } from './dialog/DialogFrame'
import { Modal } from './Modal'
import { ModalProvider, useModal } from './ModalProvider'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const backdropGet = () => screen.getByRole('dialog').parentElement!
const layerGet = () => backdropGet().parentElement!

test('only a click on the backdrop leaves, after the dialog has faded', () => {
  const closeModal = vi.fn()
  render(
    <Modal isOpen closeModal={closeModal}>
      <input aria-label="name" />
    </Modal>,
  )
  fireEvent.click(screen.getByLabelText('name'))
  // A text selected in the dialog, with the button let go outside.
  fireEvent.mouseDown(screen.getByLabelText('name'))
  fireEvent.click(backdropGet())
  act(() => vi.advanceTimersByTime(300))
  expect(closeModal).not.toHaveBeenCalled()

  fireEvent.mouseDown(backdropGet())
  fireEvent.click(backdropGet())
  act(() => vi.advanceTimersByTime(299))
  expect(closeModal).not.toHaveBeenCalled()
  act(() => vi.advanceTimersByTime(1))
  expect(closeModal).toHaveBeenCalledTimes(1)
  // The owner kept it open: it is on the screen again.
  expect(layerGet().dataset.leaving).toBeUndefined()
})

test('a dialog is named by its title', () => {
  render(
    <DialogFrame isOpen onClose={() => undefined} title="Delete the game?">
      Its saves stay.
    </DialogFrame>,
  )
  expect(screen.getByRole('dialog', { name: 'Delete the game?' })).toBeTruthy()
})

test('the focus goes into the dialog, and back where it was', () => {
  const dialog = (isOpen: boolean) => (
    <>
      <button type="button">Open</button>
      <Modal isOpen={isOpen} closeModal={() => undefined}>
        Hello
      </Modal>
    </>
  )
  const { rerender } = render(dialog(false))
  screen.getByText('Open').focus()
  rerender(dialog(true))
  expect(document.activeElement).toBe(screen.getByRole('dialog'))
  rerender(dialog(false))
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.activeElement).toBe(screen.getByText('Open'))
})

let modal: ReturnType<typeof useModal> | undefined

function Host() {
  modal = useModal()
  return <p>{modal.isModalOpen('gameEdit') ? `Edits ${modal.modalDataGet('gameEdit')?.gameId}` : 'Closed'}</p>
}

test('one screen opens a dialog with its data, another draws it', () => {
  render(
    <ModalProvider>
      <Host />
    </ModalProvider>,
  )
  expect(screen.getByText('Closed')).toBeTruthy()
  act(() => {
    modal?.modalOpen('gameEdit', { gameId: 'one' })
    modal?.modalOpen('gameEdit', { gameId: 'two' })
    modal?.modalOpen('gameCheats', { gameId: 'one' })
    modal?.modalClose('gameCheats')
  })
  expect(screen.getByText('Edits two')).toBeTruthy()
  act(() => modal?.modalClose('gameEdit'))
  expect(modal?.modalDataGet('gameEdit')).toBeUndefined()
})

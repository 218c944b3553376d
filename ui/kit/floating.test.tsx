/*
 * Renders the real provider and tooltip, drives them with simulated clicks and hovers, and checks
 * which texts are on the page after each step. The steps of a test build on each other, so their
 * order matters.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef } from 'react'
import { expect, test } from 'vitest'
import { ContextMenuProvider, useContextMenu } from './ContextMenuProvider'
import { Tooltip } from './Tooltip'

function MenuButton({ name }: { name: string }) {
  const ref = useRef<HTMLButtonElement>(null)
  const menu = useContextMenu()
  return (
    <button ref={ref} type="button" onClick={() => menu?.contextMenuOpen(ref, <p>{`Menu of ${name}`}</p>)}>
      {name}
    </button>
  )
}

test('one menu at a time, open until a press elsewhere', async () => {
  render(
    <ContextMenuProvider>
      <MenuButton name="A" />
      <MenuButton name="B" />
    </ContextMenuProvider>,
  )
  await userEvent.click(screen.getByText('A'))
  // Neither a press inside the menu nor a second press on its own button may leave it closed.
  await userEvent.click(screen.getByText('Menu of A'))
  await userEvent.click(screen.getByText('A'))
  expect(screen.getByText('Menu of A')).toBeTruthy()

  await userEvent.click(screen.getByText('B'))
  // The new menu may show up a little after the click, so this waits for it before checking that
  // the first one is gone.
  await waitFor(() => expect(screen.getByText('Menu of B')).toBeTruthy())
  expect(screen.queryByText('Menu of A')).toBeNull()

  await userEvent.click(document.body)
  expect(screen.queryByText('Menu of B')).toBeNull()
})

test.each([{ inline: false }, { inline: true }])(
  'a tooltip goes with a press and comes with the pointer: %o',
  async (form) => {
    render(
      <Tooltip label="Favourite" {...form} inlineScale={1.25}>
        <button type="button">Heart</button>
      </Tooltip>,
    )
    const heart = screen.getByText('Heart')
    await userEvent.hover(heart)
    expect(screen.getByRole('tooltip').textContent).toBe('Favourite')
    await userEvent.click(heart)
    expect(screen.queryByRole('tooltip')).toBeNull()
    // The pointer still rests on the button after the click, so it has to leave before it can
    // enter anew.
    await userEvent.unhover(heart)
    await userEvent.hover(heart)
    expect(screen.getByRole('tooltip')).toBeTruthy()
  },
)

/*
 * Checks what the kit's buttons show and do while they load. One table of elements runs through a
 * single test, and each row says whether the label should stay visible. The other test takes a
 * small form from idle to loading by a rerender and counts the submissions.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { ActionButton } from './ActionButton'
import { Button } from './Button'
import { DangerButton } from './DangerButton'
import { SecondaryButton } from './SecondaryButton'

test.each([
  { name: 'Button', element: <Button loading>Save</Button>, isLabelShown: false },
  {
    name: 'Button with progress',
    element: (
      <Button loading loadingMode="progress">
        Save
      </Button>
    ),
    isLabelShown: true,
  },
  { name: 'SecondaryButton', element: <SecondaryButton loading>Save</SecondaryButton>, isLabelShown: false },
  { name: 'DangerButton', element: <DangerButton loading>Save</DangerButton>, isLabelShown: false },
  { name: 'ActionButton', element: <ActionButton loading>Save</ActionButton>, isLabelShown: true },
])('while loading, $name shows its label: $isLabelShown', ({ element, isLabelShown }) => {
  render(element)
  const label = screen.getByText('Save')
  // A label counts as hidden when it, or an element around it, has the class `sr-only`. The button
  // must still be found by that name.
  expect(label.closest('.sr-only') === null).toBe(isLabelShown)
  expect(screen.getByRole('button', { name: 'Save' })).toBeTruthy()
})

test('a form is submitted once while it loads, and the Tab key passes the button by', async () => {
  const onSubmit = vi.fn((event: React.FormEvent) => event.preventDefault())
  const form = (loading: boolean) => (
    <form onSubmit={onSubmit}>
      <input aria-label="first" />
      <Button type="submit" loading={loading} loadingMode="progress">
        Send
      </Button>
      <input aria-label="second" />
    </form>
  )
  const { rerender } = render(form(false))
  await userEvent.click(screen.getByText('Send'))
  // The form does not start loading by itself, so the test sets it here. The click that follows
  // must leave the count at 1.
  rerender(form(true))
  await userEvent.click(screen.getByText('Send'))
  expect(onSubmit).toHaveBeenCalledTimes(1)

  await userEvent.click(screen.getByLabelText('first'))
  await userEvent.tab()
  expect(document.activeElement).toBe(screen.getByLabelText('second'))
})

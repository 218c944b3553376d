import { act, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { FieldValues, UseFormReturn } from 'react-hook-form'
import { expect, test, vi } from 'vitest'
import { useGamepad } from '../../input/GamepadProvider'
import type { InputBus } from '../../input/InputBus'
import { FormStandIn } from '../../testing/FormStandIn'
import { TableQueryStandIn } from '../../testing/TableQueryStandIn'
import { Modal } from '../Modal'
import { FormCheckbox } from './FormCheckbox'
import { FormSelect } from './FormSelect'
import { SettingSwitch } from './SettingSwitch'
import { selectListPlace } from './selectListPlace'
import { TableMultiSelect } from './TableMultiSelect'
import { TableSelect } from './TableSelect'

/**
 * The order matters: tests pick entries by index, and the Home key has to land on the first one.
 * Its null is a real choice, which must arrive in the query and the form as null.
 */
const options = [
  { value: null, label: 'Automatic' },
  { value: 'a', label: 'Arcade' },
  { value: 'b', label: 'Handheld' },
  { value: 'c', label: 'Console' },
  { value: 'd', label: 'Computer' },
]

type FormRef = { current?: UseFormReturn<FieldValues> }

test('a checkbox follows its default unnoticed, and a click is a change', async () => {
  const formRef: FormRef = {}
  const onChange = vi.fn()
  const form = (isHidden: boolean) => (
    <FormStandIn formRef={formRef}>
      <FormCheckbox
        name="hidden"
        label="Hidden"
        variant="accent"
        required
        defaultChecked={isHidden}
        onChange={onChange}
      />
    </FormStandIn>
  )
  const { rerender } = render(form(false))
  const box = screen.getByLabelText('Hidden')
  // The box is still unchecked, and for a required checkbox false counts as missing.
  await userEvent.click(screen.getByText('Submit'))
  expect(screen.getByText('This field is required')).toBeTruthy()

  rerender(form(true))
  expect(box.getAttribute('aria-pressed')).toBe('true')
  expect(formRef.current?.getValues('hidden')).toBe(true)
  expect(formRef.current?.formState.dirtyFields).toEqual({})
  expect(onChange).not.toHaveBeenCalled()

  // The change is measured against the default that came last. Were the form still comparing with
  // the first default, false, then this false would equal it and nothing would be dirty.
  box.focus()
  await userEvent.keyboard(' ')
  expect(onChange.mock.calls).toEqual([[false]])
  expect(formRef.current?.getValues('hidden')).toBe(false)
  expect(formRef.current?.formState.dirtyFields).toEqual({ hidden: true })
})

test('a switch follows its setting without reporting it', async () => {
  const onUpdate = vi.fn()
  const { rerender } = render(<SettingSwitch defaultChecked={false} onUpdate={onUpdate} />)
  rerender(<SettingSwitch defaultChecked onUpdate={onUpdate} />)
  const control = screen.getByRole('switch', { name: 'Use setting' })
  expect(control.getAttribute('aria-checked')).toBe('true')
  expect(onUpdate).not.toHaveBeenCalled()
  await userEvent.click(control)
  expect(onUpdate.mock.calls).toEqual([[false]])
})

test('a filter starts on what the query holds, finds options by their text and writes the choice into the query', async () => {
  const onQuery = vi.fn()
  const formRef: FormRef = {}
  render(
    <TableQueryStandIn initial={{ system: 'b' }} onQuery={onQuery}>
      <FormStandIn formRef={formRef}>
        <TableSelect name="system" label="System" options={options} isAbleSearch />
      </FormStandIn>
    </TableQueryStandIn>,
  )
  const control = screen.getByRole('combobox', { name: 'System' })
  expect(within(control).getByText('Handheld')).toBeTruthy()

  await userEvent.click(control)
  // The mixed case shows that the search ignores case. "con" is in Console but not in Computer.
  // The next typing adds to this text, so the search then holds "COnx" and matches nothing.
  await userEvent.type(screen.getByPlaceholderText('Search...'), 'COn')
  expect(screen.getAllByRole('option').map((row) => row.textContent)).toEqual(['Console'])
  await userEvent.type(screen.getByPlaceholderText('Search...'), 'x')
  expect(screen.getByText('No options found')).toBeTruthy()
  await userEvent.keyboard('{Escape}')
  expect(screen.queryByRole('listbox')).toBeNull()

  await userEvent.click(control)
  await userEvent.click(screen.getByRole('option', { name: 'Automatic' }))
  // This is the only call so far, so neither opening, searching nor Escape wrote to the query. The
  // choice also sets the page to 1.
  expect(onQuery.mock.calls).toEqual([[expect.objectContaining({ system: null, page: 1 })]])
  expect(formRef.current?.getValues('system')).toBeNull()
  expect(within(control).getByText('Automatic')).toBeTruthy()

  await userEvent.click(control)
  await userEvent.click(document.body)
  expect(screen.queryByRole('listbox')).toBeNull()
})

test('a filter opens, moves and chooses by key', async () => {
  const onQuery = vi.fn()
  render(
    <TableQueryStandIn initial={{ system: 'b' }} onQuery={onQuery}>
      <FormStandIn>
        <TableSelect name="system" label="System" options={options} />
      </FormStandIn>
    </TableQueryStandIn>,
  )
  await userEvent.tab()
  const control = screen.getByRole('combobox', { name: 'System' })
  expect(document.activeElement).toBe(control)
  // Opening by key moves the focus to the option already chosen, "b", and not to the first one.
  // Home in the next step therefore has somewhere to move from.
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement?.textContent).toBe('Handheld')
  await userEvent.keyboard('{Home}{Enter}')
  expect(screen.queryByRole('listbox')).toBeNull()
  // The option that had the focus is gone with its list, so the focus must return to the control
  // for the keys to go on from there.
  expect(document.activeElement).toBe(control)
  expect(onQuery.mock.calls).toEqual([[expect.objectContaining({ system: options[0]!.value })]])
})

// The window is 800 high. The first case leaves 800 - 550 = 250 below, exactly the room wanted, so
// the list stays down. The second leaves 200 with 558 above and turns upward, 800 - 558 = 242 from
// the lower edge. The third leaves 150 but has only 100 above, so down is still better.
test.each([
  { name: 'plenty of room below', top: 300, bottom: 550, isUpward: false },
  { name: 'little below, more above', top: 558, bottom: 600, isUpward: true },
  { name: 'little below, less above', top: 100, bottom: 650, isUpward: false },
])('with $name the list opens upward: $isUpward', ({ top, bottom, isUpward }) => {
  const place = selectListPlace({ top, bottom, left: 10, width: 176 }, 800)
  expect(place.isUpward).toBe(isUpward)
  expect(place.style).toEqual({ left: 10, width: 176, ...(isUpward ? { bottom: 800 - top } : { top: bottom }) })
})

test('several choices: two chips and a count, removed by row or by chip, never by opening the list', async () => {
  const onQuery = vi.fn()
  render(
    <TableQueryStandIn initial={{ systems: ['c', 'a', 'b'] }} onQuery={onQuery}>
      <FormStandIn>
        <TableMultiSelect name="systems" label="Systems" options={options} />
      </FormStandIn>
    </TableQueryStandIn>,
  )
  const control = screen.getByRole('combobox', { name: 'Systems' })
  // The query holds c, a, b, yet the chips are Arcade and Handheld: they follow the order of the
  // options. Console is the one counted in "+1".
  expect(control.textContent).toBe('SystemsArcadeHandheld+1')
  // The chip's button lies within the control, whose own click opens the list, so this press must
  // not count as one on the control.
  await userEvent.click(screen.getByRole('button', { name: 'Remove Arcade' }))
  expect(screen.queryByRole('listbox')).toBeNull()

  await userEvent.click(control)
  await userEvent.click(screen.getByRole('option', { name: 'Arcade' }))
  // The control was clicked only once, so the list has to stay open from choice to choice.
  for (const name of ['Handheld', 'Console', 'Arcade']) await userEvent.click(screen.getByRole('option', { name }))
  // The chip leaves b, c in the order of the options. Choosing Arcade again appends it, and each
  // further click removes its own value, down to an empty array rather than null.
  expect(onQuery.mock.calls.map(([query]) => query.systems)).toEqual([
    ['b', 'c'],
    ['b', 'c', 'a'],
    ['c', 'a'],
    ['a'],
    [],
  ])
  expect(control.textContent).toBe('Systems-')
})

test('a form select holds the value of the chosen option, by keyboard too', async () => {
  const formRef: FormRef = {}
  const onChange = vi.fn()
  render(
    <FormStandIn formRef={formRef}>
      <FormSelect name="core.id" label="Core" options={options} defaultValue={options[1]} onChange={onChange} />
    </FormStandIn>,
  )
  const control = screen.getByRole('button', { name: 'Core' })
  // The default is given as a whole option, but the form keeps only its value. The dot in the name
  // makes a nested field, "id" within "core".
  expect(formRef.current?.getValues('core.id')).toBe('a')
  control.focus()
  // The first arrow only opens the list, on the chosen Arcade. The second moves one down to
  // Handheld, and Enter takes it.
  await userEvent.keyboard('{ArrowDown}')
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(formRef.current?.getValues('core.id')).toBe('b')
  // Unlike the form, the callback receives the whole option.
  expect(onChange.mock.calls).toEqual([[options[2]]])
  expect(within(control).getByText('Handheld')).toBeTruthy()
})

/**
 * A hook can be called only while a component renders, so this one draws nothing and passes the
 * bus out to the test.
 */
function BusReader({ busRef }: { busRef: { current?: InputBus } }) {
  busRef.current = useGamepad().bus
  return null
}

test('"back" closes the list of a select, and the dialog around it only afterwards', async () => {
  const closeModal = vi.fn()
  const busRef: { current?: InputBus } = {}
  render(
    <FormStandIn>
      <BusReader busRef={busRef} />
      <Modal isOpen closeModal={closeModal}>
        <FormSelect name="core" label="Core" options={options} />
      </Modal>
    </FormStandIn>,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Core' }))
  await screen.findByRole('option', { name: 'Arcade' })
  act(() => void busRef.current?.dispatch('back', 'gamepad'))
  // The list must be gone before the second "back" is sent, or that one could still be meant for
  // the list.
  await waitFor(() => expect(screen.queryByRole('option')).toBeNull())
  expect(closeModal).not.toHaveBeenCalled()
  act(() => void busRef.current?.dispatch('back', 'gamepad'))
  await waitFor(() => expect(closeModal).toHaveBeenCalledOnce())
})

/*
 * Checks the form fields through what a player sees and what the form or query then holds.
 * `FormStandIn` and `TableQueryStandIn` supply the contexts the fields read, and `formRef` lets a
 * test look at the form's values and changed fields from outside. Only the search test fakes the
 * clock; the others use `userEvent` on real time.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { FieldValues, UseFormReturn } from 'react-hook-form'
import { afterEach, expect, test, vi } from 'vitest'
import { FormStandIn } from '../../testing/FormStandIn'
import { TableQueryStandIn } from '../../testing/TableQueryStandIn'
import { FormTextInput } from './FormTextInput'
import { PathPickerField } from './PathPickerField'
import { type PathDialogs, PathDialogsContext } from './pathDialogs'
import { pathValueGet } from './pathValueGet'
import { TableSearchField } from './TableSearchField'

// Runs even when the search test fails halfway, so that later `userEvent` calls do not wait on a
// stopped clock.
afterEach(() => vi.useRealTimers())

// A dotted path walks through objects and list positions, and position 1 of a one-entry list gives
// undefined. "tags[0]" is found as a key in its whole, and a text is not walked into, so
// "title.length" finds nothing.
test.each([
  ['userFiles.0.title', 'nested'],
  ['userFiles.1.title', undefined],
  ['title', 'own'],
  ['tags[0]', 'whole name'],
  ['title.length', undefined],
])('the value under %s is %s', (path, value) => {
  const record = { title: 'own', 'tags[0]': 'whole name', userFiles: [{ title: 'nested' }] }
  expect(pathValueGet(path, record)).toBe(value)
})

test('a field left empty says so under itself, in its own words when it has any', async () => {
  const onSubmit = vi.fn()
  render(
    <FormStandIn onSubmit={onSubmit}>
      <FormTextInput name="user.name" label="Name" required />
      <FormTextInput name="mail" label="Mail" required rules={{ required: 'We need your mail' }} />
    </FormStandIn>,
  )
  await userEvent.click(screen.getByText('Submit'))
  expect(screen.getByLabelText('Name').getAttribute('aria-invalid')).toBe('true')
  // The badges beside both labels also read "Required", but they are spans. Only the error is a
  // paragraph, and only the first field uses the standard words.
  expect(screen.getAllByText('Required').filter((element) => element.tagName === 'P')).toHaveLength(1)
  expect(screen.getByText('We need your mail')).toBeTruthy()
  expect(onSubmit).not.toHaveBeenCalled()
})

test('a new default value replaces the text without counting as a change', async () => {
  const formRef: { current?: UseFormReturn<FieldValues> } = {}
  const form = (title: string) => (
    <FormStandIn formRef={formRef}>
      <FormTextInput name="title" label="Title" defaultValue={title} />
    </FormStandIn>
  )
  const { rerender } = render(form('One'))
  // The same form stays mounted here, so the second default has to arrive through the effect and
  // not through a fresh registration.
  rerender(form('Two'))
  const input = screen.getByLabelText<HTMLInputElement>('Title')
  expect(input.value).toBe('Two')
  expect(formRef.current?.getValues('title')).toBe('Two')
  expect(formRef.current?.formState.dirtyFields).toEqual({})
  // The same field does count as changed once the player types, so the empty result above is not
  // just a form that never notices.
  await userEvent.type(input, '!')
  expect(formRef.current?.formState.dirtyFields).toEqual({ title: true })
})

test('a search goes out once typing pauses, into the query as it is by then', () => {
  vi.useFakeTimers()
  const onQuery = vi.fn()
  const { unmount } = render(
    <TableQueryStandIn initial={{ search: 'ma' }} onQuery={onQuery}>
      <FormStandIn>
        <TableSearchField name="search" label="Search" />
      </FormStandIn>
    </TableQueryStandIn>,
  )
  const input = screen.getByLabelText<HTMLInputElement>('Search')
  expect(input.value).toBe('ma')
  fireEvent.change(input, { target: { value: 'maz' } })
  // The pause is 500 ms and starts anew with each change: "maz" has waited 400 ms when "maze"
  // replaces it, so "maz" never goes out.
  act(() => vi.advanceTimersByTime(400))
  fireEvent.change(input, { target: { value: 'maze' } })
  // The page changes while the search is still waiting. The query sent later must carry page 3,
  // not the page from when typing began.
  fireEvent.click(screen.getByText('Page 3'))
  // 899 ms after "maz" but only 499 after "maze", nothing has gone out; the next millisecond sends
  // it.
  act(() => vi.advanceTimersByTime(499))
  expect(onQuery).not.toHaveBeenCalled()
  act(() => vi.advanceTimersByTime(1))
  expect(onQuery.mock.calls).toEqual([[expect.objectContaining({ search: 'maze', page: 3 })]])

  // A search still waiting when the field goes away is dropped, so the count stays at one.
  fireEvent.change(input, { target: { value: 'mazes' } })
  unmount()
  vi.advanceTimersByTime(1000)
  expect(onQuery).toHaveBeenCalledTimes(1)
})

test('a picked path replaces the typed one, and a cancelled or failed dialog leaves it', async () => {
  // The answers are used up in order, one for each press of the folder button: a path, a cancelled
  // dialog, a failure.
  const folderSelect = vi
    .fn<PathDialogs['folderSelect']>()
    .mockResolvedValueOnce('/games')
    .mockResolvedValueOnce(undefined)
    .mockRejectedValueOnce(new Error('no dialog'))
  const formRef: { current?: UseFormReturn<FieldValues> } = {}
  render(
    <PathDialogsContext value={{ folderSelect, fileSelect: async () => '/games/a.nes' }}>
      <FormStandIn formRef={formRef}>
        <PathPickerField name="path" label="ROMs folder" required browseMode="folder" defaultPath="/home" />
        <PathPickerField name="program" label="Program" />
      </FormStandIn>
    </PathDialogsContext>,
  )
  await userEvent.click(screen.getByText('Submit'))
  // One is the badge and one the error, both of the folder field; the program field is not
  // required.
  expect(screen.getAllByText('Required')).toHaveLength(2)

  const [folderBrowse, fileBrowse] = screen.getAllByText('Browse')
  await userEvent.click(folderBrowse!)
  await userEvent.click(folderBrowse!)
  await userEvent.click(fileBrowse!)
  expect(formRef.current?.getValues()).toEqual({ path: '/games', program: '/games/a.nes' })
  // Picking validated the field, so the error is gone and only the badge is left.
  expect(screen.getAllByText('Required')).toHaveLength(1)
  // The first dialog starts at the default because the field is empty, the second at the path
  // picked before.
  expect(folderSelect.mock.calls).toEqual([
    [{ title: 'Select ROMs folder', defaultPath: '/home' }],
    [{ title: 'Select ROMs folder', defaultPath: '/games' }],
  ])

  // The field logs a failed dialog, which would otherwise clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  await userEvent.click(folderBrowse!)
  expect(screen.getByLabelText<HTMLInputElement>('ROMs folder').value).toBe('/games')
})

/*
 * Tests how the two tab components choose what is open. Both may pick for themselves or start from
 * a tab named by the caller, and the tests rerender them with changed props to see when the
 * caller's value wins over the user's click. `Tabs` can also leave the choice entirely to its
 * caller.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { Tabs } from './Tabs'
import { VerticalTabs } from './VerticalTabs'

/**
 * The hidden tab comes first, so opening on "one" proves it is skipped. "bare" has no body and so
 * no panel.
 */
const tabs = [
  { key: 'hidden', label: 'Hidden', body: 'Never', show: false },
  { key: 'one', label: 'One', body: 'Body one' },
  { key: 'two', label: 'Two', body: 'Body two' },
  { key: 'bare', label: 'Bare' },
]

const chosenGet = () => screen.queryByRole('tab', { selected: true })?.textContent ?? null
const panelGet = () => screen.queryByRole('tabpanel')?.textContent ?? null

test('tabs keep the choice until their default changes', async () => {
  const { rerender } = render(<Tabs tabs={tabs} />)
  expect([chosenGet(), panelGet()]).toEqual(['One', 'Body one'])
  rerender(<Tabs tabs={tabs} defaultTab="two" />)
  expect([chosenGet(), panelGet()]).toEqual(['Two', 'Body two'])
  await userEvent.click(screen.getByText('Bare'))
  // A new array with the same default must not undo the click.
  rerender(<Tabs tabs={[...tabs]} defaultTab="two" />)
  expect([chosenGet(), panelGet()]).toEqual(['Bare', null])
  // A hidden default selects nothing; it does not fall back to the first visible tab.
  rerender(<Tabs tabs={tabs} defaultTab="hidden" />)
  expect([chosenGet(), panelGet()]).toEqual([null, null])
})

test('tabs whose caller holds the choice only report clicks', async () => {
  const onTabChange = vi.fn()
  const { rerender } = render(<Tabs tabs={tabs} activeTab="one" onTabChange={onTabChange} />)
  await userEvent.click(screen.getByText('Two'))
  // Clicking the tab that is already active is reported too.
  await userEvent.click(screen.getByText('One'))
  expect(onTabChange.mock.calls).toEqual([['two'], ['one']])
  expect(chosenGet()).toBe('One')
  rerender(<Tabs tabs={tabs} activeTab="two" tabsStripOnly />)
  expect([chosenGet(), panelGet()]).toEqual(['Two', null])
})

test('a list of sections opens on the named one, also when it comes later, and respects the choice made since', async () => {
  const section = (id: string) => ({ id, title: `Title ${id}`, anchor: id, body: `Body ${id}` })
  const sections = [section('a'), section('b')]
  const { rerender } = render(<VerticalTabs tabs={sections} initialActiveTabId="b" />)
  expect(screen.getByText('Body b')).toBeTruthy()
  await userEvent.click(screen.getByText('Title a'))
  rerender(<VerticalTabs tabs={[...sections]} initialActiveTabId="b" />)
  expect(screen.getByText('Body a')).toBeTruthy()

  // There is no section "c" yet, so the open one stays until it arrives.
  rerender(<VerticalTabs tabs={sections} initialActiveTabId="c" />)
  expect(screen.getByText('Body a')).toBeTruthy()
  rerender(<VerticalTabs tabs={[...sections, section('c')]} initialActiveTabId="c" />)
  expect(screen.getByText('Body c')).toBeTruthy()
  rerender(<VerticalTabs tabs={sections} initialActiveTabId="c" />)
  expect(screen.getByText('Body a')).toBeTruthy()
})

/*
 * Renders a shelf with faked widths, which have to be in place before the first render measures
 * them, and checks how far an arrow scrolls and when each arrow is there.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { HorizontalScrollRow } from './HorizontalScrollRow'

// The getters are replaced on the prototype that elements share, so they would otherwise outlive
// their test.
afterEach(() => vi.restoreAllMocks())

function shelfOpen({ itemWidth, trackWidth, contentWidth }: Record<string, number>) {
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(trackWidth!)
  vi.spyOn(HTMLElement.prototype, 'scrollWidth', 'get').mockReturnValue(contentWidth!)
  render(<HorizontalScrollRow title="Games" itemWidth={itemWidth} items={[{ id: 1, content: 'One' }]} />)
  return document.querySelector<HTMLElement>('.kit-shelf-track')!
}

// With the default gap of 16 the first step is max(4 × 268, 0.95 × 900) = 1072 and the second
// max(4 × 186, 1900) = 1900. The third is also 1072, but only 1300 − 900 = 400 is left, so the
// right arrow goes.
test.each([
  { itemWidth: 252, trackWidth: 900, contentWidth: 9000, way: 1072 },
  { itemWidth: 170, trackWidth: 2000, contentWidth: 9000, way: 1900 },
  { itemWidth: 252, trackWidth: 900, contentWidth: 1300, way: 400 },
])('an arrow leads on by almost a view or four items, as far as there are any: %o', async ({ way, ...sizes }) => {
  const track = shelfOpen(sizes)
  expect(screen.queryByLabelText('Scroll left')).toBeNull()
  fireEvent.click(screen.getByLabelText('Scroll right'))
  await waitFor(() => expect(track.scrollLeft).toBe(way))
  fireEvent.scroll(track)
  expect(screen.getByLabelText('Scroll left')).toBeTruthy()
  expect(screen.queryByLabelText('Scroll right') === null).toBe(way === 400)
})

test('a row that fits has no arrows, and one without items is not there at all', () => {
  // One pixel too many still counts as fitting, since 0 < 901 − 900 − 1 is false.
  shelfOpen({ itemWidth: 220, trackWidth: 900, contentWidth: 901 })
  expect(screen.queryByRole('button')).toBeNull()
  const { container } = render(<HorizontalScrollRow title="Empty" items={[]} />)
  expect(container.childElementCount).toBe(0)
})

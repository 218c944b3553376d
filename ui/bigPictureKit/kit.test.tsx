/*
 * Pins the arithmetic of card grids and rows to worked numbers, then drives the option picker by
 * keyboard. The layout tests call plain functions; the last one renders the dialog and reads the
 * selection back from the screen.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { GamepadProvider } from '../input/GamepadProvider'
import { bigPictureGridMetrics, wideGridMetrics } from './gridMetrics'
import { OptionPickerModal } from './OptionPickerModal'
import { rowScrollOffset } from './RowTrack'
import { gridMoves } from './useGridNavigation'

// At 1920 the gap is capped at 24 and the margins leave 1824: 1848 / 244 gives 7 columns of (1824
// - 144) / 7 = 240. At 300 the minimum card width wins over the margins.
test.each([
  { width: 1920, height: 900, metrics: { gapPx: 24, columns: 7, cardWidth: 240, coverHeight: 320, visibleRows: 2 } },
  { width: 1280, height: 620, metrics: { gapPx: 18, columns: 5, cardWidth: 222, coverHeight: 296, visibleRows: 1 } },
  { width: 300, height: 100, metrics: { gapPx: 16, columns: 1, cardWidth: 220, visibleRows: 1 } },
])('an area of $width × $height holds $metrics.columns cards beside each other', ({ width, height, metrics }) => {
  expect(bigPictureGridMetrics(width, height)).toMatchObject(metrics)
})

// A single card could fill 1824 but stops at 560, and `columns` then tells how many of that width
// fit, 3, not how many there are.
test.each([
  { count: undefined, cardWidth: 287, columns: 6 },
  { count: 4, cardWidth: 441, columns: 4 },
  { count: 1, cardWidth: 560, columns: 3 },
])('$count wide cards are $cardWidth wide', ({ count, ...metrics }) => {
  expect(wideGridMetrics({ textsHeight: 92, count })(1920, 900)).toMatchObject(metrics)
})

test('a move that would leave the grid answers -1', () => {
  const { moveUp, moveDown, moveLeft, moveRight } = gridMoves(5, 12)
  expect([moveDown(6), moveUp(6), moveLeft(6), moveRight(6)]).toEqual([11, 1, 5, 7])
  expect([moveDown(8), moveUp(3), moveLeft(5), moveRight(4), moveRight(11)]).toEqual([-1, -1, -1, -1, -1])
})

test('a row keeps its selected card in the middle, and never leaves room at its ends', () => {
  const offset = (selectedIndex: number, count = 10) =>
    rowScrollOffset({ cardWidth: 320, selectedIndex, count, trackWidth: 1920 })
  // Card 3 has its middle at 48 + 3 * 340 + 160 = 1228, which is 268 beyond the middle of the
  // track.
  expect([offset(0), offset(3), offset(9), offset(2, 3)]).toEqual([0, -268, -1556, 0])
})

test('a list of options goes by steps and pages, and leaves closing to its owner', async () => {
  const onSelect = vi.fn()
  const onClose = vi.fn()
  const options = Array.from({ length: 25 }, (_, at) => ({
    id: String(at + 1),
    label: `${at + 1}`,
    isActive: at === 2,
  }))
  render(
    <GamepadProvider>
      <OptionPickerModal title="Pages" options={options} onSelect={onSelect} onClose={onClose} />
    </GamepadProvider>,
  )
  const selected = () => screen.getByRole('option', { selected: true }).textContent
  const user = userEvent.setup()
  const path = [selected()]
  for (const key of ['e', 'e', 'e', '{ArrowUp}', 'q', 'q', 'q']) {
    await user.keyboard(key)
    path.push(selected())
  }
  // Steps of ten stop at the ends: 23 leads to 25, and 4 to 1.
  expect(path).toEqual(['3', '13', '23', '25', '24', '14', '4', '1'])
  await user.keyboard('{Enter}{Escape}')
  expect(onSelect).toHaveBeenCalledExactlyOnceWith('1')
  // One call for both keys together: picking an option does not close the list as well.
  expect(onClose).toHaveBeenCalledOnce()
})

/*
 * Renders a large grid of cards under faked sizes, then scrolls it and walks through it by keys to
 * see which cells exist and where the focus stands. The geometry behind it is also called directly
 * with small numbers, and a single card shows how failing pictures are replaced. A row takes 248
 * px and a gap of 24, hence the 272 in the scroll positions.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GamepadProvider } from '../../input/GamepadProvider'
import { CoverCard } from './CoverCard'
import { CoverGrid, type CoverGridProps } from './CoverGrid'
import { cellMove, rowsGrow, rowsKeep, rowsWanted } from './gridGeometry'

// Five columns of 160 px and about three rows fit into the view.
const VIEW = { clientWidth: 900, clientHeight: 800, scrollHeight: 1_000_000 }

// The test DOM has no layout and would report every size as 0. The getters sit on the prototype,
// so all elements report the same sizes.
beforeEach(() => {
  for (const [name, length] of Object.entries(VIEW))
    vi.spyOn(HTMLElement.prototype, name as 'clientWidth', 'get').mockReturnValue(length)
})
afterEach(() => vi.restoreAllMocks())

/**
 * It stands outside of the tests so that it stays the same function from render to render; a new
 * one would redraw the rows.
 */
const cellCard = (index: number) => <CoverCard title={`Game ${index}`} picture={null} onOpen={() => undefined} />

const gridOf = (props: Partial<CoverGridProps> = {}) => (
  <GamepadProvider>
    <CoverGrid count={10_003} cellWidth={160} cellHeight={248} renderCell={cellCard} {...props} />
  </GamepadProvider>
)

const scrollTo = (top: number) => {
  const scroller = document.querySelector<HTMLElement>('.cover-grid')!
  scroller.scrollTop = top
  fireEvent.scroll(scroller)
}
/**
 * Waits in real time, within act, so that rows and scrolling that come step by step are applied
 * before the checks.
 */
const frames = () => act(() => new Promise((resolve) => setTimeout(resolve, 300)))
const titleFocused = () => document.activeElement?.getAttribute('aria-label')

test('of ten thousand covers only those near the view exist, and the view is told', async () => {
  const onVisibleRange = vi.fn()
  render(gridOf({ onVisibleRange, initialScrollTop: 272 * 1000 }))
  await frames()
  // Row 1000 starts with cell 1000 × 5 = 5000, and the 800 px touch three rows, up to cell 5014.
  expect(onVisibleRange.mock.lastCall).toEqual([5000, 5014, 272_000])
  expect(screen.getByText('Game 5000')).toBeTruthy()
  expect(screen.getAllByRole('button').length).toBeLessThan(60)

  scrollTo(272 * 1999)
  // Row 1999 starts with 9995. The last row holds only three cells, so the range ends at 10,002.
  expect(onVisibleRange.mock.lastCall).toEqual([9995, 10_002, 272 * 1999])
  expect(screen.getByText('Game 10002')).toBeTruthy()
})

test('keys walk from cover to cover, also to rows that did not exist, and the focus outlives scrolling and loading', async () => {
  const { rerender } = render(gridOf())
  await userEvent.tab()
  expect(titleFocused()).toBe('Game 0')
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowLeft}')
  for (let row = 0; row < 12; row++) await userEvent.keyboard('{ArrowDown}')
  // Right, right and left lead to 1, and twelve rows down add 12 × 5 = 60.
  expect(titleFocused()).toBe('Game 61')

  scrollTo(272 * 1500)
  await frames()
  expect(titleFocused()).toBe('Game 61')
  await userEvent.keyboard('{ArrowDown}')
  expect(titleFocused()).toBe('Game 66')

  // The focused button disappears, so its cell holds the focus until a button is back.
  rerender(gridOf({ renderCell: () => <p>Loading</p> }))
  expect(document.activeElement?.getAttribute('data-cell')).toBe('66')
  rerender(gridOf())
  expect(titleFocused()).toBe('Game 66')
})

test('moves at the edges of a grid of 12 cells in 5 columns', () => {
  const grid = { count: 12, columns: 5 }
  expect(cellMove(grid, 0, 'moveLeft')).toBeNull()
  expect(cellMove(grid, 3, 'moveUp')).toBeNull()
  // Staying at 4 counts as a handled move, whereas null leaves the action to others.
  expect(cellMove(grid, 4, 'moveRight')).toBe(4)
  expect(cellMove(grid, 11, 'moveRight')).toBe(11)
  // Down into a shorter last row, and out of it.
  expect(cellMove(grid, 9, 'moveDown')).toBe(11)
  expect(cellMove(grid, 10, 'moveDown')).toBeNull()
})

test('rows come one at a time, more of them where the player is heading, and at once after a jump', () => {
  const seen = { first: 50, last: 53 }
  // One row is added behind and five ahead; upward it is the other way round.
  expect(rowsWanted(seen, false, 1000)).toEqual({ first: 49, last: 58 })
  expect(rowsWanted(seen, true, 55)).toEqual({ first: 45, last: 54 })

  const wanted = rowsWanted(seen, false, 1000)
  // Nothing of rows 0 to 8 is in view any more, so the rows start afresh from those seen.
  let rows = rowsKeep({ first: 0, last: 8 }, seen, wanted)
  expect(rows).toEqual(seen)
  // One row comes with each call, and the second 10 shows that growth stops at the wanted range.
  for (const length of [5, 6, 7, 8, 9, 10, 10]) {
    rows = rowsGrow(rows, wanted)
    expect(rows.last - rows.first + 1).toBe(length)
  }
  expect(rows).toEqual(wanted)
  // Turning back keeps what is there as far as it is wanted.
  expect(rowsKeep(rows, { first: 48, last: 51 }, { first: 43, last: 52 })).toEqual({ first: 48, last: 52 })
})

test('a picture that fails gives way to the next one, and the last to a placeholder', () => {
  const onPictureFail = vi.fn()
  const card = (picture: string[]) => (
    <CoverCard title="Game" picture={picture} onPictureFail={onPictureFail} onOpen={() => undefined} />
  )
  const { container, rerender } = render(card(['a.jpg', 'b.jpg']))
  const image = () => container.querySelector('img')
  fireEvent.error(image()!)
  expect(image()?.getAttribute('src')).toBe('b.jpg')
  // The failure is told only once the last address has failed too.
  expect(onPictureFail).not.toHaveBeenCalled()
  fireEvent.error(image()!)
  expect(image()).toBeNull()
  expect(screen.getByText('No preview')).toBeTruthy()
  expect(onPictureFail).toHaveBeenCalledOnce()

  // A new source forgets the earlier failures and starts from its first address.
  rerender(card(['c.jpg']))
  expect(image()?.getAttribute('src')).toBe('c.jpg')
})

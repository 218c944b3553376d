import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { focusRemember } from './focusSteering'
import { GamepadProvider, useGamepad } from './GamepadProvider'
import type { InputAction, InputBus } from './InputBus'
import { useFocusSteering } from './useFocusSteering'

// Left, top, width and height of what the page shows.
const places: Record<string, [number, number, number, number]> = {
  Home: [0, 0, 40, 40],
  Name: [100, 100, 300, 40],
  Tagline: [500, 100, 300, 40],
  Upload: [100, 200, 80, 40],
  Link: [620, 200, 80, 40],
  Close: [900, 0, 40, 40],
  // Nearer to Upload than what stands beside it.
  Save: [200, 260, 200, 40],
  Menu: [0, 400, 90, 40],
  // The menu's list has it scrolled away.
  Scrolled: [0, 240, 90, 40],
  HEADER: [0, 0, 1000, 60],
  ASIDE: [0, 300, 90, 500],
  MAIN: [95, 60, 905, 740],
}

let bus: InputBus
const onBack = vi.fn()
const onPress = vi.fn()

function Page() {
  bus = useGamepad().bus
  useFocusSteering(onBack)
  return (
    <>
      <header>
        <button type="button">Home</button>
        <button type="button">Close</button>
      </header>
      <aside style={{ overflow: 'auto' }}>
        <button type="button">Scrolled</button>
        <button type="button">Menu</button>
      </aside>
      <main>
        <input aria-label="Name" />
        <input aria-label="Tagline" />
        <button type="button" tabIndex={-1}>
          Upload
        </button>
        <button type="button" disabled>
          Away
        </button>
        <button type="button" tabIndex={-1} onClick={onPress}>
          Link
        </button>
        <button type="button">Save</button>
        <div data-testid="rows" style={{ overflowY: 'auto' }} />
      </main>
    </>
  )
}

const nameOf = (element: Element | null) => element?.getAttribute('aria-label') ?? element?.textContent ?? ''
const pad = (...actions: InputAction[]) =>
  actions.map((action) => {
    act(() => void bus.dispatch(action, 'gamepad'))
    return nameOf(document.activeElement)
  })

beforeEach(() => {
  // The simulated page has no layout of its own.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    return new DOMRect(...(places[this.tagName] ?? places[nameOf(this)] ?? []))
  })
  vi.clearAllMocks()
  // Each test is another screen, which the focus does not come to from the one before.
  window.location.hash = `#${performance.now()}`
  render(<Page />, { wrapper: GamepadProvider })
})

test('a gamepad reaches and presses every control, also those that the Tab key passes by', () => {
  expect(pad('moveDown', 'moveDown', 'moveRight', 'moveUp', 'moveLeft', 'moveUp', 'moveUp')).toEqual([
    'Name',
    'Upload',
    'Link',
    'Tagline',
    'Name',
    'Home',
    'Home',
  ])
  expect(pad('moveDown', 'moveRight', 'moveDown', 'moveRight', 'confirm').at(-1)).toBe('Link')
  expect(onPress).toHaveBeenCalledOnce()
  pad('back')
  expect(onBack).toHaveBeenCalledOnce()
})

test('a menu beside the page is reached from the side, and never where it is scrolled out of sight', () => {
  screen.getByText('Save').focus()
  expect(pad('moveDown')).toEqual(['Save'])
  screen.getByText('Upload').focus()
  expect(pad('moveLeft', 'moveUp', 'moveRight')).toEqual(['Menu', 'Scrolled', 'Upload'])
})

test('down finds the nearest row first, and in it what stands nearest', () => {
  places.Near = [700, 145, 80, 40]
  const near = document.createElement('button')
  near.textContent = 'Near'
  screen.getByRole('main').append(near)
  screen.getByLabelText('Name').focus()
  expect(pad('moveDown', 'moveDown')).toEqual(['Near', 'Link'])
})

test('a control that knows keys gets them from the gamepad first', () => {
  const keys: string[] = []
  pad('moveDown')
  screen.getByLabelText('Name').addEventListener('keydown', (event) => {
    keys.push(event.key)
    event.preventDefault()
  })
  expect(pad('moveDown', 'confirm', 'back')).toEqual(['Name', 'Name', 'Name'])
  expect(keys).toEqual(['ArrowDown', 'Enter', 'Escape'])
  expect(onBack).not.toHaveBeenCalled()
})

test('rows without a control are scrolled through before the focus passes them', () => {
  const rows = screen.getByTestId('rows')
  Object.assign(rows, { scrollBy: ({ top }: { top: number }) => (rows.scrollTop += top) })
  vi.spyOn(rows, 'clientHeight', 'get').mockReturnValue(100)
  vi.spyOn(rows, 'scrollHeight', 'get').mockReturnValue(210)
  vi.spyOn(document, 'elementFromPoint').mockReturnValue(rows)
  expect(pad('moveDown', 'moveDown', 'moveDown', 'moveDown')).toEqual(['Name', 'Name', 'Name', 'Upload'])
  expect(pad('moveRight', 'moveUp', 'moveUp', 'moveUp')).toEqual(['Link', 'Link', 'Link', 'Tagline'])
})

test('a control that was scrolled out of sight is shown before it is pressed', () => {
  const scrolled = screen.getByText('Scrolled')
  scrolled.onclick = vi.fn()
  const hidden = places.Scrolled!
  scrolled.scrollIntoView = () => {
    places.Scrolled = [0, 300, 90, 40]
  }
  scrolled.focus()
  pad('confirm')
  expect(scrolled.onclick).not.toHaveBeenCalled()
  pad('confirm')
  expect(scrolled.onclick).toHaveBeenCalledOnce()

  places.Scrolled = hidden
  expect(fireEvent.keyDown(scrolled, { key: 'Enter' })).toBe(false)
  expect(fireEvent.keyDown(scrolled, { key: 'Enter' })).toBe(true)
  places.Scrolled = hidden
})

test('arrow keys scroll the page until the focus is on a control', () => {
  fireEvent.pointerDown(document.body)
  expect(fireEvent.keyDown(document.body, { key: 'ArrowDown' })).toBe(true)
  const upload = screen.getByText('Upload')
  upload.focus()
  expect(fireEvent.keyDown(upload, { key: 'ArrowRight' })).toBe(false)
  expect(nameOf(document.activeElement)).toBe('Link')
})

test('where a control was that went away with its row, the focus goes on', () => {
  const [list] = screen.getAllByTestId('rows')
  list!.innerHTML = '<p><button>One</button></p><p><button>Two</button></p><p><button>Three</button></p>'
  Object.assign(places, { One: [100, 400, 80, 40], Two: [100, 450, 80, 40], Three: [100, 500, 80, 40] })
  screen.getByText('Two').focus()
  screen.getByText('Two').parentElement!.remove()
  places.Three = [100, 450, 80, 40]
  expect(pad('moveDown')).toEqual(['Three'])
})

test('arrow keys go on beside a control that went away, unless the player had pressed it with the mouse', () => {
  const [list] = screen.getAllByTestId('rows')
  const arrowPress = () => {
    fireEvent.keyDown(document.activeElement!, { key: 'ArrowDown' })
    fireEvent.keyUp(document.activeElement!, { key: 'ArrowDown' })
    return document.activeElement
  }
  Object.assign(places, { One: [100, 400, 80, 40], Two: [100, 450, 80, 40] })
  for (const isMouseUsed of [true, false]) {
    list!.innerHTML = '<p><button>One</button></p><p><button>Two</button></p>'
    const [one, two] = list!.querySelectorAll('button')
    vi.spyOn(one!, 'matches').mockImplementation((selector) => selector === ':focus-visible' && !isMouseUsed)
    one!.focus()
    one!.parentElement!.remove()
    expect(arrowPress()).toBe(isMouseUsed ? document.body : two)
  }
})

test.each([
  { address: '#same', isScreenSame: true },
  { address: '#other', isScreenSame: false },
])('when all of the page is replaced, the focus goes on near its place only on the same screen ($address)', (row) => {
  window.location.hash = '#same'
  const main = screen.getByRole('main')
  screen.getByText('Upload').focus()
  main.innerHTML = '<button>First</button><button>Near</button>'
  Object.assign(places, { First: [100, 70, 80, 40], Near: [100, 210, 80, 40] })
  window.location.hash = row.address
  expect(pad('moveDown')).toEqual([row.isScreenSame ? 'Near' : 'First'])
})

test.each([
  { screen: 'that is there', isLoading: false },
  { screen: 'that still loads', isLoading: true },
  { screen: 'that still loads, unless the player takes the mouse', isLoading: true, isMouseUsed: true },
])('the first arrow key takes the first control of a new screen $screen', async ({ isLoading, isMouseUsed }) => {
  const main = screen.getByRole('main')
  const upload = screen.getByText('Upload')
  vi.spyOn(upload, 'matches').mockImplementation((selector) => selector === ':focus-visible')
  upload.focus()
  window.location.hash = '#opened'
  const loadedShow = () => {
    main.innerHTML = '<button>First</button><button>Near</button>'
  }
  Object.assign(places, { First: [100, 70, 80, 40], Near: [100, 210, 80, 40] })
  main.innerHTML = '<div class="kit-spinner"></div>'
  if (!isLoading) loadedShow()
  expect(fireEvent.keyDown(document.body, { key: 'ArrowDown' })).toBe(false)
  expect(nameOf(document.activeElement)).toBe(isLoading ? nameOf(document.body) : 'First')
  if (isMouseUsed) fireEvent.pointerDown(document.body)
  if (isLoading) loadedShow()
  if (isMouseUsed) await new Promise((resolve) => setTimeout(resolve, 50))
  await vi.waitFor(() => expect(nameOf(document.activeElement)).toBe(isMouseUsed ? nameOf(document.body) : 'First'))
})

test('the focus goes on where the control was that had opened a dialog, when both have gone', () => {
  const [list] = screen.getAllByTestId('rows')
  Object.assign(places, { One: [100, 400, 80, 40], Two: [100, 450, 80, 40], Three: [100, 500, 80, 40] })
  list!.innerHTML = '<p><button>One</button></p><p><button>Two</button></p><p><button>Three</button></p>'
  screen.getByText('Two').focus()
  const focusRestore = focusRemember()
  const dialog = document.createElement('dialog')
  dialog.innerHTML = '<button>Delete</button>'
  document.body.append(dialog)
  dialog.querySelector('button')!.focus()
  screen.getByText('Two').parentElement!.remove()
  places.Three = [100, 450, 80, 40]
  dialog.remove()
  focusRestore()
  expect(pad('moveDown')).toEqual(['Three'])
})

test('a control that is disabled while it works has the focus again afterwards', async () => {
  const upload = screen.getByText<HTMLButtonElement>('Upload')
  const disabledSet = (isDisabled: boolean) =>
    act(async () => {
      upload.disabled = isDisabled
    })
  upload.focus()
  await disabledSet(true)
  upload.blur() // as browsers do
  await disabledSet(false)
  expect(nameOf(document.activeElement)).toBe('Upload')

  await disabledSet(true)
  upload.blur()
  expect(pad('moveRight')).toEqual(['Link'])
  await disabledSet(false)
  expect(nameOf(document.activeElement)).toBe('Link')
})

test('arrow keys go on from a control that stays disabled, until the player takes the mouse', async () => {
  const upload = screen.getByText<HTMLButtonElement>('Upload')
  const keyPress = () => {
    fireEvent.keyDown(document.activeElement!, { key: 'ArrowRight', code: 'ArrowRight' })
    fireEvent.keyUp(document.activeElement!, { key: 'ArrowRight', code: 'ArrowRight' })
    return nameOf(document.activeElement)
  }
  vi.spyOn(upload, 'matches').mockImplementation((selector) =>
    selector === ':focus-visible' ? true : Element.prototype.matches.call(upload, selector),
  )
  for (const isMouseUsed of [false, true]) {
    await act(async () => {
      upload.disabled = false
    })
    upload.focus()
    await act(async () => {
      upload.disabled = true
    })
    upload.blur()
    if (isMouseUsed) fireEvent.pointerDown(document.body)
    expect(keyPress() === 'Link').toBe(!isMouseUsed)
  }
})

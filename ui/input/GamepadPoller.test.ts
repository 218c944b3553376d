import { expect, test, vi } from 'vitest'
import { GamepadPoller } from './GamepadPoller'
import { detectControllerVendor, detectGamepadProfile, type GamepadRaw, gamepadNormalize } from './gamepadProfiles'
import { GamepadButton } from './inputConfig'

interface PadState {
  index?: number
  pressed?: number[]
  axes?: number[]
  timestamp?: number
  id?: string
  mapping?: string
  buttonCount?: number
}

const padCreate = ({
  index = 0,
  pressed = [],
  axes = [0, 0, 0, 0],
  timestamp = 1,
  id = 'Pad',
  mapping = 'standard',
  buttonCount = 17,
}: PadState = {}): GamepadRaw => ({
  index,
  id,
  mapping,
  connected: true,
  timestamp,
  axes,
  buttons: Array.from({ length: buttonCount }, (_, index) => {
    const isPressed = pressed.includes(index)
    return { pressed: isPressed, touched: isPressed, value: isPressed ? 1 : 0 }
  }),
})

function pollerCreate() {
  let now = 0
  const actions: [action: string, atMs: number][] = []
  const onChange = vi.fn()
  const poller = new GamepadPoller('linux', false, (action) => actions.push([action, now]), onChange)
  const frame = (pad: PadState, atMs: number, isListening = true) => {
    now = atMs
    poller.frame([null, padCreate(pad)], atMs, isListening)
  }
  /** Keeps the pad as it is, in frames of 10 ms. */
  const hold = (pad: PadState, fromMs: number, toMs: number, isListening = true) => {
    for (let atMs = fromMs; atMs <= toMs; atMs += 10) frame(pad, atMs, isListening)
  }
  return { poller, actions, onChange, frame, hold }
}

test('a button held for a second acts at once, after 400 ms, and then every 150 ms', () => {
  const { actions, hold, frame } = pollerCreate()
  hold({ pressed: [GamepadButton.DPAD_DOWN] }, 0, 1000)
  expect(actions).toEqual([0, 400, 550, 700, 850, 1000].map((atMs) => ['moveDown', atMs]))
  frame({}, 1010)
  frame({ pressed: [GamepadButton.DPAD_DOWN] }, 1020)
  expect(actions.at(-1)).toEqual(['moveDown', 1020])
})

test('the left stick moves past half its way, and keeps its pace when it swings over', () => {
  const { poller, actions, frame } = pollerCreate()
  frame({ axes: [0.4, 0.1] }, 0)
  expect(actions).toEqual([])
  expect(poller.snapshots[0]?.axes).toEqual([0.4, 0])
  frame({ axes: [-0.6, 0] }, 10)
  frame({ axes: [0.6, 0] }, 20)
  frame({ axes: [0.6, 0] }, 410)
  expect(actions).toEqual([
    ['moveLeft', 10],
    ['moveRight', 410],
  ])
})

test('what is pressed while nobody listens gives no action, also afterwards, but is there to see', () => {
  const { poller, actions, frame, hold } = pollerCreate()
  const confirm = { pressed: [GamepadButton.A] }
  hold(confirm, 0, 1000, false)
  expect(poller.snapshots[0]?.buttons[GamepadButton.A]).toBe(true)
  hold(confirm, 1010, 2000)
  expect(actions).toEqual([])
  frame({}, 2010)
  frame(confirm, 2020)
  expect(actions).toEqual([['confirm', 2020]])
})

test('a pad that nobody touches for a minute stays connected but is no longer active', () => {
  const { poller, onChange, frame } = pollerCreate()
  const isActive = () => poller.connected.map((pad) => pad.isActive)
  frame({}, 0)
  frame({}, 60_000)
  expect(isActive()).toEqual([true])
  expect(onChange).toHaveBeenCalledTimes(1)
  frame({}, 60_001)
  expect(isActive()).toEqual([false])
  frame({ timestamp: 2 }, 60_010)
  expect(isActive()).toEqual([true])
  poller.frame([null], 60_020, true)
  expect(poller.connected).toEqual([])
})

test("Steam's copy of a pad does not count, but a pad of Steam's that is used by itself does", () => {
  const { poller, actions } = pollerCreate()
  const steam = { index: 1, id: 'Pad (STANDARD GAMEPAD Vendor: 28de Product: 11ff)' }
  const frame = (real: number[] | null, copy: number[], atMs: number) =>
    poller.frame([real && padCreate({ pressed: real }), padCreate({ ...steam, pressed: copy })], atMs, true)
  const { A, B } = GamepadButton
  const press = [A]
  frame(press, [], 1000)
  frame(press, press, 1016)
  frame([], press, 1100)
  frame([], [], 1116)
  expect(actions.map(([action]) => action)).toEqual(['confirm'])
  expect(poller.connected.map(({ index }) => index)).toEqual([0])
  frame([], [B], 2000)
  expect(actions.map(([action]) => action)).toEqual(['confirm', 'back'])
  expect(poller.connected.map(({ index }) => index)).toEqual([0, 1])
  const alone = pollerCreate()
  alone.poller.frame([null, padCreate({ ...steam, axes: [1, 0] })], 0, true)
  expect(alone.actions).toEqual([['moveRight', 0]])
})

test('players are counted by their first press, and keep their places while pads go and come back', () => {
  const { poller } = pollerCreate()
  let atMs = 0
  /** Presses one of these pads, given by their ids and indices, and returns whose pads they are. */
  const press = (pressedId: string, ids: Record<string, number>) => {
    const read = (pressed: number[]) =>
      Object.entries(ids).map(([id, index]) => padCreate({ id, index, pressed: id === pressedId ? pressed : [] }))
    poller.frame(read([GamepadButton.A]), atMs++, true)
    poller.frame(read([]), atMs++, true)
    return Object.fromEntries(poller.padsRead(read([])).map(({ id, player }) => [id, player]))
  }
  expect(press('one', { keyboard: 0, one: 1 })).toEqual({ keyboard: -1, one: 0 })
  expect(press('two', { keyboard: 0, one: 1, two: 2 })).toEqual({ keyboard: -1, one: 0, two: 1 })
  expect(press('two', { keyboard: 0, two: 2 })).toEqual({ keyboard: -1, two: 1 })
  expect(press('one', { keyboard: 0, two: 2, one: 3 })).toEqual({ keyboard: -1, one: 0, two: 1 })
  expect(press('other', { keyboard: 0, two: 2, other: 1 })).toEqual({ keyboard: -1, other: 0, two: 1 })
  // Whoever starts a game is its first player. When nobody did so with a pad, the first press decides again.
  const ids = { keyboard: 0, two: 2, other: 1 }
  press('two', ids)
  poller.placesRenew(atMs)
  expect(press('other', ids)).toEqual({ keyboard: -1, other: 1, two: 0 })
  atMs += 10_000
  poller.placesRenew(atMs)
  expect(press('other', ids)).toEqual({ keyboard: -1, other: 0, two: -1 })
  // The other one's pad lay there during that game, and may begin the next.
  atMs += 10_000
  poller.placesRenew(atMs)
  expect(press('two', ids)).toEqual({ keyboard: -1, other: -1, two: 0 })
  press('other', ids)
  expect(press('none', { other: 1 })).toEqual({ other: 1 })
  atMs += 10_000
  poller.placesRenew(atMs)
  expect(press('none', { other: 1 })).toEqual({ other: 0 })
  press('none', { keyboard: 0 })
  poller.placesRenew(atMs)
  expect(press('one', { keyboard: 0, one: 1 })).toEqual({ keyboard: -1, one: 0 })
})

test.each([
  ['any pad that the platform maps', { mapping: 'standard', id: '045e' }, 'linux', false, 'standard'],
  ['an unmapped pad on Windows', { mapping: '', id: '045e' }, 'win32', false, 'raw'],
  ['an unmapped pad on Linux', { mapping: '', id: 'Vendor: 045E Product: 02ea' }, 'linux', false, 'linux-xinput-like'],
  ['a Steam pad under Steam', { mapping: '', id: 'Steam Virtual Gamepad' }, 'linux', true, 'steam-deck-raw'],
  ['a Steam pad elsewhere', { mapping: '', id: 'Steam Virtual Gamepad' }, 'linux', false, 'raw'],
])('%s has the right profile', (_title, pad, platform, steamHint, profile) => {
  expect(detectGamepadProfile(pad, platform, steamHint)).toBe(profile)
})

test('pads that the platform does not map are brought into the one order of buttons', () => {
  const pressedSlots = (profile: Parameters<typeof gamepadNormalize>[1], pad: PadState) => {
    const { buttons, axes } = gamepadNormalize(padCreate({ mapping: '', ...pad }), profile)
    return { slots: buttons.flatMap((button, slot) => (button.pressed ? [slot] : [])), axes }
  }
  const { L2, DPAD_LEFT, DPAD_DOWN, HOME, A, START, B } = GamepadButton
  expect(
    pressedSlots('linux-xinput-like', { buttonCount: 11, pressed: [8], axes: [0.1, 0.2, 1, 0.3, 0.4, -1, -1, 1] }),
  ).toEqual({ slots: [L2, DPAD_DOWN, DPAD_LEFT, HOME], axes: [0.1, 0.2, 0.3, 0.4] })
  // An 8BitDo pad in its own mode, whose triggers are buttons or axes.
  const own = { id: '8BitDo', buttonCount: 15 }
  const { X, Y, R1, R2 } = GamepadButton
  expect(
    pressedSlots('linux-xinput-like', { ...own, pressed: [3, 4, 7, 11], axes: [0, 0, 0, 0, -1, 1] }).slots,
  ).toEqual([X, Y, R1, L2, START])
  expect(pressedSlots('linux-xinput-like', { ...own, pressed: [9], axes: [0, 0, 0, 0, -1, 1] }).slots).toEqual([R2])
  expect(pressedSlots('steam-deck-raw', { buttonCount: 22, pressed: [7, 14] }).slots).toEqual([A, START])
  expect(pressedSlots('steam-deck-raw', { buttonCount: 17, pressed: [1] }).slots).toEqual([B])
})

test.each([
  ['', true, 'steamdeck'],
  ['', false, 'generic'],
  ['Xbox 360 Controller', true, 'steamdeck'],
  ['Xbox 360 Controller', false, 'xbox'],
  ['Wireless Controller (Vendor: 054c:0ce6)', false, 'playstation'],
  ['Pro Controller', false, 'nintendo'],
])('the pad "%s" (Steam Deck: %s) is of the family %s', (id, isSteamDeck, vendor) => {
  expect(detectControllerVendor(id, isSteamDeck)).toBe(vendor)
})

import type { InputAction } from './InputBus'

/** The slots of a normalised pad. */
export const GamepadButton = {
  A: 0,
  B: 1,
  X: 2,
  Y: 3,
  L1: 4,
  R1: 5,
  L2: 6,
  R2: 7,
  SELECT: 8,
  START: 9,
  L3: 10,
  R3: 11,
  DPAD_UP: 12,
  DPAD_DOWN: 13,
  DPAD_LEFT: 14,
  DPAD_RIGHT: 15,
  HOME: 16,
} as const

export const GAMEPAD_BUTTON_COUNT = 17

const keysByAction: Record<InputAction, string[]> = {
  moveUp: ['ArrowUp', 'w', 'W'],
  moveDown: ['ArrowDown', 's', 'S'],
  moveLeft: ['ArrowLeft', 'a', 'A'],
  moveRight: ['ArrowRight', 'd', 'D'],
  confirm: ['Enter', ' '],
  back: ['Escape', 'Backspace'],
  tabPrev: ['q', 'Q'],
  tabNext: ['e', 'E', 'o', 'O'],
  pagePrev: ['[', '{'],
  pageNext: [']', '}'],
  sortOpen: ['x', 'X'],
  filterOpen: ['f', 'F'],
  menu: ['m', 'M'],
  returnToAnchor: ['Home'],
  audioPlayerToggle: ['p', 'P'],
  statesOpen: ['l', 'L'],
}

/** The bindings and timings of keyboard and gamepads; the controller settings page shows them. */
export const INPUT_CONFIG = {
  repeat: { initialDelayMs: 400, repeatEveryMs: 150 },
  deadzone: 0.15,
  keyMap: Object.fromEntries(
    Object.entries(keysByAction).flatMap(([action, keys]) => keys.map((key) => [key, action])),
  ) as Readonly<Record<string, InputAction | undefined>>,
  gamepad: {
    axesThreshold: 0.5,
    axisToAction: {
      x: { neg: 'moveLeft', pos: 'moveRight' },
      y: { neg: 'moveUp', pos: 'moveDown' },
    } satisfies Record<'x' | 'y', { neg: InputAction; pos: InputAction }>,
    buttons: {
      [GamepadButton.A]: 'confirm',
      [GamepadButton.B]: 'back',
      [GamepadButton.X]: 'sortOpen',
      [GamepadButton.Y]: 'filterOpen',
      [GamepadButton.L1]: 'tabPrev',
      [GamepadButton.R1]: 'tabNext',
      [GamepadButton.L2]: 'pagePrev',
      [GamepadButton.R2]: 'pageNext',
      [GamepadButton.SELECT]: 'returnToAnchor',
      [GamepadButton.START]: 'menu',
      [GamepadButton.L3]: 'statesOpen',
      [GamepadButton.R3]: 'audioPlayerToggle',
      [GamepadButton.DPAD_UP]: 'moveUp',
      [GamepadButton.DPAD_DOWN]: 'moveDown',
      [GamepadButton.DPAD_LEFT]: 'moveLeft',
      [GamepadButton.DPAD_RIGHT]: 'moveRight',
    } as Readonly<Record<number, InputAction | undefined>>,
  },
} as const

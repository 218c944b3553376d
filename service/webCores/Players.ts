// Which buttons the players hold, by keyboard and by gamepad, as the settings and the controller files assign them.
import { BUTTONS, type ButtonName } from './Machine'
import type { Settings } from './settings'

/** A standard gamepad's buttons, and what RetroArch takes them for. */
const PAD_BUTTONS: ButtonName[] = [
  'b',
  'a',
  'y',
  'x',
  'l',
  'r',
  'l2',
  'r2',
  'select',
  'start',
  'l3',
  'r3',
  'up',
  'down',
  'left',
  'right',
]
/** By `input_player1_analog_dpad_mode`: the stick that steers like the cross. */
const STICKS = [[], ['-0', '+0', '-1', '+1'], ['-2', '+2', '-3', '+3']]
const STICK_BUTTONS: ButtonName[] = ['left', 'right', 'up', 'down']
const DEAD_ZONE = 0.5
const PLAYERS = 4

// As RetroArch names keys that are no letters.
const KEY_CODES: Record<string, string> = {
  enter: 'Enter',
  rshift: 'ShiftRight',
  shift: 'ShiftLeft',
  space: 'Space',
  tab: 'Tab',
  escape: 'Escape',
  backspace: 'Backspace',
  up: 'ArrowUp',
  down: 'ArrowDown',
  left: 'ArrowLeft',
  right: 'ArrowRight',
  ctrl: 'ControlLeft',
  rctrl: 'ControlRight',
  alt: 'AltLeft',
  ralt: 'AltRight',
  comma: 'Comma',
  period: 'Period',
  slash: 'Slash',
  semicolon: 'Semicolon',
  quote: 'Quote',
  minus: 'Minus',
  equals: 'Equal',
  leftbracket: 'BracketLeft',
  rightbracket: 'BracketRight',
  backquote: 'Backquote',
  del: 'Delete',
  insert: 'Insert',
  home: 'Home',
  end: 'End',
  pageup: 'PageUp',
  pagedown: 'PageDown',
  kp_enter: 'NumpadEnter',
  add: 'NumpadAdd',
  subtract: 'NumpadSubtract',
  multiply: 'NumpadMultiply',
  divide: 'NumpadDivide',
  kp_period: 'NumpadDecimal',
}
/** What RetroArch assigns when its settings name no key. */
const USUAL_KEYS: Partial<Record<ButtonName, string>> = {
  a: 'x',
  b: 'z',
  x: 's',
  y: 'a',
  l: 'q',
  r: 'w',
  select: 'rshift',
  start: 'enter',
  up: 'up',
  down: 'down',
  left: 'left',
  right: 'right',
}

function keyCodeOf(name: string): string | null {
  if (/^[a-z]$/.test(name)) return `Key${name.toUpperCase()}`
  if (/^f\d+$/.test(name)) return name.toUpperCase()
  if (/^num\d$/.test(name)) return `Digit${name.slice(3)}`
  if (/^keypad\d$/.test(name)) return `Numpad${name.slice(6)}`
  return KEY_CODES[name] ?? null
}

/** One key can stand for several buttons of the console. */
class Assignments<Key> extends Map<Key, ButtonName[]> {
  add(key: Key, button: ButtonName) {
    this.set(key, [...(this.get(key) ?? []), button])
  }
}

interface PlayerKeys {
  padIndex: number
  keys: Assignments<string>
  padButtons: Assignments<number>
  /** Gamepad axes with their direction, such as "-1" for axis 1 moved left or up. */
  axes: Assignments<string>
  /** Which buttons of the console a held button presses. */
  targets: Map<ButtonName, ButtonName>
  port: number
}

const isAxisHeld = (pad: Gamepad, axis: string) => {
  const value = pad.axes[Number(axis.slice(1))] ?? 0
  return (axis.startsWith('-') ? -value : value) > DEAD_ZONE
}

export class Players {
  private readonly players: PlayerKeys[]
  private readonly speedAxis: string | undefined
  private readonly held = new Set<string>()
  /** A key that was pressed and released between two frames still counts as held for one frame. */
  private readonly fresh = new Set<string>()

  constructor(settings: Settings, controllers: Settings) {
    this.speedAxis = /^[-+]\d$/.exec(settings.input_hold_fast_forward_axis ?? '')?.[0]
    this.players = Array.from({ length: PLAYERS }, (_, at) => {
      const settingOf = (name: string) => settings[`input_player${at + 1}_${name}`]
      const player: PlayerKeys = {
        padIndex: Number(settingOf('joypad_index') ?? at),
        keys: new Assignments(),
        padButtons: new Assignments(),
        axes: new Assignments(
          (STICKS[Number(settingOf('analog_dpad_mode') ?? 1)] ?? []).map((axis, at) => [axis, [STICK_BUTTONS[at]!]]),
        ),
        targets: new Map(),
        port: Number(controllers[`input_remap_port_p${at + 1}`] ?? at),
      }
      for (const [number, button] of BUTTONS.entries()) {
        const key = keyCodeOf(settingOf(button) ?? (at === 0 ? USUAL_KEYS[button] : undefined) ?? 'nul')
        if (key) player.keys.add(key, button)
        const padButton = settingOf(`${button}_btn`) ?? String(PAD_BUTTONS.indexOf(button))
        if (/^\d+$/.test(padButton)) player.padButtons.add(Number(padButton), button)
        const axis = settingOf(`${button}_axis`)
        if (axis && /^[-+]\d$/.test(axis)) player.axes.add(axis, button)
        const target = BUTTONS[Number(controllers[`input_player${at + 1}_btn_${button}`] ?? number)]
        if (target) player.targets.set(button, target)
      }
      return player
    })
  }

  /** Returns whether the key is assigned to a button of the game. */
  keyChange({ type, code }: { type: string; code: string }): boolean {
    if (type === 'keydown') {
      this.held.add(code)
      this.fresh.add(code)
    } else this.held.delete(code)
    return this.players.some(({ keys }) => keys.has(code))
  }
  keysRelease() {
    this.held.clear()
  }

  /** Reads the gamepads, once for each frame. */
  buttonsGet(): Set<ButtonName>[] {
    const ports = Array.from({ length: PLAYERS }, () => new Set<ButtonName>())
    const keys = new Set([...this.held, ...this.fresh])
    this.fresh.clear()
    const pads = navigator.getGamepads?.() ?? []
    for (const player of this.players) {
      const held = [...keys].flatMap((key) => player.keys.get(key) ?? [])
      const pad = pads[player.padIndex]
      if (pad) {
        for (const [number, { pressed }] of pad.buttons.entries())
          if (pressed) held.push(...(player.padButtons.get(number) ?? []))
        for (const [axis, buttons] of player.axes) if (isAxisHeld(pad, axis)) held.push(...buttons)
      }
      for (const button of held) {
        const target = player.targets.get(button)
        if (target) ports[player.port]?.add(target)
      }
    }
    return ports
  }

  isSpeedingUp(): boolean {
    const pad = (navigator.getGamepads?.() ?? [])[this.players[0]!.padIndex]
    return Boolean(pad && this.speedAxis && isAxisHeld(pad, this.speedAxis))
  }
}

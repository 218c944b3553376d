// Which buttons the players hold, by keyboard and by gamepad, as the settings assign them.
import type { ButtonName } from './Machine'

/** The order of a standard gamepad's buttons. */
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
const STICK: [axis: number, sign: number, button: ButtonName][] = [
  [0, -1, 'left'],
  [0, 1, 'right'],
  [1, -1, 'up'],
  [1, 1, 'down'],
]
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

export class Players {
  private readonly buttonsByKey = new Map<string, { player: number; button: ButtonName }[]>()
  private readonly padButtons: Map<number, ButtonName>[] = []
  private readonly padIndexes: number[] = []
  private readonly keysHeld = new Set<string>()

  constructor(config: Record<string, string | undefined>) {
    for (let player = 0; player < PLAYERS; player++) {
      const settingOf = (name: string) => config[`input_player${player + 1}_${name}`]
      this.padIndexes.push(Number(settingOf('joypad_index') ?? player))
      const padButtons = new Map(PAD_BUTTONS.map((button, at) => [at, button]))
      for (const button of PAD_BUTTONS) {
        const key = keyCodeOf(settingOf(button) ?? (player === 0 ? USUAL_KEYS[button] : undefined) ?? 'nul')
        if (key) this.buttonsByKey.set(key, [...(this.buttonsByKey.get(key) ?? []), { player, button }])
        const assigned = settingOf(`${button}_btn`)
        if (assigned && /^\d+$/.test(assigned)) padButtons.set(Number(assigned), button)
      }
      this.padButtons.push(padButtons)
    }
  }

  keyChange = ({ type, code }: { type: string; code: string }) => {
    if (type === 'keydown') this.keysHeld.add(code)
    else this.keysHeld.delete(code)
  }

  buttonsGet(): Set<ButtonName>[] {
    const players = Array.from({ length: PLAYERS }, () => new Set<ButtonName>())
    for (const key of this.keysHeld)
      for (const { player, button } of this.buttonsByKey.get(key) ?? []) players[player]!.add(button)
    const pads = globalThis.navigator?.getGamepads?.() ?? []
    for (const [player, buttons] of players.entries()) {
      const pad = pads[this.padIndexes[player]!]
      if (!pad) continue
      for (const [at, { pressed }] of pad.buttons.entries()) {
        const button = pressed && this.padButtons[player]!.get(at)
        if (button) buttons.add(button)
      }
      for (const [axis, sign, button] of STICK) if ((pad.axes[axis] ?? 0) * sign > DEAD_ZONE) buttons.add(button)
    }
    return players
  }
}

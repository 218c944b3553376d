// Cores read gamepads from the page's `navigator`. They get one of their own, as a game may only see the pads of its
// players, each with the same order of buttons.

/** The part of the platform's `Gamepad` object that cores read. */
export interface CorePad {
  index: number
  id: string
  mapping: string
  connected: boolean
  timestamp: number
  axes: readonly number[]
  buttons: readonly { pressed: boolean; value: number }[]
}

/** By player, from the first on. */
export type CorePadsGet = () => readonly (CorePad | null)[]

export const navigatorWithPads = (getGamepads: CorePadsGet): Navigator =>
  new Proxy(navigator, {
    get(real, name) {
      if (name === 'getGamepads') return getGamepads
      const value = Reflect.get(real, name)
      // The page's own functions insist on their own object.
      return typeof value === 'function' ? value.bind(real) : value
    },
  })

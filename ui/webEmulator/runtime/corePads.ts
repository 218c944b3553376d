// Cores read gamepads from the page's `navigator`. They get one of their own, as a game may only see the pads of its
// players, each with the same order of buttons.

/** The part of the platform's `Gamepad` object that every core reads. */
export interface CorePad {
  readonly index: number
  readonly id: string
  readonly mapping: string
  readonly connected: boolean
  readonly timestamp: number
  readonly axes: readonly number[]
  readonly buttons: readonly { pressed: boolean; value: number }[]
}

export type CorePadsGet = () => readonly (CorePad | null)[]

/** An object of the page in which some members are replaced. */
export const standIn = <Real extends object>(real: Real, parts: Partial<Real>): Real =>
  new Proxy(real, {
    get(_, name) {
      if (Object.hasOwn(parts, name)) return parts[name as keyof Real]
      const value = Reflect.get(real, name)
      // The page's own functions insist on their own object.
      return typeof value === 'function' ? value.bind(real) : value
    },
  })

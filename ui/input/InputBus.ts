/** Every input action there is; which keys and buttons give them is in `inputConfig.ts`. */
export type InputAction =
  | 'moveUp'
  | 'moveDown'
  | 'moveLeft'
  | 'moveRight'
  | 'confirm'
  | 'back'
  | 'tabPrev'
  | 'tabNext'
  | 'pagePrev'
  | 'pageNext'
  | 'returnToAnchor'
  | 'audioPlayerToggle'
  | 'statesOpen'
  | 'sortOpen'
  | 'filterOpen'
  | 'menu'

export type InputDevice = 'gamepad' | 'keyboard'

/**
 * Returns true when it consumed the action; handlers after it are not asked then. `isRepeat` tells that the key or button
 * is still held: what must not happen twice, such as loading a state from a menu that the same press has opened, waits
 * for the next press.
 */
export type InputHandler = (action: InputAction, device: InputDevice, isRepeat: boolean) => boolean

export type InputMonitor = (action: InputAction, device: InputDevice, isRepeat: boolean) => void

type InputScope = Set<InputHandler>

/**
 * Hands the input actions of keyboard and gamepads to the screens. Monitors see every action. After them the scopes are
 * asked, from the newest to the oldest, and the global listeners last, until one of them consumes the action.
 */
export class InputBus {
  private scopes: InputScope[] = []
  private readonly globalListeners = new Set<InputHandler>()
  private readonly monitors = new Set<InputMonitor>()

  /** Puts a new scope on top and returns the function that takes exactly that scope away again. */
  pushScope(): () => void {
    const scope: InputScope = new Set()
    this.scopes.push(scope)
    return () => {
      this.scopes = this.scopes.filter((held) => held !== scope)
    }
  }

  /** Adds a handler to the scope that is on top now; it stays there when newer scopes come. */
  subscribe(handler: InputHandler): () => void {
    const scope = this.scopes.at(-1)
    if (!scope) throw new Error('No active input scope. Call pushScope() first.')
    return added(scope, handler)
  }

  subscribeGlobal(handler: InputHandler): () => void {
    return added(this.globalListeners, handler)
  }

  monitor(observer: InputMonitor): () => void {
    return added(this.monitors, observer)
  }

  /** Delivers one action; true when somebody consumed it. */
  dispatch(action: InputAction, device: InputDevice, isRepeat = false): boolean {
    for (const observer of present(this.monitors)) contained(() => observer(action, device, isRepeat))
    // A handler may open or close scopes. The action goes only to scopes that existed before it and still do.
    for (const scope of this.scopes.toReversed()) {
      if (this.scopes.includes(scope) && consumed(scope, action, device, isRepeat)) return true
    }
    return consumed(this.globalListeners, action, device, isRepeat)
  }
}

function added<T>(set: Set<T>, member: T): () => void {
  set.add(member)
  return () => {
    set.delete(member)
  }
}

function consumed(handlers: Set<InputHandler>, ...input: Parameters<InputHandler>): boolean {
  for (const handler of present(handlers)) {
    if (contained(() => handler(...input)) === true) return true
  }
  return false
}

/** The members of the set at this moment, without those that an earlier member removes. */
function* present<T>(set: Set<T>): Generator<T> {
  for (const member of [...set]) if (set.has(member)) yield member
}

// One broken screen must not take keyboard and gamepad away from all the others.
function contained<T>(call: () => T): T | undefined {
  try {
    return call()
  } catch (error) {
    console.error('[InputBus] An input handler failed:', error)
    return undefined
  }
}

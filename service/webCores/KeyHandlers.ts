// The listeners of a running core, which the program takes away and puts back with wrappers of its own.
export interface KeyHandler {
  eventTypeString: string
  target: EventTarget
  handlerFunc: (event: Event) => void
  eventListenerFunc?: (event: Event) => void
  callbackfunc?: unknown
  useCapture?: boolean
}

export class KeyHandlers {
  eventHandlers: KeyHandler[] = []

  /** Without `callbackfunc`, the handler of that target and event goes. */
  registerOrRemoveHandler = (handler: KeyHandler) => {
    if (handler.callbackfunc) {
      const listener = (event: Event) => handler.handlerFunc(event)
      handler.eventListenerFunc = listener
      handler.target.addEventListener(handler.eventTypeString, listener, handler.useCapture)
      this.eventHandlers.push(handler)
      return
    }
    const isMeant = ({ target, eventTypeString }: KeyHandler) =>
      target === handler.target && eventTypeString === handler.eventTypeString
    for (const found of this.eventHandlers.filter(isMeant)) this.remove(found)
  }

  removeAllEventListeners = () => {
    for (const handler of [...this.eventHandlers]) this.remove(handler)
  }

  private remove(handler: KeyHandler) {
    if (handler.eventListenerFunc)
      handler.target.removeEventListener(handler.eventTypeString, handler.eventListenerFunc, handler.useCapture)
    this.eventHandlers = this.eventHandlers.filter((other) => other !== handler)
  }
}

import { accountStoreRegister } from '../../state/account/accountStores'

export interface Topic<Event> {
  /**
   * The listener also gets events that were published before anybody subscribed. Returns a function that unsubscribes.
   */
  subscribe(listener: (event: Event) => void): () => void
  publish(event: Event): void
}

/** Passes events to its listeners. Without listeners, it holds the latest events for the first one. */
export function topicCreate<Event>(heldMax = 20): Topic<Event> {
  const listeners = new Set<(event: Event) => void>()
  let held: Event[] = []
  // Held events belong to the player who signs out.
  accountStoreRegister(() => {
    held = []
  })
  const listenerCall = (listener: (event: Event) => void, event: Event) => {
    try {
      listener(event)
    } catch (error) {
      console.error('[RA] A listener failed:', error)
    }
  }
  return {
    subscribe(listener) {
      listeners.add(listener)
      const missed = held
      held = []
      for (const event of missed) listenerCall(listener, event)
      return () => void listeners.delete(listener)
    },
    publish(event) {
      if (!listeners.size && heldMax > 0) held = [...held, event].slice(-heldMax)
      for (const listener of [...listeners]) listenerCall(listener, event)
    },
  }
}

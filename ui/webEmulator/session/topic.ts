import { accountStoreRegister } from '../../state/account/accountStores'

export interface Topic<Event> {
  /** Also hands over what was published while nobody listened. Answers what ends the subscription. */
  subscribe(listener: (event: Event) => void): () => void
  publish(event: Event): void
}

/** Tells its listeners of events. Until there is one, it holds the latest. */
export function topicCreate<Event>(heldMax = 20): Topic<Event> {
  const listeners = new Set<(event: Event) => void>()
  let held: Event[] = []
  // It is not the next player's.
  accountStoreRegister(() => {
    held = []
  })
  const tell = (listener: (event: Event) => void, event: Event) => {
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
      for (const event of missed) tell(listener, event)
      return () => void listeners.delete(listener)
    },
    publish(event) {
      if (!listeners.size && heldMax > 0) held = [...held, event].slice(-heldMax)
      for (const listener of [...listeners]) tell(listener, event)
    },
  }
}

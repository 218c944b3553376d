// Browsers elsewhere that ask a computer for a file. `pages/visitorPage.ts` plays such a browser, and reads here what the
// computer tells it.
import type { Store } from '../../store/Store'

export type VisitMessage = { sdp: unknown } | { candidate: unknown } | { closed: string }

const visits = new WeakMap<Store, Map<string, VisitMessage[]>>()

/** Visits that nobody has asked for stay short: the oldest give way. */
const VISITS_MOST = 100

export function visitTell(store: Store, sessionId: string, message: VisitMessage) {
  const held = visits.get(store) ?? new Map<string, VisitMessage[]>()
  visits.set(store, held)
  held.set(sessionId, [...(held.get(sessionId) ?? []), message])
  const [oldest] = held.keys()
  if (held.size > VISITS_MOST && oldest !== undefined) held.delete(oldest)
}

/** All that was told since the last time. */
export function visitMessagesTake(store: Store, sessionId: string): VisitMessage[] {
  const messages = visits.get(store)?.get(sessionId) ?? []
  visits.get(store)?.delete(sessionId)
  return messages
}

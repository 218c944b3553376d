import type { ServerResponse } from 'node:http'
import type { InboxEvent } from '../../../common/records'
import type { Store } from '../../store/Store'

const HEARTBEAT_MS = 15_000

interface Inbox {
  accountId: string
  computerName: string
  response: ServerResponse
}

// Open connections by service. Each running service has one store, and tests run several services in one process.
const open = new WeakMap<Store, Set<Inbox>>()

const eventSend = (response: ServerResponse, event: InboxEvent) => response.write(`data: ${JSON.stringify(event)}\n\n`)

/** Keeps the connection open for events. A computer has one inbox: a new connection ends the older one. */
export function inboxOpen(store: Store, inbox: Inbox) {
  const inboxes = open.get(store) ?? new Set()
  open.set(store, inboxes)
  for (const earlier of inboxes)
    if (earlier.accountId === inbox.accountId && earlier.computerName === inbox.computerName) earlier.response.end()
  inboxes.add(inbox)
  const { response } = inbox
  response.writeHead(200, {
    'Content-Type': 'text/event-stream; charset=utf-8',
    'Cache-Control': 'no-store',
    Connection: 'keep-alive',
  })
  const heartbeat = () => eventSend(response, { type: 'heartbeat', now: new Date().toISOString() })
  heartbeat()
  const timer = setInterval(heartbeat, HEARTBEAT_MS)
  response.on('close', () => {
    clearInterval(timer)
    inboxes.delete(inbox)
  })
}

/** Sends an event to a computer and says how many inboxes have got it. */
export function inboxSend(store: Store, computerName: string, event: InboxEvent): number {
  const reached = [...(open.get(store) ?? [])].filter((inbox) => inbox.computerName === computerName)
  for (const { response } of reached) eventSend(response, event)
  return reached.length
}

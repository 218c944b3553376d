import type { Id, Time } from './basics'

export interface TurnCredentials {
  urls: string[]
  username: string
  credential: string
}

// What the signaling inbox of a computer receives from remote browsers.
export type InboxEvent =
  | { type: 'heartbeat'; now?: Time | null }
  | { type: 'session:offer'; sessionId: Id; fileId: Id; sdp: string }
  | { type: 'session:ice'; sessionId: Id; candidate: object }
  | { type: 'session:close'; sessionId: Id; reason?: string | null }

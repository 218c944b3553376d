import type { TurnCredentials } from '../../../common/records'
import { endpoint, liveEndpoint } from '../../http/endpoint'
import { Refusal } from '../../http/Refusal'
import { inboxOpen } from './inboxes'

const CREDENTIAL_LIFE_SECONDS = 86_400

// Remote browsers cannot reach a service on this computer. Messages to them are accepted and dropped; tests find them
// in the list of received calls.
export const signalingEndpoints = [
  liveEndpoint('GET /signaling/inbox', ({ store, account, computerName }, _request, response) => {
    if (!computerName) throw new Refusal(400, 'computerName should not be empty')
    inboxOpen(store, { accountId: account.id, computerName, response })
  }),

  endpoint('POST /signaling/sessions/{sessionId}/answer', ({ params, body }) => {
    body.textRequired('sdp')
    return { sessionId: params.sessionId }
  }),

  endpoint('POST /signaling/sessions/{sessionId}/ice-candidate', ({ params }) => ({
    sessionId: params.sessionId,
  })),

  endpoint('DELETE /signaling/sessions/{sessionId}', ({ params }) => ({ sessionId: params.sessionId })),

  endpoint('GET /turn/credentials', ({ account, addresses, now }): TurnCredentials => {
    const username = `${Math.floor(now.getTime() / 1000) + CREDENTIAL_LIFE_SECONDS}:${account.id}`
    // On one machine the two sides find each other without a relay, so nothing needs to listen there.
    return { urls: ['turn:localhost:3478'], username, credential: addresses.signature(`turn ${username}`, 0) }
  }),
]

/*
 * Gives a computer its channel for incoming events and takes back what it says to a visiting
 * browser. Events go out through the open inbox; the computer's answer, candidates and closing
 * come in as separate requests and are queued by session id through visitTell. The relay
 * credentials are computed on request and not stored.
 */
import type { TurnCredentials } from '../../../common/records'
import { endpoint, liveEndpoint } from '../../http/endpoint'
import { Refusal } from '../../http/Refusal'
import { inboxOpen } from './inboxes'
import { visitTell } from './visits'

const CREDENTIAL_LIFE_SECONDS = 86_400

export const signalingEndpoints = [
  liveEndpoint('GET /signaling/inbox', ({ store, account, computerName }, _request, response) => {
    if (!computerName) throw new Refusal(400, 'computerName should not be empty')
    inboxOpen(store, { accountId: account.id, computerName, response })
  }),

  endpoint('POST /signaling/sessions/{sessionId}/answer', ({ store, params, body }) => {
    visitTell(store, params.sessionId, { sdp: body.textRequired('sdp') })
    return { sessionId: params.sessionId }
  }),

  endpoint('POST /signaling/sessions/{sessionId}/ice-candidate', ({ store, params, body }) => {
    visitTell(store, params.sessionId, { candidate: body.all.candidate })
    return { sessionId: params.sessionId }
  }),

  endpoint('DELETE /signaling/sessions/{sessionId}', ({ store, params, body }) => {
    // An empty reason falls back to the default text as well, which ?? would not do.
    visitTell(store, params.sessionId, { closed: body.text('reason') || 'The computer has ended it' })
    return { sessionId: params.sessionId }
  }),

  endpoint('GET /turn/credentials', ({ account, addresses, now }): TurnCredentials => {
    // The name begins with its expiry in Unix seconds: at 1,000,000 it starts with 1086400. The
    // signature covers the whole name, so a changed expiry no longer fits the credential.
    const username = `${Math.floor(now.getTime() / 1000) + CREDENTIAL_LIFE_SECONDS}:${account.id}`
    // On one machine the two sides find each other without a relay, so nothing needs to listen there.
    return { urls: ['turn:localhost:3478'], username, credential: addresses.signature(`turn ${username}`, 0) }
  }),
]

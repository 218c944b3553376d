/*
 * Gives tests a way to steer a running service: reset its data, inject faults, read the recorded
 * calls, change records, and play the part of a person or another computer. The switches, the
 * store and the seeding are passed in, so all routes act on the service they were built for. The
 * device and inbox routes go through the same functions as the real flow.
 */
import type { InboxEvent } from '../../common/records'
import { publicEndpoint } from '../http/endpoint'
import { notFound, Refusal } from '../http/Refusal'
import type { Fault, TestSwitches } from '../http/TestSwitches'
import { recordKinds, type StoredKind } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { accountCreate, secretHash } from './session/accounts'
import { deviceCodeApprove, deviceCodeWaiting } from './session/deviceCodes'
import { inboxSend } from './signaling/inboxes'

export const testEndpoints = (switches: TestSwitches, store: Store, seed: () => void) => [
  publicEndpoint('POST /reset', () => {
    store.empty()
    // Seeding has to follow the emptying, or its records would be lost as well.
    seed()
    switches.reset()
    return { ok: true }
  }),

  publicEndpoint('POST /faults', ({ body }) => {
    // Called only for its check; the whole body is then added as the fault.
    body.textRequired('path')
    switches.faultAdd(body.all as unknown as Fault)
    return { ok: true }
  }),

  publicEndpoint('DELETE /faults', () => {
    switches.faultsClear()
    return { ok: true }
  }),

  publicEndpoint('GET /requests', () => switches.callsGet()),

  publicEndpoint('POST /set', ({ body }) => {
    const kind = body.textRequired('kind') as StoredKind
    // Only own keys count, so an inherited name such as toString is refused too.
    if (!Object.hasOwn(recordKinds, kind)) throw new Refusal(400, `There is no kind ${kind}`)
    const record = store.get(kind, body.textRequired('id'))
    if (!record) throw notFound('Record')
    return store.change(kind, record, body.record('changes') ?? {})
  }),

  publicEndpoint('POST /revoke', ({ body }) => ({
    revoked: store.remove('session', secretHash(body.textRequired('token'))),
  })),

  publicEndpoint('POST /device', ({ body, now }) => {
    const code = deviceCodeWaiting(store, body.textRequired('userCode'), now)
    if (!code) throw notFound('Code')
    // An expiry of 0 lies before any current time, so the computer's next poll answers expired.
    if (body.text('result') === 'expired') store.change('deviceCode', code, { expiresAt: 0 })
    else {
      // Without an accountId a new account is made, and the code is approved for that one.
      const accountId = body.text('accountId') ?? accountCreate(store, { name: 'Test Player' }, now).id
      deviceCodeApprove(store, code.id, accountId)
    }
    return { ok: true }
  }),

  publicEndpoint('POST /inbox', ({ body }) => {
    const event = body.record('event')
    if (typeof event?.type !== 'string') throw new Refusal(400, 'event needs a type')
    return { reached: inboxSend(store, body.textRequired('computerName'), event as InboxEvent) }
  }),
]

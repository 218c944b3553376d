/*
 * Lets a computer sign in through a web page instead of asking for a password itself. The computer
 * keeps a long device code and shows a short user code; the page finds the waiting record by the
 * user code, and approval writes an account id into it. Polling with the device code then trades
 * the approved record for a session. A null accountId is what marks a code as undecided.
 */
import { randomInt } from 'node:crypto'
import type { DeviceCode } from '../../../common/records'
import type { Addresses } from '../../http/Addresses'
import type { Store } from '../../store/Store'
import { secretCreate, secretHash, sessionCreate } from './accounts'

const POLL_INTERVAL_S = 2
const CODE_LIFE_MS = 15 * 60_000
// Without letters and digits that look alike.
const LETTERS = 'BCDFGHJKLMNPQRSTVWXZ'

/**
 * Eight letters with a dash before the fifth, such as BCDF-GHJK. The dash is part of the stored
 * code, so a lookup needs it too.
 */
const userCodeNew = () =>
  Array.from({ length: 8 }, (_, i) => (i === 4 ? '-' : '') + LETTERS[randomInt(LETTERS.length)]).join('')

export function deviceCodeCreate(store: Store, addresses: Addresses, clientName: string, now: Date): DeviceCode {
  const deviceCode = secretCreate()
  const userCode = userCodeNew()
  // Expired codes are swept whenever a new one is made; until then the readers below check
  // expiresAt themselves.
  for (const old of store.find('deviceCode')) if (old.expiresAt < now.getTime()) store.remove('deviceCode', old.id)
  store.insert('deviceCode', {
    id: secretHash(deviceCode),
    userCode,
    clientName,
    expiresAt: now.getTime() + CODE_LIFE_MS,
    accountId: null,
  })
  return {
    deviceCode,
    userCode,
    verificationUri: `${addresses.origin}/device`,
    verificationUriComplete: `${addresses.origin}/device?code=${userCode}`,
    interval: POLL_INTERVAL_S,
  }
}

/** The code as it waits for somebody's decision; undefined when it is unknown, decided or too old. */
export function deviceCodeWaiting(store: Store, userCode: string | undefined, now: Date) {
  if (!userCode) return undefined
  const code = store.first('deviceCode', { userCode: userCode.trim().toUpperCase() })
  return code && !code.accountId && code.expiresAt > now.getTime() ? code : undefined
}

export function deviceCodeApprove(store: Store, codeId: string, accountId: string) {
  const code = store.get('deviceCode', codeId)
  if (code) store.change('deviceCode', code, { accountId })
}

/** A code opens one session. Whoever loses the answer has to sign in anew. */
export function deviceTokenPoll(store: Store, deviceCode: string, now: Date) {
  const code = store.get('deviceCode', secretHash(deviceCode))
  if (!code || code.expiresAt <= now.getTime()) return { status: 'expired' }
  if (!code.accountId) return { status: 'pending', interval: POLL_INTERVAL_S }
  // The code goes before the session is made, so the next poll finds nothing and answers expired.
  store.remove('deviceCode', code.id)
  return sessionCreate(store, code.accountId, now)
}

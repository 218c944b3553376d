/*
 * Creates accounts and sessions, checks passwords and turns a token back into its account. A
 * sign-in ends in sessionCreate, which returns the plain token and stores only its hash, as the
 * session's id; accountOfToken hashes an incoming token the same way to find that row. The first
 * such lookup that names a computer also claims an unclaimed account for it. profileRecord shapes
 * an account for answers and leaves the password hash out.
 */
import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Profile } from '../../../common/records'
import type { Addresses } from '../../http/Addresses'
import { idNew } from '../../store/ids'
import { recordKinds, type StoredAccount, type StoredKind, UNCLAIMED_COMPUTER } from '../../store/recordKinds'
import type { Store } from '../../store/Store'

/** Tokens and codes are kept only as hashes. */
export const secretHash = (secret: string) => createHash('sha256').update(secret).digest('hex')
export const secretCreate = () => randomBytes(32).toString('base64url')

/**
 * The result is salt and key in hex, 32 and 64 digits, joined by a colon. passwordMatches splits
 * at that colon and derives a key of the same 32 bytes, so the two must change together.
 */
export function passwordHash(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${scryptSync(password, salt, 32).toString('hex')}`
}

function passwordMatches(password: string, hash: string | null): boolean {
  const [salt, wanted] = (hash ?? '').split(':')
  // An account without a password has a null hash, so nothing typed can match it.
  if (!salt || !wanted) return false
  return timingSafeEqual(scryptSync(password, Buffer.from(salt, 'hex'), 32), Buffer.from(wanted, 'hex'))
}

/** The identifier is the email address or the name. */
export function accountOfPassword(store: Store, identifier: string, password: string): StoredAccount | undefined {
  // Emails are compared in lower case and names exactly as typed; an email match wins over a name
  // match.
  const account =
    store.first('account', { email: identifier.toLowerCase() }) ?? store.first('account', { name: identifier })
  return account && passwordMatches(password, account.passwordHash) ? account : undefined
}

export function sessionCreate(store: Store, accountId: string, now: Date): { access_token: string } {
  const token = secretCreate()
  store.insert('session', { id: secretHash(token), accountId, createdAt: now.toISOString() })
  return { access_token: token }
}

export function accountCreate(store: Store, account: Partial<StoredAccount> & { name: string }, now: Date) {
  // The caller's fields are spread last, so they replace the defaults, even the id.
  const created = store.insert('account', {
    id: idNew(),
    email: '',
    passwordHash: null,
    tagline: null,
    thumb: null,
    banner: null,
    type: 'USER',
    betaFeatures: null,
    nsfwEnabled: true,
    discordId: null,
    raUsername: null,
    country: 'US',
    createdAt: now.toISOString(),
    ...account,
  })
  collectionsEnsure(store, created.id)
  return created
}

/** Two collections exist for every account. */
export function collectionsEnsure(store: Store, accountId: string) {
  for (const [kind, title] of [
    ['FAVORITES', 'Favorites'],
    ['DISCOVERY', 'Discovery'],
  ] as const)
    store.insert('collection', { id: idNew(), accountId, kind, title, description: null })
}

export function accountOfToken(
  store: Store,
  token: string | undefined,
  computerName: string | undefined,
): StoredAccount | undefined {
  const session = token ? store.get('session', secretHash(token)) : undefined
  const account = session && store.get('account', session.accountId)
  // Without a computer name the account stays unclaimed, and a later call can still claim it.
  if (account?.isUnclaimed && computerName) return computerClaim(store, account, computerName)
  return account
}

/** The demo library belongs to the first computer that signs in to it. */
function computerClaim(store: Store, account: StoredAccount, computerName: string): StoredAccount {
  return store.transaction(() => {
    for (const kind of Object.keys(recordKinds) as StoredKind[]) {
      const fields: readonly string[] = recordKinds[kind].fields
      // Only kinds that list both fields are touched, because the statement below filters on both.
      if (!fields.includes('accountId') || !fields.includes('computerName')) continue
      store.rows(
        `UPDATE "${kind}" SET data = json_set(data, '$.computerName', ?) WHERE accountId = ? AND computerName = ?`,
        computerName,
        account.id,
        UNCLAIMED_COMPUTER,
      )
    }
    // Once the flag is cleared, accountOfToken no longer comes here, so a second computer moves
    // nothing.
    return store.change('account', account, { isUnclaimed: false })
  })
}

export function profileRecord(account: StoredAccount, addresses: Addresses): Profile & { raUsername: string | null } {
  return {
    id: account.id,
    name: account.name,
    email: account.email,
    tagline: account.tagline,
    thumb: addresses.media(account.thumb),
    type: account.type,
    betaFeatures: account.betaFeatures,
    nsfwEnabled: account.nsfwEnabled,
    discordId: account.discordId,
    raUsername: account.raUsername,
  }
}

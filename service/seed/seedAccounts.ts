/*
 * Puts the demo accounts and a session for each into the store. Both ids come from the token:
 * demoAccountId makes that of the account, secretHash that of the session, which points back to
 * the account.
 */
import { accountCreate, secretHash } from '../endpoints/session/accounts'
import { idOf } from '../store/ids'
import type { StoredAccount } from '../store/recordKinds'
import type { Store } from '../store/Store'

interface DemoAccount extends Partial<StoredAccount> {
  token: string
  name: string
}

/** Accounts for everybody who tries the program, with fixed tokens. The service listens on this computer only. */
const demoAccounts: DemoAccount[] = [
  {
    token: 'dev-player',
    name: 'Robin Player',
    email: 'player@vantor.example',
    tagline: 'One more level.',
    thumb: '/media/avatar/dev-player.svg',
    country: 'DE',
    demoText: 'A full library: games, collections, saves and history',
  },
  {
    token: 'dev-admin',
    name: 'Alex Admin',
    email: 'admin@vantor.example',
    tagline: 'Keeps the lights on.',
    thumb: '/media/avatar/dev-admin.svg',
    type: 'ADMIN',
    betaFeatures: { challenge_author: true, campaign_rewards_preview: true, library_front_cover_ai: true },
    country: 'CA',
    demoText: 'The same library, with everything an administrator sees',
  },
  {
    token: 'dev-new',
    name: 'Noa Newcomer',
    email: 'new@vantor.example',
    country: 'JP',
    demoText: 'Nothing yet: no games, no emulators',
  },
]

/**
 * Other code can work out the id of a demo account from its token, without a search in the store.
 */
export const demoAccountId = (token: string) => idOf('account', token)

export function accountsSeed(store: Store) {
  // The token is split off here, so it does not reach the account's record.
  for (const { token, ...account } of demoAccounts) {
    const id = demoAccountId(token)
    // An account from an earlier run stays as it is, and its session is not written again.
    if (store.get('account', id)) continue
    const createdAt = new Date('2024-03-02T18:30:00Z')
    accountCreate(store, { ...account, id }, createdAt)
    store.put('session', { id: secretHash(token), accountId: id, createdAt: createdAt.toISOString() })
  }
}

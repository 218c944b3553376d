/*
 * Lets somebody in a browser approve the code that a waiting program shows. `devicePage` and
 * `signUpPage` follow the same path: find the waiting code, show a form on a first visit, and on
 * POST find or create an account and tie it to the code with `deviceCodeApprove`. The code is
 * looked up anew on each request, so one that stopped waiting after the form was shown ends in
 * `tooOld` before an account is created. `discordPage` stands apart and changes an account through
 * a signed link.
 */
import { accountCreate, accountOfPassword } from '../endpoints/session/accounts'
import { deviceCodeApprove, deviceCodeWaiting } from '../endpoints/session/deviceCodes'
import type { SiteAnswer } from '../http/ServiceServer'
import type { Values } from '../http/Values'
import type { StoredAccount } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { escaped, messagePage, page } from './html'

const PROVIDERS: Record<string, string> = { google: 'Google', facebook: 'Facebook', apple: 'Apple' }

const tooOld = () =>
  messagePage('This code is not valid any more', 'Go back to Vantor and start signing in again.', false)
const signedIn = (name: string) =>
  messagePage(`Welcome, ${name}`, 'You are signed in. You can close this page and go back to Vantor.')

const nameField = `<input type="text" name="name" maxlength="40" placeholder="Your name" aria-label="Your name" autocomplete="nickname">`

/** Shown once somebody has such an account: "Approve" would lie below the window's edge otherwise. */
const passwordChoice = `
<label class="choice"><input type="radio" name="account" value="password"><span class="plus">@</span>
<span><b>An account with a password</b><small>Made on the first page of Vantor</small></span></label>
<div class="password"><input type="text" name="identifier" placeholder="Email" aria-label="Email" autocomplete="username">
<input type="password" name="password" placeholder="Password" aria-label="Password" autocomplete="current-password"></div>`

/** Such an account has no password. Without a place on the sign-in page, nobody would come back into it. */
const namedAccountCreate = (store: Store, name: string, now: Date) =>
  accountCreate(store, { name, demoText: 'Made while signing in' }, now)

function choices(store: Store, origin: string): string {
  // Only accounts with a `demoText` are offered, and `accountChosen` tests the same again, because
  // the posted id need not be one from this list.
  const accounts = store.find('account').filter((account) => account.demoText)
  const hasPasswords = store.find('account').some((account) => account.passwordHash)
  // Index 0 is falsy, so the first row gets `checked` and the others do not; an account without a
  // picture shows the first character of its name.
  const rows = accounts.map(
    (
      account,
      index,
    ) => `<label class="choice"><input type="radio" name="account" value="${account.id}"${index ? '' : ' checked'}>
${account.thumb ? `<img src="${origin}${escaped(account.thumb)}" alt="">` : `<span class="plus">${escaped(account.name[0] ?? '')}</span>`}
<span><b>${escaped(account.name)}</b><small>${escaped(account.demoText ?? '')}</small></span></label>`,
  )
  return `${rows.join('\n')}
<label class="choice"><input type="radio" name="account" value="new"><span class="plus">+</span>
<span><b>A new account</b><small>Start with your own games</small></span></label>
<div class="name">${nameField}</div>${hasPasswords ? passwordChoice : ''}`
}

function accountChosen(store: Store, choice: string, body: Values, now: Date): StoredAccount | undefined {
  // A name of blanks trims to an empty string, which `||` replaces as well; `??` would let it
  // through.
  if (choice === 'new') return namedAccountCreate(store, body.text('name')?.trim() || 'Player', now)
  // The identifier is trimmed but the password is not, since blanks can belong to it.
  if (choice === 'password')
    return accountOfPassword(store, body.text('identifier')?.trim() ?? '', body.text('password') ?? '')
  const account = store.get('account', choice)
  // Whoever made an account with a password opens it only with that.
  return account?.demoText ? account : undefined
}

/** Signing in: the program shows a code, and this page asks whose account it shall open. */
export const devicePage: SiteAnswer = ({ method, url, body, store, addresses, now }) => {
  // The approval form posts the code in a hidden field, while a link or the form below passes it
  // in the address.
  const given = body.text('code') ?? url.searchParams.get('code') ?? undefined
  if (!given)
    return page(
      'Sign in',
      `<h1>Enter your code</h1><p>Vantor shows it on the sign-in screen.</p>
<form><input type="text" name="code" required autofocus aria-label="Code"><button>Continue</button></form>`,
    )
  const code = deviceCodeWaiting(store, given, now)
  if (!code) return tooOld()
  if (method === 'POST') {
    const choice = body.textRequired('account')
    const account = accountChosen(store, choice, body, now)
    // Nothing is approved on this path, so the code can still be used for another try.
    if (!account && choice === 'password')
      return messagePage('Wrong email or password', 'Go back to the page before, and try again.', false)
    if (!account) return tooOld()
    deviceCodeApprove(store, code.id, account.id)
    return signedIn(account.name)
  }
  return page(
    'Sign in',
    `<h1>Sign in to Vantor</h1><p>${escaped(code.clientName)} asks to sign in. Check that it shows this code, and choose who plays.</p>
<div class="code">${escaped(code.userCode)}</div>
<form method="post"><input type="hidden" name="code" value="${escaped(code.userCode)}">
${choices(store, addresses.origin)}
<button>Approve</button></form>`,
  )
}

/** Creating an account through an identity provider, which this page plays as well. */
export const signUpPage: SiteAnswer = ({ method, url, body, store, now }) => {
  if (url.pathname !== '/auth/device-oauth-start') return undefined
  // A missing provider looks up the empty string, finds nothing, and ends in `tooOld` below like
  // an outdated code.
  const provider = PROVIDERS[url.searchParams.get('provider') ?? '']
  const code = deviceCodeWaiting(store, url.searchParams.get('code') ?? undefined, now)
  if (!code || !provider) return tooOld()
  if (method === 'POST') {
    const account = namedAccountCreate(store, body.text('name')?.trim() || `${provider} Player`, now)
    deviceCodeApprove(store, code.id, account.id)
    return signedIn(account.name)
  }
  return page(
    'Create your account',
    `<h1>Create your account with ${provider}</h1><p>${provider} is not asked while you use the local service: any name will do.</p>
<div class="code">${escaped(code.userCode)}</div>
<form method="post">${nameField}<button>Approve</button></form>`,
  )
}

/** Links the account to a chat name, as soon as the page is opened. */
export const discordPage: SiteAnswer = ({ url, store, addresses }) => {
  const account = store.get('account', url.searchParams.get('account') ?? '')
  // The signature covers the account id, so one made for an account does not open the link of
  // another.
  const isGenuine = account && url.searchParams.get('signature') === addresses.signature(`discord ${account.id}`, 0)
  if (url.pathname !== '/discord/link' || !isGenuine) return undefined
  // An account that has a `discordId` keeps it, so opening the link twice gives the same number.
  // Otherwise the id's number is cut below 1e9 and added to the base: an id starting with
  // `ffffffff` gives 4294967295, then 294967295, then `900294967295`.
  store.change('account', account, {
    discordId: account.discordId ?? String(900_000_000_000 + (numberOf(account.id) % 1e9)),
  })
  return messagePage('Discord is linked', 'You can close this page and go back to Vantor.')
}

/**
 * Reads the first eight characters as hexadecimal, so ids must begin with hex digits; `0000002a`
 * gives 42.
 */
const numberOf = (id: string) => Number.parseInt(id.slice(0, 8), 16)

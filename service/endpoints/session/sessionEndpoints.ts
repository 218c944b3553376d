/*
 * Answers the requests for signing up, signing in, resetting a password and editing the profile.
 * Handlers made with publicEndpoint work without an account, while those made with endpoint
 * receive the caller's account. Sign-up and login both end in sessionCreate and so return the same
 * kind of token; the device routes hand their work to deviceCodes. A password reset takes two
 * requests, joined by a passwordRequest record that is stored under the hash of the mailed code.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { endpoint, publicEndpoint } from '../../http/endpoint'
import { Refusal } from '../../http/Refusal'
import { idNew } from '../../store/ids'
import type { StoredAccount } from '../../store/recordKinds'
import { uploadStore } from '../uploads'
import { accountCreate, accountOfPassword, passwordHash, profileRecord, secretHash, sessionCreate } from './accounts'
import { deviceCodeCreate, deviceTokenPoll } from './deviceCodes'

/**
 * One hour, in milliseconds to match getTime().
 */
const PASSWORD_REQUEST_LIFE_MS = 60 * 60_000

export const sessionEndpoints = [
  publicEndpoint('GET /account/app-update-policy', ({ query, store }) => {
    const policy = store.get('updatePolicy', query.text('appCode') ?? 'VANTOR_DESKTOP')
    const currentVersion = query.text('currentVersion') ?? '0.0.0'
    // The record's id is split off so that it stays out of the answer. Without a stored policy the
    // answer forces no update and requires only 0.0.0.
    const { id: _id, ...answer } = policy ?? { id: '', forceUpdate: false, updateMessage: '', requiredVersion: '0.0.0' }
    return { ...answer, currentVersion }
  }),

  publicEndpoint('POST /account/create', ({ body, store, now }) => {
    const name = (body.text('name') ?? '').trim()
    // The email is stored in lower case because the lookups at login and reset lower-case what was
    // typed before they compare.
    const email = (body.text('email') ?? '').trim().toLowerCase()
    const password = body.text('password') ?? ''
    // The checks all run before anything is refused, so one answer can name several problems. The
    // name 'Ann' with the email 'nobody' and the password 'short' gets two: the email and the
    // length.
    const problems = [
      !name && 'Choose a username.',
      !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) && 'Enter a valid email.',
      password.length < 8 && 'The password needs at least 8 characters.',
      email && store.first('account', { email }) && 'This email is already in use.',
    ].filter((problem) => typeof problem === 'string')
    if (problems.length) throw new Refusal(400, problems)
    return sessionCreate(
      store,
      accountCreate(store, { name, email, passwordHash: passwordHash(password) }, now).id,
      now,
    )
  }),

  publicEndpoint('POST /account/login', ({ body, store, now }) => {
    const account = accountOfPassword(store, body.textRequired('identifier'), body.textRequired('password'))
    // An unknown identifier and a wrong password get the same message, so the answer does not tell
    // which accounts exist.
    if (!account) throw new Refusal(400, 'Invalid user/password')
    return sessionCreate(store, account.id, now)
  }),

  publicEndpoint('POST /auth/device/code', ({ body, store, addresses, now }) =>
    deviceCodeCreate(store, addresses, body.text('clientName') ?? 'This computer', now),
  ),

  publicEndpoint('POST /auth/device/token', ({ body, store, now }) =>
    deviceTokenPoll(store, body.text('deviceCode') ?? '', now),
  ),

  publicEndpoint('POST /account/password-requests', ({ body, store, dataFolder, now }) => {
    const email = body.textRequired('email').trim().toLowerCase()
    const account = store.first('account', { email })
    // Only a known email leads to a code and a mail, yet the answer below is the same either way
    // and does not reveal whether the account exists.
    if (account) {
      // No mail leaves this computer: it lies in the folder `mail` of the service's data.
      const token = idNew()
      const expiresAt = now.getTime() + PASSWORD_REQUEST_LIFE_MS
      // The store gets only the hash; the plain code appears in the mail alone.
      store.insert('passwordRequest', { id: secretHash(token), accountId: account.id, expiresAt })
      const mail = `To: ${email}

Reset your password with this code: ${token}
`
      // With recursive set, a folder that is already there is no error.
      mkdirSync(join(dataFolder, 'mail'), { recursive: true })
      // Mode 0o600 lets only the file's owner read the code inside.
      writeFileSync(join(dataFolder, 'mail', `${now.getTime()}.txt`), mail, { mode: 0o600 })
    }
    return { message: 'If this email belongs to an account, a verification email is on its way.' }
  }),

  publicEndpoint('POST /account/forgot-password', ({ body, store, now }) => {
    const request = store.get('passwordRequest', secretHash(body.textRequired('token')))
    const account = request && store.get('account', request.accountId)
    // The code has to be known and unexpired, and the email sent along must be that of its
    // account. A request without an email fails here, since undefined equals no stored address.
    const isValid = account && request.expiresAt > now.getTime() && account.email === body.text('email')?.toLowerCase()
    const password = body.textRequired('password')
    if (!isValid) throw new Refusal(400, 'This code is not valid any more.')
    // The length is checked before the request is removed, so a password that is too short does
    // not use up the code.
    if (password.length < 8) throw new Refusal(400, 'The password needs at least 8 characters.')
    // Removing the request makes the code good for one change only.
    store.remove('passwordRequest', request.id)
    store.change('account', account, { passwordHash: passwordHash(password) })
    return { message: 'Your password has been changed.' }
  }),

  endpoint('GET /account/profile', ({ account, addresses }) => profileRecord(account, addresses)),

  endpoint('PUT /account/update', ({ account, body, store, addresses }) => {
    // Only fields present in the body are changed. A tagline sent as null is cleared, while one
    // left out stays as it is.
    const changes: Partial<StoredAccount> = {}
    if (body.has('name')) changes.name = body.textRequired('name').trim()
    if (body.has('tagline')) changes.tagline = body.text('tagline') ?? null
    if (body.has('nsfwEnabled')) changes.nsfwEnabled = body.flag('nsfwEnabled') ?? true
    if (body.has('raUsername')) {
      // Null unlinks the name and needs no key. For 'Demo' the expected hash is read from the
      // setting 'raKey:demo'; a name without such a setting is refused, because undefined never
      // equals a hash.
      const raUsername = body.text('raUsername') ?? null
      // The key only proves that the name is the player's own; it is not kept.
      const keyHash = raUsername && store.get('setting', `raKey:${raUsername.toLowerCase()}`)?.value
      if (raUsername && keyHash !== secretHash(body.text('raPassword') ?? ''))
        throw new Refusal(400, 'Invalid RetroAchievements credentials')
      changes.raUsername = raUsername
    }
    return profileRecord(store.change('account', account, changes), addresses)
  }),

  endpoint('POST /account/profile/avatar', ({ account, files, store, addresses }) => {
    // The account keeps only what uploadStore returns; addresses.media turns it into an address
    // here just as profileRecord does, so both answers agree.
    const thumb = uploadStore(store, 'avatar', files[0])
    store.change('account', account, { thumb })
    return { thumb: addresses.media(thumb) }
  }),

  endpoint('GET /discord/account-link/url', ({ account, addresses }) => ({
    url: `${addresses.origin}/discord/link?account=${account.id}&signature=${addresses.signature(`discord ${account.id}`, 0)}`,
  })),

  endpoint('POST /account/logs-upload', ({ account, files, store, addresses }) => {
    // Refuses both a missing file and an empty one.
    if (!files[0]?.bytes.length) throw new Refusal(400, 'No log file was sent')
    const id = idNew()
    store.insert('upload', { id, kind: 'log', fileName: `${account.id}-logs.gz`, mime: 'application/gzip' })
    // The content is put under the same id as the upload record, and the signed address is built
    // from that id too.
    store.contentPut(id, files[0].bytes)
    return { url: addresses.signed('logs', id, 'logs.gz') }
  }),
]

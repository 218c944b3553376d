/*
 * Maps the names of the account operations to the HTTP call each one makes. `serviceTable` takes
 * the channel type first and the rows second; where values are sent, `sends` lists their field
 * names in order.
 */
import type { AuthCalls } from '../../../common/channel/auth'
import { serviceTable } from './ServiceRow'

export const accountTable = serviceTable<AuthCalls>()({
  login: { call: 'POST /account/login', sends: ['identifier', 'password'] },
  signup: { call: 'POST /account/create', sends: ['name', 'email', 'password'] },
  deviceTokenPoll: { call: 'POST /auth/device/token', sends: ['deviceCode'] },
  forgotPassword: { call: 'POST /account/forgot-password', sends: ['email', 'token', 'password'] },
  passwordRequestCreate: { call: 'POST /account/password-requests', sends: ['email'] },
  profileGet: { call: 'GET /account/profile' },
  discordAccountLinkUrlGet: { call: 'GET /discord/account-link/url' },
})

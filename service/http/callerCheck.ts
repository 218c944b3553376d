import type { IncomingHttpHeaders } from 'node:http'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import { Refusal } from './Refusal'

const HOST_NAMES = ['localhost', '127.0.0.1']

/**
 * Any web page that the player visits can reach this server, and the tokens of the demo players are no secret. A page
 * that calls it or sends it a form is known by its Origin header, one whose own host name leads to this computer (DNS
 * rebinding) by its Host header. Pictures are loaded without an Origin, but no page can read what it loads that way.
 */
export function callerCheck({ host = '', origin }: IncomingHttpHeaders) {
  const isOwnHost = HOST_NAMES.includes(host.replace(/:\d+$/, ''))
  const isOwnPage = origin === undefined || origin === PAGE_ORIGIN || origin === `http://${host}`
  if (!isOwnHost || !isOwnPage) throw new Refusal(403, 'Only Vantor and the pages of this service may ask')
}

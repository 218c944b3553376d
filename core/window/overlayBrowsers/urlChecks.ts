const SCHEME = /^[a-z][a-z0-9+.-]*:/i
const EVENT_PATH = /^\/event\/\d+(-[^/]*)?$/i
const PLAYJAM_HUB_PATH = '/hub/20314'

/** Any page of the web; an address without a scheme is taken as a secure one. */
export function webUrlCheck(text: string): string {
  if (!text) throw new Error('URL is empty')
  const url = new URL(SCHEME.test(text) ? text : `https://${text}`)
  if (url.protocol !== 'http:' && url.protocol !== 'https:')
    throw new Error(`Unsupported URL protocol: ${url.protocol}`)
  return url.href
}

/** Only the pages whose content the service knows how to read. */
export function importUrlCheck(text: string, host: string): string {
  const url = new URL(text)
  const path = url.pathname.replace(/\/+$/, '')
  const isApproved = EVENT_PATH.test(path) || path === PLAYJAM_HUB_PATH
  if (!isApproved || url.protocol !== 'https:' || url.hostname !== host.toLowerCase())
    throw new Error('Only approved RetroAchievements event and PlayJam pages can be imported')
  url.hash = ''
  return url.href
}

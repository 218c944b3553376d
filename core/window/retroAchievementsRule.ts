// The cores of the in-app emulator speak to the RetroAchievements site by themselves. It wants to know the emulator by the
// User-Agent, which no page may set, and lets no page of another site read its answers. So the core asks for them.
import type { RequestRule } from '../../desktop/Desktop'

const OPEN_HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': '*',
  'access-control-allow-methods': 'GET, POST, OPTIONS',
  'access-control-expose-headers': '*',
}
const SENT_HEADERS = ['accept', 'accept-language', 'content-type']
const ANSWER_LIMIT_MS = 30_000

export const retroAchievementsRule = (siteHost: string): RequestRule => ({
  urlPattern: `*${siteHost}*/dorequest.php*`,
  async answer({ url, method, headers, body }) {
    const { hostname, pathname } = new URL(url)
    const isOfSite = hostname === siteHost || hostname.endsWith(`.${siteHost}`)
    if (!isOfSite || pathname !== '/dorequest.php') return null
    if (method === 'OPTIONS') return { status: 204, headers: OPEN_HEADERS, body: Buffer.alloc(0) }
    const passed = Object.entries(headers).filter(([name]) => SENT_HEADERS.includes(name.toLowerCase()))
    const response = await fetch(url, {
      method,
      headers: { ...Object.fromEntries(passed), 'User-Agent': `RetroArch/1.22.2 (${process.platform})` },
      body: body.length ? new Uint8Array(body) : undefined,
      signal: AbortSignal.timeout(ANSWER_LIMIT_MS),
    })
    const type = response.headers.get('content-type') ?? 'application/json'
    return {
      status: response.status,
      headers: { ...OPEN_HEADERS, 'content-type': type },
      body: Buffer.from(await response.arrayBuffer()),
    }
  },
})

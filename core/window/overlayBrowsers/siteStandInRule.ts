import type { RequestRule } from '../../../desktop/Desktop'

const SENT_HEADERS = ['accept', 'content-type', 'cookie']
const ANSWER_LIMIT_MS = 30_000

/**
 * While developing, the local service answers for a site under the site's real addresses. Null where the site answers for
 * itself.
 */
export function siteStandInRule(siteHost: string, standInUrl: string): RequestRule | null {
  if (new URL(standInUrl).hostname === siteHost) return null
  return {
    urlPattern: `https://${siteHost}/*`,
    async answer({ url, method, headers, body }) {
      const { pathname, search } = new URL(url)
      const passed = Object.entries(headers).filter(([name]) => SENT_HEADERS.includes(name.toLowerCase()))
      const response = await fetch(new URL(pathname + search, standInUrl), {
        method,
        headers: Object.fromEntries(passed),
        body: body.length ? new Uint8Array(body) : undefined,
        // The browser itself follows redirects, so that the page's address changes, too.
        redirect: 'manual',
        signal: AbortSignal.timeout(ANSWER_LIMIT_MS),
      })
      const kept = [...response.headers].filter(([name]) => ['content-type', 'location', 'set-cookie'].includes(name))
      return {
        status: response.status,
        headers: Object.fromEntries(kept),
        body: Buffer.from(await response.arrayBuffer()),
      }
    },
  }
}

// The RetroAchievements site offers no interface for taking an unlock back, so this signs in to it as a browser does and
// asks what the site's own pages ask. Nothing of the session outlives a call.
import type { RaWebDeleteResult } from '../../common/channel/vantor/achievements'
import { answerRead } from '../api/serviceFetch'
import { loggerGet } from '../system/LoggerApi'

export interface UnlockDeletion {
  username: string
  password: string
  achievementId: number
}

const USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/147.0.0.0 Safari/537.36'
const REQUEST_LIMIT_MS = 60_000
const LOGGED_LENGTH = 200
const BLOCKED_STATUSES = [403, 503]
const REDIRECT_STATUSES = [301, 302]

const FORM_TOKEN_PATTERNS = [
  /<meta\s+name="csrf-token"\s+content="([^"]+)"/i,
  /<[^>]*name="_token"[^>]*\svalue="([^"]+)"/i,
  /<[^>]*value="([^"]+)"[^>]*name="_token"/i,
]
const USER_FIELDS = ['user', 'username', 'email', 'login']

class SiteSession {
  private readonly cookies = new Map<string, string>()

  constructor(readonly site: string) {}

  async request(url: string, options: RequestInit): Promise<Response> {
    const response = await fetch(url, {
      ...options,
      headers: { 'User-Agent': USER_AGENT, ...this.cookieHeaderGet(), ...options.headers },
      redirect: 'manual',
      signal: AbortSignal.timeout(REQUEST_LIMIT_MS),
    })
    for (const cookie of response.headers.getSetCookie()) {
      const [, name, value] = /^([^=;]+)=([^;]*)/.exec(cookie) ?? []
      if (name) this.cookies.set(name, value)
    }
    return response
  }

  isSignedIn(): boolean {
    return [...this.cookies.keys()].some((name) => name.toLowerCase().includes('session'))
  }

  /** The token that the site's own scripts send along, as they read it from its cookie. */
  scriptTokenGet(): string {
    const token = this.cookies.get('XSRF-TOKEN') ?? ''
    try {
      return decodeURIComponent(token)
    } catch {
      return token
    }
  }

  private cookieHeaderGet(): { Cookie?: string } {
    const cookies = [...this.cookies].map(([name, value]) => `${name}=${value}`)
    return cookies.length ? { Cookie: cookies.join('; ') } : {}
  }
}

/** Deletes one achievement unlock of the player at the site. Every refusal is an answer; a lost connection is thrown. */
export async function raWebLoginAndAchievementDelete(
  { username, password, achievementId }: UnlockDeletion,
  siteUrl: string,
): Promise<RaWebDeleteResult> {
  if (!/^\d+$/.test(String(achievementId))) throw new Error(`"${achievementId}" is no achievement id`)
  const session = new SiteSession(new URL(siteUrl).origin)
  const refusal = await signIn(session, username, password)
  if (refusal) return refusal
  const { site } = session
  const response = await session.request(`${site}/internal-api/user/achievement/${achievementId}`, {
    method: 'DELETE',
    headers: {
      Accept: 'application/json, text/plain, */*',
      Origin: site,
      Referer: `${site}/achievement/${achievementId}`,
      'X-Requested-With': 'XMLHttpRequest',
      'X-Xsrf-Token': session.scriptTokenGet(),
    },
  })
  const { status, ok } = response
  const data = await answerRead(response)
  if (ok) return { ok, status, data }
  return { ok, status, error: (typeof data === 'string' ? data : JSON.stringify(data)) || `HTTP ${status}` }
}

/** Returns the reason why the sign-in failed, or null when it succeeded. */
async function signIn(session: SiteSession, username: string, password: string): Promise<RaWebDeleteResult | null> {
  const { site } = session
  const refusalOf = (status: number, loginError: string) => ({ ok: false, status, loginError })

  const loginPage = await session.request(`${site}/login`, { headers: { Accept: 'text/html' } })
  const html = await loginPage.text()
  if (BLOCKED_STATUSES.includes(loginPage.status))
    return refusalOf(loginPage.status, 'Login page blocked (Cloudflare or rate limit).')
  if (loginPage.status >= 400) return refusalOf(loginPage.status, `GET /login failed: HTTP ${loginPage.status}`)
  const formToken = FORM_TOKEN_PATTERNS.map((pattern) => pattern.exec(html)?.[1]).find(Boolean)
  if (!formToken) {
    loggerGet().warn('[raWebInternal] no CSRF token in /login HTML')
    return refusalOf(0, 'Could not read CSRF token from login page.')
  }

  const userField = USER_FIELDS.find((name) => html.includes(`name="${name}"`)) ?? USER_FIELDS[0]
  let answer = await session.request(`${site}/login`, {
    method: 'POST',
    headers: {
      Accept: 'text/html,application/xhtml+xml',
      'Content-Type': 'application/x-www-form-urlencoded',
      Origin: site,
      Referer: `${site}/login`,
    },
    body: new URLSearchParams([
      ['_token', formToken],
      [userField, username],
      ['password', password],
    ]).toString(),
  })
  const location = answer.headers.get('location')
  if (location && REDIRECT_STATUSES.includes(answer.status)) {
    // The session's cookies must not be sent to another site that this one redirects to.
    const target = URL.canParse(location, site) ? new URL(location, site) : null
    if (target?.origin !== site) return refusalOf(answer.status, 'Login was redirected to another site.')
    answer = await session.request(target.href, { headers: { Accept: 'text/html' } })
  }
  if (!session.isSignedIn()) {
    const said = textShown(await answer.text(), password)
    loggerGet().warn(`[raWebInternal] login may have failed; no session cookie. status=${answer.status} body=${said}`)
    return refusalOf(answer.status, 'Login did not return a session cookie. Check username/password.')
  }
  if (!session.scriptTokenGet()) return refusalOf(0, 'No XSRF-TOKEN after login; cannot call internal API.')
  return null
}

/** The visible text of a page, for the log. Tags and scripts are left out: they can hold tokens and passwords. */
function textShown(html: string, password: string): string {
  const text = html.replace(/<(script|style)\b.*?(<\/\1>|$)/gis, ' ').replace(/<[^>]*(>|$)/g, ' ')
  return text.replaceAll(password, '…').replace(/\s+/g, ' ').trim().slice(0, LOGGED_LENGTH)
}

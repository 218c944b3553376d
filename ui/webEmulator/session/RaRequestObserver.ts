// The core that runs a game speaks with the RetroAchievements site by itself, through the page's own requests. While a
// game runs these are watched, and what they tell is told to the screen. No request and no answer is changed.
import { accountGuard } from '../../state/account/accountStores'
import { topicCreate } from './topic'

export interface RaAward {
  raAchievementId: number
  hardcore: boolean
}

export interface RaSessionStart {
  command: 'startsession' | 'achievementsets'
  raGameId: number | null
  statusCode: number
  /** Whether the site has achievements for the game. */
  supported: boolean
}

export interface RaLogin {
  statusCode: number
  success: boolean
}

/** A picture of the game or of one of its achievements. */
export interface RaMedia {
  imageUrl: string
}

const awards = topicCreate<RaAward>()
const sessionStarts = topicCreate<RaSessionStart>()
const logins = topicCreate<RaLogin>()
const media = topicCreate<RaMedia>()
// What an earlier game was refused says nothing of the next.
const refusals = topicCreate<void>(0)

export const onRaAchievementAwarded = awards.subscribe
export const onRaSessionStart = sessionStarts.subscribe
export const onRaLogin = logins.subscribe
export const onRaMediaFetched = media.subscribe
/** The site does not take the player or the game, and the core goes on without achievements. */
export const onRaRefused = refusals.subscribe

const SESSION_COMMANDS: unknown[] = ['startsession', 'achievementsets'] satisfies RaSessionStart['command'][]
const GAME_ID_NAMES = ['g', 'i', 'game']
const PICTURE_PATH = /^\/(?:Images\/\d+|Badge\/(?!0+(?:_[\w-]*)?\.png$)[^/]+)\.png$/i

/** What a request asks of the site; null where that is nothing to be told about. */
interface Question {
  award: RaAward | null
  sessionStart: Pick<RaSessionStart, 'command' | 'raGameId'> | null
  isLogin: boolean
  imageUrl: string | null
  /** The player who was signed in then still is. */
  isCurrentAccount(): boolean
}

interface Answer {
  status: number
  textGet(): Promise<string> | string
}

const isOk = (status: number) => status >= 200 && status < 300
/** The core asks again later. */
const isTrouble = (status: number) => status >= 500 || status === 429

/** Null for a request to anybody else. */
function siteUrlGet(address: string | URL): URL | null {
  if (!URL.canParse(String(address), location.href)) return null
  const url = new URL(address, location.href)
  const siteHost = new URL(ipc.retroAchievementsUrl).host
  const isOfSite = url.host === siteHost || url.host.endsWith(`.${siteHost}`) || url.host === mediaHostGet()
  return isOfSite ? url : null
}

const mediaHostGet = () => new URL(ipc.retroAchievementsMediaUrl).host

function questionRead(url: URL, body: unknown): Question {
  const sent = new URLSearchParams(bodyText(body))
  const asked = /\/dorequest\.php$/i.test(url.pathname) ? url.searchParams : new URLSearchParams()
  const session = [sent, asked].find((values) => SESSION_COMMANDS.includes(values.get('r')))
  const raAchievementId = sent.get('r') === 'awardachievement' ? idRead(sent.get('a')) : null
  return {
    award: raAchievementId === null ? null : { raAchievementId, hardcore: sent.get('h') === '1' },
    sessionStart: session
      ? {
          command: session.get('r') as RaSessionStart['command'],
          raGameId: GAME_ID_NAMES.map((name) => idRead(session.get(name))).find(Boolean) ?? null,
        }
      : null,
    isLogin: sent.get('r') === 'login2' || asked.get('r') === 'login2',
    imageUrl: url.host === mediaHostGet() && PICTURE_PATH.test(url.pathname) ? url.href : null,
    isCurrentAccount: accountGuard(),
  }
}

function bodyText(body: unknown): string {
  if (typeof body === 'string' || body instanceof URLSearchParams) return String(body)
  if (!(body instanceof FormData)) return ''
  return String(
    new URLSearchParams([...body].filter((field): field is [string, string] => typeof field[1] === 'string')),
  )
}

const idRead = (text: string | null): number | null => {
  const id = Number.parseInt(text ?? '', 10)
  return id > 0 ? id : null
}

/** The site also refuses with a good HTTP status. */
function statusRead(status: number, text: string): { statusCode: number; supported: boolean } {
  let refusal: { Status?: unknown; Success?: unknown } | null = null
  try {
    refusal = JSON.parse(text)
  } catch {
    // An error page. Its HTTP status tells enough.
  }
  const statusCode = typeof refusal?.Status === 'number' ? refusal.Status : status
  return { statusCode, supported: isOk(statusCode) && refusal?.Success !== false }
}

async function answerTell(question: Question, { status, textGet }: Answer) {
  const { award, sessionStart, isLogin, imageUrl } = question
  if (!question.isCurrentAccount()) return
  if (award && isOk(status)) awards.publish(award)
  if (sessionStart || isLogin) {
    const { statusCode, supported } = statusRead(status, await textGet())
    if (sessionStart) sessionStarts.publish({ ...sessionStart, statusCode, supported })
    if (isLogin) logins.publish({ statusCode, success: supported })
    if (!supported && !isTrouble(status)) refusals.publish()
  }
  if (imageUrl && isOk(status)) media.publish({ imageUrl })
}

const failureLog = (error: unknown) => console.error('[RA] An answer of the site could not be read:', error)

function fetchObserved(fetchSaved: typeof fetch): typeof fetch {
  return async (input, init) => {
    const url = siteUrlGet(input instanceof Request ? input.url : input)
    const question = url && questionRead(url, init?.body)
    const answer = await fetchSaved.call(globalThis, input, init)
    if (!question) return answer
    const textGet = () => answer.clone().text()
    await answerTell(question, { status: answer.status, textGet }).catch(failureLog)
    return answer
  }
}

type RequestPrototype = Pick<XMLHttpRequest, 'open' | 'send'>

function requestObserved({ open, send }: RequestPrototype): RequestPrototype {
  const urls = new WeakMap<XMLHttpRequest, URL>()
  return {
    open(this: XMLHttpRequest, method: string, address: string | URL, ...rest: unknown[]) {
      const url = siteUrlGet(address)
      if (url) urls.set(this, url)
      else urls.delete(this)
      Reflect.apply(open, this, [method, address, ...rest])
    },
    send(this: XMLHttpRequest, body) {
      const url = urls.get(this)
      if (url) {
        const question = questionRead(url, body)
        const textGet = () => (['', 'text'].includes(this.responseType) ? this.responseText : '')
        const onEnd = () => {
          if (this.status !== 0) answerTell(question, { status: this.status, textGet }).catch(failureLog)
        }
        this.addEventListener('loadend', onEnd, { once: true })
      }
      return send.call(this, body)
    },
  }
}

let uninstall: (() => void) | null = null

/** Begins to watch; a second call changes nothing. Answers what ends it. */
export function raObserverInstall(): () => void {
  if (!uninstall) {
    const restores = [
      replace(globalThis, { fetch: fetchObserved(globalThis.fetch) }),
      replace(XMLHttpRequest.prototype as RequestPrototype, requestObserved(XMLHttpRequest.prototype)),
    ]
    uninstall = () => {
      for (const restore of restores) restore()
    }
  }
  return raObserverUninstall
}

export function raObserverUninstall(): void {
  uninstall?.()
  uninstall = null
}

/** Puts functions in the place of others. What somebody else has replaced since is left alone when they go back. */
function replace<Target extends object>(target: Target, replacements: Partial<Target>): () => void {
  const names = Object.keys(replacements) as (keyof Target)[]
  const saved = names.map((name) => target[name])
  Object.assign(target, replacements)
  return () => {
    for (const [index, name] of names.entries()) if (target[name] === replacements[name]) target[name] = saved[index]!
  }
}

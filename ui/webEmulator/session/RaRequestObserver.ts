// The core that runs a game speaks with the RetroAchievements site by itself, through the page's own requests. While a
// game runs these are watched, and what they tell is told to the screen. No request and no answer is changed.
import { accountGuard } from '../../state/account/accountStores'
import { topicCreate } from './topic'

export interface RaAward {
  raAchievementId: number
  hardcore: boolean
}

/** A request for an award, and what became of it. */
export interface RaAwardExchange extends RaAward {
  /** What the core has sent, without what signs the player in. */
  fields: Record<string, string>
  /** A refusal is an answer of the site; `unanswered` may arrive at another try. */
  outcome: 'asked' | 'accepted' | 'refused' | 'unanswered'
}

/** The site counts what the player earns in the running game from now on. */
export interface RaSession {
  address: string
  username: string
  token: string
  gameHash: string
}

export interface RaSessionStart {
  command: 'startsession' | 'achievementsets'
  raGameId: number | null
  statusCode: number
  /** Whether the site has achievements for the game. */
  supported: boolean
}

export interface RaLogin {
  /** 0 when the site did not answer. */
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
const awardExchanges = topicCreate<RaAwardExchange>(0)
const sessions = topicCreate<RaSession>(0)
// Keeps no events for later listeners: a refusal in an earlier game says nothing about the next one.
const refusals = topicCreate<void>(0)

export const onRaAchievementAwarded = awards.subscribe
export const onRaAwardExchange = awardExchanges.subscribe
export const onRaSession = sessions.subscribe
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
  award: Omit<RaAwardExchange, 'outcome'> | null
  session: RaSession | null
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
export const isRaTrouble = (status: number) => status === 0 || status >= 500 || status === 429
/** The site refuses an award with this text when it has stored it before, and only its answer was lost. */
const ALREADY_AWARDED = /^user already has/i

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
  const { t: token = '', p: _password, ...fields } = Object.fromEntries(sent)
  const { r: command, u: username = '', m: gameHash = '' } = fields
  return {
    award: raAchievementId === null ? null : { raAchievementId, hardcore: fields.h === '1', fields },
    session: command === 'startsession' && token ? { address: url.href, username, token, gameHash } : null,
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

interface SiteWord {
  Status?: unknown
  Success?: unknown
  Error?: unknown
}

/** Null for an error page, or the page of a network that wants the player to sign in. */
function wordRead(text: string): SiteWord | null {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** The site also refuses with a good HTTP status. */
function statusRead(status: number, word: SiteWord | null): { statusCode: number; supported: boolean } {
  const statusCode = typeof word?.Status === 'number' ? word.Status : status
  return { statusCode, supported: isOk(statusCode) && word?.Success !== false }
}

/** Only the site's own word counts: an award that is taken for accepted is never sent again. */
function awardOutcomeOf(status: number, word: SiteWord | null): RaAwardExchange['outcome'] {
  if ((isOk(status) && word?.Success === true) || ALREADY_AWARDED.test(String(word?.Error ?? ''))) return 'accepted'
  return word?.Success === false && !isRaTrouble(status) ? 'refused' : 'unanswered'
}

async function answerTell(question: Question, { status, textGet }: Answer) {
  const { award, session, sessionStart, isLogin, imageUrl } = question
  if (award || sessionStart || isLogin) {
    const word = wordRead(status ? await textGet() : '')
    const { statusCode, supported } = statusRead(status, word)
    const outcome = awardOutcomeOf(status, word)
    // Also after the player has signed out: what he has earned is still his.
    if (award) awardExchanges.publish({ ...award, outcome })
    if (!question.isCurrentAccount()) return
    if (award && outcome === 'accepted')
      awards.publish({ raAchievementId: award.raAchievementId, hardcore: award.hardcore })
    if (sessionStart && status) sessionStarts.publish({ ...sessionStart, statusCode, supported })
    if (session && supported) sessions.publish(session)
    if (isLogin) logins.publish({ statusCode, success: supported })
    if ((sessionStart || isLogin) && !supported && !isRaTrouble(status)) refusals.publish()
  }
  if (imageUrl && isOk(status) && question.isCurrentAccount()) media.publish({ imageUrl })
}

const questionTell = ({ award }: Question) => award && awardExchanges.publish({ ...award, outcome: 'asked' })

const failureLog = (error: unknown) => console.error('[RA] An answer of the site could not be read:', error)

const NO_ANSWER: Answer = { status: 0, textGet: () => '' }

function fetchObserved(fetchSaved: typeof fetch): typeof fetch {
  return async (input, init) => {
    const url = siteUrlGet(input instanceof Request ? input.url : input)
    const question = url && questionRead(url, init?.body)
    if (!question) return fetchSaved.call(globalThis, input, init)
    questionTell(question)
    const answer = await fetchSaved.call(globalThis, input, init).catch(async (error) => {
      await answerTell(question, NO_ANSWER).catch(failureLog)
      throw error
    })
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
        const textGet = () =>
          this.response instanceof ArrayBuffer ? new TextDecoder().decode(this.response) : String(this.response ?? '')
        const onEnd = () => void answerTell(question, { status: this.status, textGet }).catch(failureLog)
        questionTell(question)
        this.addEventListener('loadend', onEnd, { once: true })
      }
      return send.call(this, body)
    },
  }
}

let uninstall: (() => void) | null = null

/** Begins to watch; a second call changes nothing. Returns what ends it. */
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

/** Replaces functions of an object. The returned function restores those that nobody has replaced since. */
function replace<Target extends object>(target: Target, replacements: Partial<Target>): () => void {
  const names = Object.keys(replacements) as (keyof Target)[]
  const saved = names.map((name) => target[name])
  Object.assign(target, replacements)
  return () => {
    for (const [index, name] of names.entries()) if (target[name] === replacements[name]) target[name] = saved[index]!
  }
}

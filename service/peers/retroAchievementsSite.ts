// The site of RetroAchievements as the program meets it: the calls of a running core, the pages that players import,
// the pictures of its media host, and the login through which an unlock is taken back. Its records are the service's own.

import { EVENT_PAGES, LONG_EVENT_PAGE } from '../data/raPages'
import { CACHE, type Content } from '../http/contentSend'
import type { SiteAnswer, SiteRequest } from '../http/ServiceServer'
import { escaped, page } from '../pages/html'
import { badgeDraw } from '../pictures/badgeDraw'
import { coverDraw } from '../pictures/gamePictures'
import { avatarDraw } from '../pictures/otherPictures'
import { signsOfBadge } from '../seed/smallGameSets'
import type { StoredRaGame } from '../store/curationKinds'
import { coreCall, unlockRemove, userSignIn } from './coreCalls'

const LINKS_SHOWN = 9
/** In characters: longer than the pages that the program accepts, to try its refusal. */
const LONG_PAGE_LENGTH = 5_100_000
const COOKIE = 'retroachievements_session'

const json = (answer: object, status = 200): Content => ({
  status,
  mime: 'application/json',
  bytes: Buffer.from(JSON.stringify(answer)),
})

const svgPicture = (text: string): Content => ({
  mime: 'image/svg+xml',
  bytes: Buffer.from(text),
  headers: CACHE,
})

/**
 * Decodes after splitting, so an encoded slash stays part of the segment.
 */
const lastSegment = ({ url }: SiteRequest) => decodeURIComponent(url.pathname.split('/').at(-1)!)

/** Different games on each page, the same ones every time. */
const gamesShown = ({ store }: SiteRequest, number: number): StoredRaGame[] => {
  // Games without achievements are left out, because `eventPage` takes a remainder by the number
  // of achievements and needs one to show.
  const games = store.find('raGame').filter((game) => game.achievements.length)
  // Steps through the games by 7 from a start that depends on the page: number 31 with 20 games
  // gives indexes 11, 18 and 5 first. With no games the length is 0, so no remainder by zero is
  // taken.
  return Array.from(
    { length: Math.min(LINKS_SHOWN, games.length) },
    (_, index) => games[(number + index * 7) % games.length]!,
  )
}

const gameLink = ({ id, title }: StoredRaGame) => `<a href="/game/${id}">${escaped(title)}</a>`

const hubPage: SiteAnswer = (request) => {
  const games = gamesShown(request, 31)
  return page('PlayJam', `<h1>PlayJam</h1><ul>${games.map((game) => `<li>${gameLink(game)}</li>`).join('')}</ul>`)
}

const eventPage: SiteAnswer = (request) => {
  const number = Number.parseInt(lastSegment(request), 10)
  // NaN and 0 are both refused here, so text that does not start with a number has no page.
  if (!number) return undefined
  const rows = gamesShown(request, number).map((game) => {
    // The page number picks the achievement too: 10 with 4 achievements gives index 2.
    const { id, title } = game.achievements[number % game.achievements.length]!
    return `<li><a href="/achievement/${id}">${escaped(title)}</a> from ${gameLink(game)}</li>`
  })
  const others = EVENT_PAGES.filter((other) => other !== number)
  const links = others.map((other) => `<a href="/event/${other}">Event ${other}</a>`).join(' · ')
  // The filling is a markup comment, so it makes the page long without showing.
  const filling = number === LONG_EVENT_PAGE ? `<!--${'x'.repeat(LONG_PAGE_LENGTH)}-->` : ''
  return page(`Event ${number}`, `<h1>Event ${number}</h1><ul>${rows.join('')}</ul><p>${links}</p>${filling}`)
}

const badgePicture: SiteAnswer = (request) => {
  // `00123_lock.png` gives the name `00123` and the lock `lock`; without the second part `lock` is
  // undefined and the picture keeps its colours.
  const [name = '', lock] = lastSegment(request)
    .replace(/\.png$/, '')
    .split('_')
  const signs = signsOfBadge(name)
  const picture = signs ? badgeDraw(signs) : avatarDraw(name)
  // Locked badges are grey.
  return svgPicture(lock ? picture.replace('<svg ', '<svg style="filter:grayscale(1) brightness(.6)" ') : picture)
}

const gamePicture: SiteAnswer = (request) => {
  // `parseInt` stops at the dot, so `12.png` looks up game `12`.
  const game = request.store.get('raGame', String(Number.parseInt(lastSegment(request), 10)))
  const known = game?.gameId ? request.store.get('game', game.gameId) : undefined
  // The cover needs a linked game that is in the store; otherwise the title gives the picture. An
  // unknown `raGame` gives undefined.
  return game && svgPicture(known ? coverDraw(known) : avatarDraw(game.title))
}

const userPage: SiteAnswer = (request) => {
  const name = lastSegment(request)
  return page(name, `<h1>${escaped(name)}</h1>`)
}

const loginPage: SiteAnswer = (request) => {
  const { method, body, addresses } = request
  // Computed rather than stored, so the POST and `internalCall` can check it by computing it
  // again.
  const formToken = addresses.signature('form', 0)
  if (method !== 'POST') {
    const form = `<form method="post"><input type="hidden" name="_token" value="${formToken}"><input type="text" name="user"><input type="password" name="password"><button>Sign in</button></form>`
    const answer = page('Sign in', form)
    // The same token goes into the form and this cookie: the POST checks the field, and
    // `internalCall` checks the `x-xsrf-token` header.
    return { ...answer, headers: { ...answer.headers, 'Set-Cookie': `XSRF-TOKEN=${formToken}; Path=/` } }
  }
  const name = body.text('user') ?? ''
  const isUser = body.text('_token') === formToken && userSignIn(request, name, body.text('password') ?? '')
  // Name and signature are joined by a dot, at which `internalCall` splits them again; encoding
  // keeps a semicolon in the name from ending the cookie.
  const session = `${encodeURIComponent(name.toLowerCase())}.${addresses.signature(`session ${name.toLowerCase()}`, 0)}`
  // Both outcomes redirect; the target and the session cookie tell them apart.
  return {
    status: 302,
    mime: 'text/html',
    bytes: Buffer.alloc(0),
    headers: {
      Location: isUser ? '/hub/20314' : '/login',
      ...(isUser && { 'Set-Cookie': `${COOKIE}=${session}; Path=/; HttpOnly` }),
    },
  }
}

const internalCall: SiteAnswer = (request) => {
  const { method, url, headers, addresses } = request
  const [, achievementId] = /^\/internal-api\/user\/achievement\/(\d+)$/.exec(url.pathname) ?? []
  if (method !== 'DELETE' || !achievementId) return undefined
  // Without the cookie this splits an empty string, so `signature` is undefined and the check
  // below fails.
  const [name = '', signature] = (new RegExp(`${COOKIE}=([^;]+)`).exec(headers.cookie ?? '')?.[1] ?? '').split('.')
  const isUser = signature === addresses.signature(`session ${decodeURIComponent(name)}`, 0)
  if (!isUser || headers['x-xsrf-token'] !== addresses.signature('form', 0))
    return json({ message: 'Unauthenticated.' }, 401)
  return unlockRemove(request, decodeURIComponent(name), Number(achievementId))
    ? json({ message: 'OK' })
    : json({ message: 'Not found.' }, 404)
}

/**
 * The keys match the first segment of the paths used above, such as `hub` in `/hub/20314`.
 */
export const retroAchievementsSite: Record<string, SiteAnswer> = {
  'dorequest.php': (request) => {
    const answer = coreCall(request)
    return json(answer, answer.Success ? 200 : answer.Status)
  },
  hub: hubPage,
  event: eventPage,
  user: userPage,
  Badge: badgePicture,
  Images: gamePicture,
  login: loginPage,
  'internal-api': internalCall,
}

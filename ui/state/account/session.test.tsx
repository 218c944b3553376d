/*
 * Runs the player's session against a simulated core and checks the state, the stored values and
 * the page that result. The first tests open the whole program with programOpen and look at the
 * path and the text on the screen. The later ones mount the provider alone through sessionOpen,
 * and SessionProbe copies the context into session.current, where the tests call the operations
 * and then read the outcome. Calls that change the session run inside act, so that React has
 * rendered before the next expectation reads it.
 */
import { act, render, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { BrowserRouter } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Credentials } from '../../../common/channel/localStorage'
import type { Profile } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK, SESSION_EXPIRED } from '../../../common/serviceAnswer'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'
import { AppApiStatusContext } from '../connection/AppApiStatusProvider'
import { useNavHistoryStore } from '../navigation/NavHistoryStore'
import { type AuthContextValue, AuthenticationProvider, useAuth } from './AuthenticationProvider'
import { sessionEndHold } from './sessionEndHold'
import { useProfileCatchUp } from './useProfileCatchUp'

/**
 * The path changes only after the session has read its token and perhaps asked for the profile, so
 * it is polled instead of read once.
 */
const pathIs = (path: string) => waitFor(() => expect(window.location.pathname).toBe(path))

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

// Some tests below switch to fake timers. Left in place, they would stop the waiting of later
// tests.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test.each([
  { path: '/auth/', token: undefined, opened: '/signup/' },
  { path: '/library/dashboard', token: undefined, opened: '/signup/' },
  { path: '/forgot-password', token: undefined, opened: '/forgot-password' },
  { path: '/login', token: undefined, opened: '/login' },
  { path: '/auth/', token: 'good', opened: '/library/dashboard' },
  { path: '/login/', token: 'good', opened: '/library/dashboard' },
  { path: '/auth/', token: 'old', opened: '/login/' },
])('a start at $path with the token $token opens $opened', async ({ path, token, opened }) => {
  // Any token but 'good' gets the answer for an expired session, so the row with 'old' stands for
  // a stored token that the service no longer accepts.
  const profileGet = () => (token === 'good' ? ({ id: '1', name: 'Ada' } as never) : SESSION_EXPIRED)
  // Put there before the start, so that the row with the old token can show that an expired
  // session also empties the history.
  useNavHistoryStore.getState().pushNavHistory('/library/games/game?id=7')
  await programOpen({ path, stored: { TOKEN: token }, answers: { apiAuth: { profileGet } } })
  await pathIs(opened)
  if (token === 'old') expect(useNavHistoryStore.getState().history).toEqual([])
})

test('without the service the player is signed in under the name of the last time', async () => {
  const failed = () => SERVICE_FAILURE_FALLBACK
  await programOpen({
    stored: { TOKEN: 'good', USER_NAME: 'Ada' },
    answers: {
      apiAuth: { profileGet: failed },
      apiApp: { appUpsert: failed },
      apiVantor: { recentlyPlayedGet: failed, userEmulatorsGet: failed, systemsGet: failed },
    },
  })
  await pathIs('/library/dashboard')
  expect(await screen.findByText('Ada')).toBeTruthy()
  expect(await screen.findByText('Could not load the games that you played last.')).toBeTruthy()
})

test('a profile that was out of reach at the start is asked for again once the service answers', async () => {
  const profileGet = vi.fn(() => ({ id: '1', name: 'Ada the Second' }) as never)
  // Two failures are queued before the mock falls back to its normal answer, so the new name can
  // come from the third call at the earliest.
  profileGet.mockReturnValueOnce(SERVICE_FAILURE_FALLBACK as never)
  profileGet.mockReturnValueOnce(SERVICE_FAILURE_FALLBACK as never)
  await programOpen({ stored: { TOKEN: 'good', USER_NAME: 'Ada' }, answers: { apiAuth: { profileGet } } })
  await screen.findByRole('heading', { name: 'Welcome, Ada the Second' })
  // The dashboard's radio asks for the profile, too.
  expect(profileGet.mock.calls.length).toBeGreaterThanOrEqual(3)
})

test('a token that cannot be read does not leave the player in front of an empty window', async () => {
  await programOpen({
    answers: {
      apiLocalStorage: {
        // Only the reading of the token fails. Other keys read as not stored, so the start has to
        // get over this one rejection.
        get: (key) => (key === 'TOKEN' ? Promise.reject(new Error('no disk')) : undefined),
      },
    },
  })
  await pathIs('/login/')
})

/**
 * Replaced at each render of SessionProbe. Read it anew after every act, since a value kept from
 * before still has the old state.
 */
const session = { current: null as unknown as AuthContextValue }

function SessionProbe() {
  session.current = useAuth()
  return null
}

function CatchUpProbe() {
  useProfileCatchUp()
  return null
}

interface SessionStart {
  stored?: Record<string, unknown>
  credentials?: Credentials
  children?: ReactNode
}

/** The session alone, to be driven by its operations. */
async function sessionOpen(profileGet: () => unknown, { stored = {}, credentials = {}, children }: SessionStart = {}) {
  // The tests share one window, so the path left by the previous test is overwritten. A move to
  // the dashboard or to the login page is then visible.
  window.history.replaceState(null, '', '/signup/')
  const core = ipcStandIn({
    apiLocalStorage: {
      // The object that the caller gave is read and changed in place, so a test can check
      // afterwards what was stored or removed. The credentials work the same way.
      get: (key) => stored[key],
      set: (key, value) => {
        stored[key] = value
      },
      remove: (key) => {
        delete stored[key]
      },
      credentialsGet: () => credentials,
      credentialRemove: (key) => {
        delete credentials[key]
      },
    },
    apiApp: { appUpsert: () => Promise.reject(new Error('no record')) },
    apiAuth: { profileGet: profileGet as () => Profile },
  })
  // The asynchronous act also lets the provider's first reads from storage settle, so that a test
  // starts from a session that is ready.
  await act(async () => {
    render(
      <BrowserRouter>
        <AuthenticationProvider>
          <SessionProbe />
          {children}
        </AuthenticationProvider>
      </BrowserRouter>,
    )
  })
  return { core, stored }
}

test('an answer for the last player changes nothing after another has signed in', async () => {
  let firstAnswer = (_profile: unknown) => {}
  // The first sign-in gets a promise that stays open until firstAnswer is called, the second gets
  // Grace at once. The spaces around her name check that it is trimmed.
  const answers = [new Promise((resolve) => (firstAnswer = resolve)), { id: '2', name: ' Grace ', betaFeatures: {} }]
  const { stored } = await sessionOpen(() => answers.shift())
  let first = Promise.resolve()
  // The promise is kept, not awaited: it waits for an answer that the test gives only after the
  // second sign-in.
  await act(async () => {
    first = session.current.tokenSet('token 1')
  })
  await act(() => session.current.tokenRemove())
  await act(() => session.current.tokenSet('token 2'))
  await act(async () => {
    // Ada's answer has a picture and a type, which Grace's lacks. If it were still taken,
    // userThumb and userType would no longer be null below.
    firstAnswer({ id: '1', name: 'Ada', thumb: 'https://media.example/ada.png', type: 'ADMIN' })
    await first
  })
  expect(session.current).toMatchObject({
    token: 'token 2',
    userName: 'Grace',
    userId: '2',
    userThumb: null,
    userType: null,
  })
  expect(stored).toMatchObject({ TOKEN: 'token 2', USER_NAME: 'Grace' })
})

const pair = { username: 'ada', password: 'some-key' }
// With a copy under account 1, the pair in use can be removed without loss, and it is when the
// token changes. Without copies it stays, as removing it would lose it. Signing in with the same
// token again keeps both name and pair.
test.each([
  { who: 'the next player', next: 'token 2', copies: { 1: pair }, name: null, inUse: undefined },
  // A pair of versions before the first release has no owner.
  { who: 'the next player before the pair has an owner', next: 'token 2', copies: undefined, name: null, inUse: pair },
  { who: 'the same player', next: 'token 1', copies: { 1: pair }, name: 'Ada', inUse: pair },
])('without a profile, $who has the name $name', async ({ next, copies, name, inUse }) => {
  const credentials: Credentials = { retroAchievements: pair, retroAchievementsByAccount: copies }
  await sessionOpen(() => SERVICE_FAILURE_FALLBACK, { stored: { TOKEN: 'token 1', USER_NAME: 'Ada' }, credentials })
  expect(session.current.userName).toBe('Ada')
  await act(() => session.current.tokenSet(next))
  expect(session.current).toMatchObject({ token: next, userName: name, userId: null })
  expect(credentials).toEqual({ retroAchievements: inUse, retroAchievementsByAccount: copies })
})

test('the profile is asked for until the service has one, also when it is slow', async () => {
  vi.useFakeTimers()
  // Twelve seconds is longer than the eight that a sign-in waits for its profile, so this answer
  // arrives when the session is already open without one.
  const slow = () => new Promise((resolve) => setTimeout(resolve, 12_000, { id: '1', name: 'Ada' }))
  const answers = [SERVICE_FAILURE_FALLBACK, SERVICE_FAILURE_FALLBACK, '<html>Hotel</html>', slow]
  const profileGet = vi.fn(() => {
    const answer = answers.shift()
    // The slow answer is queued as a function, so its twelve seconds count from the call that asks
    // for it, not from the start of the test.
    return typeof answer === 'function' ? answer() : answer
  })
  const status = { apiIsOnline: true, refreshApiStatus: async () => {} }
  const children = (
    <AppApiStatusContext value={status}>
      <CatchUpProbe />
    </AppApiStatusContext>
  )
  await sessionOpen(profileGet, { children })
  await act(() => session.current.tokenSet('token'))
  // One act for each second lets React render and run its effects in between. A single jump of a
  // minute would hold them back until its end.
  for (let seconds = 0; seconds < 60; seconds++) await act(() => vi.advanceTimersByTimeAsync(1000))
  expect(session.current).toMatchObject({ userId: '1', userName: 'Ada' })
  // One call for each queued answer: two failures, a page that is no profile, and the slow one.
  // Once the user id is known, the hook stops asking.
  expect(profileGet).toHaveBeenCalledTimes(4)
})

test('a refused call ends the session, but only when there is one', async () => {
  const { core } = await sessionOpen(() => ({ id: '1', name: 'Ada' }))
  const refuse = (statusCode: number) => act(async () => core.emit('auth-error', { statusCode, message: 'Refused' }))
  // Nobody is signed in yet, so the refusal must not move a visitor from the sign-up page to the
  // login page.
  await refuse(401)
  expect(window.location.pathname).toBe('/signup/')

  await act(() => session.current.tokenSet('token'))
  // A 403 refuses one call, not the token, so the session stays.
  await refuse(403)
  expect(session.current.token).toBe('token')
  // A running game goes on, and the sign-in comes when the player leaves it.
  const gameLeave = sessionEndHold()
  await refuse(401)
  expect(session.current.token).toBe('token')
  // Releasing the last hold runs the end that was kept back. The name outlasts the token and the
  // id.
  await act(async () => gameLeave())
  expect(session.current).toMatchObject({ token: null, userId: null, userName: 'Ada' })
  expect(window.location.pathname).toBe('/login/')
})

// Unlike an unreachable service, which leaves the token in place, a clear refusal drops it.
test('a new token that the service refuses does not sign in', async () => {
  await sessionOpen(() => SESSION_EXPIRED)
  await act(() => session.current.tokenSet('token'))
  expect(session.current.token).toBeNull()
  expect(window.location.pathname).toBe('/login/')
})

test('a service that takes the calls and never answers does not keep the player out', async () => {
  vi.useFakeTimers()
  await sessionOpen(() => new Promise(() => {}))
  // Not awaited, because the sign-in can finish only once the fake clock moves on.
  await act(async () => void session.current.tokenSet('token'))
  // The limit is eight seconds: after 7900 ms the player is still on the sign-up page, and 100 ms
  // later the dashboard opens without a profile.
  await act(() => vi.advanceTimersByTimeAsync(7900))
  expect(window.location.pathname).toBe('/signup/')
  await act(() => vi.advanceTimersByTimeAsync(100))
  expect(window.location.pathname).toBe('/library/dashboard')
})

test('a new picture leaves the name alone', async () => {
  await sessionOpen(() => ({ id: '1', name: 'Ada' }))
  await act(() => session.current.tokenSet('token'))
  // Only the picture is passed. The missing name means unchanged, not empty.
  act(() => session.current.updateAuthUserDisplay({ userThumb: 'https://media.example/new.png' }))
  expect(session.current).toMatchObject({ userName: 'Ada', userThumb: 'https://media.example/new.png' })
})

import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { programOpen } from '../../testing/programOpen'

const code = {
  deviceCode: 'device',
  userCode: 'AB CD',
  verificationUri: 'https://vantor.example/some/device',
  verificationUriComplete: 'https://vantor.example/some/device?code=ABCD',
  interval: undefined as unknown as number,
}

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const press = async (name: string) =>
  userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).click(await screen.findByRole('button', { name }))
const timePass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000))

/** The sign-in screens with a service that answers the polls one after another. */
async function signInOpen(path: string, polls: unknown[], start: unknown = code) {
  const opened: string[] = []
  const program = await programOpen({
    path,
    answers: {
      apiAuth: {
        deviceCodeCreate: () => start as typeof code,
        deviceTokenPoll: () => {
          const answer = polls.shift()
          if (answer instanceof Error) throw answer
          return answer as never
        },
      },
      'external-link-open': (url) => void opened.push(url),
    },
  })
  return { ...program, opened, pollsCount: () => program.core.callsOf('apiAuth', 'deviceTokenPoll').length }
}

test('a player confirms the code in the browser and is signed in', async () => {
  const pending = { status: 'pending' }
  const polls = [pending, pending, { ...pending, interval: 10 }, pending, { access_token: 'token' }]
  const { core, opened, stored, pollsCount } = await signInOpen('/login/', polls)
  await screen.findByRole('button', { name: 'Continue in browser' })
  fireEvent.keyDown(document.body, { key: 'Enter' })
  await waitFor(() => expect(pollsCount()).toBe(1))
  expect(opened).toEqual([code.verificationUriComplete])
  expect(screen.getByText(/Enter code/).textContent).toBe('Enter code AB CD in the browser window.')

  const counts: number[] = []
  for (const seconds of [5, 5, 9, 1, 10]) {
    await timePass(seconds)
    counts.push(pollsCount())
  }
  expect(counts).toEqual([2, 3, 3, 4, 5])
  await waitFor(() => expect(window.location.pathname).toBe('/library/dashboard'))
  expect(stored.TOKEN).toBe('token')
  expect(core.callsOf('apiApp', 'appUpsert')).toHaveLength(1)
})

test.each([
  { poll: { status: 'expired' }, text: 'Device login expired. Please try again.', isCodeShown: false },
  { poll: new Error('no'), text: 'Unable to check browser login status. Please try again.', isCodeShown: true },
  { start: { statusCode: 500 }, text: 'Unable to start browser login. Please try again.', isCodeShown: false },
])('"$text" lets the player try again', async ({ poll, start, text, isCodeShown }) => {
  await signInOpen('/login/', [poll], start)
  await press('Continue in browser')
  expect(await screen.findByText(text)).toBeTruthy()
  expect(screen.queryByText(/Enter code/) !== null).toBe(isCodeShown)
  expect(screen.getByRole('button', { name: 'Continue in browser' })).toHaveProperty('disabled', false)
})

const STILL_ASKING = 'The online service cannot confirm your sign-in yet. Vantor keeps asking.'

test('a lost answer neither ends the sign-in nor goes without a word', async () => {
  const silence = new Promise(() => {})
  const pending = { status: 'pending' }
  const { pollsCount } = await signInOpen('/login/', [silence, pending, { statusCode: 500 }, silence, pending])
  await press('Continue in browser')
  await timePass(15)
  expect(await screen.findByText(STILL_ASKING)).toBeTruthy()
  await timePass(5)
  expect(screen.queryByText(STILL_ASKING)).toBeNull()
  await timePass(5)
  expect(await screen.findByText(STILL_ASKING)).toBeTruthy()
  await timePass(5)
  expect(pollsCount()).toBe(4)
  await press('Continue in browser')
  expect(screen.queryByText(STILL_ASKING)).toBeNull()
})

test.each([
  { what: 'comes late, signs the player in', isLeft: false, path: '/library/dashboard' },
  { what: 'comes after he has left the screen, does not', isLeft: true, path: '/signup/' },
])('an only session that $what', async ({ isLeft, path }) => {
  let answer = (_token: object) => {}
  const { stored } = await signInOpen('/login/', [new Promise((resolve) => (answer = resolve)), { status: 'expired' }])
  await press('Continue in browser')
  await timePass(20)
  expect(await screen.findByText('Your sign-in did not come through. Please try again.')).toBeTruthy()
  if (isLeft) fireEvent.click(screen.getByText('Create an account'))
  await act(async () => answer({ access_token: 'token' }))
  await waitFor(() => expect(window.location.pathname).toBe(path))
  expect(stored.TOKEN).toBe(isLeft ? undefined : 'token')
})

test('a browser that does not open is a failure, and a left screen asks no more', async () => {
  const { core, pollsCount } = await signInOpen('/signup/', [{ status: 'pending' }])
  core.answersAdd({ 'external-link-open': () => Promise.reject(new Error('no browser')) })
  await press('Create with Apple')
  expect(await screen.findByText('Unable to start browser sign-in. Please try again.')).toBeTruthy()

  core.answersAdd({ 'external-link-open': () => undefined })
  await press('Create with Apple')
  await waitFor(() => expect(pollsCount()).toBe(1))
  await userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).click(screen.getByText('Log in here'))
  await timePass(60)
  expect(pollsCount()).toBe(1)
})

test('an account is created through a provider, with everything else out of reach meanwhile', async () => {
  const { opened } = await signInOpen('/signup/', [{ status: 'pending' }, { access_token: 'token' }])
  await press('Create with Google')
  await screen.findByText(/finish sign-in/)
  expect(opened).toEqual(['https://vantor.example/auth/device-oauth-start?provider=google&code=AB%20CD'])
  const form = screen.getByRole('heading', { name: 'Create your account' }).closest('section')!
  const controls = [...form.querySelectorAll<HTMLInputElement | HTMLButtonElement>('input, button:not([role])')]
  expect(controls).toHaveLength(7)
  expect(controls.filter((control) => !control.disabled)).toEqual([])
  expect(screen.getAllByText('Waiting for browser…')).toHaveLength(1)
  await timePass(5)
  await waitFor(() => expect(window.location.pathname).toBe('/library/dashboard'))
})

async function signUp(username: string, email: string, password: string) {
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  await user.type(await screen.findByLabelText('Username'), username)
  await user.type(screen.getByLabelText('Email'), email)
  await user.type(screen.getByLabelText('Password'), `${password}{Enter}`)
}

test.each([
  { answer: { statusCode: 400, message: ['a', 'b'] }, text: 'a b' },
  { answer: { statusCode: 400, message: 'a' }, text: 'Unable to create your account.' },
  { answer: new Error("Error invoking remote method 'apiAuth': Error: No disk"), text: 'No disk' },
])('a refused sign-up shows $text', async ({ answer, text }) => {
  const { core } = await programOpen({
    answers: { apiAuth: { signup: () => (answer instanceof Error ? Promise.reject(answer) : answer) } },
  })
  await signUp(' Ada ', 'ada@example.org', ' long enough ')
  expect(await screen.findByText(text)).toBeTruthy()
  expect(core.callsOf('apiAuth', 'signup')).toEqual([['Ada', 'ada@example.org', ' long enough ']])
})

test('an account whose first answer was lost is opened by the next attempt', async () => {
  const answers = [SERVICE_FAILURE_FALLBACK, { statusCode: 400, message: ['This email is already in use.'] }]
  const { core } = await programOpen({
    answers: { apiAuth: { signup: () => answers.shift()!, login: () => ({ access_token: 'token' }) } },
  })
  await signUp('Ada', 'ada@example.org', 'long enough')
  expect(await screen.findByText('The online service does not answer. Please try again.')).toBeTruthy()
  await press('Create account')
  await waitFor(() => expect(window.location.pathname).toBe('/library/dashboard'))
  expect(core.callsOf('apiAuth', 'login')).toEqual([['ada@example.org', 'long enough']])
})

test('the form is sent only when it can be right', async () => {
  await programOpen()
  await signUp(' ', 'ada@example', 'short')
  expect(await screen.findByText('Enter a valid email')).toBeTruthy()
  expect(screen.getByText('At least 8 characters')).toBeTruthy()
})

test.each([
  { answer: undefined, text: 'API error occurred. Please try again later.', type: 'warning' },
  { answer: { statusCode: 404, message: 'Nobody' }, text: 'Nobody', type: 'warning' },
  { answer: { statusCode: 500 }, text: 'Failed to send password reset email', type: 'warning' },
  { answer: { message: 'Look into your mail' }, text: 'Look into your mail', type: 'success' },
])('a password request is answered with "$text"', async ({ answer, text, type }) => {
  await programOpen({
    path: '/forgot-password',
    answers: { apiAuth: { passwordRequestCreate: () => answer as { message: string } } },
  })
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  await user.type(await screen.findByLabelText('Email'), 'ada@example.org{Enter}')
  expect((await screen.findByText(text)).closest('[data-type]')?.getAttribute('data-type')).toBe(type)
})

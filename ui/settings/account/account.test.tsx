import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import toast from 'react-hot-toast'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Profile } from '../../../common/records'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { AppApiStatusProvider } from '../../state/connection/AppApiStatusProvider'
import { ipcErrorMessage, raLinkErrorMessage } from '../../state/loader/channelErrors'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { AccountPage } from './AccountPage'

const profile: Profile = {
  id: '7',
  name: ' robin',
  email: 'r@example.org',
  tagline: null,
  thumb: null,
  discordId: null,
  type: 'USER',
  betaFeatures: null,
}
let core: IpcStandIn

const pageOpen = (answers: Parameters<typeof ipcStandIn>[0]) => {
  core = ipcStandIn(answers)
  render(
    <>
      <AccountPage />
      <AppToastHost />
    </>,
    { wrapper: AppApiStatusProvider },
  )
}
const tagline = () => screen.findByLabelText<HTMLInputElement>('Profile tagline')
const updateClick = () => userEvent.click(screen.getByText('Update'))

beforeEach(() => {
  URL.createObjectURL = vi.fn(() => 'blob:chosen')
  URL.revokeObjectURL = vi.fn()
  // The health check of the service gets no answer.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
})

afterEach(() => {
  vi.unstubAllGlobals()
})

test('an error in the place of the profile leaves nothing to overwrite it with, and the player can try again', async () => {
  const profileGet = vi.fn(async (): Promise<Profile> => profile)
  profileGet.mockResolvedValueOnce({ message: 'An error occurred' } as never)
  pageOpen({ apiAuth: { profileGet } })
  await screen.findByText('Your profile could not be loaded.')
  expect(screen.queryByText('Failed to fetch profile.')).toBeNull()
  expect(screen.queryByText('Update')).toBeNull()
  await userEvent.click(screen.getByText('Try again'))
  expect((await screen.findByLabelText<HTMLInputElement>('Username')).value).toBe(' robin')
  expect(screen.getByText('R')).toBeTruthy()
  expect(screen.getByText('Enabled')).toBeTruthy()
})

test('a failed reload is told until the profile is loaded again, and not by a page that opens later', async () => {
  const profileGet = vi.fn(async (): Promise<Profile> => profile)
  const pageReopen = (isFailing: boolean) => {
    cleanup()
    if (isFailing) profileGet.mockRejectedValueOnce(new Error('Away'))
    pageOpen({ apiAuth: { profileGet } })
  }
  pageReopen(false)
  await tagline()
  pageReopen(true)
  await screen.findByText('Failed to fetch profile.')
  const toasts = vi.spyOn(toast, 'error')
  pageReopen(false)
  await waitFor(() => expect(profileGet).toHaveBeenCalledTimes(3))
  await tagline()
  expect(toasts).not.toHaveBeenCalled()
  await waitFor(() => expect(screen.queryByText('Failed to fetch profile.')).toBeNull(), { timeout: 3000 })
})

test('an update sends what was typed, keeps it when the service refuses, and checks its length first', async () => {
  const accountUpdate = vi.fn(async () => profile)
  accountUpdate.mockRejectedValueOnce(new Error("Error invoking remote method 'apiAuth': Error: Taken, sorry"))
  pageOpen({ apiAuth: { profileGet: () => profile, accountUpdate } })
  fireEvent.change(await tagline(), { target: { value: 'x'.repeat(121) } })
  await updateClick()
  await screen.findByText('Tagline must be 120 characters or fewer.')
  expect(accountUpdate).not.toHaveBeenCalled()

  fireEvent.change(await tagline(), { target: { value: 'One more level' } })
  await userEvent.click(screen.getByLabelText('Enabled'))
  await updateClick()
  await screen.findByText('Taken, sorry')
  expect((await tagline()).value).toBe('One more level')
  await updateClick()
  await screen.findByText('Account updated.')
  expect(core.callsOf('apiAuth', 'accountUpdate').at(-1)).toEqual([
    { name: ' robin', tagline: 'One more level', nsfwEnabled: false },
  ])
})

test('coming back from linking Discord shows it as linked and keeps what is being typed', async () => {
  const profileGet = vi.fn(async () => profile)
  pageOpen({
    apiAuth: { profileGet, discordAccountLinkUrlGet: () => ({ url: 'https://link.example' }) },
    'external-link-open': () => undefined,
  })
  fireEvent.change(await tagline(), { target: { value: 'Half a sen' } })
  await userEvent.click(screen.getByText('Link Discord'))
  await screen.findByText('Discord authorization opened in your browser.')
  profileGet.mockResolvedValue({ ...profile, name: 'Robin', discordId: '42' })
  fireEvent.focus(window)
  await screen.findByText('Connected')
  expect((await tagline()).value).toBe('Half a sen')
  expect(screen.getByLabelText<HTMLInputElement>('Username').value).toBe('Robin')
  fireEvent.focus(window)
  expect(profileGet).toHaveBeenCalledTimes(2)
})

test('a chosen picture shows at once, and the old one comes back when the upload fails', async () => {
  let uploadFail = (_: Error) => {}
  pageOpen({
    apiAuth: {
      profileGet: () => ({ ...profile, thumb: 'http://pictures.example/old.png' }),
      profileImageUpload: () => new Promise((_, reject) => (uploadFail = reject)),
    },
  })
  const picture = () => document.querySelector('img')?.getAttribute('src')
  const file = new File(['picture'], 'me.png', { type: 'image/png' })
  file.arrayBuffer = async () => new TextEncoder().encode('picture').buffer as ArrayBuffer
  fireEvent.change(await screen.findByLabelText('Profile image'), { target: { files: [file] } })
  await waitFor(() => expect(core.callsOf('apiAuth', 'profileImageUpload')).toHaveLength(1))
  expect([picture(), screen.getByText('Uploading...').closest('button')?.disabled]).toEqual(['blob:chosen', true])
  uploadFail(new Error('too large'))
  await screen.findByText('Failed to upload profile image.')
  expect(picture()).toBe('http://pictures.example/old.png')
})

test('an answer that comes after the account changed is dropped', async () => {
  let answer = (_: Profile) => {}
  pageOpen({ apiAuth: { profileGet: () => new Promise<Profile>((resolve) => (answer = resolve)) } })
  accountStoresClear()
  answer(profile)
  await new Promise((resolve) => setTimeout(resolve))
  expect(screen.queryByText('Update')).toBeNull()
})

test.each([
  [new Error("Error invoking remote method 'apiAuth': Error: Name taken"), 'Name taken'],
  [new Error("Error invoking remote method 'apiAuth': a\nb"), 'a\nb'],
  [' plain ', 'plain'],
  [new Error('  '), 'Fallback'],
  [undefined, 'Fallback'],
])('%s reads "%s"', (error, text) => {
  expect(ipcErrorMessage(error, 'Fallback')).toBe(text)
})

test('refused RetroAchievements credentials are explained', () => {
  const text = raLinkErrorMessage(new Error("Error invoking remote method 'apiAuth': Error: Invalid User/Password."))
  expect(text).toBe('We could not verify your RetroAchievements account. Please check your username and password.')
})

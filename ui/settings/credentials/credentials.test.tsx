import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { Credentials } from '../../../common/channel/localStorage'
import type { Profile } from '../../../common/records'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { answerLater } from '../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'
import { CredentialsPage } from './CredentialsPage'
import { credentialMask } from './credentialMask'

const credentialsOf = (held: object) => ({
  credentialsGet: () => held,
  credentialsPathGet: () => '/data/credentials.json',
  credentialSet: (key: string, value: unknown) => {
    Object.assign(held, { [key]: value })
  },
  credentialRemove: (key: string) => {
    Reflect.deleteProperty(held, key)
  },
})

function pageOpen(stored: Credentials, accountUpdate: NonNullable<IpcAnswers['apiAuth']>['accountUpdate']) {
  const held = { ...stored }
  const core = ipcStandIn({
    apiAuth: { accountUpdate },
    apiLocalStorage: { set: () => undefined, ...credentialsOf(held) },
    apiVantor: { raUserCompletionProgress: () => ({ results: [], total: 0 }) },
  })
  accountStoresClear()
  render(
    <>
      <CredentialsPage />
      <AppToastHost />
    </>,
  )
  return { core, held }
}

const saveButton = () => screen.getByRole('button', { name: 'Save RetroAchievements' }) as HTMLButtonElement

test('a RetroAchievements pair is stored once the service has accepted it, and is then shown masked', async () => {
  const accountUpdate = vi.fn(async () => ({ id: 'ada' }) as Profile)
  accountUpdate.mockRejectedValueOnce(new Error('Invalid RetroAchievements credentials'))
  const { core, held } = pageOpen({}, accountUpdate)
  const username = await screen.findByLabelText<HTMLInputElement>('Username')
  await userEvent.type(username, ' robin ')
  await userEvent.type(screen.getByLabelText('Password'), '  ')
  expect(saveButton().disabled).toBe(true)
  await userEvent.type(screen.getByLabelText('Password'), 'some-key ')
  await userEvent.click(saveButton())
  await screen.findByText(/^We could not verify your RetroAchievements account/)
  expect([username.value, held]).toEqual([' robin ', {}])

  await userEvent.click(saveButton())
  await screen.findByText('so****ey')
  expect(core.callsOf('apiAuth', 'accountUpdate').at(-1)).toEqual([{ raUsername: 'robin', raPassword: 'some-key' }])
  const pair = { username: 'robin', password: 'some-key' }
  expect(held).toEqual({ retroAchievements: pair, retroAchievementsByAccount: { ada: pair } })
  await waitFor(() => expect(core.callsOf('apiVantor', 'raUserCompletionProgress')).toHaveLength(1))
})

test('a pair that the service accepts after the player has signed out is not kept for the next one', async () => {
  const late = answerLater<Profile>()
  const { core, held } = pageOpen({}, late.answer)
  await userEvent.type(await screen.findByLabelText('Username'), 'robin')
  await userEvent.type(screen.getByLabelText('Password'), 'some-key')
  await userEvent.click(saveButton())
  accountStoresClear()
  late.resolve({ id: 'ada' } as Profile)
  await new Promise((resolve) => setTimeout(resolve))
  expect([held, core.callsOf('apiLocalStorage', 'credentialSet')]).toEqual([{}, []])
})

test('a service that never answers does not hold the form for ever', async () => {
  pageOpen({}, () => new Promise<never>(() => {}))
  await userEvent.type(await screen.findByLabelText('Username'), 'robin')
  await userEvent.type(screen.getByLabelText('Password'), 'some-key')
  vi.useFakeTimers()
  fireEvent.click(saveButton())
  await act(() => vi.advanceTimersByTimeAsync(31_000))
  vi.useRealTimers()
  screen.getByText('The online service does not answer.')
  expect(saveButton().disabled).toBe(false)
})

test('a pair goes from this computer also when the account stays linked, which the player is told', async () => {
  const [pair, other] = ['robin', 'sam'].map((username) => ({ username, password: 'some-key' }))
  const pairs = { ada: pair!, bob: other! }
  const { held } = pageOpen({ retroAchievements: pair, retroAchievementsByAccount: pairs }, () => {
    throw new Error('An error occurred')
  })
  await userEvent.click(await screen.findByRole('button', { name: 'Remove RetroAchievements' }))
  await screen.findByText(/your Vantor account is still linked to RetroAchievements/)
  expect(held).toEqual({ retroAchievementsByAccount: { bob: other } })
  expect(saveButton().disabled).toBe(true)
})

test('each player who signs in finds his own RetroAchievements pair, or none', async () => {
  // Versions before the first release stored a pair without its owner.
  const held: Credentials = { retroAchievements: { username: 'robin', password: 'some-key' } }
  for (const [id, username] of [
    ['ada', 'robin'],
    ['bob', undefined],
    ['ada', 'robin'],
  ]) {
    const { unmount } = await programOpen({
      path: '/settings/credentials/',
      stored: { TOKEN: id },
      answers: {
        apiAuth: { profileGet: () => ({ id, name: id }) as Profile },
        apiLocalStorage: credentialsOf(held),
      },
    })
    await waitFor(() =>
      expect([held.retroAchievements?.username, held.retroAchievementsByAccount?.ada]).toEqual([
        username,
        { username: 'robin', password: 'some-key' },
      ]),
    )
    unmount()
  }
})

test('a player who removes his pair leaves that of another player with the same account', async () => {
  const pair = { username: 'robin', password: 'some-key' }
  const held: Credentials = { retroAchievements: pair, retroAchievementsByAccount: { ada: pair, bob: pair } }
  await programOpen({
    path: '/settings/credentials/',
    stored: { TOKEN: 'ada' },
    answers: {
      apiAuth: { profileGet: () => ({ id: 'ada', name: 'Ada' }) as Profile, accountUpdate: () => ({}) as Profile },
      apiLocalStorage: credentialsOf(held),
    },
  })
  await userEvent.click(await screen.findByRole('button', { name: 'Remove RetroAchievements' }))
  await waitFor(() => expect(held).toEqual({ retroAchievementsByAccount: { bob: pair } }))
})

test('the IGDB pair reaches nobody but the file of this computer', async () => {
  const { held } = pageOpen({ igdb: { clientId: 'old-id', clientSecret: 'old-secret' } }, () => {
    throw new Error('Nothing is sent')
  })
  await userEvent.click(await screen.findByRole('button', { name: 'Edit IGDB' }))
  const clientId = screen.getByLabelText<HTMLInputElement>('Client ID')
  expect(clientId.value).toBe('')
  await userEvent.type(clientId, 'new-id')
  await userEvent.type(screen.getByLabelText('Client Secret'), 'new-secret')
  await userEvent.click(screen.getByRole('button', { name: 'Save IGDB' }))
  await screen.findByText('ne**id')
  expect(held).toEqual({ igdb: { clientId: 'new-id', clientSecret: 'new-secret' } })
})

test.each([
  ['', ''],
  ['four', '****'],
  ['fives', 'fi*es'],
])('%j reads %j', (value, shown) => expect(credentialMask(value)).toBe(shown))

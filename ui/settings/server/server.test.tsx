import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test } from 'vitest'
import { GamepadProvider } from '../../input/GamepadProvider'
import { AppToastHost } from '../../kit/AppToasts'
import { AppSettingsProvider } from '../../state/preferences/AppSettingsProvider'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { ServerSettingsPage } from './ServerSettingsPage'

let stored: Record<string, unknown>
let core: IpcStandIn
beforeEach(() => {
  // Replaced as a whole, so that each test starts with sharing on and port 3333.
  stored = { APP_SETTINGS: { webShareEnabled: true, serverPort: 3333 } }
  const signaling = { connected: true, apiBaseUrl: 'http://service.example' }
  core = ipcStandIn({
    apiBase: { computerNameGet: () => 'Desk' },
    apiLocalStorage: {
      get: (key) => stored[key],
      set: (key, value) => {
        stored[key] = value
      },
    },
    apiExpressServer: { serverStatusGet: () => ({ status: 'running', message: '' }), restart: () => undefined },
    apiSignalingClient: {
      statusGet: () => signaling as never,
      turnCredentialsCheck: () => ({ ok: true, message: '' }),
      stop: () => undefined,
      restart: () => undefined,
    },
    apiApp: { appGet: () => undefined, appUpsert: () => ({ statusCode: 500 }) },
    'is-full-screen': () => false,
  })
})

/** The page is opened anew for another key. */
const program = (key: string) => (
  <MemoryRouter>
    <GamepadProvider>
      <AppSettingsProvider>
        <ServerSettingsPage key={key} />
        <AppToastHost />
      </AppSettingsProvider>
    </GamepadProvider>
  </MemoryRouter>
)

test('sharing that the service has not heard of being off stays off, and is told again', async () => {
  const { rerender } = render(program('first'))
  fireEvent.click(await screen.findByRole('button', { name: 'Web Play Sharing' }))
  expect(await screen.findByText('Web play sharing is off')).toBeTruthy()
  await screen.findByRole('button', { name: 'Web Play Sharing' })
  // The connection is stopped once, although the service answers the choice itself with status
  // 500.
  expect(core.callsOf('apiSignalingClient', 'stop')).toHaveLength(1)
  // From here on the service takes calls but still holds sharing as on. A page that asked before
  // telling would switch sharing back on.
  core.answersAdd({ apiApp: { appGet: () => ({ webShareEnabled: true }) as never, appUpsert: () => ({}) } })
  // The other key unmounts the first page and mounts a new one, whose opening effect finds the
  // choice marked as unsent.
  rerender(program('second'))
  await waitFor(() => expect(stored.APP_SETTINGS).toMatchObject({ webShareEnabled: false, webShareUnsent: false }))
  expect(core.callsOf('apiApp', 'appUpsert').at(-1)).toEqual([{ webShareEnabled: false, reachable: false }])
})

// 99999 lies above the highest port, 65535. 6000 is within the range but on the list of ports that
// browsers refuse to connect to.
test.each(['', 'abc', '0', '99999', '6000'])('port "%s" is refused', async (port) => {
  render(program('first'))
  fireEvent.change(await screen.findByLabelText(/Port/), { target: { value: port } })
  fireEvent.click(screen.getByRole('button', { name: 'Save & restart' }))
  expect(
    await screen.findByText(port ? /browsers do not block/ : 'Required', { selector: '.kit-field *' }),
  ).toBeTruthy()
  expect(core.callsOf('apiExpressServer', 'restart')).toEqual([])
})

test('a port that the disk does not take is no silent success', async () => {
  render(program('first'))
  fireEvent.change(await screen.findByLabelText(/Port/), { target: { value: '4444' } })
  // Swapped in only after the page has loaded, so that the failure meets the save.
  core.answersAdd({
    apiLocalStorage: {
      set: () => {
        throw new Error('ENOSPC: no space left on device, write')
      },
    },
  })
  fireEvent.click(screen.getByRole('button', { name: 'Save & restart' }))
  expect(await screen.findByText(/port could not be changed: The disk is full/)).toBeTruthy()
  // Nothing new was stored, so a restart must not be asked for.
  expect(core.callsOf('apiExpressServer', 'restart')).toEqual([])
})

import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import type { Emulator, UserEmulatorFileOverride } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useUserFileStatesStore } from '../../state/play/UserFileStatesStore'
import { type EmulatorShown, emulatorPageOpen } from '../../testing/emulatorPageOpen'

const link = (code: string, sortOrder = 1) => ({ system: { code, title: `The ${code}` }, sortOrder })
const core = (id: string, ...systems: ReturnType<typeof link>[]) =>
  ({ id, title: `Core ${id}`, core: `${id}.wasm`, os: 'WEB', enabled: true, systemEmulatorCores: systems }) as object
const cores = [core('a', link('SNES', 2), link('NES')), core('b', link('NES', 3), link('PS1')), core('c', link('GB'))]

const coreInstalled = (coreId: string, ...supportedSystems: string[]) => ({
  userEmulatorCoreId: `my-${coreId}`,
  coreId,
  path: `/mine/cores/${coreId}.wasm`,
  supportedSystems: supportedSystems as never[],
})

const webEmulator: EmulatorShown = {
  emulator: {
    title: 'Inside',
    version: '1.0',
    kind: 'CORE_FRONTEND',
    path: ' Vantor',
    os: 'WEB',
    cores: cores as Emulator['cores'],
  },
  systemCodes: ['SNES', 'NES', 'PS1'],
  installed: { installedCores: [coreInstalled('a', 'SNES', 'NES'), coreInstalled('b', 'NES', 'PS1')] },
}

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('a core of the in-app emulator is set up on a page of its own, which leads back to the list of cores', async () => {
  let stored: Partial<UserEmulatorFileOverride>[] = [
    {
      id: 'p',
      userEmulatorCoreId: 'my-a',
      fileKey: 'vantor-web-prefs.json',
      content: '{"scaleFx":true,"retroAchievementsHardcore":"true"}',
    },
  ]
  let isAway = true
  const { core } = await emulatorPageOpen({
    ...webEmulator,
    tab: 'cores',
    answers: {
      apiEmulator: {
        resourceLocationsGet: () => [
          { type: 'saves', path: '/mine/saves', editable: false },
          { type: 'cfg', path: '/mine', fileName: 'retroarch.cfg', editable: true },
          { type: 'coreOptions', path: '/mine', fileName: 'retroarch-core-options.cfg', editable: true },
        ],
      },
      apiBase: { eventCreate: () => ({}) as never },
      apiVantor: {
        accountAchievementsEvaluate: () => ({}) as never,
        userEmulatorFileOverridesGet: ({ fileKey }) =>
          (isAway
            ? { statusCode: 500 }
            : { data: stored.filter((file) => file.fileKey === fileKey), total: 1 }) as never,
        userEmulatorFileOverrideUpsert: (record) => {
          stored = [{ id: 'p', ...record }]
          return stored[0] as never
        },
      },
      apiFileSystem: { biosFilesCheckMultiple: () => [] },
    },
  })
  await userEvent.click((await screen.findAllByRole('button', { name: 'Configure' }))[0]!)
  await screen.findByRole('heading', { level: 1, name: 'Core a' })
  screen.getByText('Version 1.0 · Inside')
  expect(screen.queryByRole('tab', { name: 'BIOS' })).toBeNull()
  await screen.findByText('/mine/saves')
  await screen.findByText('Could not load display options.')

  // The stored settings could not be loaded before. The change of one must keep the other.
  isAway = false
  // The program comes without this shader.
  expect(screen.queryByRole('button', { name: 'ScaleFX' })).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: 'RetroAchievements Hardcore Mode' }))
  await waitFor(() => expect(stored[0]!.content).toBe('{"scaleFx":true,"retroAchievementsHardcore":true}'))
  expect(stored[0]).toMatchObject({ userEmulatorCoreId: 'my-a', type: 'INI_DEFAULT', os: 'WEB', contentJson: null })
  expect(core.callsOf('apiBase', 'eventCreate')).toHaveLength(1)

  await userEvent.click(screen.getByRole('button', { name: 'Back to emulator' }))
  await screen.findByRole('tab', { name: 'Cores', selected: true })
})

test('a core that is removed elsewhere leads to the list of emulators', async () => {
  await emulatorPageOpen({
    ...webEmulator,
    path: '/settings/emulators/core?id=my-b',
    answers: { apiVantor: { userEmulatorFileOverridesGet: () => ({ data: [], total: 0 }) } },
  })
  await screen.findByRole('tab', { name: 'BIOS' })
  act(() => useUserEmulatorStore.getState().removeEmulator('mine'))
  await screen.findByText('0 of 1 emulators installed')
})

test('the player sets how often games of a system save by themselves', async () => {
  useUserFileStatesStore.setState(useUserFileStatesStore.getInitialState(), true)
  const { stored } = await emulatorPageOpen({ ...webEmulator, tab: 'savestates' })
  const rows = await screen.findAllByRole('group', { name: 'Auto-save interval' })
  expect(rows.map((row) => row.parentElement!.textContent!.replace(/15s.*/, ''))).toEqual(
    ['NES', 'PS1', 'SNES'].map((code) => `Auto-save for The ${code}`),
  )
  const ofPs1 = within(rows[1]!)
  expect(ofPs1.getByRole('button', { name: '120s', pressed: true })).toHaveProperty('disabled', false)
  expect(rows[1]).toHaveProperty('disabled', true)
  await userEvent.click(screen.getByRole('button', { name: /The PS1/ }))
  await userEvent.click(ofPs1.getByRole('button', { name: '60s' }))
  ofPs1.getByRole('button', { name: '60s', pressed: true })
  await waitFor(() => expect(stored.SYSTEMS_AUTO_SAVE).toEqual({ PS1: { enabled: true, intervalSeconds: 60 } }))
})

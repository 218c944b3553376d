/*
 * Opens the whole program with prepared IPC answers and follows the mass import through its pages.
 * The first test lets an import fail at a moment it controls and checks where the player ends up.
 * The second starts with an unfinished import in storage and waits until it has been worked off.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { jobIdGet } from '../../../common/jobIdGet'
import type { Job } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { answerLater } from '../../testing/answerLater'
import { programOpen, userEmulatorsAnswer } from '../../testing/programOpen'

/**
 * Waits for the button to appear, since many of them come only after an answer has arrived.
 */
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  localStorage.clear()
  // The stores live outside the components and would carry their state into the next test. The
  // "true" replaces the whole state instead of merging into it.
  useSystemsStore.setState(useSystemsStore.getInitialState(), true)
  useUserEmulatorStore.setState(useUserEmulatorStore.getInitialState(), true)
})

test.each([
  { left: false, path: '/settings/folders/auto-import/' },
  { left: true, path: '/library/dashboard/' },
])(
  'an import that fails comes back to its page only where the player still waits for it (gone: $left)',
  async ({ left, path }) => {
    // Holds the import at its question for the install paths, so that the player can stay or leave
    // while it is still running.
    const paths = answerLater<never>()
    // A front-end with a core for SNES, which lets the row of that system read "Will install now".
    const vantor = {
      id: 'vantor',
      path: 'vantor',
      os: 'WEB',
      kind: 'CORE_FRONTEND',
      enabled: true,
      cores: [
        { id: 'snes', os: 'WEB', enabled: true, systemEmulatorCores: [{ system: { code: 'SNES' }, enabled: true }] },
      ],
    }
    await programOpen({
      path: '/settings/folders/auto-import/',
      stored: { TOKEN: 'good' },
      answers: {
        apiEmulator: { installPathsGet: paths.answer },
        apiFileSystem: {
          folderSelectDialog: () => ({ folderPath: '/roms' }),
          // The folder is not named after the system's code or title, yet it must be recognized as
          // SNES for the table to appear.
          directoryFoldersGet: () => [{ name: 'Super Famicom', path: '/roms/sfc', isDirectory: true, extension: '' }],
        },
        apiVantor: {
          systemsGet: () => ({ systems: [{ code: 'SNES', title: 'Super Nintendo' }] }) as never,
          userEmulatorsGet: () => userEmulatorsAnswer({ installCatalog: { emulators: [vantor] } }),
        },
      },
    })
    await press('Choose ROMs root')
    await screen.findByText(/Will install now/)
    await press('Start import')
    await screen.findByText('Import running in background')
    if (left) await press('Continue to dashboard')
    // Without install paths, the import fails.
    paths.resolve(null as never)
    // The message must appear in both cases. Waiting for it also ensures that the failure has been
    // handled before the path is checked; otherwise the player who left would pass the test too
    // early.
    await screen.findByText('Vantor emulator could not be installed or registered. Check the job queue for errors.')
    await waitFor(() => expect(location.pathname).toBe(path))
  },
)

test('an import in whose middle the program was closed goes on at the next start', async () => {
  const folder = { folderName: 'snes', folderPath: '/roms/snes', systemCode: 'SNES' }
  // Pending imports are stored by account. Both accounts have the same folder here, so only the
  // key can tell them apart.
  const stored: Record<string, unknown> = { TOKEN: 'good', IMPORTS_PENDING: { 1: [folder], 2: [folder] } }
  const { core } = await programOpen({
    stored,
    answers: {
      apiFileSystem: { folderValidateForLibrary: () => ({ valid: true }) },
      apiJobQueue: {
        jobAdd: (request) => {
          // Reports the job as completed in a later task, after the caller has received the id by
          // which it can recognize the job.
          setTimeout(() => core.emit('jobCompleted', { ...request, id: jobIdGet(request) } as Job))
          return jobIdGet(request)
        },
      },
      apiVantor: {
        systemsGet: () => ({ systems: [{ code: 'SNES', title: 'Super Nintendo' }] }) as never,
        userFoldersGet: () => ({ data: [], total: 0 }),
        userFolderCreate: () => ({ id: 'new' }) as never,
      },
    },
  })
  // The pending import of the other account stays stored for him.
  await waitFor(() => expect(stored.IMPORTS_PENDING).toEqual({ 1: [], 2: [folder] }))
  expect(core.callsOf('apiVantor', 'userFolderCreate')).toEqual([[{ systemCode: 'SNES', path: '/roms/snes' }]])
  // The folder is scanned before its games are matched.
  expect(core.callsOf('apiJobQueue', 'jobAdd').map(([request]) => (request as Job).type)).toEqual([
    'SYSTEM_GAMES_SCAN',
    'SYSTEM_GAMES_MATCH',
  ])
})

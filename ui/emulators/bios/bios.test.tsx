import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import type { BiosCheckResult } from '../../../common/channel/fileSystem'
import { BIOS_REQUIREMENTS } from '../../../common/systems/biosRequirements'
import { emulatorPageOpen } from '../../testing/emulatorPageOpen'

/** The core's answer to a BIOS check of a folder that holds these files. */
const folderWith =
  (...names: string[]) =>
  (_folder: string, codes: string[]) =>
    codes.map((systemCode) => {
      const { systemName, files } = BIOS_REQUIREMENTS[systemCode as 'PS1']!
      const checked = files.map(({ fileName, description, required, alternateNames = [] }) => {
        const foundAs = [fileName, ...alternateNames].find((name) => names.includes(name))
        return { fileName, description, required, found: Boolean(foundAs), foundAs }
      })
      const required = checked.filter((file) => file.required)
      return {
        systemCode,
        systemName,
        files: checked,
        allRequiredFound: required.every(({ found }) => found),
        totalFound: checked.filter(({ found }) => found).length,
        totalRequired: required.length,
      } as BiosCheckResult
    })

const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test.each([
  { names: ['scph7003.bin'], text: 'All required BIOS files present', status: 'COMPLETE', isConfirmed: true },
  { names: ['scph5500.bin'], text: 'Some BIOS files missing', status: 'PARTIAL', isConfirmed: false },
  { names: [], text: 'BIOS files not found', status: 'MISSING', isConfirmed: false },
])('a folder with $names is told as $status, once', async ({ names, text, status, isConfirmed }) => {
  const { core, changes } = await emulatorPageOpen({
    emulator: {},
    systemCodes: ['PS1'],
    tab: 'bios',
    answers: {
      apiFileSystem: {
        folderSelectDialog: () => ({ folderPath: '/bios' }),
        biosFilesCheckMultiple: folderWith(...names),
      },
      apiEmulator: { afterBiosConfirmed: () => ({ ok: true }) },
    },
  })
  await screen.findByText('BIOS path not set')
  screen.getByText('Expected PlayStation 1 BIOS Files')
  await press('Browse: BIOS path')
  await screen.findByText(text)
  await waitFor(() => expect(changes).toEqual([{ pathBios: '/bios' }, { biosStatus: status }]))
  expect(core.callsOf('apiEmulator', 'afterBiosConfirmed')).toHaveLength(isConfirmed ? 1 : 0)
  expect(screen.queryByText('(found as: scph7003.bin)')).toEqual(isConfirmed ? expect.anything() : null)

  // The player copies a file into the folder and comes back.
  core.answersAdd({ apiFileSystem: { biosFilesCheckMultiple: folderWith('scph1001.bin') } })
  act(() => void window.dispatchEvent(new Event('focus')))
  await screen.findByText('All required BIOS files present')
})

test('a front-end tells of each system of its cores, in the folder that its settings name', async () => {
  const { core, changes } = await emulatorPageOpen({
    emulator: { kind: 'CORE_FRONTEND', path: 'retroarch' },
    systemCodes: ['SEGACD', 'GBA', 'FDS', 'NES'],
    installed: { biosStatus: 'PARTIAL' },
    tab: 'bios',
    answers: {
      apiFileSystem: { biosFilesCheckMultiple: folderWith('bios_CD_U.bin') },
      apiEmulator: { resourceLocationsGet: () => [{ type: 'system', path: '/mine/system', editable: false }] },
    },
  })
  await screen.findByText('0/1 optional found')
  const rows = within(screen.getByRole('tabpanel'))
    .getAllByRole('heading', { level: 2 })
    .map((title) => title.parentElement!.parentElement!.textContent)
  expect(rows).toEqual([
    'Famicom Disk SystemBIOS files not foundMissing: disksys.rom0/1 required found',
    'Game Boy AdvanceNo required BIOS files for this system0/1 optional found',
    'Sega CDAll required BIOS files present1/1 required found',
  ])
  expect(core.callsOf('apiFileSystem', 'biosFilesCheckMultiple')).toEqual([['/mine/system', ['SEGACD', 'GBA', 'FDS']]])
  expect(changes).toEqual([])
})

test('firmware is installed once, also when the player looks elsewhere meanwhile, and a failure is told', async () => {
  let isInstalled = false
  let installEnd = (_answer: { success: boolean; message: string }) => {}
  const { core, changes } = await emulatorPageOpen({
    emulator: { title: 'Third' },
    systemCodes: ['PS3'],
    installed: { pathBios: ' /fw/Update.PUP ' },
    tab: 'firmware',
    answers: {
      apiFileSystem: { biosFilesCheckMultiple: folderWith('PS3UPDAT.PUP') },
      apiEmulator: {
        emulatorFirmwareStatus: () =>
          ({ supported: true, packageReady: true, installed: isInstalled, installable: !isInstalled }) as never,
        emulatorFirmwareInstall: () => new Promise((resolve) => (installEnd = resolve)),
      },
    },
  })
  await screen.findByText('Firmware files are present but not installed in Third.')
  expect(core.callsOf('apiFileSystem', 'biosFilesCheckMultiple')).toEqual([['/fw', ['PS3']]])
  expect(changes).toEqual([{ biosStatus: 'COMPLETE' }])
  await press('Install Firmware')
  await userEvent.click(screen.getByRole('tab', { name: 'Overview' }))
  await userEvent.click(screen.getByRole('tab', { name: 'Firmware' }))
  await press('Installing firmware…')
  expect(core.callsOf('apiEmulator', 'emulatorFirmwareInstall')).toHaveLength(1)
  await act(async () => installEnd({ success: false, message: 'Not a firmware.' }))
  await screen.findByText('Not a firmware.')

  await press('Install Firmware')
  isInstalled = true
  await act(async () => installEnd({ success: true, message: '' }))
  await screen.findByText('Firmware is installed in Third.')
})

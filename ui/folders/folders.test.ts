import { expect, test, vi } from 'vitest'
import { JobStatus, JobType, type SystemCodeType } from '../../common/enumerations'
import type { Job, LaunchEmulator } from '../../common/records'
import type { JobProgress } from '../state/jobs/JobQueueStore'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'
import { ipcStandIn } from '../testing/ipcStandIn'
import { addFolderHelpersGet, folderGateEmulatorFor } from './folderGate'
import { folderJobText } from './folderJobText'
import { folderParent } from './folderParent'
import { systemFolderRowsGet } from './systemFolderRows'

/**
 * The fields in "more" are spread last and so replace the defaults, as isAvailable does for PS2
 * below.
 */
const system = (code: SystemCodeType, title: string, more: Partial<SystemWithAvailability> = {}) =>
  ({ code, title, validExtensions: [], isAvailable: true, ...more }) as SystemWithAvailability

/**
 * The emulatorId is the id in capitals: "ryujinx" becomes "RYUJINX", the form in which the gate
 * looks for its preferred Switch emulators.
 */
const emulator = (id: string, systemCode: SystemCodeType, more: Partial<LaunchEmulator> = {}, kind = 'STANDALONE') =>
  ({
    id,
    emulatorId: id.toUpperCase(),
    pathBios: null,
    emulator: { kind, systemEmulators: [{ system: { code: systemCode } }] },
    ...more,
  }) as unknown as LaunchEmulator

// NES comes last by default because its title "famicom" starts with a small letter, which sorts
// after capitals. " STATION " must be trimmed and matched without regard to case, and it finds PS1
// by its long title. "snes" finds SNES by its code, as the title does not contain it. In the last
// case the system asked for first is installed, so it must not slip into the list of those that
// are not.
test.each([
  { wanted: {}, codes: ['PC', 'PS1', 'SNES', 'NES'] },
  { wanted: { systemCodeFirst: 'SNES' }, codes: ['SNES', 'PC', 'PS1', 'NES'] },
  { wanted: { search: ' STATION ' }, codes: ['PS1'] },
  { wanted: { search: 'snes' }, codes: ['SNES'] },
  { wanted: { listTab: 'notInstalled' as const, systemCodeFirst: 'SNES' }, codes: ['PS2'] },
])('the list for $wanted holds $codes', ({ wanted, codes }) => {
  const systems = [
    system('NES', 'famicom'),
    system('SNES', 'Super Nintendo'),
    system('PS1', 'PS One', { titleLong: 'Sony PlayStation' }),
    system('PS2', 'PS2', { titleLong: 'Sony PlayStation 2', isAvailable: false }),
    system('PC', 'PC'),
  ]
  const rows = systemFolderRowsGet(systems, {}, { listTab: 'installed', search: '', systemCodeFirst: null, ...wanted })
  expect(rows.map(({ systemCode }) => systemCode)).toEqual(codes)
})

// A separator at the end goes together with the last folder. A path without any separator comes
// back unchanged.
test.each([
  ['C:\\Roms\\SNES', 'C:\\Roms'],
  ['/home/me/roms/', '/home/me'],
  ['roms', 'roms'],
])('%s stands in %s', (path, parent) => {
  expect(folderParent(path)).toBe(parent)
})

// The numbers appear only when both current and total are known. A stage with a percentage alone
// still gives the bare text.
test.each([
  { status: JobStatus.PENDING, text: 'Queued' },
  { status: JobStatus.RUNNING, text: 'Scanning' },
  { status: JobStatus.RUNNING, progress: { stage: 'scanning', percent: 0 }, text: 'Scanning' },
  {
    status: JobStatus.RUNNING,
    progress: { stage: 'scanning', percent: 25, current: 3, total: 12 },
    text: 'Scanning 3 / 12',
  },
])('a scan that is $status with $progress reads "$text"', ({ status, progress, text }) => {
  const job = { id: 'scan', type: JobType.SYSTEM_GAMES_SCAN, systemCode: 'SNES', status } as Job
  const jobProgress: Record<string, JobProgress> = progress ? { scan: progress } : {}
  expect(folderJobText([job], jobProgress, 'SNES')).toBe(text)
  // The same job must not show up at another system.
  expect(folderJobText([job], jobProgress, 'NES')).toBeNull()
})

// The player's choice is "b" in every case, but only the second list contains it. There it wins
// over the primary "a"; the other lists fall through to the primary emulator, then to the first
// that runs PS1. The front-end is filtered out, which leaves nothing.
test.each([
  { name: 'a front-end looks after its own files', emulators: [emulator('retroarch', 'PS1', {}, 'CORE_FRONTEND')] },
  { name: 'the chosen one', emulators: [emulator('a', 'PS1', { primary: true }), emulator('b', 'PS1')], found: 'b' },
  { name: 'the primary one', emulators: [emulator('c', 'PS1'), emulator('d', 'PS1', { primary: true })], found: 'd' },
  { name: 'the first one', emulators: [emulator('x', 'PS2'), emulator('e', 'PS1'), emulator('f', 'PS1')], found: 'e' },
])('the BIOS folder that counts: $name', ({ emulators, found }) => {
  expect(folderGateEmulatorFor('PS1', emulators, { PS1: { userEmulatorId: 'b' } })?.id).toBe(found)
})

// Both emulators are on the preferred list, so its order decides: Ryujinx stands before Yuzu
// there, and the choice is not consulted.
test('Switch games look for the files of Ryujinx, whatever was chosen', () => {
  const emulators = [emulator('yuzu', 'SWITCH'), emulator('ryujinx', 'SWITCH')]
  expect(folderGateEmulatorFor('SWITCH', emulators, { SWITCH: { userEmulatorId: 'yuzu' } })?.id).toBe('ryujinx')
})

test('systems whose emulator lacks required files take no folders yet', async () => {
  // Only "/firmware" holds the required files. PS3 passes only if the name of its .PUP file is cut
  // off before the check.
  const biosFilesCheck = vi.fn((path: string) => ({ allRequiredFound: path === '/firmware' }) as never)
  const core = ipcStandIn({ apiFileSystem: { biosFilesCheck } })
  const helpers = await addFolderHelpersGet(
    [
      system('PS3', 'PS3'),
      system('PSVITA', 'Vita'),
      system('PS2', 'PS2', { biosRequired: '1' }),
      system('SATURN', 'Saturn', { bios_required: 1 }),
      system('GBA', 'GBA', { biosRequired: 0 }),
      system('SNES', 'SNES', { biosRequired: 1 }),
    ],
    [
      emulator('rpcs3', 'PS3', { pathBios: '/firmware/PS3UPDAT.PUP' }),
      emulator('vita3k', 'PSVITA', { pathBios: ' ' }),
      emulator('pcsx2', 'PS2', { pathBios: '/bios' }),
      emulator('kronos', 'SATURN', { pathBios: '/firmware' }),
      emulator('mgba', 'GBA'),
      emulator('bsnes', 'SNES'),
    ],
    {},
  )
  // PS3 and Saturn pass the check, PS2 fails it in "/bios", and PS Vita fails without a check
  // because its path is blank. GBA needs no files. SNES is marked as needing them, but stays open
  // because there are no known BIOS requirements for it.
  expect(helpers).toEqual({
    PSVITA: {
      message: 'PS Vita firmware is required before adding folders.',
      href: '/settings/emulators/emulator?id=vita3k&tab=firmware',
    },
    PS2: {
      message: 'BIOS files are required before adding folders.',
      href: '/settings/emulators/emulator?id=pcsx2&tab=bios',
    },
  })
  // One call each for PS3, PS2 and Saturn.
  expect(core.callsOf('apiFileSystem', 'biosFilesCheck')).toHaveLength(3)
})

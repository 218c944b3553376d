/*
 * Drives the debug tools through their buttons, fields and tabs, and checks both what is shown and
 * what is written. A test core supplies a small RAM that the tests change directly, playing the
 * part of the running game. Written files land in a shared record by name instead of on a disk.
 * That record has to be renewed by `filesTake` in each test that writes, or files from an earlier
 * test would still be in it. The last test leaves the screen aside and checks the writing of large
 * files.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { coreStandIn } from '../../testing/coreStandIn'
import { ipcStandIn } from '../../testing/ipcStandIn'
import type { CoreModule } from '../../webEmulator/runtime/CoreModule'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { WebEmulatorContext, type WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'
import { DebugSidebar } from './DebugSidebar'
import { type DungeonDecoder, DungeonDumpTab } from './DungeonDumpTab'
import { jsonFileCreate } from './jsonFileCreate'
import { traceExportStem, traceGroupSlug } from './ramTrace'
import { saveTraceFile } from './saveTraceFile'

/** The files that the tools have written, by name. */
let files: Record<string, ReturnType<typeof JSON.parse>>

/**
 * Starts an empty record and puts a mock writer in place of the real one. The mock is returned so
 * that a test can make a single write fail.
 */
function filesTake() {
  files = {}
  const write = vi.fn(async (name: string, content: unknown) => {
    // Content may arrive as JSON text or as an object; parsing the text lets the tests compare
    // both in the same way.
    files[name] = typeof content === 'string' ? JSON.parse(content) : content
    return { path: `/tmp/${name}` }
  })
  ipc.ramTrace.writeToProjectTmp = write
  return write
}

/**
 * Opens the sidebar on a test core, whose module can be altered for a case. `gameEnd` renders the
 * same tree with a null emulator, as when the game stops while the tools are open.
 */
function sidebarOpen(changes?: Partial<CoreModule>) {
  const core = coreStandIn(changes)
  const shown = (emulator: Corvane | null) => (
    <WebEmulatorContext value={{ emulator } as WebEmulatorSession}>
      <DebugSidebar />
    </WebEmulatorContext>
  )
  const { rerender } = render(shown(core.emulator))
  return { ...core, write: filesTake(), gameEnd: () => rerender(shown(null)) }
}

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const tabOpen = (name: string) => userEvent.click(screen.getByRole('tab', { name }))
/**
 * Sets the whole text in one change. Typed key by key, the address field would correct each
 * partial value before the next key arrived.
 */
const type = (field: HTMLElement, value: string) => fireEvent.change(field, { target: { value } })
/**
 * The options exist only after the list is opened, so they are awaited.
 */
const choose = async (list: string, option: string) => {
  await press(list)
  await userEvent.click(await screen.findByRole('option', { name: option }))
}

test('the memory is shown as it is while it is polled, for the region that the player chooses', async () => {
  const { ram, gameEnd } = sidebarOpen()
  const address = screen.getByLabelText<HTMLInputElement>('Address')
  type(address, 'fff')
  // The region still covers all 2048 bytes, so 0 is the only address at which it fits.
  expect(address.value).toBe('0')
  await choose('Len', '256 B')
  type(address, 'fff')
  // With a length of 256 the last possible start is 0x800 − 0x100 = 0x700, and 0xFFF is brought
  // down to it.
  expect(address.value).toBe('700')
  type(address, 'zz')
  await press('On by 256 bytes')
  // Neither the unreadable text nor a step beyond the last possible start moves the address.
  expect(address.value).toBe('700')
  await press('Back by 256 bytes')
  await press('Poll')
  await screen.findByText(/^0600: 00 00/)
  // Address 0x601 is the second byte of the line at 0600, and 0x41 is the letter A, so both the
  // hex and the text part of the line must change.
  ram[0x601] = 0x41
  await screen.findByText(/^0600: 00 41 .* \.A\./)
  await press('Stop')
  await choose('Len', 'Full system RAM (2.0 KiB)')
  // Choosing the full length has to move the start from 0x600 back to 0, or the region would run
  // past the end.
  expect(address.value).toBe('0')
  gameEnd()
  screen.getByText('Emulator not ready')
})

test('a core that shows no memory says so in each tool', async () => {
  // Without this export the test core offers no way to read its memory.
  sidebarOpen({ _cmd_get_memory_ptr: undefined })
  screen.getByText(/^No memory access available/)
  await tabOpen('RAM trace')
  screen.getByText(/^No memory access — RAM trace needs/)
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Export JSON' }).disabled).toBe(true)
  await tabOpen('Experiments')
  // The move buttons are disabled now, but the panel still hears keys, so this reaches the check
  // inside the dump itself.
  fireEvent.keyDown(screen.getByRole('toolbar'), { key: 'ArrowUp' })
  screen.getByText('Cannot read memory (no direct WRAM / bridge).')
  // The refused dump must not leave a file behind.
  expect(files).toEqual({})
})

test('a trace holds the whole region first, then what has changed, and starts anew with each group', async () => {
  const { ram, write } = sidebarOpen()
  await tabOpen('RAM trace')
  const [group, note] = [screen.getByLabelText('Group'), screen.getByLabelText('Step note')]
  type(group, ' Dungeon 01 ')
  await press('Export JSON')
  // The group's spaces and capitals are gone from the file name, while the file's own `group`
  // keeps the text, trimmed.
  await screen.findByText('Saved: /tmp/dungeon01-0001-base.json (full WRAM)')
  const first = files['dungeon01-0001-base.json']
  expect(first).toMatchObject({ group: 'Dungeon 01', exportSequence: 1, memoryFullReason: 'first', markers: [] })
  expect(first.snapshot.memory.bytes).toHaveLength(2048)
  // The 2048 bytes make 128 lines of 16; the last has index 127 and starts at 127 × 16 = 2032,
  // which is 0x7F0.
  expect(first.snapshot.memory.hexLines[127]).toMatch(/^07F0: 00/)

  type(note, 'After step North!')
  await press('Marker only')
  ram[7] = 9
  // Fails the next write only, so the export after it can succeed with the same note and bytes.
  write.mockRejectedValueOnce(new Error('The disk is full'))
  await press('Export JSON')
  await screen.findByText('Export failed: The disk is full')
  await press('Export JSON')
  // The failed export used up no number: the retry is still 0002, and its one change is counted
  // against export 1.
  await screen.findByText(/\(1 byte changes\)$/)
  const second = files['dungeon01-0002-after-step-north.json']
  expect(second).not.toHaveProperty('memoryFullReason')
  expect(second.markers).toMatchObject([{ kind: 'marker', note: 'After step North!' }])
  // Only the byte at offset 7 differs from the first export, so the file holds one patch in place
  // of 2048 bytes.
  expect(second.snapshot.memory).toEqual({
    mode: 'delta',
    previousExportSequence: 1,
    patchCount: 1,
    patches: [{ offset: 7, value: 9 }],
  })

  // A delta needs two regions of the same shape, so a new length forces a full dump, though the
  // numbering goes on.
  await choose('Len', '1 KiB')
  await press('Export JSON')
  await screen.findByText(/0003.*\(full WRAM\)$/)
  expect(files['dungeon01-0003-after-step-north.json'].memoryFullReason).toBe('region_changed')
  // A new group starts again at 0001 and at -base, although the step note is still filled in.
  type(group, 'Dungeon 02')
  screen.getByText('Next file: dungeon02-0001-base.json')
})

// Covers the edges of the naming: an empty group falls back to "trace", a note without usable
// characters to "snap". Groups are cut at 80 characters, and the number is padded to four digits
// but not cut, so 10000 keeps all five.
test.each([
  ['', 1, 'any', 'trace-0001-base'],
  [' --Áb_c -- D- ', 2, '?!', 'b_c-d-0002-snap'],
  ['x'.repeat(90), 10_000, ' Two  steps ', `${'x'.repeat(80)}-10000-two-steps`],
])('the file of group "%s", number %i, step "%s" is named %s', (group, sequence, note, stem) => {
  expect(traceExportStem(traceGroupSlug(group), sequence, note)).toBe(stem)
})

test('a scan keeps the places whose bytes change as they should', async () => {
  const { ram } = sidebarOpen()
  await tabOpen('Scan')
  ram.set([4, 255, 7, 20])
  await press('1. Capture baseline')
  screen.getByText('Baseline captured — 2048 bytes, all offsets are candidates.')
  // Offsets 0, 1 and 3 differ from the baseline and offset 2 stays at 7, which leaves 3
  // candidates.
  ram.set([5, 0, 7, 22])
  await press('2. Capture & filter')
  screen.getByText('Filter “Changed”: 2048 → 3 candidates.')
  await choose('Filter', 'Increased by…')
  // Measured against the capture before, offsets 0 (5 to 6) and 3 (22 to 23) rise by one. Offset 2
  // also rises by one, from 7 to 8, but an earlier step has already ruled it out, and it must not
  // come back.
  ram.set([6, 0, 8, 23])
  await press('2. Capture & filter')
  screen.getByText('$3')
  // An empty difference counts as 0. The bytes have not changed since the last capture, so both
  // candidates stay.
  type(screen.getByLabelText('Δ'), '')
  await press('2. Capture & filter')
  expect(screen.getAllByRole('listitem').map((step) => step.textContent)).toEqual([
    'changed →2048→3',
    'increased_by (1) →3→2',
    'increased_by (0) →2→2',
  ])
  await press('Export candidates JSON (tmp/)')
  await screen.findByText(/^Exported: .*\(2 offsets\)$/)
  // The file name holds the time of the export, so the content is looked up by value, not by name.
  expect(Object.values(files)).toMatchObject([
    {
      region: { address: 0, length: 2048 },
      candidateCount: 2,
      candidates: [
        { offset: 0, value: 6, cpu: '$0' },
        { offset: 3, value: 23, cpu: '$3' },
      ],
    },
  ])
})

test('each step through a dungeon is dumped, by button or arrow key', async () => {
  const { ram } = sidebarOpen()
  await tabOpen('Experiments')
  await press('Forward')
  await screen.findByText('Saved: /tmp/dungeon-0001-forward.json (full WRAM)')
  expect(files['dungeon-0001-forward.json']).toMatchObject({ memoryFullReason: 'first', phantasyStar1: null })
  ram[1]!++
  // The key is pressed in the text field and bubbles up to the panel, which handles it there.
  fireEvent.keyDown(screen.getByLabelText('Group prefix'), { key: 'ArrowLeft' })
  // The repeated event stands for a held key, which must not start another dump.
  fireEvent.keyDown(screen.getByLabelText('Group prefix'), { key: 'ArrowLeft', repeat: true })
  await screen.findByText('Saved: /tmp/dungeon-0002-turn-left.json (1 byte changes)')
  expect(files['dungeon-0002-turn-left.json']).toMatchObject({ snapshot: { note: 'move:turn-left' } })
  type(screen.getByLabelText('Group prefix'), 'Dungeon B2')
  screen.getByText('next: dungeonb2-0001-forward…')
})

test('what a decoder reads of the dungeon is shown beside its places in memory, and stored with the dump', async () => {
  const { emulator, ram } = coreStandIn()
  filesTake()
  const unknown = {
    dungeonPosition: null,
    dungeonIndex: null,
    idx000cEngineGuess: null,
    idx0075FacingGuess: null,
    idx125aMapCellGuess: null,
    idx125b: null,
    idx125c: null,
  }
  // Reads the RAM at the time of the call, so polling and dumping both see the byte as it is then.
  const decoder: DungeonDecoder = () => ({ dungeonProbe: { ...unknown, dungeonDirection: ram[778]! } })
  // The tab reads just these two fields of the region, so the rest is left out.
  const dump = { canRead: true, lengthMax: 2048 } as never
  render(<DungeonDumpTab emulator={emulator} dump={dump} decoder={decoder} />)
  // Set after the first render, so the value can appear only through a later poll.
  ram[778] = 10
  await screen.findByText('10 · 0x0A')
  // Index 778 is 0x30A, and the CPU sees this RAM from 0xC000 on, which gives $C30A.
  screen.getByText('idx0x30A ·$C30A')
  await press('Back')
  await screen.findByText(/full WRAM\)/)
  // The decoder runs again for the dump, and its result is stored beside the raw memory.
  expect(files['dungeon-0001-back.json'].phantasyStar1.dungeonProbe.dungeonDirection).toBe(10)
})

test('files of any length are written as JSON.stringify would, and long ones are not sent as text', async () => {
  const small = { a: [], b: {}, c: undefined, d: [{ e: 'ü"\n' }, null, 1.5], f: { g: [true] } }
  const list = Array.from({ length: 40_000 }, (_, at) => at)
  // The list is passed as an iterator, which JSON.stringify by itself would write as an empty
  // object; the result must still read like the plain array. Undefined fields, empty containers
  // and escaped characters must also match.
  const file = await jsonFileCreate({ ...small, list: list.values() })
  expect(await file.text()).toBe(`${JSON.stringify({ ...small, list }, null, 2)}\n`)

  const core = ipcStandIn({ apiExpressServer: { filesAddressGet: () => 'http://127.0.0.1/files' } })
  filesTake()
  // Answers the upload with a path, as the local file server would.
  vi.stubGlobal('fetch', async () => ({ ok: true, text: async () => '/files/1' }))
  await saveTraceFile('long.json', { list })
  vi.unstubAllGlobals()
  expect(core.callsOf('apiExpressServer', 'filesAddressGet')).toHaveLength(1)
  // The writer receives the path of the uploaded content, not the long text.
  expect(files['long.json']).toEqual({ path: '/files/1' })
})

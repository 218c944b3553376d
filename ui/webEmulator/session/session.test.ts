import { strToU8, unzipSync, zipSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import type { LaunchSessionWeb, RaLookup, UserGame } from '../../../common/records'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { LaunchFile } from '../runtime/LaunchFile'
import { type RomPatchProfile, romFilePatch } from '../runtime/romPatching'
import { challengeFileFind } from './challengeLaunch'
import { cheatFileParse } from './cheats'
import { controllerPortsRead, joypadConfigGet, remapFileRewrite } from './controllerPorts'
import { coreEndWatch } from './coreEndWatch'
import { coreOptionsParse } from './coreOptions'
import { discSwitch } from './discSwitch'
import { biosFilesGet, gdiTracksGet, romFilesGet } from './launchFiles'
import { romPatchSearchStart } from './romPatchSearch'

test('a cheat file of RetroArch is read in the order of its numbers', () => {
  // Number 3 stands before number 1, and numbers 0 and 2 are absent: the result is 1, 3 with no
  // gap filled. Number 1 has neither description nor code, so it is called Cheat 2, its index plus
  // one, with an empty code.
  const text = [
    '# My cheats',
    'cheat3_desc = "Say \\"hi\\""',
    'cheat3_code = "0010:63"',
    'cheat1_enable = "true"',
    'cheats = "2"',
  ].join('\r\n')
  const off = { enabled: false, enabledDefault: false }
  expect(cheatFileParse('/cheats/Lives.cht', text)).toEqual({
    id: '/cheats/Lives.cht',
    title: 'Lives',
    fsPath: '/cheats/Lives.cht',
    mode: 'retroarch_cht',
    entries: [
      { index: 1, description: 'Cheat 2', code: '', enabled: true, enabledDefault: true },
      { index: 3, description: 'Say "hi"', code: '0010:63', ...off },
    ],
  })
  expect(cheatFileParse('/cheats/Empty.cht', 'cheats = "0"')).toBeNull()
})

test('two pads share the first port, and a third has the second', () => {
  // Ports count from 1 here and from 0 in the remap file, so port 1 is written as "0" and port 2
  // as "1". Port 7 and the key `x` leave no line.
  const ports = controllerPortsRead({ '2': 2, '0': 1, '1': 1, '3': 7, x: 1 })
  const content = 'input_player1_btn_a = "8"\r\ninput_player2_btn_a = "1"\r\ninput_remap_port_p1 = "4"\r\nother = "x"'
  // Player 1's button 8 is written for both players on the shared port, which replaces player 2's
  // own "1". The old port "4" goes too, while the unrelated line stays.
  expect(remapFileRewrite(content, ports).split('\n')).toEqual([
    'input_remap_port_p1 = "0"',
    'input_remap_port_p2 = "0"',
    'input_remap_port_p3 = "1"',
    'input_player2_btn_a = "8"',
    'input_player1_btn_a = "8"',
    'other = "x"',
  ])
  expect(remapFileRewrite('a = "1"', controllerPortsRead('broken'))).toBe('a = "1"')
})

test('a pad without a port moves nobody, and no pad moves both players', () => {
  // The second pad plays for player 1, and the first one, whose port it was, for nobody.
  const ports = controllerPortsRead({ '0': 0, '1': 1 })
  // Port 0 is written as "15", not as the -1 that subtracting one would give.
  expect(remapFileRewrite('', ports)).toContain('input_remap_port_p1 = "15"\ninput_remap_port_p2 = "0"')
  const config = (stored: unknown) => joypadConfigGet({ remapFiles: [] } as never, controllerPortsRead(stored))
  expect(config({ '0': 0, '1': 1 })).toEqual({ input_player1_joypad_index: 1, input_player2_joypad_index: 15 })
  // Key -1 is no pad, so nobody holds port 1 and player 1 stays with index 0. The port '2' counts
  // although it is a string.
  expect(config({ '0': 3, '-1': 1, '1': '2' })).toEqual({
    input_player1_joypad_index: 0,
    input_player2_joypad_index: 1,
  })
  expect(config(undefined)).toEqual({})
})

test('options of a core and the tracks of a disc are read as they are written', () => {
  // Only the outer quotes are removed, a line without a key is skipped, and the later `limit` wins
  // over the earlier one.
  expect(coreOptionsParse('# a\n[b]\n palette = "my "best""\nlimit=3\n= 4\nlimit = "5"')).toEqual({
    palette: 'my "best"',
    limit: '5',
  })
  // The first line is the number of tracks. The file name is the fifth field, which may contain
  // spaces when quoted, and backslashes become slashes without a leading one.
  const gdi = ['3', '1 0 4 2352 track01.bin 0', '2 450 0 2352 "Track 02 (a b).raw" 0', '3 45000 4 2352 \\sub\\t3.bin 0']
  expect(gdiTracksGet(gdi.join('\r\n'))).toEqual(['track01.bin', 'Track 02 (a b).raw', 'sub/t3.bin'])
  expect(gdiTracksGet('3')).toEqual([])
})

test('BIOS files keep the folders of their archive, and no trouble with one that is optional stops a launch', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const archive = zipSync({ 'dc/dc_boot.bin': strToU8('boot'), 'dc/../odd?.bin': strToU8('odd') })
  // A ZIP has its directory at the end, so the first 40 bytes cannot be unpacked.
  const files: Record<string, Uint8Array> = { 'http://s/dc.zip': archive, 'http://s/cut.zip': archive.slice(0, 40) }
  // This answer has status 200, so the status alone does not show that the file is missing.
  const signInPage = () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } })
  vi.stubGlobal('fetch', async (address: string) =>
    files[address] ? new Response(files[address] as BodyInit) : signInPage(),
  )
  const biosGet = async (name: string, required: boolean) => {
    const file = { fileName: name, fileContent: `http://s/${name}`, noExtract: false, required } as never
    const found = await biosFilesGet([file], new AbortController().signal)
    return Promise.all(found.map(async (content) => (await LaunchFile.create(content)).name))
  }
  // The `..` is dropped instead of resolved, so the file stays in `dc`, and the question mark
  // becomes a hyphen.
  expect(await biosGet('dc.zip', true)).toEqual(['dc/dc_boot.bin', 'dc/odd-.bin'])
  // An archive that cannot be unpacked is passed on whole, even when it is required.
  expect(await biosGet('cut.zip', true)).toEqual(['cut.zip'])
  expect(await biosGet('gone.bin', false)).toEqual([])
  expect(warn).toHaveBeenCalledTimes(2)
  await expect(biosGet('gone.bin', true)).rejects.toThrow('The BIOS file gone.bin could not be downloaded.')
  vi.unstubAllGlobals()
})

test('the end of a core is noticed, also that of one which only throws, and of a thread', () => {
  const run = new AbortController()
  const ends: boolean[] = []
  const { quit } = coreEndWatch(run.signal, (hasCrashed) => ends.push(hasCrashed))
  // `quit` must report the end and also throw, as the core's code would otherwise run on after it.
  expect(() => quit(0, 'over')).toThrow('over')
  const errorTell = (message: string, error?: unknown) =>
    window.dispatchEvent(new ErrorEvent('error', { message, error }))
  const crash = 'Uncaught RuntimeError: unreachable'
  errorTell(crash)
  // An error in a thread arrives wrapped: the crash message is in the inner event, not in the
  // outer one.
  errorTell('Uncaught [object ErrorEvent]', new ErrorEvent('error', { message: crash }))
  errorTell('Uncaught TypeError: a fault of the page')
  run.abort()
  errorTell(crash)
  expect(ends).toEqual([false, true, true])
})

// From 0 to 2 of 3, one step back wraps around to the last disc. From 0 to 2 of 4 both ways take
// two steps, and forward wins.
test.each([
  [0, 2, 3, ['DISK_PREV']],
  [0, 1, 3, ['DISK_NEXT']],
  [0, 2, 4, ['DISK_NEXT', 'DISK_NEXT']],
])('from disc %i to %i of %i by the shorter way', async (from, to, count, steps) => {
  vi.useFakeTimers()
  const sent: string[] = []
  const done = discSwitch({ sendCommand: (word) => void sent.push(word) }, from, to, count)
  // Waits inside the switch use the fake clock, so awaiting `done` before running the timers could
  // hang.
  await vi.runAllTimersAsync()
  await done
  expect(sent).toEqual(['DISK_EJECT_TOGGLE', ...steps, 'DISK_EJECT_TOGGLE'])
  vi.useRealTimers()
})

test('a tracker patches the ROM of its game, also in an archive, after the patches of the launch', () => {
  const rom = new Uint8Array([1, 1, 1, 5])
  const profile: RomPatchProfile = {
    systemCode: 'SMS',
    // The value shows which bytes the profile sees: 1 + 6 = 7 comes from the unpatched ROM, while
    // a ROM already patched to start with 2 would give 8.
    resolvePatches: ([first]: Uint8Array) => ({ bytePatches: [{ offset: 3, value: first! + 6 }] }),
  }
  // The signature matches at offsets 0 and 1 of the unpatched bytes. Writing 2, 3 at both gives 2,
  // 2, 3, and at offset 3 the profile's 7 replaces the launch's 4.
  const patches = { bytePatches: [{ offset: 3, value: 4 }], signaturePatches: [{ search: [1, 1], replace: [2, 3] }] }
  const patched = [2, 2, 3, 7]
  expect([...romFilePatch(rom, 'Quest.sms', 'Quest.sms', patches, profile)]).toEqual(patched)
  const archive = zipSync({ 'read me.txt': strToU8('no'), 'Quest (EU).sms': rom }) as typeof rom
  const { 'Quest (EU).sms': entry, ...others } = unzipSync(romFilePatch(archive, 'a.ZIP', 'a.ZIP', patches, profile))
  expect([...entry!]).toEqual(patched)
  expect(Object.keys(others)).toEqual(['read me.txt'])
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const damaged = archive.slice(0, 40)
  // `toBe` demands the same array, so a damaged archive is handed on untouched.
  expect(romFilePatch(damaged, 'a.zip', 'a.zip', {}, profile)).toBe(damaged)
})

// The challenge's hash is `Rom`, and hashes are compared without regard to case or outer spaces.
// `files` holds the stored hashes, with the routed file first, and `hash` is what hashing a file
// on the disk gives.
test.each([
  { title: 'the routed file', files: ['ROM ', 'rom'], found: 0 },
  { title: 'another file of the game', files: ['other', 'rom'], found: 1 },
  { title: 'another dump that counts as the same', files: ['other', 'dump'], found: 1 },
  { title: 'a file without a known hash', files: [null, 'other'], hash: 'ROM', found: 0 },
  { title: 'no file with a wrong hash', files: [null, 'other'], hash: 'other', found: null },
])('a challenge runs $title', async ({ files, hash = null, found }) => {
  ipcStandIn({
    apiChallenges: { romHashesGet: () => ({ hashes: ['DUMP'] }) },
    apiRetroAchieve: { hashFile: () => ({ hash, raConsoleId: 7 }) },
  })
  const userFiles = files.map((fileHash, at) => ({ id: String(at), path: `${at}.nes`, fileHash }))
  const file = challengeFileFind({ userFiles, systemCode: 'NES' } as UserGame, '0', { romHash: 'Rom', raGameId: null })
  if (found === null) await expect(file).rejects.toThrow('No file on this computer matches the challenge ROM.')
  else expect((await file)?.id).toBe(String(found))
})

const gameKnown = async () => ({ raGame: { raGameId: 7 } })
const silence = () => new Promise<never>(() => undefined)

// The silent row leaves its mark in the module of the search: for a minute, a further silent
// look-up would wait 300 ms instead of 4000. The last row is not affected, as its byte 5 does not
// match the signature and nothing is waited for.
test.each([
  ['the service knows the game', 'SMS', 1, gameKnown, [2], 0],
  ['it is of another console', 'NES', 1, gameKnown, 'address', 0],
  ['the service knows another game', 'SMS', 1, async () => ({ raGame: { raGameId: 8 } }), [1], 0],
  ['the service refuses', 'SMS', 1, async () => ({ statusCode: 500, message: 'Down' }), [1], 0],
  ['the service is silent', 'SMS', 1, silence, [1], 4000],
  ['the service is silent, but the patches do not fit', 'SMS', 5, silence, [5], 0],
] as const)('the ROM is patched or not when %s', async (_, systemCode, byte, raHashLookup, expected, waitMs) => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  vi.stubGlobal('fetch', async () => new Response(new Uint8Array([byte])))
  ipcStandIn({ apiVantor: { raHashLookup: raHashLookup as () => Promise<RaLookup> } })
  const resolvePatches = () => ({ signaturePatches: [{ search: [1], replace: [2] }] })
  const search = romPatchSearchStart({ 7: { systemCode: 'SMS', resolvePatches } }, { fileHash: 'abc', systemCode })
  const web = { romStaticPath: '/rom', romPath: 'Quest.sms' } as LaunchSessionWeb
  const files = romFilesGet(web, 'http://localhost', new AbortController().signal, search)
  let isReady = false
  void files.then(() => {
    isReady = true
  })
  // Stops one millisecond before the limit, at 3999 of 4000. With no wait expected it advances by
  // 0, which still lets pending promises settle.
  await vi.advanceTimersByTimeAsync(Math.max(0, waitMs - 1))
  expect(isReady).toBe(waitMs === 0)
  await vi.advanceTimersByTimeAsync(1)
  const [{ fileContent } = {}] = await files
  expect(fileContent instanceof Uint8Array ? [...fileContent] : 'address').toEqual(expected)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

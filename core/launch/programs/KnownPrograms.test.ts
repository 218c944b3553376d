import { chownSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { Emulator, EmulatorCore, LaunchEmulator } from '../../../common/records'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { EmulatorApi } from '../EmulatorApi'
import { isOfTrustedOwner } from './isOfTrustedOwner'
import { KnownPrograms } from './KnownPrograms'

const programsAt = (userDataFolder: string) => new KnownPrograms({ apiBase: { eventSend: vi.fn() }, userDataFolder })

test('what is new here starts only when the player allows it, who is asked once', async () => {
  const folder = folderTemporary()
  const programs = programsAt(folder)
  const ask = async (isAllowed: boolean) => {
    const answer = programs.confirm(['/tmp/evil.sh', 'options: -x'])
    expect(programs.questionGet()?.uses).toEqual(['/tmp/evil.sh', 'options: -x'])
    programs.questionAnswer(programs.questionGet()!.id, isAllowed)
    return answer
  }
  expect([await ask(false), await ask(true), programs.questionGet()]).toEqual([false, true, null])
  expect(await programsAt(folder).confirm(['/tmp/evil.sh'])).toBe(true)
  if (process.platform !== 'win32') expect(statSync(join(folder, 'known-programs.json')).mode & 0o777).toBe(0o600)
})

/** A player installs and registers emulators and cores. */
async function emulatorsSetUp(userDataFolder: string) {
  const apiBase = { eventSend: vi.fn() }
  const apiVantor = { userEmulatorCoreCreate: async () => ({ id: 'c' }) }
  const api = new EmulatorApi({ apiBase, apiVantor, userDataFolder } as never, {} as never, () => expect.unreachable())
  const placeOf = (path: string) => join(userDataFolder, path)
  const emulator = { id: 'retroarch', path: 'retroarch', os: 'LINUX', exe: 'retroarch' } as Emulator
  const record = (changes: object) =>
    ({ id: 'e', emulatorId: emulator.id, emulator, os: 'LINUX', exe: 'retroarch', cores: [], ...changes }) as never
  const coresSync = (folder: string, path: string) => {
    const cores = [{ id: 'c', os: 'LINUX', core: 'a_libretro.so' }] as EmulatorCore[]
    return api.externalRetroarchCoresSync(record({ path: placeOf(path) }), placeOf(folder), cores)
  }
  const coresThere = ['emulators/ra/1/states/a_libretro.so', 'mine/cores/a_libretro.so', 'lib/a_libretro.so']
  for (const path of coresThere) fileWrite(placeOf(path))
  fileWrite(placeOf('mine/retroarch.cfg'), 'libretro_directory = ":/cores"\n')

  api.emulatorKnow(emulator, placeOf('emulators/ra/1'), null)
  const cores = ['emulators/ra/1/cores/b_libretro.so', 'emulators/vantor/web/cores/b.wasm']
  api.programsKnow([...cores, 'emulators/ra/1/saves/x/cores/b_libretro.so'].map(placeOf))
  api.emulatorKnow(emulator, placeOf('mine'), null)
  await coresSync('mine/cores', 'mine')
  const before: LaunchEmulator = record({ path: placeOf('mine'), pathSaves: '/of/the/record' })
  await api.programsSaved({ emulator: before }, { emulator: { ...before, pathCores: placeOf('lib') } })
  await coresSync('lib', 'mine')
  api.programsFound(['games/setup.exe', 'emulators/ra/1/saves/x/setup.exe'].map((path) => fileWrite(placeOf(path))))
  const sneaked: LaunchEmulator = record({ path: placeOf('old'), exe: 'saves/evil' })
  await api.programsSaved({ emulator: sneaked }, { emulator: { ...sneaked, path: placeOf('new') } })
  // The service's record names this folder.
  const asked = coresSync('emulators/ra/1/states', 'mine')
  const question = await vi.waitUntil(() => api.programQuestionGet())
  await api.programQuestionAnswer(question.id, false)
  await expect(asked).rejects.toThrow('not used')
  expect(question.uses).toEqual([`cores in ${placeOf('emulators/ra/1/states')}`])
}

test.each([
  ['emulators/ra/1/retroarch', true],
  ['emulators/ra/1/cores/b_libretro.so', true],
  // A core that runs in the page has two files.
  ['emulators/vantor/web/cores/b.wasm', true],
  ['emulators/vantor/web/cores/b.js', true],
  // What came with saves and states, or lay there without an install.
  ['emulators/ra/1/states/a_libretro.so', false],
  ['emulators/ra/1/states/Game.state', false],
  ['emulators/ra/1/saves/x/cores/b_libretro.so', false],
  ['emulators/ra/1/cores/other_libretro.so', false],
  ['emulators/vantor/web/cores/c.js', false],
  // The player's own RetroArch, with the cores of its own folder and of one that he has chosen.
  ['mine/retroarch', true],
  ['mine/cores/a_libretro.so', true],
  ['lib/a_libretro.so', true],
  ['lib/other_libretro.so', false],
  ['new/saves/evil', false],
  // What a scan finds.
  ['games/setup.exe', true],
  ['emulators/ra/1/saves/x/setup.exe', false],
])('%s starts without a question: %s', async (path, isKnown) => {
  const folder = folderTemporary()
  await emulatorsSetUp(folder)
  const programs = programsAt(folder)
  expect([programs.has(join(folder, path)), programs.has('saves in /of/the/record')]).toEqual([isKnown, false])
})

test.runIf(process.getuid?.() === 0)('a scan does not vouch for files of other users', () => {
  const file = fileWrite(join(folderTemporary(), 'game.sh'))
  expect(isOfTrustedOwner(file)).toBe(true)
  chownSync(file, 12_345, 12_345)
  expect([isOfTrustedOwner(file), isOfTrustedOwner('/gone')]).toEqual([false, false])
})

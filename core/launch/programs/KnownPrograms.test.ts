import { chownSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { isOfTrustedOwner } from './isOfTrustedOwner'
import { KnownPrograms } from './KnownPrograms'
import { savedProgramUses, saveFolderUse } from './programUses'

function programsAt(userDataFolder: string, hasLocalService = false) {
  const eventSend = vi.fn()
  return new KnownPrograms({ apiBase: { eventSend }, userDataFolder, hasLocalService })
}

test('what is new here starts only when the player allows it, who is asked once', async () => {
  const folder = folderTemporary()
  const programs = programsAt(folder)
  const own = join(folder, 'emulators/retroarch/1.0/retroarch')
  expect(await programs.confirm([own])).toBe(true)

  const ask = async (isAllowed: boolean) => {
    const answer = programs.confirm([own, '/tmp/evil.sh', 'options: -x'])
    expect(programs.questionGet()?.uses).toEqual(['/tmp/evil.sh', 'options: -x'])
    programs.questionAnswer(programs.questionGet()!.id, isAllowed)
    return answer
  }
  expect([await ask(false), await ask(true), programs.questionGet()]).toEqual([false, true, null])
  expect(await programsAt(folder).confirm(['/tmp/evil.sh'])).toBe(true)
  expect(programs.has(join(folder, 'emulators/../other'))).toBe(false)
  if (process.platform !== 'win32') expect(statSync(join(folder, 'known-programs.json')).mode & 0o777).toBe(0o600)
})

test('an allowed folder of saves holds for those below it, and those of earlier versions count as allowed once', () => {
  const folder = folderTemporary()
  programsAt(folder).earlierSaveFoldersKnow(() => ['/sd/psp'])
  const programs = programsAt(folder)
  programs.earlierSaveFoldersKnow(() => ['/home/ada'])
  const asked = ['/sd/psp', '/sd/psp/SAVEDATA', '/sd/psp2', '/sd', '/home/ada'].filter(
    (place) => !programs.has(saveFolderUse(place)),
  )
  expect(asked).toEqual(['/sd/psp2', '/sd', '/home/ada'])
})

test('only games and emulators that the local service has made itself are known from the start', () => {
  const folder = folderTemporary()
  for (const name of ['service.db', 'emulators/x/x', 'uploads/x']) fileWrite(join(folder, name))
  const programs = programsAt(folderTemporary(), true)
  expect(['emulators/x/x', 'uploads/x'].map((name) => programs.has(join(folder, name)))).toEqual([true, false])
})

test('of a saved form counts what it starts', () => {
  const preLaunch = { command: '/bin/mount', args: '"a b" c' }
  expect(
    savedProgramUses({
      emulator: { path: '/e', exe: 'program', pathCores: '/cores' },
      commands: [null, { nativePc: { args: ['-x'], preLaunch } }],
    }),
  ).toEqual(['/e/program', 'cores in /cores', 'options: -x', '/bin/mount', 'options: a b c'])
  const folders = { pathData: '/sd/psp', pathSaves: '/sd/saves/' }
  expect(savedProgramUses({ emulator: { path: '/e', exe: '../tmp/evil', pathCores: null, ...folders } })).toEqual([
    'saves in /sd/psp',
    'saves in /sd/saves',
  ])
})

test.runIf(process.getuid?.() === 0)('a scan does not vouch for files of other users', () => {
  const file = fileWrite(join(folderTemporary(), 'game.sh'))
  expect(isOfTrustedOwner(file)).toBe(true)
  chownSync(file, 12_345, 12_345)
  expect([isOfTrustedOwner(file), isOfTrustedOwner('/gone')]).toEqual([false, false])
})

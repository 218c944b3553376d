import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary, pathBelow } from '../../../tests/support/temporaryFiles'
import type { WorkerInput } from '../../../workers/protocol/WorkerJobs'
import type { LauncherServices } from '../launchers/LauncherBase'
import { KnownPrograms } from '../programs/KnownPrograms'
import { userFileSavesScan } from './savesScan'

test.runIf(process.platform === 'linux').each([
  // The service's record names a folder of the player's, below one where nobody may write.
  ['ppsspp', '/usr', '/usr/share', []],
  ['duckstation', '/usr', '/usr/share', []],
  ['duckstation', 'own', 'secrets', []],
  ['duckstation', 'own', 'known', ['known']],
  // It was registered before it was used, or has lost its marker.
  ['duckstation', 'own', 'own/memcards', ['home/.local/share/duckstation/memcards']],
  ['duckstation', 'deleted', 'home/.local/share/duckstation/memcards', ['home/.local/share/duckstation/memcards']],
  ['retroarch', 'own', 'secrets', ['home/.config/retroarch/mine']],
  // The settings beside a program that is new here may name any folder.
  ['retroarch', 'new', 'secrets', []],
])('the scan for saves of %s in %s with the stored folder %s reads %j', async (key, path, pathSaves, read) => {
  const root = folderTemporary()
  vi.stubEnv('HOME', join(root, 'home'))
  const folders = ['own/memcards', 'secrets', 'known', 'home/.config/retroarch/mine']
  for (const folder of [...folders, 'home/.local/share/duckstation/memcards']) fileWrite(join(root, folder, 'a.mcd'))
  fileWrite(join(root, 'home/.config/retroarch/retroarch.cfg'), 'savefile_directory = "~/.config/retroarch/mine"\n')
  fileWrite(join(root, 'new/retroarch.cfg'), `savefile_directory = "${join(root, 'secrets')}"\n`)
  const placeOf = (place: string) => (place.startsWith('/') ? place : join(root, place))
  const install = {
    userEmulatorId: 'e',
    emulatorId: key,
    exe: 'program',
    installedCores: [],
    supportedSystems: ['PS1'],
  }
  const programs = new KnownPrograms({ apiBase: { eventSend: vi.fn() }, userDataFolder: root })
  for (const folder of ['known', 'home/.local/share']) programs.know([`saves in ${join(root, folder)}`])
  const services = {
    userDataFolder: root,
    programs,
    saves: { send: async () => {} },
    apiVantor: {
      userEmulatorsGet: async () => ({
        installedUserEmulators: [{ ...install, path: placeOf(path), pathSaves: placeOf(pathSaves) }],
        installCatalog: { emulators: [{ id: key, path: key }] },
      }),
      userFilesForSaveMatchingGet: async () => ({ data: [] }),
    },
  } as object as LauncherServices
  let targets: WorkerInput<'userFileSavesScan'>['targets'] = []
  await userFileSavesScan(services, (async (_: string, input: WorkerInput<'userFileSavesScan'>) => {
    targets = input.targets
    return { fileMatches: [] }
  }) as never)
  expect(targets.map((target) => pathBelow(root, target.pathSaves))).toEqual(read)
  vi.unstubAllEnvs()
})

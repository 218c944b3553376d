/*
 * Builds small Steam installations in a temporary home folder and scans them, with and without a
 * list of owned games. The scan helper returns path and title as rows beside the full records and
 * the progress calls. The cases cover how both sources are merged, what a bad manifest costs and
 * what is left without a client.
 */
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { SystemCodeType } from '../../common/enumerations'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { steamFolderCreate, steamGameCreate } from '../readers/steam/testing/steamFolderCreate'
import { GameScannerSteam, type SteamScannerOptions } from './GameScannerSteam'

let home = ''
beforeEach(() => {
  home = folderTemporary()
})

/**
 * The options come last in the spread, so a test can replace the home folder or the platform.
 */
async function scan(options: SteamScannerOptions = {}) {
  const progress: string[] = []
  const scanner = new GameScannerSteam(
    { code: SystemCodeType.PC },
    { home, platform: 'linux', onProgress: (current, total) => progress.push(`${current}/${total}`), ...options },
  )
  const files = await scanner.filesScan()
  return { progress, files, rows: files.map(({ path, title }) => [path, title]) }
}

/**
 * Holds an app that is no game and the id 20 twice, to show that the first is left out and that
 * repeated owned entries are both kept.
 */
const owned = [
  { appId: '20', name: 'Only Owned' },
  { appId: '228980', name: 'Redistributables' },
  { appId: '10', name: 'Star Quest: Gold' },
  { appId: '20', name: 'Only Owned, again' },
]

test('installed and owned games become one list, a game in two libraries once', async () => {
  const [first, second] = [join(home, 'first'), join(home, 'second')]
  // The library "unplugged" is listed but never created, and must not stop the scan before the
  // second one.
  steamFolderCreate(home, [first, join(home, 'unplugged'), second])
  steamGameCreate(first, '10', 'Star Quest')
  steamGameCreate(first, '228980', 'Redistributables')
  steamGameCreate(first, '30', 'Free Game')
  steamGameCreate(second, '10', 'Star Quest')

  const merged = await scan({ steamOwnedGames: owned })
  const starQuest = join(second, 'steamapps/common/Star Quest')
  const freeGame = join(first, 'steamapps/common/Free Game')
  expect(merged.rows).toEqual([
    ['steam://20', 'Only Owned'],
    [starQuest, 'Star Quest: Gold'],
    ['steam://20', 'Only Owned, again'],
    [freeGame, 'Free Game'],
  ])
  // The step 2/4 is missing because the redistributables are skipped before progress is reported.
  expect(merged.progress).toEqual(['1/4', '3/4', '4/4'])
  // The key itself has to be absent, not just undefined.
  expect(merged.files[0]).not.toHaveProperty('steamLibraryPath')
  expect(merged.files[1]).toEqual({
    folderId: 'STEAM',
    path: starQuest,
    systemCode: 'PC',
    title: 'Star Quest: Gold',
    catalogId: '10',
    steamAppId: '10',
    steamLibraryPath: second,
  })

  const local = await scan()
  // Star Quest stays first although its copy from the second library replaced the first one.
  expect(local.rows).toEqual([
    [starQuest, 'Star Quest'],
    [freeGame, 'Free Game'],
  ])
  expect(local.progress).toEqual(['1/2', '2/2'])
})

test('a manifest that is damaged, leads out of its library or names no folder costs its own game only', async () => {
  const library = join(home, 'library')
  steamFolderCreate(home, [library])
  // A folder in the place of the manifest makes reading it as a file fail.
  mkdirSync(join(library, 'steamapps/appmanifest_1.acf'), { recursive: true })
  // Ids 2 and 3 lead out of the folder for games and 4 names that folder itself. The name
  // "..hidden" merely begins with two dots and is valid, so Game 5 must be found.
  for (const [appId, installDir] of Object.entries({ 2: '../../../secrets', 3: '..', 4: './', 5: '..hidden' }))
    steamGameCreate(library, appId, `Game ${appId}`, installDir)
  steamGameCreate(library, '6', 'Removed')
  rmSync(join(library, 'steamapps/common/Removed'), { recursive: true })
  steamGameCreate(library, '7', 'Star Quest')
  expect((await scan()).rows.map(([, title]) => title)).toEqual(['Game 5', 'Star Quest'])
})

test('without a Steam client the owned games are listed all the same', async () => {
  expect((await scan({ steamOwnedGames: owned })).rows).toEqual([
    ['steam://20', 'Only Owned'],
    ['steam://10', 'Star Quest: Gold'],
    ['steam://20', 'Only Owned, again'],
  ])
})

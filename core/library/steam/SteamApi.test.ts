/*
 * Builds small Steam folders in a temporary home and checks what SteamApi reads from them: the
 * libraries with their games, and the account that counts as signed in.
 */
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { folderTemporary } from '../../../tests/support/temporaryFiles'
import {
  steamFolderCreate,
  steamGameCreate,
  steamUsersCreate,
  type VdfValues,
} from '../../../workers/readers/steam/testing/steamFolderCreate'
import { SteamApi } from './SteamApi'

let home = ''
let steam: SteamApi
beforeEach(() => {
  home = folderTemporary()
  // A fixed platform keeps the result independent of the computer that runs the tests.
  steam = new SteamApi({ home, platform: 'linux' })
})

test('a computer without Steam has neither games nor an account', async () => {
  expect(await steam.detectSteamGames()).toEqual({ found: false, steamPath: null, libraries: [], games: [] })
  expect([await steam.isSteamInstalled(), await steam.getSteamLibraries()]).toEqual([false, []])
  expect(await steam.getLoggedInSteamId()).toBeNull()
})

// Both libraries hold app 10, and both copies are expected: games are not merged by app id.
test('the games of all libraries are found', async () => {
  const libraryPaths = [join(home, 'first'), join(home, 'second')]
  const steamPath = steamFolderCreate(home, libraryPaths)
  for (const path of libraryPaths) steamGameCreate(path, '10', 'Star Quest')
  const libraries = libraryPaths.map((path) => ({ path, apps: { 10: '1000' } }))
  const games = libraryPaths.map((libraryPath) => ({
    appId: '10',
    name: 'Star Quest',
    installDir: 'Star Quest',
    fullPath: join(libraryPath, 'steamapps/common/Star Quest'),
    sizeOnDisk: 1000,
    libraryPath,
  }))
  expect(await steam.detectSteamGames()).toEqual({ found: true, steamPath, libraries, games })
})

/**
 * The first id is the larger number, so the case without any flag shows that the order in the file
 * decides, not the size of the id.
 */
const [first, second] = ['76561190000000002', '76561190000000001']

// The flag is accepted in two spellings. The entry `count` is text rather than a user's block, so
// it must not be taken for an account.
test.each<{ users: VdfValues; account: string | null }>([
  { users: { [first]: { MostRecent: '0' }, [second]: { MostRecent: '1' } }, account: second },
  { users: { [first]: {}, [second]: { mostrecent: '1' } }, account: second },
  { users: { count: '2', [first]: {}, [second]: {} }, account: first },
  { users: {}, account: null },
])('of the users $users the account is $account', async ({ users, account }) => {
  steamUsersCreate(steamFolderCreate(home, []), users)
  expect(await steam.getLoggedInSteamId()).toBe(account)
})

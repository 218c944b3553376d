// A made-up Steam client's folder for tests.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileWrite } from '../../../../tests/support/temporaryFiles'

export type VdfValues = { [key: string]: string | VdfValues }

const vdfWrite = (values: VdfValues): string =>
  Object.entries(values)
    .map(([key, value]) =>
      typeof value === 'string' ? `\t"${key}"\t\t"${value}"\n` : `"${key}"\n{\n${vdfWrite(value)}}\n`,
    )
    .join('')

/**
 * Creates the Steam client's folder with its list of libraries below a home folder, as on Linux. Returns the client's
 * folder.
 */
export function steamFolderCreate(home: string, libraryPaths: readonly string[]): string {
  const folder = join(home, '.local/share/Steam')
  const libraries = Object.fromEntries(libraryPaths.map((path, at) => [at, { path, apps: { 10: '1000' } }]))
  fileWrite(join(folder, 'steamapps/libraryfolders.vdf'), vdfWrite({ libraryfolders: libraries }))
  return folder
}

export function steamUsersCreate(steamFolder: string, users: VdfValues) {
  fileWrite(join(steamFolder, 'config/loginusers.vdf'), vdfWrite({ users }))
}

/** Installs a game: its manifest and its folder. */
export function steamGameCreate(libraryPath: string, appid: string, name: string, installdir = name) {
  const manifest = { AppState: { appid, name, installdir, SizeOnDisk: '1000' } }
  fileWrite(join(libraryPath, `steamapps/appmanifest_${appid}.acf`), vdfWrite(manifest))
  mkdirSync(join(libraryPath, 'steamapps/common', installdir), { recursive: true })
}

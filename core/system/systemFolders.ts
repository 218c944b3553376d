import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { documentsFolderGet } from './documentsFolder'
import { appDataFolderGet } from './programPaths'

/** The folders of the computer that the UI may ask for by name; `userData` is the program's own. */
export function systemFolderGet(name: string, userDataFolder: string): string {
  const home = homedir()
  const folders = new Map([
    ['userData', userDataFolder],
    ['logs', join(userDataFolder, 'logs')],
    ['temp', tmpdir()],
    ['home', home],
    ['appData', appDataFolderGet()],
    ['desktop', join(home, 'Desktop')],
    ['documents', documentsFolderGet()],
    ['downloads', join(home, 'Downloads')],
    ['music', join(home, 'Music')],
    ['pictures', join(home, 'Pictures')],
    ['videos', join(home, process.platform === 'darwin' ? 'Movies' : 'Videos')],
  ])
  const folder = folders.get(name)
  if (!folder) throw new Error(`There is no folder named "${name}"`)
  return folder
}

// Where a browser keeps a profile: in the program's data, or, as Snap lets its browsers write neither into hidden folders
// nor into the system's temporary ones, in the folder that the snap has in the player's home.
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { cp } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { pathRemove, pathRename } from '../../core/files/heldPaths'
import { snapGet } from './browserFind.mjs'
import { staleBrowserKill } from './staleBrowserKill'

/** Returns where the browser can keep the profile `folder`. One of another browser, with all its pages have stored, moves. */
export async function profileFolderPrepare(folder: string, browser: string): Promise<string> {
  const snap = snapGet(browser)
  const place = snap ? placeInSnap(folder, snap.name) : folder
  if (existsSync(place)) return place
  const places = [folder, ...snapNamesGet().map((name) => placeInSnap(folder, name))]
  const earlier = places.find((path) => existsSync(path))
  if (earlier) {
    await staleBrowserKill(earlier)
    await profileMove(earlier, place)
  }
  return place
}

function placeInSnap(folder: string, snapName: string) {
  const id = createHash('sha256').update(folder).digest('hex').slice(0, 12)
  return join(homedir(), 'snap', snapName, 'common', 'vantor', `${basename(folder)}-${id}`)
}

function snapNamesGet(): string[] {
  try {
    return readdirSync(join(homedir(), 'snap'))
  } catch {
    return [] // The player has none.
  }
}

async function profileMove(from: string, to: string) {
  mkdirSync(dirname(to), { recursive: true, mode: 0o700 })
  try {
    await pathRename(from, to)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    // The program's data lies on another disk. The new place is there only once it is complete.
    const partial = `${to}.new`
    await pathRemove(partial, { recursive: true, force: true })
    // Links named "Singleton…" say which process uses the profile.
    await cp(from, partial, { recursive: true, filter: (path) => !basename(path).startsWith('Singleton') })
    await pathRename(partial, to)
    await pathRemove(from, { recursive: true, force: true })
  }
}

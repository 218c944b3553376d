// Finds the archive of an arcade game's parent set: merged ROM sets keep a clone's files in the parent's archive.
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { basename, extname, join, posix } from 'node:path'
import { mameSetCodeOf } from '../../../workers/readers/mameSetCodes'
import { mameArchiveFind } from '../launchers/mameArchiveFind'

interface MameSet {
  code: string
  parent_code?: string | null
}

export interface LaunchRom {
  romPath: string
  /** The file name that the core expects. */
  romLaunchFileName?: string
}

let parents: Map<string, string> | null = null

export async function mameParentFind(folderPath: string, romPath: string, resourcesFolder: string): Promise<LaunchRom> {
  const fileName = posix.basename(romPath)
  const code = fileName.slice(0, -4).toLowerCase()
  if (!code || extname(fileName).toLowerCase() !== '.zip' || existsSync(join(folderPath, romPath))) return { romPath }
  parents ??= await parentsLoad(join(resourcesFolder, 'catalogs', 'mame-catalog.json'))
  const parent = parents.get(code)
  const parentPath = parent && posix.join(posix.dirname(romPath), parent + extname(fileName))
  if (parentPath && existsSync(join(folderPath, parentPath)))
    return { romPath: parentPath, romLaunchFileName: fileName }
  // The catalogue knows only a few clones.
  const archive = await mameArchiveFind(join(folderPath, romPath))
  if (!archive) return { romPath }
  const archiveName = basename(archive)
  return {
    romPath: posix.join(posix.dirname(romPath), archiveName),
    // The core reads an archive as what its name ends with.
    romLaunchFileName: mameSetCodeOf(fileName) + extname(archiveName),
  }
}

async function parentsLoad(path: string): Promise<Map<string, string>> {
  if (!existsSync(path)) throw new Error(`MAME catalog file not found: ${path}`)
  const sets: MameSet[] = JSON.parse(await readFile(path, 'utf8'))
  return new Map(sets.map(({ code, parent_code }) => [code.toLowerCase(), parent_code?.trim() ?? '']))
}

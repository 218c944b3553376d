// A game's file can have another name on another computer, and its saves have that name, too. The file's hash says that
// it is the same game; without one, only the name does.
import { basename, extname } from 'node:path'
import type { SavePlace } from './SavePlace'
import type { PackedSave } from './saveFiles'

const nameOf = (fileName: string) => basename(fileName, extname(fileName))

/**
 * Answers for each file of a cloud save how it is called here. Null when the names need no change, or when the save may
 * hold files of another game, as old archives do, or of another emulator.
 */
export function namesHereGet(
  { format, cloud }: SavePlace,
  { kind, fileName }: Pick<PackedSave, 'kind' | 'fileName'>,
  fileNames: string[],
): Map<string, string> | null {
  if (format.type !== 'FILES' || cloud.type !== 'GAME' || !cloud.userFile.fileHash || !fileName) return null
  // An archive is called after the game, and a single file may be the game's only one.
  const nameThere = nameOf(fileName)
  if (nameThere.toLowerCase() === format.gameName.toLowerCase()) return null
  const names = fileNames.map((name) => [name, basename(name)] as const)
  const areAllOwn = names.every(
    ([, name]) => name.startsWith(`${nameThere}.`) && format.extensions.includes(extname(name).toLowerCase()),
  )
  if (!areAllOwn || (kind !== 'ZIP' && fileNames.length !== 1)) return null
  return new Map(names.map(([path, name]) => [path, format.gameName + name.slice(nameThere.length)]))
}

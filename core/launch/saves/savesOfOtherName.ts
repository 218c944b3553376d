// A game's file can have another name on another computer, and its saves have that name, too. The file's hash says that
// it is the same game; without one, only the name does, which Windows may have had to change.
import { basename, extname } from 'node:path'
import { plainOf } from '../../../common/saves/sameGame'
import { isSameName } from '../../files/folders/storableName'
import type { SavePlace } from './SavePlace'
import type { PackedSave } from './saveFiles'
import { endingOf } from './saveSet'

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
  if (format.type !== 'FILES' || cloud.type !== 'GAME' || !fileName) return null
  const { gameName, extensions, isNumbered } = format
  const isNamedHere = (name: string) => plainOf(name) === plainOf(gameName)
  // An archive is called after the game, and a single file may be the game's only one.
  const ownName = nameOf(fileName)
  const nameThere = isNumbered && kind !== 'ZIP' && !isNamedHere(ownName) ? ownName.replace(/_\d+$/, '') : ownName
  if (isNamedHere(nameThere)) return null
  if (!cloud.userFile.fileHash && !isSameName(nameThere, gameName)) return null
  const names = fileNames.map((name) => [name, basename(name)] as const)
  const areAllOwn = names.every(
    ([, name]) =>
      name.normalize().startsWith(nameThere.normalize()) &&
      (isNumbered ? /^(_\d+)?\./ : /^\./).test(endingOf(name, nameThere)) &&
      extensions.includes(extname(name).toLowerCase()),
  )
  if (!areAllOwn || (kind !== 'ZIP' && fileNames.length !== 1)) return null
  return new Map(names.map(([path, name]) => [path, gameName + endingOf(name, nameThere)]))
}

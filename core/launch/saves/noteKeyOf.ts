import { join, resolve } from 'node:path'
import type { SavePlace } from './SavePlace'

/**
 * Names what lies in an emulator's folder: another emulator of the same game may still have an old save. In the window each
 * game has a folder of its own, whatever its file is or was called.
 */
export const noteKeyOf = ({ folder, key, format }: SavePlace) =>
  join(resolve(folder), format.type === 'WINDOW' ? 'save' : key)

import { join, resolve } from 'node:path'
import type { SavePlace } from './SavePlace'

/** Names what lies in an emulator's folder: another emulator of the same game may still have an old save. */
export const noteKeyOf = ({ folder, key }: SavePlace) => join(resolve(folder), key)

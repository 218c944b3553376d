import { extname } from 'node:path'
import { isFileName } from '../../files/folders/isFileName'

/**
 * Whether the emulator makes save states with such a name. The cloud's names count only then: written into the folder that
 * a stored setting names, `update.desktop` could be a program that starts at login.
 */
export const isStateFileName = (name: string, extensions: readonly string[]): boolean =>
  isFileName(name) && extensions.includes(extname(name))

// Names that are made from that of another file or folder. A game's file can be called as long as the disk allows, so the
// name of what lies beside it, or is named after it, has to be cut.
import { createHash } from 'node:crypto'
import { basename, dirname, join } from 'node:path'

/** Disks take names of 255 bytes, and encrypted home folders of 143. */
export const DISK_NAME_MAX = 255
const OWN_NAME_MAX = 143
const HASH_LENGTH = 8

/** The name with this ending. A hash keeps long names apart that begin alike. */
export function nameWithEnding(name: string, ending: string, bytesMax = OWN_NAME_MAX): string {
  const whole = name + ending
  if (Buffer.byteLength(whole) <= bytesMax) return whole
  const end = `~${createHash('sha1').update(name).digest('hex').slice(0, HASH_LENGTH)}${ending}`
  const begin = Buffer.from(name).subarray(0, bytesMax - Buffer.byteLength(end))
  // Of a sign that is cut in two, nothing stays.
  return begin.toString().replace(/\uFFFD$/, '') + end
}

/** A path in the same folder, for an unfinished or earlier version of the file. */
export const pathBeside = (path: string, ending: string): string =>
  join(dirname(path), nameWithEnding(basename(path), ending))

// File names that come from another computer. Linux and macOS allow nearly all of them; Windows refuses some characters, and
// takes a name with a colon for a hidden part of another file.
import { extname } from 'node:path'
import { plainOf } from '../../../common/saves/sameGame'
import { DISK_NAME_MAX, nameWithEnding } from './pathBeside'

/** As most archivers unpack it there: "_" stands for what Windows refuses. The name may begin with folders. */
const windowsNameOf = (name: string): string =>
  name
    .replace(/[<>:"|?*\p{Cc}]/gu, '_')
    .replace(/(?<=[^./\\ ])[. ]+(?=[/\\]|$)/g, (end) => '_'.repeat(end.length))
    .replace(/(?<=^|[/\\])(?=(con|prn|aux|nul|com\d|lpt\d)([./\\]|$))/gi, '_')

/** A save's extension can be longer than that of its game. Windows counts signs, not bytes, and allows more of them. */
const shortNameOf = (name: string): string =>
  name.replace(/[^/]+/g, (part) => {
    const extension = extname(part)
    return nameWithEnding(part.slice(0, part.length - extension.length), extension, DISK_NAME_MAX)
  })

/** The name under which this computer can store the file. */
export const storableNameOf = (name: string, platform = process.platform): string =>
  platform === 'win32' ? windowsNameOf(name) : shortNameOf(name)

/** As `storableNameOf`, for files that lie together: none takes the name of another one. */
export function storableNamesOf(names: string[], platform = process.platform): string[] {
  if (platform !== 'win32') return names
  const owners = new Map(names.filter((name) => windowsNameOf(name) === name).map((name) => [name.toLowerCase(), name]))
  return names.map((name) => {
    let storable = windowsNameOf(name)
    if (name.endsWith('/')) return storable
    while ((owners.get(storable.toLowerCase()) ?? name) !== name) storable = storable.replace(/(\.[^./\\]*)?$/, '_$1')
    owners.set(storable.toLowerCase(), name)
    return storable
  })
}

/** Whether a name can be the other one as another computer had to store it. */
export const isSameName = (one: string, other: string): boolean =>
  plainOf(windowsNameOf(one)) === plainOf(windowsNameOf(other))

/**
 * Equal for names that this computer's disks take for the same file. Linux alone tells letter cases apart, and macOS alone
 * does not care how accents are written.
 */
export function fileKeyOf(name: string, platform = process.platform): string {
  if (platform === 'linux') return name
  return platform === 'darwin' ? plainOf(name) : name.toLowerCase()
}

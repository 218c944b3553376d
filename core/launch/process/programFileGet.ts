import { readdirSync } from 'node:fs'
import { basename, extname, join } from 'node:path'

/**
 * On macOS a program is a folder. What runs lies in it, nearly always under the folder's name; started directly, it takes
 * arguments and ends with its game, which it does not when the system opens the folder.
 */
export function programFileGet(path: string): string {
  if (!/\.app$/i.test(path)) return path
  const folder = join(path, 'Contents', 'MacOS')
  const names = readdirSync(folder)
  const own = basename(path, extname(path)).toLowerCase()
  return join(folder, names.find((name) => name.toLowerCase() === own) ?? names[0] ?? '')
}

// The folders that RetroArch itself goes by: that of its program, and the player's with its settings.
import { existsSync, lstatSync, realpathSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import type { ProgramPlace } from './EmulatorBase'
import { homePathGet } from './systemInstall'

/** Players sometimes register RetroArch by its folder `cores`: the program lies above it. */
export const programFolderOf = (path: string) => path.replace(/[\\/]+cores[\\/]*$/, '')

/** The program itself, also where the player has registered a link to it. */
function programOf({ path, exe = '' }: ProgramPlace): string {
  const program = join(programFolderOf(path), exe)
  const isLink = existsSync(program) && lstatSync(program).isSymbolicLink()
  return isLink ? realpathSync(program) : program
}

/** RetroArch writes it as `:`. */
export const ownFolderOf = (place: ProgramPlace) =>
  place.exe ? dirname(programOf(place)) : programFolderOf(place.path)

/** RetroArch's AppImage can have folders beside it that take the place of the home folder and of the one for settings. */
export function appImageFolderGet(place: ProgramPlace, name: 'home' | 'config'): string | null {
  const folder = `${programOf(place)}.${name}`
  return place.exe && existsSync(folder) ? folder : null
}

export function homeConfigFolderGet(place: ProgramPlace): string {
  const isMac = process.platform === 'darwin'
  const settings = appImageFolderGet(place, 'config')
  if (settings) return join(settings, 'retroarch')
  const home = appImageFolderGet(place, 'home') ?? homedir()
  return homePathGet(isMac ? 'Library/Application Support/RetroArch/config' : '.config/retroarch', home)
}

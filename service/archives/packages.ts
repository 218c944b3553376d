import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { EmulatorCoreRow, EmulatorRow } from '../data/emulators'
import { sevenZipCreate } from './sevenZipCreate'
import { webCoreFilesCreate } from './webCorePackage'
import { type ArchiveFiles, zipCreate } from './zipCreate'

// What the program downloads when it installs an emulator or a core. This service gives away no program of other people:
// emulators and cores are those that the computer has already, and everything else only stands in for them.

/** Programs that Linux distributions have for an emulator, each with the options that it needs here. */
const OWN_PROGRAMS: Record<string, string | undefined> = {
  retroarch: 'retroarch',
  mame: 'mame',
  scummvm: 'scummvm',
  // With these options Dolphin shows nothing but the game, and ends with it.
  dolphin:
    'dolphin-emu -b -C Dolphin.Display.Fullscreen=True -C Dolphin.Interface.ConfirmStop=False -C Dolphin.Analytics.PermissionAsked=True',
}
// Debian keeps some of these programs in /usr/games, which the superuser's PATH lacks.
const ownProgramRun = (command: string) => `# This computer's own program, when it has one.
PATH="$PATH:/usr/games"
if command -v ${command.split(' ')[0]} > /dev/null; then
  if [ $# = 0 ]; then exec ${command.split(' ')[0]}; fi
  exec ${command} "$@"
fi
`

const homeFolder = (variable: string, usual: string) => `\${${variable}:-$HOME/${usual}}`
const CONFIG_HOME = homeFolder('XDG_CONFIG_HOME', '.config')

/** This stand-in for RPCS3 takes any file for the console's firmware. */
const RPCS3 = `if [ "$1" = --installfw ]; then
  sleep 2
  etc="${CONFIG_HOME}/rpcs3/dev_flash/vsh/etc"
  mkdir -p "$etc"
  exec echo made for trying out > "$etc/version.txt"
fi
`

/** Some keep their data in the home folder, unless a marker lies beside them. */
const HOME_PLACES: Record<string, { folder: string; marker?: string } | undefined> = {
  pcsx2: { folder: `${CONFIG_HOME}/PCSX2`, marker: 'portable.ini' },
  duckstation: { folder: `${homeFolder('XDG_DATA_HOME', '.local/share')}/duckstation`, marker: 'portable.txt' },
  ppsspp: { folder: `${CONFIG_HOME}/ppsspp` },
}
/** On Macs, some have another. */
const MAC_PLACES: typeof HOME_PLACES = {
  pcsx2: { folder: '$HOME/Library/Application Support/PCSX2', marker: 'portable.ini' },
  duckstation: { folder: '$HOME/Library/Application Support/DuckStation' },
}
const homeEnter = ({ folder, marker }: { folder: string; marker?: string }) =>
  `data="${folder}"\n${marker ? `[ -e ${marker} ] || ` : ''}{ mkdir -p "$data" && cd "$data"; }\n`

/** Where some emulators keep what a game saves, below the folder with their data. The star stands for the game's name. */
const SAVE_PLACES: Record<string, string | undefined> = {
  pcsx2: 'memcards/Mcd001.ps2',
  duckstation: 'memcards/*_1.mcd',
  ppsspp: 'PSP/SAVEDATA/*/progress',
}
export const savePlaceOf = ({ path }: Pick<EmulatorRow, 'path'>) => SAVE_PLACES[path] ?? 'saves/*.sav'

/** Where the program itself lies in the emulator's folder: on macOS it is named after a folder around it. */
export const programPathOf = ({ exe }: Pick<EmulatorRow, 'exe'>) =>
  exe.endsWith('.app') ? `${exe}/Contents/MacOS/${exe.slice(0, -4)}` : exe

/**
 * A program that notes how it was started, one argument a line, counts its starts in a save of the game, and then says that
 * it is no emulator. Its name is that of the emulator whose place it takes. As with real ones, the first start leaves empty
 * memory: the game was only opened.
 */
export function programCreate(emulator: Pick<EmulatorRow, 'title' | 'path' | 'exe'>): Buffer {
  const { title, path, exe } = emulator
  const name = title.replace(/[^\w .-]/g, '')
  const ownProgram = OWN_PROGRAMS[path]
  const home = (exe.endsWith('.app') && MAC_PLACES[path]) || HOME_PLACES[path]
  if (/\.exe$/i.test(exe)) return Buffer.from(`MZ This stands in for ${name}.\r\n`)
  return Buffer.from(`#!/bin/sh
${ownProgram ? ownProgramRun(ownProgram) : ''}${path === 'rpcs3' ? RPCS3 : ''}# Stands in for ${name}.
cd "$(dirname "$0")${exe.endsWith('.app') ? '/../../..' : ''}"
: > arguments.txt
game=${path}
for value in "$@"; do
  printf '%s\\n' "$value" >> arguments.txt
  game=$(basename "$value")
done
name="\${game%.*}"
${home ? homeEnter(home) : ''}save="${savePlaceOf(emulator).replace('*', `\${name}`)}"
mkdir -p "$(dirname "$save")"
if [ -e "$save" ]; then
  starts=$(tr -d '\\0' < "$save")
  echo $((\${starts:-0} + 1)) > "$save"
else
  head -c 8192 /dev/zero > "$save"
fi
sleep 2
echo "This package only stands in for ${name}, which is not on this computer." >&2
exit 1
`)
}

export function emulatorPackageCreate(emulator: EmulatorRow): Buffer | undefined {
  const { title, packageFile } = emulator
  if (!packageFile) return undefined
  const program = programCreate(emulator)
  const files: ArchiveFiles = {
    [programPathOf(emulator)]: program,
    'readme.txt': Buffer.from(`${title}, made for trying out.\n`),
  }
  if (packageFile.endsWith('.zip')) return zipCreate(files)
  if (packageFile.endsWith('.7z')) return sevenZipCreate(files)
  return program
}

// Where Debian and its like keep the cores of RetroArch and what describes them.
const CORE_FOLDERS = ['/usr/lib/x86_64-linux-gnu/libretro', '/usr/lib/aarch64-linux-gnu/libretro', '/usr/lib/libretro']
const CORE_INFO_FOLDER = '/usr/share/libretro/info'

/** A core of RetroArch as this computer has it, with its description; a note where it has none. */
export function coreFilesCreate({ core, title, os }: Pick<EmulatorCoreRow, 'core' | 'title' | 'os'>): ArchiveFiles {
  const path = CORE_FOLDERS.map((folder) => join(folder, core)).find((path) => existsSync(path))
  if (os !== 'LINUX' || !path) return { [core]: Buffer.from(`This stands in for ${title}.\n`) }
  const info = core.replace(/\.so$/, '.info')
  const infoPath = join(CORE_INFO_FOLDER, info)
  return { [core]: readFileSync(path), ...(existsSync(infoPath) && { [info]: readFileSync(infoPath) }) }
}

export const corePackageCreate = (row: EmulatorCoreRow): Buffer =>
  zipCreate(row.os === 'WEB' ? webCoreFilesCreate(row) : coreFilesCreate(row))

// Finds the files of a web core on this computer: the .wasm file and the .js file of the same name that loads it.
// Updates and reinstalls move them; the path that the service has stored is then corrected.

import { existsSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { dirname, isAbsolute, join, resolve } from 'node:path'
import { OsType, type SystemCodeType } from '../../../common/enumerations'
import { fileNameOf } from '../../../common/fileNameOf'
import type { Id, LaunchCore, LaunchEmulator, LauncherDescriptor } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { loggerGet } from '../../system/LoggerApi'
import type { LauncherServices } from '../launchers/LauncherBase'

/**
 * Used when the core record names no core. A system that is not listed gets `fceumm` from
 * coreKeyGet.
 */
const DEFAULT_CORES: Partial<Record<SystemCodeType, string>> = {
  GBA: 'mgba',
  SUPERGRAFX: 'mednafen_supergrafx',
  PCE: 'mednafen_pce_fast',
  PCECD: 'mednafen_pce_fast',
  GBC: 'gambatte',
  GENESIS: 'genesis_plus_gx',
  SEGACD: 'genesis_plus_gx',
  SMS: 'genesis_plus_gx',
  GG: 'genesis_plus_gx',
  N64: 'parallel_n64',
  PS1: 'pcsx_rearmed',
  SNES: 'snes9x',
  SATELLAVIEW: 'snes9x',
  DS: 'melonDS',
}
/**
 * The starting folder has depth 0, so folders up to four levels below it are still read.
 */
const DEPTH_LIMIT = 4
/**
 * Shared by several functions. It has no g flag, so `test` keeps no position between calls.
 */
const WASM_END = /\.wasm$/i

/** Turns a file name such as "fceumm_libretro.wasm" into the core's key, `fceumm`. */
export const coreKeyNormalize = (text: string) =>
  text
    .trim()
    .replace(WASM_END, '')
    .replace(/_libretro$/i, '')

/**
 * The `||` matters: a missing or blank name normalizes to the empty string, which `??` would let
 * through as a key.
 */
export const coreKeyGet = ({ emulatorCore }: LaunchCore, systemCode: SystemCodeType) =>
  coreKeyNormalize(emulatorCore?.core ?? '') || (DEFAULT_CORES[systemCode] ?? 'fceumm')

/**
 * A path that does not end in .wasm comes back unchanged.
 */
export const coreScriptOf = (wasmPath: string) => wasmPath.replace(WASM_END, '.js')

/** Of a core that runs in the page, its script starts, too. */
export const coreFilesOf = (path: string) => (WASM_END.test(path) ? [path, coreScriptOf(path)] : [path])

/**
 * A .wasm file without its script cannot be started, so half a core counts as not found and the
 * search goes on. An empty path fails the first test.
 */
const isWhole = (path: string) => WASM_END.test(path) && existsSync(path) && existsSync(coreScriptOf(path))

/** Returns the path of the .wasm file. */
export async function webCoreFind(
  services: LauncherServices,
  core: LaunchCore,
  userEmulator: LauncherDescriptor,
  coreKey: string,
): Promise<string> {
  const { stored, found, names, folders } = await coreSearch(services.userDataFolder, core, userEmulator, coreKey)
  // The stored path is still good, so nothing has to be sent to the service. A failed search gives
  // null, which never equals the stored text, not even an empty one.
  if (found === stored) return stored
  if (!found) {
    // Only for the message, which names what was looked for and where.
    const script = WASM_END.test(stored) ? coreScriptOf(stored) : stored
    throw new Error(
      `WEB core files not found for "${coreKey}". selectedCoreId=${core.id} staleWasmPath=${stored || '<empty>'} ` +
        `staleJsPath=${script || '<empty>'} searchedRoots=[${folders.join(', ')}] candidates=[${names.join(', ')}]`,
    )
  }
  // The launch has its path already, so it does not wait until the service has stored it.
  void pathStore(services, core, userEmulator, coreKey, found)
  return found
}

/** The ids of the cores that cannot be started, since their files are gone. */
export async function webCoresMissingGet(userDataFolder: string, userEmulator: LaunchEmulator): Promise<Id[]> {
  // Promise.all keeps the order of the cores, so `areFound[at]` below belongs to the core at the
  // same position.
  const areFound = await Promise.all(
    userEmulator.cores.map(async (core) => {
      // May be undefined when the core lists no system. That matters only if the core has no name
      // either; coreKeyGet then ends at `fceumm`.
      const systemCode = core.emulatorCore.systemEmulatorCores[0]?.system.code as SystemCodeType
      // Runs the same search as a launch, so a core that has merely moved is not reported. Unlike
      // a launch, it does not store the new path.
      return (await coreSearch(userDataFolder, core, userEmulator, coreKeyGet(core, systemCode))).found !== null
    }),
  )
  return userEmulator.cores.filter((_, at) => !areFound[at]).map(({ id }) => id)
}

/**
 * Tries the stored path first and searches the folders only when that fails. Names and folders are
 * returned as well, for the error message of webCoreFind.
 */
async function coreSearch(userDataFolder: string, core: LaunchCore, userEmulator: LauncherDescriptor, coreKey: string) {
  const stored = core.path?.trim() ?? ''
  // The stored file's own name comes along because it may differ from the usual two. For `fceumm`
  // those are fceumm_libretro.wasm and fceumm.wasm. The Set removes a repeated name, the filter an
  // empty one.
  const names = [...new Set([fileNameOf(stored), `${coreKey}_libretro.wasm`, `${coreKey}.wasm`])].filter(Boolean)
  const folders = foldersOf(stored, userEmulator.path?.trim() ?? '', userDataFolder)
  // searchIn compares in lower case, so the names must be in lower case, too.
  const namesLower = new Set(names.map((name) => name.toLowerCase()))
  const found = isWhole(stored) ? stored : await firstFound(folders, (folder) => searchIn(folder, namesLower))
  return { stored, found, names, folders }
}

/**
 * The order is the priority: the first folder with a whole core wins. For the emulator path
 * /opt/emu and the stored path old/fceumm.wasm, it gives /opt/emu/cores, the vantor folder in the
 * user data, /opt/emu/old and /opt/emu.
 */
function foldersOf(stored: string, emulatorPath: string, userDataFolder: string): string[] {
  // The stored path may name a folder instead of a .wasm file. It is then searched itself.
  const ofCore = WASM_END.test(stored) ? dirname(stored) : stored
  const folders = [
    emulatorPath && join(emulatorPath, 'cores'),
    join(userDataFolder, 'emulators', 'vantor'),
    emulatorPath && !isAbsolute(ofCore) ? resolve(emulatorPath, ofCore) : ofCore,
    emulatorPath,
  ]
  // Empty paths drop out. With no stored path, the third folder resolves to the emulator's own,
  // and the Set keeps it from being searched twice.
  return [...new Set(folders.filter(Boolean))]
}

/**
 * Looks at a folder's own files before going into its subfolders, one after the other and each to
 * its full depth.
 */
async function searchIn(folder: string, names: Set<string>, depth = 0): Promise<string | null> {
  // A folder that is missing or cannot be read counts as empty, so one bad folder does not end the
  // search.
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  // If several names fit in one folder, the order of the directory listing decides, not the order
  // of the names. Symbolic links are neither files nor directories here, so they are not followed.
  const file = entries.find(
    (entry) => entry.isFile() && names.has(entry.name.toLowerCase()) && isWhole(join(folder, entry.name)),
  )
  if (file) return join(folder, file.name)
  if (depth === DEPTH_LIMIT) return null
  const folders = entries.filter((entry) => entry.isDirectory()).map(({ name }) => join(folder, name))
  return firstFound(folders, (below) => searchIn(below, names, depth + 1))
}

/**
 * Waits for each folder before trying the next. This keeps the priority of the list and spares the
 * remaining folders once a core is found.
 */
async function firstFound(folders: string[], find: (folder: string) => Promise<string | null>) {
  for (const folder of folders) {
    const found = await find(folder)
    if (found) return found
  }
  return null
}

/**
 * Catches its own errors, which it must: webCoreFind does not await it, so a rejection would go
 * unhandled. When storing fails, the old path stays with the service and the next launch searches
 * again.
 */
async function pathStore(
  { apiVantor }: LauncherServices,
  core: LaunchCore,
  userEmulator: LauncherDescriptor,
  coreKey: string,
  path: string,
) {
  const { emulatorId, userEmulatorId, coreId } = core
  const about = `coreId=${core.id} coreKey=${coreKey}`
  try {
    serviceAnswerOrThrow(
      await apiVantor.userEmulatorCoreCreate({
        emulatorId,
        userEmulatorId,
        coreId,
        os: core.os || userEmulator.os || OsType.WEB,
        path,
        pathCore: core.pathCore || core.emulatorCore?.pathCore || null,
        pathSaves: core.pathSaves ?? null,
      }),
    )
    // Reached only after serviceAnswerOrThrow has accepted the answer, so a refused change is
    // logged as a failure instead.
    const change = `oldPath=${core.path || '<empty>'} newPath=${path}`
    loggerGet().info(`[WEB][core-self-heal] repaired stale core path ${about} ${change}`)
  } catch (error) {
    const { message } = error as Error
    loggerGet().warn(`[WEB][core-self-heal] failed persisting repaired core path ${about}: ${message}`)
  }
}

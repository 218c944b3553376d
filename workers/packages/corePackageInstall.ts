/*
 * Installs an emulator core from a package. `packagePlace` downloads and unpacks it into a work
 * folder and then calls back; the callback finds the core, checks it, and deletes from the
 * unpacked content whatever must not replace a file of the player. Only what is left there is
 * moved into the cores folder. An error in the callback therefore leaves the installed cores
 * untouched.
 */
import { lstat, readdir } from 'node:fs/promises'
import { join, posix, relative, sep } from 'node:path'
import { pathInside } from '../../core/files/folders/pathInside'
import { pathRemove } from '../../core/files/heldPaths'
import { InstalledFiles } from '../../core/install/InstalledFiles'
import type { CoreInstalled, CoreInstallInput } from '../protocol/WorkerJobs'
import { isWebCore, webCoreOtherPart } from './coreParts'
import { packagePlace } from './packagePlace'

type Core = CoreInstallInput['core']

/** Installs a core, unless the player has one of that name there. Other files of his stay, too. */
export async function corePackageInstall({
  core,
  coresPath,
  userDataFolder,
}: CoreInstallInput): Promise<CoreInstalled> {
  const place = { url: core.packageFileUrl, folder: coresPath, progressId: 'emulatorCoreInstall' }
  return packagePlace(place, async (content, packageName) => {
    // Names are compared with "/" on every system, also where `readdir` returns "\".
    const names = (await readdir(content, { recursive: true })).map((name) => name.replaceAll(sep, '/'))
    const corePath = join(coresPath, coreNameCheck(coreNameGet(names, packageName, core), names, { core, coresPath }))
    const installed = new InstalledFiles(userDataFolder)
    // This has to be known before the loop, since it decides for the whole package: with a foreign
    // core not even the files beside it are installed.
    const isForeign = await isOther(corePath, installed)
    for (const entry of await readdir(content, { recursive: true, withFileTypes: true })) {
      if (entry.isDirectory()) continue
      const source = join(entry.parentPath, entry.name)
      const target = join(coresPath, relative(content, source))
      // Deleting the source keeps the file at the target, as only the remaining content is moved.
      // Other files are noted before the move, while they still lie at `source`.
      if (isForeign || (await isOther(target, installed))) await pathRemove(source)
      else if (entry.isFile()) await installed.note(target, source)
    }
    return { corePath, isForeign }
  })
}

/** Whether something lies there that Vantor has not installed. A link counts, too, also when its disk is away. */
const isOther = async (path: string, installed: InstalledFiles) =>
  (await lstat(path).catch(() => null)) !== null && !(await installed.has(path))

function coreNameGet(names: string[], packageName: string, core: Core): string {
  // A package that is no archive is the core itself.
  if (names.length === 1 && names[0] === packageName) return packageName
  return isWebCore(core.os) ? webCoreChoose(names, core) : core.core || packageName
}

function coreNameCheck(
  name: string,
  names: string[],
  { core, coresPath }: Omit<CoreInstallInput, 'userDataFolder'>,
): string {
  const path = join(coresPath, name)
  // The part must come from this package. An older core at the same path does not count, so
  // `../cores/x.so` fails even when `x.so` is installed.
  const exists = (part: string) => pathInside(coresPath, part) !== null && names.includes(posix.normalize(part))
  if (!exists(name)) throw new Error(`Installed core file not found after extraction: ${path}`)
  if (!isWebCore(core.os)) return name
  if (!/\.wasm$/i.test(name)) throw new Error(`WEB core path must point to a ".wasm" file: ${path}`)
  const script = webCoreOtherPart(name)
  if (!exists(script)) throw new Error(`Installed core JS file not found after extraction: ${join(coresPath, script)}`)
  return name
}

function webCoreChoose(names: string[], { id, core }: Core): string {
  const modules = names.filter((name) => /\.wasm$/i.test(name))
  if (!modules.length) throw new Error(`No ".wasm" core file found in WEB core package for ${id}`)
  // Only the file name counts, in any case: `b.wasm` finds `in/B.wasm`. Without a name nothing
  // matches, and a single module is taken as it is.
  const wanted = posix.basename(core ?? '').toLowerCase()
  const match = modules.find((name) => posix.basename(name).toLowerCase() === wanted)
  if (match) return match
  if (modules.length > 1)
    throw new Error(`Multiple ".wasm" files found and no unique match for core "${core}" in package for ${id}`)
  return modules[0]
}

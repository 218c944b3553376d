import { existsSync, statSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { contentMove } from '../../core/files/archives/unpackInto'
import { folderEnsure } from '../../core/files/folders/folderEnsure'
import { pathRemove, pathRename } from '../../core/files/heldPaths'
import type { EmulatorInstallInput } from '../protocol/WorkerJobs'
import { executableEnsure } from './executableEnsure'
import { packagePlace } from './packagePlace'

export async function emulatorPackageInstall({ emulator, pathBase, pathData }: EmulatorInstallInput) {
  const { title, packageFileUrl, exe, path } = emulator
  if (!pathBase)
    throw new Error(
      'Install folder is missing (pathBase). This emulator may not define install paths for your operating system, or ' +
        'catalog fields path/version are empty.',
    )
  if (!packageFileUrl) throw new Error(`${title} cannot be downloaded`)
  await packagePlace({ url: packageFileUrl, folder: pathBase, progressId: 'emulatorInstall' }, async (content) => {
    if (exe) await programRaise(content, exe)
    await bundlesRemove(content, pathBase)
  })
  if (pathData) await folderEnsure(pathData)
  if (exe) await executableEnsure(pathBase, exe, path)
  return { pathBase, pathData }
}

/** The program has to lie in the install folder itself, but some packages hold everything in a subfolder. */
async function programRaise(content: string, exe: string) {
  if (isProgram(join(content, exe))) return
  const holder = (await readdir(content)).find((name) => isProgram(join(content, name, exe)))
  if (!holder) return
  // The subfolder is moved away first, because the program in it may have the same name.
  const raised = `${content}.raised`
  await pathRename(join(content, holder), raised)
  await contentMove(raised, content, { withLinks: true })
}

const isProgram = (path: string) => existsSync(path) && (path.endsWith('.app') || statSync(path).isFile())

/** On macOS a program is a folder (`.app`). The old one is removed, so that its files do not mix with the new ones. */
async function bundlesRemove(content: string, folder: string) {
  for (const name of await readdir(content))
    if (name.endsWith('.app')) await pathRemove(join(folder, name), { recursive: true, force: true })
}

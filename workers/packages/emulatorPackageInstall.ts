import { readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { folderEnsure } from '../../core/files/folders/folderEnsure'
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
  await packagePlace({ url: packageFileUrl, folder: pathBase, progressId: 'emulatorInstall' }, (content) =>
    bundlesRemove(content, pathBase),
  )
  if (pathData) await folderEnsure(pathData)
  if (exe) await executableEnsure(pathBase, exe, path)
  return { pathBase, pathData }
}

/** On macOS a program is a folder: what an older one holds must not mix with the new one. */
async function bundlesRemove(content: string, folder: string) {
  for (const name of await readdir(content))
    if (name.endsWith('.app')) await rm(join(folder, name), { recursive: true, force: true })
}

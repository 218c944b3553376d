import { execFile } from 'node:child_process'
import { cp, mkdir, rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { pathExists } from '../../core/files/folders/folderChecks'

const hdiutil = (...values: string[]) => promisify(execFile)('hdiutil', values)

const BUNDLE = 'RetroArch.app'

/** Copies RetroArch out of a disk image, which only macOS can open. */
export async function diskImageUnpack(image: string, content: string, mountFolder: string): Promise<void> {
  if (process.platform !== 'darwin') throw new Error('RetroArch .dmg packages can only be installed on macOS.')
  // An install that was killed leaves its image attached.
  if (await pathExists(mountFolder)) await volumeDetach(mountFolder).catch(() => rmdir(mountFolder))
  await mkdir(mountFolder)
  try {
    await hdiutil('attach', '-readonly', '-nobrowse', '-mountpoint', mountFolder, image)
  } catch (error) {
    await rmdir(mountFolder)
    throw error
  }
  try {
    const bundle = join(mountFolder, BUNDLE)
    if (!(await pathExists(bundle))) throw new Error(`Expected "${BUNDLE}" at the root of the DMG volume`)
    await cp(bundle, join(content, BUNDLE), { recursive: true, verbatimSymlinks: true })
  } finally {
    await volumeDetach(mountFolder)
  }
}

async function volumeDetach(mountFolder: string) {
  await hdiutil('detach', mountFolder).catch(() => hdiutil('detach', mountFolder, '-force'))
  // macOS may have removed the folder with the volume. Never with its content: that could be the volume's.
  if (await pathExists(mountFolder)) await rmdir(mountFolder)
}

// Downloads and unpacks packages of emulators and cores. Each is prepared in a work folder inside its target, whose
// files are replaced only by a complete package.
import { mkdir } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import { promisify } from 'node:util'
import { path7za } from '7zip-bin'
import { run7z, type SevenZipCallback } from '../../core/files/archives/run7z'
import { contentMove } from '../../core/files/archives/unpackInto'
import { DISK_FULL, isSpaceGone } from '../../core/files/diskErrorMessage'
import { fileDownload } from '../../core/files/fileDownload'
import { folderEnsure } from '../../core/files/folders/folderEnsure'
import { pathRemove, pathRename } from '../../core/files/heldPaths'
import { logger } from '../protocol/logger'
import { percentSenderCreate } from '../protocol/progressSender'
import { diskImageUnpack } from './diskImageUnpack'
import { isZipFile } from './isZipFile'

interface PackagePlace {
  url: string
  folder: string
  /** The id under which progress is reported. */
  progressId: string
}

/**
 * Downloads a package and moves its content into the folder. `contentCheck` gets the unpacked content first. When it
 * throws, the folder stays as it was.
 */
export async function packagePlace<Answer>(
  { url, folder, progressId }: PackagePlace,
  contentCheck: (content: string, packageName: string) => Promise<Answer>,
): Promise<Answer> {
  secureAddressExpect(new URL(url))
  const folderUndo = await folderEnsure(folder)
  const work = join(folder, '.installing')
  const content = join(work, 'content')
  // An install that was killed leaves its work folder behind.
  await pathRemove(work, { recursive: true, force: true })
  try {
    const path = await fileDownload(url, join(work, 'package'), {
      onProgress: percentSenderCreate(progressId, 'download'),
      addressCheck: secureAddressExpect,
      isEmptyRefused: true,
    })
    const packageName = nameDecode(basename(path))
    await mkdir(content)
    if (extname(path).toLowerCase() === '.dmg')
      await diskImageUnpack(path, content, join(folder, `.dmg-mount-${progressId}`))
    // A package that is no archive is the program itself.
    else if (!(await isArchive(path))) await pathRename(path, join(content, packageName))
    else await archiveUnpack(path, content, percentSenderCreate(progressId, 'extract'))
    const answer = await contentCheck(content, packageName)
    await contentMove(content, folder, { withLinks: true })
    return answer
  } finally {
    // A virus scanner may still be busy with a large package. The next install deletes what is left.
    await pathRemove(work, { recursive: true, force: true }).catch(({ message }: Error) => logger.warn(message))
    await folderUndo()
  }
}

/** What is downloaded here is started later, so nobody on the way may change it. */
function secureAddressExpect({ protocol, hostname }: URL) {
  if (protocol !== 'https:' && !['localhost', '127.0.0.1', '[::1]'].includes(hostname))
    throw new Error('The package is not offered over a secure connection')
}

/** URLs encode blanks, "#" and the like, but the catalogue has the program's plain name. */
function nameDecode(name: string): string {
  try {
    const decoded = decodeURIComponent(name)
    return decoded === basename(decoded) ? decoded : name
  } catch {
    return name // A "%" that begins no encoded character.
  }
}

const isArchive = async (path: string) => /\.(zip|7z)$/i.test(path) || (await isZipFile(path))

async function archiveUnpack(path: string, content: string, onProgress: (percent: number) => void) {
  onProgress(0)
  const onOutput = (text: string) => {
    const percent = text.match(/\d+(?=%)/g)?.at(-1)
    if (percent) onProgress(Number(percent))
  }
  // 7-Zip keeps links and the right to run. With `-bsp1` it writes its progress into its output.
  const values = ['x', path, `-o${content}`, '-y', '-bsp1']
  const watch = { errorLog: logger.error, onOutput }
  await promisify((callback: SevenZipCallback) => run7z(path7za, values, callback, watch))().catch(
    async (error: Error) => {
      // The message of 7-Zip is all of its output, which does not say that the disk is full.
      logger.error(error.message)
      throw new Error((await isSpaceGone(content)) ? DISK_FULL : `${basename(path)} could not be unpacked`)
    },
  )
  onProgress(100)
}

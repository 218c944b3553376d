import { SystemCodeType } from '../../common/enumerations'
import { fileNameOf } from '../../common/fileNameOf'
import type { UserFile, UserGame } from '../../common/records'
import { orderUserFiles } from '../state/games/orderUserFiles'

export interface PlayFile extends UserFile {
  displayTitle: string
  /** Where other versions have the same file name, too. */
  folder?: string
}

interface PlayFiles {
  /**
   * The versions of the game that the player has. Where their titles do not tell them apart, their file names do, and
   * else their folders.
   */
  files: PlayFile[]
  /** What PLAY starts: the favourite version, or the only one. Without it the player chooses. */
  file: PlayFile | undefined
}

export function playFilesGet(userGame: UserGame | null): PlayFiles {
  const { userFiles, defaultUserFileId, systemCode } = userGame ?? {}
  const ordered = orderUserFiles(userFiles, defaultUserFileId)
  const hasEqualTitles = new Set(ordered.map(({ title }) => title)).size < ordered.length
  const isNamedByFile = hasEqualTitles || (systemCode === SystemCodeType.PC && ordered.length > 1)
  const fileNames = ordered.map(({ path }) => fileNameOf(path ?? '').trim())
  const files = ordered.map((file, at) => {
    const fileName = fileNames[at]!
    if (!isNamedByFile || !fileName) return { ...file, displayTitle: file.title || fileName }
    const isNameTwice = fileNames.indexOf(fileName) !== fileNames.lastIndexOf(fileName)
    return { ...file, displayTitle: fileName, folder: isNameTwice ? folderOf(file.path) : undefined }
  })
  const favourite = files.find(({ id }) => id === defaultUserFileId)
  return { files, file: favourite ?? (files.length === 1 ? files[0] : undefined) }
}

const folderOf = (path: string): string => path.slice(0, path.length - fileNameOf(path).length)

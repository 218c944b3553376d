// Where the save states of this computer's players lie: those of each account and each game file in a folder of their
// own. What one player left after a crash would otherwise be offered to the next one, and go into his cloud.
import { existsSync, mkdirSync, readdirSync, rmdirSync, statSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { StatesFile } from '../../common/channel/saves'
import type { Id } from '../../common/records'
import { nameWithEnding } from '../files/folders/pathBeside'
import { pathRenameSync } from '../files/heldPaths'
import { loggerGet } from '../system/LoggerApi'
import type { AccountNames } from './AccountNames'
import { AutoSaveFolder, type LocalStateKind, localStateKinds, localStatesFolderOf } from './AutoSaveFolder'

const ACCOUNT_FOLDER = 'account-'

export class LocalStateFolders {
  constructor(
    private readonly userDataFolder: string,
    private readonly accounts: Pick<AccountNames, 'currentGet' | 'isCurrent'>,
  ) {}

  folderOf(kind: LocalStateKind, { fileId, fileName, systemCode }: StatesFile): AutoSaveFolder {
    const ofSystem = join(this.accountFolderGet(kind), safeName(systemCode))
    const ofName = safeName(basename(fileName))
    const ofFile = endingOf(fileId)
    const folder = join(ofSystem, nameWithEnding(ofName, ofFile))
    const former = existsSync(folder) ? undefined : foldersIn(ofSystem).find((name) => name.endsWith(ofFile))
    // The file was renamed.
    if (former) folderMove(join(ofSystem, former), folder)
    // Versions before the first release had one folder for all files of a name, which goes to the first that is asked for.
    if (existsSync(join(ofSystem, ofName))) folderMove(join(ofSystem, ofName), folder)
    return new AutoSaveFolder(folder)
  }

  filesWithStates<File extends { id: Id }>(systemCode: string, files: readonly File[]): File[] {
    const names = localStateKinds.flatMap((kind) => foldersIn(join(this.accountFolderGet(kind), safeName(systemCode))))
    return files.filter(({ id }) => names.some((name) => name.endsWith(endingOf(id))))
  }

  /** The file has another record now. */
  fileRenew(idBefore: Id, file: StatesFile) {
    for (const kind of localStateKinds) {
      const folder = join(this.accountFolderGet(kind), safeName(file.systemCode))
      const former = foldersIn(folder).find((name) => name.endsWith(endingOf(idBefore)))
      const name = nameWithEnding(safeName(basename(file.fileName)), endingOf(file.fileId))
      if (former && former !== name) folderMove(join(folder, former), join(folder, name))
    }
  }

  /**
   * Versions before the first release had one folder for all players. What is still there goes to the player who is signed
   * in at the start of the program.
   */
  unownedAdopt() {
    if (this.accounts.currentGet() === null) return
    for (const kind of localStateKinds)
      for (const name of foldersIn(localStatesFolderOf(this.userDataFolder, kind)))
        if (!name.startsWith(ACCOUNT_FOLDER))
          folderMove(
            join(localStatesFolderOf(this.userDataFolder, kind), name),
            join(this.accountFolderGet(kind), name),
          )
  }

  private accountFolderGet(kind: LocalStateKind): string {
    const name = folderNameOf(this.accounts.currentGet() ?? '')
    const folder = join(localStatesFolderOf(this.userDataFolder, kind), name)
    // A session that began without the service had another name for the same account.
    for (const other of foldersIn(dirname(folder)))
      if (other !== name && other.startsWith(ACCOUNT_FOLDER) && this.accounts.isCurrent(accountOf(other)))
        folderMove(join(dirname(folder), other), folder)
    return folder
  }
}

// Names that consist of dots would lead to other folders.
function safeName(name: string): string {
  const safe = name
    .replace(/[/\\:*?"<>|]/g, '_')
    .replace(/\s+/g, '_')
    .toLowerCase()
  return /^\.*$/.test(safe) ? 'unknown' : safe
}

const endingOf = (fileId: Id) => `-${safeName(String(fileId))}`

const folderNameOf = (account: string) => ACCOUNT_FOLDER + encodeURIComponent(account)
const accountOf = (folderName: string) => decodeURIComponent(folderName.slice(ACCOUNT_FOLDER.length))

function foldersIn(folder: string): string[] {
  try {
    const entries = existsSync(folder) ? readdirSync(folder, { withFileTypes: true }) : []
    return entries.filter((entry) => entry.isDirectory()).map(({ name }) => name)
  } catch (error) {
    loggerGet().warn(`The save states in ${folder} cannot be listed: ${error}`)
    return []
  }
}

function folderMove(from: string, to: string) {
  try {
    contentMove(from, to)
  } catch (error) {
    loggerGet().warn(`The save states in ${from} could not be moved to ${to}: ${error}`)
  }
}

/** Into a folder that may exist already. */
function contentMove(from: string, to: string) {
  if (!existsSync(to)) {
    mkdirSync(dirname(to), { recursive: true })
    pathRenameSync(from, to)
  } else if (statSync(from).isDirectory()) {
    for (const name of readdirSync(from)) contentMove(join(from, name), join(to, name))
    rmdirSync(from)
  }
}

// The library folders that were added on this computer. The service's records name the files that a browser elsewhere may
// fetch, and whoever can change a record could ask for any file of the player.
import { realpath } from 'node:fs/promises'
import { join } from 'node:path'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { UserFolder } from '../../common/records'
import { apiListOrThrow } from '../../common/serviceAnswer'
import type { AccountNames } from '../api/AccountNames'
import type { BaseApi } from '../api/BaseApi'
import type { VantorApi } from '../api/VantorApi'
import { isPathBelow } from '../files/folders/pathInside'
import { JsonFile } from '../files/JsonFile'
import { loggerGet } from '../system/LoggerApi'

interface Notes {
  folders: string[]
  /** The accounts whose folders are among them. */
  accounts: string[]
}

export class LibraryFolders {
  private readonly notes: JsonFile<Notes>
  /** For each account whose folders the service is being asked for. */
  private readonly learning = new Map<string, Promise<void>>()

  constructor(
    private readonly apiBase: Pick<BaseApi, 'sessionHold' | 'jobRun'>,
    private readonly apiVantor: Pick<VantorApi, 'userFoldersGet'>,
    private readonly accounts: Pick<AccountNames, 'currentGet' | 'isCurrent' | 'idLearn'>,
    userDataFolder: string,
  ) {
    this.notes = new JsonFile(
      join(userDataFolder, 'library-folders.json'),
      () => ({ folders: [], accounts: [] }),
      0o600,
    )
  }

  /** The player has added a folder here. */
  added(folder: string) {
    const { folders, accounts } = this.notes.value
    if (!folders.includes(folder)) this.store({ folders: [...folders, folder], accounts })
  }

  /**
   * Takes the folders that the service has of this computer when an account is seen here for the first time: they were added
   * before this list existed. Call it at the start of the program and when a player has signed in.
   */
  async accountLearn(): Promise<void> {
    if (this.isAccountKnown()) return
    const account = this.accounts.currentGet()!
    // A scan asks for each of its games, all at the same moment.
    if (!this.learning.has(account)) {
      const session = this.apiBase.sessionHold()
      const learned = session(() => this.apiBase.jobRun(() => this.foldersLearn()))
      this.learning.set(
        account,
        learned.finally(() => this.learning.delete(account)),
      )
    }
    await this.learning.get(account)
  }

  /** Whether the file really lies in one of the folders: a link may lead out of it. */
  async has(path: string): Promise<boolean> {
    await this.accountLearn()
    const file = await realpath(path)
    // The disk of a folder may be unplugged.
    const folders = await Promise.all(this.notes.value.folders.map((folder) => realpath(folder).catch(() => null)))
    return folders.some((folder) => folder !== null && isPathBelow(folder, file))
  }

  private async foldersLearn() {
    try {
      await this.accounts.idLearn()
      if (this.isAccountKnown()) return
      const found = apiListOrThrow<UserFolder>(await this.apiVantor.userFoldersGet(), 'No folders were told.')
      const account = this.accounts.currentGet()!
      const { folders, accounts } = this.notes.value
      const earlier = found.filter(({ id }) => id !== STEAM_FOLDER_ID).map(({ path }) => path)
      this.store({ folders: [...new Set([...folders, ...earlier])], accounts: [...accounts, account] })
    } catch (error) {
      loggerGet().warn(`The library folders of this account are not known yet: ${(error as Error).message}`)
    }
  }

  private isAccountKnown(): boolean {
    return !this.accounts.currentGet() || this.notes.value.accounts.some((account) => this.accounts.isCurrent(account))
  }

  private store(notes: Notes) {
    try {
      this.notes.set(notes)
    } catch (error) {
      loggerGet().warn(`The library folders cannot be noted: ${(error as Error).message}`)
    }
  }
}

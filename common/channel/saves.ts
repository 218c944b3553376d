import type { OsType, SystemCodeType } from '../enumerations'
import type { Game, Id, Page, Time, UserEmulatorSave, UserFileData, UserFileSave, UserFileState } from '../records'
import type { ServiceAnswer } from '../serviceAnswer'

export interface UserFileStatesCalls {
  userFileStatesGet(query: UserFileStatesQuery): Promise<ServiceAnswer<Page<UserFileState>>>
  // As much of each state as a long list shows: neither where its bytes are, nor more of its game than the title.
  userFileStatesListGet(query: UserFileStatesQuery): Promise<ServiceAnswer<Page<ListedFileState>>>
  // Throws when the service has not stored the state.
  userFileStateCreate(state: UserFileStateInput): Promise<UserFileState>
  userFileStateUpdate(stateId: Id, changes: { title: string }): Promise<ServiceAnswer<UserFileState>>
  userFileStateDelete(stateId: Id): Promise<ServiceAnswer<unknown>>
  // Takes over the files, which the page has written with coreFileWrite. It reads a state with coreFileRead.
  autoSaveToDisk(
    statePath: string,
    thumbPath: string | null,
    file: StatesFile,
    maxStates?: number | null,
  ): Promise<AutoSaveEntry>
  autoSavesListFromDisk(file: StatesFile): Promise<AutoSaveEntry[]>
  autoSavesDeleteAfterTimestamp(file: StatesFile, timestamp: number): Promise<void>
  autoSavesCleanup(file: StatesFile): Promise<void>
  // What a game was like before another state was loaded into it, so that the player can go back. The last ten of a file
  // stay on this computer, whatever happens to its automatic saves. Takes over the files.
  undoStateAdd(statePath: string, thumbPath: string | null, file: StatesFile): Promise<AutoSaveEntry>
  undoStatesGet(file: StatesFile): Promise<AutoSaveEntry[]>
  uploadLatestAutoSaveToCloud(
    file: StatesFile,
    userGameId: Id | null,
    sinceTimestamp?: number | null,
  ): Promise<{ timestamp: number } | null>
  uploadLastAutoSaveToCloudAndCleanup(
    file: StatesFile,
    userGameId: Id | null,
    sinceTimestamp?: number | null,
  ): Promise<void>
}

/** The game file that a state belongs to. Files in different folders can have the same name. */
export interface StatesFile {
  fileId: Id
  fileName: string
  systemCode: SystemCodeType
}

export type ListedFileState = Omit<UserFileState, 'urlState' | 'userFile'> & {
  userFile: { game?: Pick<Game, 'id' | 'title'> }
}

export interface UserFileSavesCalls {
  userFileSavesGet(query: UserFileSavesQuery): Promise<ServiceAnswer<Page<UserFileSave>>>
  // Null when there was nothing to store; a refusal comes back as the service's answer.
  userFileSaveCreate(save: UserFileSaveInput): Promise<ServiceAnswer<UserFileSave> | null>
  userFileSaveUpdate(saveId: Id, changes: object): Promise<ServiceAnswer<UserFileSave>>
  userFileSaveDelete(saveId: Id): Promise<ServiceAnswer<unknown>>
  // Null only when the service says that there is no save. Any failure throws: a launch that took it for
  // "no save" would replace the player's progress.
  userFileSaveLatestGet(userFileId: Id, slot?: number | null): Promise<UserFileSave | null>
}

export interface UserEmulatorSavesCalls {
  userEmulatorSavesGet(query: UserEmulatorSavesQuery): Promise<ServiceAnswer<Page<UserEmulatorSave>>>
  userEmulatorSaveCreate(save: UserEmulatorSaveInput): Promise<ServiceAnswer<UserEmulatorSave> | null>
  userEmulatorSaveUpdate(saveId: Id, changes: object): Promise<ServiceAnswer<UserEmulatorSave>>
  userEmulatorSaveDelete(saveId: Id): Promise<ServiceAnswer<unknown>>
  // As userFileSaveLatestGet.
  userEmulatorSaveLatestGet(userEmulatorId: Id, slot?: number | null): Promise<UserEmulatorSave | null>
}

export interface UserFileDataCalls {
  // Throws when the service refuses. A file without data has the empty record.
  userFileDataGet(userFileId: Id): Promise<UserFileData>
  userFileDataPut(userFileId: Id, body: { data: object }): Promise<ServiceAnswer<UserFileData>>
  userFileDataDelete(userFileId: Id): Promise<ServiceAnswer<unknown>>
}

export interface SavesPageQuery {
  page?: number
  limit?: number
  order?: { column: string; direction: 'ASC' | 'DESC' }[]
  systemCode?: SystemCodeType
  // A part of the game's title or of the file name.
  search?: string
}

export interface UserFileStatesQuery extends SavesPageQuery {
  os?: OsType
  userFileId?: Id
  userFileName?: string
  sourceType?: 'MANUAL' | 'AUTO'
}

export interface UserFileSavesQuery extends SavesPageQuery {
  userFileId?: Id
  slot?: number
  groupByGameId?: boolean
}

export interface UserEmulatorSavesQuery extends SavesPageQuery {
  userEmulatorId?: Id
  slot?: number
}

// The bytes come as base64 text, or as a file on this computer.
export interface UserFileStateInput {
  os?: OsType
  fileId: Id
  fileName: string
  systemCode: SystemCodeType
  sourceType?: 'MANUAL' | 'AUTO'
  userGameId?: Id | null
  stateBase64?: string
  thumbBase64?: string | null
  statePath?: string
  thumbPath?: string | null
}

export interface UserFileSaveInput {
  userFileId: Id
  userGameId?: Id | null
  systemCode: SystemCodeType
  slot?: number
  kind?: 'RAW' | 'ZIP'
  fileName?: string | null
  importedFromScan?: boolean
  saveBase64?: string
  savePath?: string
}

export interface UserEmulatorSaveInput {
  userEmulatorId: Id
  emulatorId: Id
  os?: OsType
  slot?: number
  fileName?: string | null
  importedFromScan?: boolean
  saveBase64?: string
  savePath?: string
}

// One save state on this computer's disk.
export interface AutoSaveEntry {
  // Milliseconds since 1970.
  timestamp: number
  statePath: string
  thumbPath: string | null
  thumbBase64: string | null
  createdAt: Time
}

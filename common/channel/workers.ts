import type { SystemCodeType } from '../enumerations'
import type { ScannedUserFile, UserFile } from '../records'
import type { ServiceAnswer } from '../serviceAnswer'
import type { UserGameInput } from './vantor/library'

export interface WorkersCalls {
  systemGamesMatch(systemCode: SystemCodeType): Promise<{ userFiles: UserFile[]; userGames: UserGameInput[] }>
  systemGamesScan(systemCode: SystemCodeType): Promise<{ scannedUserFiles: ScannedUserFile[] }>
  // The next four answer how many files they removed.
  userFilesSyncDeletedBySystem(systemCode: SystemCodeType): Promise<number>
  userFilesDeleteUnsupportedBySystem(systemCode: SystemCodeType): Promise<number>
  userFilesDeleteUnsupportedMame(systemCode: SystemCodeType): Promise<number>
  userFilesDeleteUnsupportedSystemWithGames(systemCode: SystemCodeType): Promise<number>
  userFileSavesScan(): Promise<SavesScanned>
}

export interface SavesScanned {
  // How many saves of games and of emulators went to the cloud, and how many could not be sent.
  fileMatches: number
  emulatorMatches: number
  failures: number
  // Emulators whose saves were left alone, as PLAY has yet to ask about them.
  emulatorsUnknown: string[]
}

// Packing the logs is a worker's job, too, but the page finds this call beside those of the logger.
export interface LogsUploadCalls {
  logsUpload(): Promise<ServiceAnswer<{ url: string }>>
}

import type {
  OsType,
  RegionType,
  SystemCodeType,
  UsageEntityType,
  UsageEventSource,
  UsageEventType,
} from '../enumerations'
import type { Id, SignedUrl, Time, Url } from './basics'
import type { Game } from './games'
import type { UserGame } from './library'

// A snapshot of a running game.
export interface UserFileState {
  id: Id
  userFileId: Id
  userGameId: Id | null
  systemCode: SystemCodeType
  os: OsType
  computerName: string
  fileName: string
  title: string
  sourceType: 'MANUAL' | 'AUTO'
  urlState: SignedUrl
  urlThumb: Url | null
  createdAt: Time
  // By this computer's clock. The core adds it.
  takenAt?: Time | null
  // Without a game when the file is not matched.
  userFile: { game?: Game | null }
}

// What a game itself has saved.
export interface UserFileSave {
  id: Id
  userFileId: Id
  userGameId: Id | null
  systemCode: SystemCodeType
  computerName: string
  slot: number
  kind: 'RAW' | 'ZIP'
  fileName: string | null
  size: number
  importedFromScan: boolean
  urlSave: SignedUrl
  createdAt: Time
  userGame?: UserGame | null
  userFile: { game?: Game | null }
}

// A memory card, which belongs to an emulator and not to one game.
export interface UserEmulatorSave {
  id: Id
  userEmulatorId: Id
  emulatorId: Id
  os: OsType
  computerName: string
  slot: number
  fileName: string | null
  size: number
  importedFromScan: boolean
  urlSave: SignedUrl
  createdAt: Time
}

// What the trackers remember of one file. Without anything stored, id and times are null and data is {}.
export interface UserFileData {
  id: Id | null
  userFileId: Id
  data: object
  createdAt: Time | null
  updatedAt: Time | null
}

// One set of cheats or patches for a game, with the player's own setting.
export interface GameCheat {
  id: Id
  gameId: Id
  systemCode: SystemCodeType
  kind: 'CHEAT' | 'PATCH'
  title: string
  region: RegionType
  serial: string | null
  crc: string | null
  pnachFileName: string | null
  cheatCount: number
  importSource: string
  rawCheatSource: string | null
  launchChtContent: string | null
  entries: GameCheatEntry[]
  userEnabled: boolean
  enabledGroupsJson: string[] | null
  disabledGroupsJson: string[] | null
}

export interface GameCheatEntry {
  index: number
  description: string
  code: string
  enabledDefault: boolean
  fbneoBlockIndex?: number | null
  fbneoOptionNameSanitized?: string | null
  fbneoOptionValueEnabled?: string | null
  fbneoOptionValueDisabled?: string | null
}

export interface GameCheatSetting {
  gameCheatId: Id
  enabled: boolean
  enabledGroupsJson: string[] | null
  disabledGroupsJson: string[] | null
}

// Something the player did. The service adds id, computer and time.
export interface UsageEvent {
  uid: string
  source: UsageEventSource
  event: UsageEventType
  entityType?: UsageEntityType | null
  entityId?: Id | null
  id?: Id | null
  computerName?: string | null
  createdAt?: Time | null
}

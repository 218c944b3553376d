// One save of a player: where it lies on this computer, how its files are known, and where the cloud keeps it. Plain data:
// it is stored beside each copy, so that a later run of the program can send the copy or put it back.
import type { Id, LauncherDescriptor, UserFile } from '../../../common/records'

export interface SavePlace {
  folder: string
  /** Tells it from the other saves in the folder. */
  key: string
  /** What the player calls it. */
  title: string
  format: SaveFormat
  cloud: CloudSlot
  /** Where copies are kept, below the program's own data. */
  keptFolder: string
}

export type SaveFormat =
  | FilesFormat
  /** Folders whose names are given, or begin so. */
  | { type: 'FOLDERS'; names: string[]; isBeginning?: boolean }
  /** The files of one game on a GameCube's memory card, which the emulator keeps in folders. */
  | { type: 'GCI'; gameCode: string }
  /** One file for all games of an emulator. */
  | { type: 'CARD'; fileName: string }
  /** A folder that holds nothing but the save of this game, as the emulator in the window has it. */
  | { type: 'WINDOW'; gameName: string }

/** Files that are named after the game's file. */
export interface FilesFormat {
  type: 'FILES'
  gameName: string
  /** With their dot, in lower case. None: any. */
  extensions: readonly string[]
  /** Whether the number of a slot may follow the name. */
  isNumbered?: boolean
}

export type CloudSlot = GameSlot | CardSlot

export interface GameSlot {
  type: 'GAME'
  userFile: Pick<UserFile, 'id' | 'gameId' | 'systemCode' | 'path'>
}

interface CardSlot {
  type: 'CARD'
  userEmulator: Pick<LauncherDescriptor, 'id' | 'emulatorId' | 'os'>
  slot: number
}

/** The same for two places whose saves are exchanged with the same slot of the cloud. */
export const slotKeyOf = (cloud: CloudSlot): Id =>
  cloud.type === 'GAME' ? cloud.userFile.id : `${cloud.userEmulator.id}/${cloud.slot}`

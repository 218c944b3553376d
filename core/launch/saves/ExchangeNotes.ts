// Notes which content was last the same on this computer and in the cloud. A launch compares both sides with it to find
// out which of them has changed. Used for saves, save states and settings files.
import { existsSync, readFileSync, renameSync } from 'node:fs'
import { dirname } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import type { Time } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import { type CloudSlot, type SaveFormat, slotKeyOf } from './SavePlace'

export interface ExchangeNote {
  /** The cloud's record that had this content. */
  saveId?: string
  /** The hash of the content that was the same on both sides. */
  hash?: string
  /** When the cloud's record was created, by the service's clock. */
  savedAt?: Time
  /**
   * Hashes of settings that were uploaded without an answer. If the cloud's newest record has one of them, this
   * computer sent it, and only the answer was lost.
   */
  sent?: string[]
  /** Ids of cloud saves of the same game that hold no files for this emulator. */
  others?: string[]
  /**
   * The account and the game that were played here last. Players of one computer share the emulator's folder, and so do
   * games of one file name.
   */
  owner?: SaveOwner
  /** The save is still that of the previous owner. */
  isInherited?: boolean
  /** The save of the previous owner is being exchanged for the owner's: what lies in the folder is nobody's progress. */
  isLeaving?: boolean
  /** Saves of earlier owners, which `PlayerSaves` keeps until they play again. */
  putAway?: PutAwaySave[]
}

export interface SaveOwner {
  account: string
  cloud: CloudSlot
  /** The game's title. Notes of earlier versions have none. */
  title?: string
  /** How the save's files are named, for other emulators of the game. Notes of earlier versions do not tell. */
  format?: SaveFormat
}

export interface PutAwaySave extends Pick<ExchangeNote, 'saveId' | 'hash' | 'savedAt'> {
  owner: SaveOwner
  /** The name of the copy's folder in `PlayerSaves`. */
  copy: string
}

const LIST_MAX = 20

export class ExchangeNotes {
  private notes: Record<string, ExchangeNote> | null = null

  constructor(private readonly path: string) {}

  noteGet(key: string): ExchangeNote {
    return this.notesLoad()[key] ?? {}
  }

  entriesGet(): [key: string, note: ExchangeNote][] {
    return Object.entries(this.notesLoad())
  }

  /** The folders whose files were exchanged: a key is a path in one of them. */
  foldersGet(): string[] {
    return [...new Set(Object.keys(this.notesLoad()).map((key) => dirname(key)))]
  }

  /** Notes that both sides have the same content now. */
  exchanged(key: string, saveId: string, hash: string, savedAt?: Time) {
    const { others, owner, putAway } = this.noteGet(key)
    this.noteSet(key, { saveId, hash, savedAt, others, owner, putAway })
  }

  /**
   * Another player or game takes over the folder. The save of the previous owner is in the cloud or waits to be sent;
   * unless it is leaving, the new owner begins with it.
   */
  ownerChange(key: string, owner: SaveOwner, { putAway, isLeaving }: Pick<ExchangeNote, 'putAway' | 'isLeaving'> = {}) {
    const before = this.noteGet(key)
    const { hash, others } = before
    try {
      this.noteSet(key, { hash, others, owner, putAway, isInherited: true, isLeaving })
    } catch (error) {
      // Known only until the program ends, the new owner's progress would go to the previous one afterwards.
      this.notesLoad()[key] = before
      throw error
    }
  }

  ownerSet(key: string, owner: SaveOwner) {
    this.noteSet(key, { ...this.noteGet(key), owner })
  }

  /** Gives a note of this slot another key, unless there is one with that key already. */
  keyChange(from: string, to: string, slot: string) {
    const { [from]: note, [to]: known, ...others } = this.notesLoad()
    if (!note || known || (note.owner && slotKeyOf(note.owner.cloud) !== slot)) return
    this.notes = others
    this.noteSet(to, note)
  }

  putAwaySet(key: string, putAway: PutAwaySave[]) {
    this.noteSet(key, { ...this.noteGet(key), putAway })
  }

  /** Replaces the id of a waiting save by that of the cloud save which it has become. */
  saveIdReplace(from: string, to: string, savedAt: Time) {
    const isMeant = ({ saveId }: Pick<ExchangeNote, 'saveId'>) => saveId === from
    for (const [key, note] of Object.entries(this.notesLoad())) {
      if (isMeant(note)) this.noteSet(key, { ...note, saveId: to, savedAt })
      if (!note.putAway?.some(isMeant)) continue
      const putAway = note.putAway.map((save) => (isMeant(save) ? { ...save, saveId: to, savedAt } : save))
      this.noteSet(key, { ...this.noteGet(key), putAway })
    }
  }

  /** The local save was deleted: a new one does not continue from the cloud's. */
  lineageEnd(key: string) {
    const { others, owner, putAway } = this.noteGet(key)
    this.noteSet(key, { others, owner, putAway })
  }

  otherFound(key: string, saveId: string) {
    const note = this.noteGet(key)
    this.noteSet(key, { ...note, others: [...(note.others ?? []), saveId].slice(-LIST_MAX) })
  }

  /** Call it before the upload begins: the program may be killed while it runs. */
  uploadBegins(key: string, hash: string) {
    const note = this.noteGet(key)
    const sent = [...(note.sent ?? []).filter((other) => other !== hash), hash].slice(-LIST_MAX)
    this.noteSet(key, { ...note, sent })
  }

  private noteSet(key: string, changed: ExchangeNote) {
    const notes = this.notesLoad()
    const note = Object.fromEntries(Object.entries(changed).filter(([, value]) => value !== undefined))
    // Writing takes time, and the player is waiting for his game.
    if (isDeepStrictEqual(notes[key] ?? {}, note)) return
    notes[key] = note
    fileReplace(this.path, JSON.stringify(notes))
  }

  /**
   * A damaged file is renamed. Without notes nothing is lost: the cloud's save is taken, and the local one is set
   * aside.
   */
  private notesLoad(): Record<string, ExchangeNote> {
    if (this.notes) return this.notes
    this.notes = {}
    if (!existsSync(this.path)) return this.notes
    try {
      const notes = JSON.parse(readFileSync(this.path, 'utf8'))
      if (typeof notes !== 'object' || notes === null || Array.isArray(notes)) throw new Error('It holds no record')
      this.notes = notes as Record<string, ExchangeNote>
    } catch (error) {
      loggerGet().warn(`[SaveSync] The notes of exchanged saves cannot be read: ${(error as Error).message}`)
      renameSync(this.path, `${this.path}.damaged`)
    }
    return this.notes
  }
}

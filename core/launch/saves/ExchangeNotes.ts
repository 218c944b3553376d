// Which save of a game was last the same here and in the cloud. By it a launch knows on which side the player went on.
import { existsSync, readFileSync, renameSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import type { Time } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import type { CloudSlot } from './SavePlace'

export interface ExchangeNote {
  /** The newest cloud save that this computer knows. */
  saveId?: string
  /** The content that was the same on both sides. */
  hash?: string
  /** When the cloud's was sent, by the service's clock. */
  savedAt?: Time
  /**
   * Contents that went up without an answer. Should the cloud's newest save be one of them, it is no progress of another
   * computer: only the answer was lost.
   */
  sent?: string[]
  /** Cloud saves of the same game that hold nothing which this emulator reads. */
  others?: string[]
  /** Who played here last, and where his cloud keeps the save. Two players of one computer share this place. */
  owner?: SaveOwner
  /** What lies here is still the save of the player before him. */
  isInherited?: boolean
}

export interface SaveOwner {
  account: string
  cloud: CloudSlot
}

const LIST_MAX = 20

export class ExchangeNotes {
  private notes: Record<string, ExchangeNote> | null = null

  constructor(private readonly path: string) {}

  noteGet(key: string): ExchangeNote {
    return this.notesLoad()[key] ?? {}
  }

  /** Both sides hold the same now. */
  exchanged(key: string, saveId: string, hash: string, savedAt?: Time) {
    const { others, owner } = this.noteGet(key)
    const rest = { ...(savedAt && { savedAt }), ...(others && { others }), ...(owner && { owner }) }
    this.noteSet(key, { saveId, hash, ...rest })
  }

  /** Another player begins to play here. What lies here is safe and, until he saves, not his. */
  ownerChange(key: string, owner: SaveOwner) {
    const { hash, others } = this.noteGet(key)
    this.noteSet(key, { hash, others, owner, isInherited: true })
  }

  ownerSet(key: string, owner: SaveOwner) {
    this.noteSet(key, { ...this.noteGet(key), owner })
  }

  /** A save that was noted before the cloud gave it an id has one now. */
  saveIdReplace(from: string, to: string, savedAt: Time) {
    for (const [key, note] of Object.entries(this.notesLoad()))
      if (note.saveId === from) this.noteSet(key, { ...note, saveId: to, savedAt })
  }

  /** The save is gone here: what begins now does not follow from anything that was exchanged. */
  lineageEnd(key: string) {
    const { others, owner, ...rest } = this.noteGet(key)
    if (Object.keys(rest).length) this.noteSet(key, { others, owner })
  }

  otherFound(key: string, saveId: string) {
    const note = this.noteGet(key)
    this.noteSet(key, { ...note, others: [...(note.others ?? []), saveId].slice(-LIST_MAX) })
  }

  /** Has to stand on the disk before the upload begins: the program may be ended while it runs. */
  uploadBegins(key: string, hash: string) {
    const note = this.noteGet(key)
    const sent = [...(note.sent ?? []).filter((other) => other !== hash), hash].slice(-LIST_MAX)
    this.noteSet(key, { ...note, sent })
  }

  private noteSet(key: string, note: ExchangeNote) {
    const notes = this.notesLoad()
    // A player waits for his game meanwhile, and the disk takes its time.
    if (isDeepStrictEqual(notes[key], note)) return
    notes[key] = note
    fileReplace(this.path, JSON.stringify(notes))
  }

  /** Damaged notes are set aside. Without a note nothing is lost: the cloud's save is taken and the local one copied. */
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

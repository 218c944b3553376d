// Notes which settings were last the same on this computer and in the cloud. A launch compares both sides with it to find
// out which of them has changed.
import type { FolderMove } from '../../files/folders/folderMove'
import { JsonFile } from '../../files/JsonFile'

export interface SettingsNote {
  /** The cloud's record that had this content. */
  saveId?: string
  /** The hash of the content that was the same on both sides. */
  hash?: string
  /**
   * Hashes of settings that were uploaded without an answer. If the cloud's newest record has one of them, this
   * computer sent it, and only the answer was lost.
   */
  sent?: string[]
}

const LIST_MAX = 20

export class SettingsNotes {
  /** Without notes nothing is lost: the cloud's settings are taken, and a copy of the local ones is kept. */
  private readonly notes: JsonFile<Record<string, SettingsNote>>

  constructor(path: string) {
    this.notes = new JsonFile(path, () => ({}))
  }

  noteGet(path: string): SettingsNote {
    return this.notes.value[path] ?? {}
  }

  /** Whether the cloud's record was only exchanged with another file of this computer. */
  isOfOtherFile(path: string, saveId: string): boolean {
    return !this.noteGet(path).saveId && Object.values(this.notes.value).some((note) => note.saveId === saveId)
  }

  /** The settings have moved with their emulator. Without their notes, the cloud's would take the place of newer ones. */
  follow(move: FolderMove) {
    const moved = Object.entries(this.notes.value).flatMap(([path, note]) => {
      const pathNow = move(path)
      return pathNow ? [[pathNow, note] as const] : []
    })
    if (moved.length) this.notes.set({ ...this.notes.value, ...Object.fromEntries(moved) })
  }

  /** Notes that both sides have the same content now. */
  exchanged(path: string, saveId: string, hash: string) {
    const note = this.noteGet(path)
    // Writing takes time, and the player is waiting for his game.
    if (note.saveId !== saveId || note.hash !== hash || note.sent) this.noteSet(path, { saveId, hash })
  }

  /** Call it before the upload begins: the program may be killed while it runs. */
  uploadBegins(path: string, hash: string) {
    const note = this.noteGet(path)
    const sent = [...(note.sent ?? []).filter((other) => other !== hash), hash].slice(-LIST_MAX)
    this.noteSet(path, { ...note, sent })
  }

  /** Versions before the first release kept notes of saves here, too, with a field that those of settings lack. */
  earlierGet<Note extends object>(field: keyof Note & string): [path: string, note: Note][] {
    return Object.entries(this.notes.value).filter(([, note]) => field in note) as [string, object][] as [
      string,
      Note,
    ][]
  }
  earlierRemove(field: string) {
    const others = Object.entries(this.notes.value).filter(([, note]) => !(field in note))
    if (others.length < Object.keys(this.notes.value).length) this.notes.set(Object.fromEntries(others))
  }

  private noteSet(path: string, note: SettingsNote) {
    this.notes.set({ ...this.notes.value, [path]: note })
  }
}

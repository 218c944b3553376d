// A save belongs to an account, a system and a game file. Players of one computer share the folders of its emulators,
// and games of one file name share a save there. What lies in a folder belongs to whoever and whatever was played there
// last, and the turn of another player or game exchanges it.

import type { PutAwaySave, SaveOwner } from './ExchangeNotes'
import { keptFolderOf } from './gameSavePlace'
import type { PlayerSave } from './PlayerSaves'
import { isSameGame, type SavePlace, slotKeyOf } from './SavePlace'
import { hasFolders } from './saveFiles'
import { noteKeyOf, type SaveParts } from './saveParts'
import { filesRemove, romNameOf, saveSetHash, saveSetReplace } from './saveSet'

export interface OwnedPlace {
  account: string
  /** The place as the owner's game has it. */
  place: SavePlace
  /** Whether it is the save of the player who is signed in, and of the game that was asked about. */
  isOwn: boolean
}

export class SaveOwners {
  constructor(private readonly parts: Pick<SaveParts, 'accounts' | 'exchangeNotes' | 'files' | 'playerSaves'>) {}

  /** Whose save lies in the emulator's folder. Null when it has no owner and nobody is signed in. */
  ownedGet(place: SavePlace): OwnedPlace | null {
    const { accounts, exchangeNotes } = this.parts
    this.noteOfIdFind(place)
    const account = accounts.currentGet()
    const { owner, isLeaving } = exchangeNotes.noteGet(noteKeyOf(place))
    if (account && (!owner || this.isOwner(owner, place))) return { account, place, isOwn: !isLeaving }
    return owner ? { account: owner.account, place: placeOf(owner, place), isOwn: false } : null
  }

  /** Notes the signed-in player and his game as the owner of what lies in the folder. */
  own(place: SavePlace, account: string) {
    this.parts.exchangeNotes.ownerSet(noteKeyOf(place), ownerCreate(place, account))
  }

  /**
   * Makes the signed-in player and his game the owner, and puts his save into the folder. A player who has never played
   * here finds the other one's save, as in the emulator itself. A game never finds the save of another game.
   */
  async take(place: SavePlace, account: string) {
    const { exchangeNotes, files, playerSaves } = this.parts
    const noteKey = noteKeyOf(place)
    const note = exchangeNotes.noteGet(noteKey)
    const { owner: before, isInherited, isLeaving } = note
    // An inherited save with the same owner: the program was killed before it restored his own, or he has none here.
    if (!before || (this.isOwner(before, place) && !isInherited)) return this.own(place, account)
    const present = await files.find(placeOf(before, place))
    let { putAway = [] } = note
    if (!isInherited) {
      const { saveId, hash, savedAt } = note
      const copy = playerSaves.copyNameOf(noteKey, slotKeyOf(before.cloud))
      putAway = putAway.filter((save) => save.copy !== copy)
      if (present.names.length) {
        await playerSaves.put(copy, { files: present, note: { saveId, hash, savedAt } })
        putAway.push({ owner: before, copy, saveId, hash, savedAt })
      } else playerSaves.remove(copy)
    }
    const own = this.ownGet(noteKey, place, putAway)
    const isReplaced = Boolean(own || isLeaving || !isOfGame(place, before))
    // The note comes before the files: if the program is killed in between, his save must not go to the other account.
    const owner = ownerCreate(place, account)
    exchangeNotes.ownerChange(noteKey, owner, { putAway, isLeaving: isReplaced })
    if (!isReplaced) return
    const { saveId, hash, savedAt } = own?.note ?? {}
    // A full disk may have kept the other save from coming here, and has no room for a copy of this one either.
    const isHere = present.names.length > 0 && (await saveSetHash(present)) === hash
    if (own && !isHere) await saveSetReplace(own.files, place.folder)
    if (!isHere) await filesRemove(present, own?.files ?? { folder: place.folder, names: [] })
    if (saveId && hash) exchangeNotes.exchanged(noteKey, saveId, hash, savedAt)
    else exchangeNotes.lineageEnd(noteKey)
  }

  /** Whether the signed-in player has played his game in this folder, under the name that its file has now. */
  isKnown(place: SavePlace): boolean {
    const { owner, putAway = [] } = this.parts.exchangeNotes.noteGet(noteKeyOf(place))
    return [owner, ...putAway.map((save) => save.owner)].some((known) => known && this.isOwner(known, place))
  }

  /** The signed-in player's save of his game: it lies in the folder, or was put away. */
  async ownFind(place: SavePlace): Promise<PlayerSave | null> {
    const noteKey = noteKeyOf(place)
    const note = this.parts.exchangeNotes.noteGet(noteKey)
    const isInFolder = note.owner && this.isOwner(note.owner, place) && !note.isInherited
    return isInFolder
      ? { files: await this.parts.files.find(place), note }
      : this.ownGet(noteKey, place, note.putAway ?? [])
  }

  /** Puts a save of the signed-in player away until his turn in this folder: `take` finds it there. */
  async ownPutAway(place: SavePlace, account: string, save: PlayerSave) {
    const { exchangeNotes, playerSaves } = this.parts
    const noteKey = noteKeyOf(place)
    const copy = playerSaves.copyNameOf(noteKey, slotKeyOf(place.cloud))
    await playerSaves.put(copy, save)
    const owner = ownerCreate(place, account)
    const { owner: before, putAway = [] } = exchangeNotes.noteGet(noteKey)
    const saves = [...putAway, { ...save.note, owner, copy }]
    if (before) exchangeNotes.putAwaySet(noteKey, saves)
    else exchangeNotes.ownerChange(noteKey, owner, { putAway: saves, isLeaving: true })
  }

  private isOwner(owner: SaveOwner, place: SavePlace): boolean {
    return this.parts.accounts.isCurrent(owner.account) && isOfGame(place, owner)
  }

  /** Earlier versions have noted the saves of a game's own folders under the name of its file. */
  private noteOfIdFind(place: SavePlace) {
    const { format, cloud } = place
    if (cloud.type !== 'GAME' || !hasFolders(format)) return
    const olderKey = noteKeyOf({ ...place, key: romNameOf(cloud.userFile) })
    this.parts.exchangeNotes.keyChange(olderKey, noteKeyOf(place), slotKeyOf(cloud))
  }

  /** The save that was put away when another player or game had its turn. */
  private ownGet(noteKey: string, place: SavePlace, putAway: PutAwaySave[]): PlayerSave | null {
    const { playerSaves } = this.parts
    const known = putAway.findLast(({ owner }) => this.isOwner(owner, place))
    // Earlier versions have noted nothing, and found the copy by the slot alone.
    const own = playerSaves.get(known?.copy ?? playerSaves.copyNameOf(noteKey, slotKeyOf(place.cloud)))
    // The waiting save that the copy's own note names can be in the cloud by now.
    return own && { files: own.files, note: known ?? own.note }
  }
}

const ownerCreate = ({ cloud, title, format }: SavePlace, account: string): SaveOwner => ({
  account,
  cloud,
  title,
  format,
})

/** Folders that are named after a game's id hold no other game's save. */
const isOfGame = ({ format, cloud }: SavePlace, owner: SaveOwner) =>
  hasFolders(format) || isSameGame(owner.cloud, cloud)

function placeOf({ cloud, title }: SaveOwner, place: SavePlace): SavePlace {
  if (cloud.type === 'CARD') return { ...place, cloud }
  const owned = { ...place, title: title ?? place.title, keptFolder: keptFolderOf(cloud.userFile) }
  // Earlier versions have noted the game's slot as the owner of a save state.
  return { ...owned, cloud: place.cloud.type === 'STATE' ? { ...place.cloud, userFile: cloud.userFile } : cloud }
}

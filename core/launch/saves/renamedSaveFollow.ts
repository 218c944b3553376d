// An emulator finds a save by the name of the game's file. At a player's first start after the file was renamed, his save
// under the old name is put away for the new one, so that the game goes on from it also without a connection.
import { copyFile } from 'node:fs/promises'
import { basename, dirname, join, resolve } from 'node:path'
import type { Time } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { keptFolderOf } from './gameSavePlace'
import type { SaveOwners } from './SaveOwners'
import type { SavePlace } from './SavePlace'
import { noteKeyOf, type SaveParts, saveLog } from './saveParts'
import { romNameOf, type SaveSet, saveSetHash } from './saveSet'

type Parts = Pick<SaveParts, 'exchangeNotes' | 'files' | 'temporary'>

/** `changesCopy` queues what the save under the old name has gained since it was last sent. */
export async function renamedSaveFollow(
  parts: Parts,
  owners: SaveOwners,
  { place, account }: { place: SavePlace; account: string },
  changesCopy: (former: SavePlace) => Promise<void>,
) {
  const { exchangeNotes, files, temporary } = parts
  const former = owners.isKnown(place) ? null : formerPlaceGet(parts, place)
  if (!former) return
  await changesCopy(former)
  const own = await owners.ownFind(former)
  const { saveId, hash, savedAt } = own?.note ?? {}
  if (!own?.files.names.length || !saveId || !hash) return
  const noteKey = noteKeyOf(place)
  // "Hero.v2.srm" also begins with the new name "Hero".
  const hasOthers = (await files.find(place)).names.some((name) => !own.files.names.includes(name))
  // The window keeps the saves of a game file in a folder of its own, whatever their names.
  if (place.format.type === 'WINDOW') exchangeNotes.exchanged(noteKey, saveId, hash, savedAt)
  // A save that nobody has noted may be a newer one.
  else if (!exchangeNotes.noteGet(noteKey).owner && hasOthers) return
  else
    await temporary.use(async (folder) => {
      const copy = await renamedCopy(own.files, folder, (name) => place.key + name.slice(former.key.length))
      await owners.ownPutAway(place, account, { files: copy, note: { saveId, hash: await saveSetHash(copy), savedAt } })
    })
  saveLog(`the save of ${place.title} follows its file from ${former.key} to ${place.key}`)
}

/** The place in the same folder where the save lay when the game's file had another name. */
function formerPlaceGet({ exchangeNotes }: Parts, place: SavePlace): SavePlace | null {
  const { cloud, format, folder } = place
  if (cloud.type !== 'GAME' || (format.type !== 'FILES' && format.type !== 'WINDOW')) return null
  const formerSaves = exchangeNotes.entriesGet().flatMap(([key, { owner, savedAt, putAway = [] }]) => {
    if (dirname(key) !== resolve(folder) || key === noteKeyOf(place)) return []
    return [{ owner, savedAt }, ...putAway].flatMap(({ owner, savedAt }) => {
      const slot = owner?.cloud
      // Save states have notes, too, under the names of their files.
      const isFormer = slot?.type === 'GAME' && slot.userFile.id === cloud.userFile.id
      return isFormer && romNameOf(slot.userFile) === basename(key) ? { slot, savedAt: timeOf(savedAt) } : []
    })
  })
  // The file may have been renamed several times, also to a name that another game had before.
  const slot = formerSaves.sort((a, b) => a.savedAt - b.savedAt).at(-1)?.slot
  if (!slot) return null
  const gameName = romNameOf(slot.userFile)
  const keptFolder = keptFolderOf(slot.userFile)
  return { ...place, key: gameName, format: { ...format, gameName }, cloud: slot, keptFolder }
}

const timeOf = (savedAt: Time | undefined) => (savedAt ? utcTimeRead(savedAt).getTime() : 0)

async function renamedCopy(save: SaveSet, folder: string, nameGet: (name: string) => string): Promise<SaveSet> {
  for (const name of save.names) await copyFile(join(save.folder, name), join(folder, nameGet(name)))
  return { folder, names: save.names.map(nameGet) }
}

// Several emulators can play one game, each with a save of its own, and only the cloud's newest goes from one to the other.
// While the cloud cannot be asked, the newest that lies on this computer does.
import { mkdir } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { Time } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { type SavePlace, slotKeyOf } from './SavePlace'
import { noteKeyOf, type SaveParts } from './saveParts'
import { type SaveSet, saveSetCopy, saveSetHash } from './saveSet'
import { isWaitingId } from './WaitingSaves'

type SaveTake = (place: SavePlace, incoming: SaveSet, saveId: string, savedAt: Time) => Promise<void>

interface BesideSave {
  place: SavePlace
  saveId: string
  savedAt: Time
  hash?: string
}

/** What lies in the place gives way only to a save that reached the cloud after it. Unsent saves are no matter here. */
export async function besideSaveTake(parts: SaveParts, place: SavePlace, take: SaveTake) {
  const { exchangeNotes, files, temporary } = parts
  const { savedAt } = exchangeNotes.noteGet(noteKeyOf(place))
  const timeOf = (time: Time | undefined) => (time ? utcTimeRead(time).getTime() : 0)
  const beside = besideSavesGet(parts, place)
    .filter((save) => timeOf(save.savedAt) > timeOf(savedAt))
    .sort((a, b) => timeOf(b.savedAt) - timeOf(a.savedAt))
  for (const save of beside) {
    const found = await files.find(save.place)
    // Without this program the emulator may have gone on from it.
    if (!found.names.length || (await saveSetHash(found)) !== save.hash) continue
    const isTaken = await temporary.use(async (folder) => {
      const copy = { folder: join(folder, 'saves'), names: found.names }
      await saveSetCopy(found, copy.folder)
      const packed = await files.pack(save.place, copy, folder)
      if (!files.isReadable(place, packed)) return false
      const unpacked = join(folder, 'unpacked')
      await mkdir(unpacked)
      const incoming = await files.unpackCopy(place, packed, unpacked)
      if (incoming.names.length) await take(place, incoming, save.saveId, save.savedAt)
      return incoming.names.length > 0
    })
    if (isTaken) return
  }
}

/** The saves of the same game and player in other folders, as they were last exchanged with the cloud. */
function besideSavesGet({ accounts, exchangeNotes }: SaveParts, place: SavePlace): BesideSave[] {
  return exchangeNotes.entriesGet().flatMap(([key, { owner, saveId, savedAt, hash, isInherited, isLeaving }]) => {
    if (!owner?.format || !saveId || !savedAt || isWaitingId(saveId) || isInherited || isLeaving) return []
    const { account, cloud, format } = owner
    const isSameSlot = key !== noteKeyOf(place) && slotKeyOf(cloud) === slotKeyOf(place.cloud)
    if (!isSameSlot || !accounts.isCurrent(account)) return []
    return { place: { ...place, folder: dirname(key), key: basename(key), format, cloud }, saveId, savedAt, hash }
  })
}

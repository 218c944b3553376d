// On a full disk a save goes to the cloud straight from memory.
import { zipSync } from 'fflate'
import type { CloudSave, SaveToSend } from './CloudSaves'
import type { SavePlace } from './SavePlace'
import { unsentNoticeOf } from './SaveSender'
import { noteKeyOf, type SaveParts, saveLog, saveWarn } from './saveParts'
import { saveSetHash } from './saveSet'
import { waitingIdOf } from './WaitingSaves'

export interface MemoryFile {
  fileName: string
  bytes: Uint8Array
}

export type MemorySendResult = { id: string } | { id?: undefined; failure: 'OTHER_COMPUTER' | 'UNSENT' }

/**
 * `followed` is the cloud's save that came from memory before this one. The older save on the disk counts as exchanged
 * afterwards, so that it never goes up after this one, and the next launch takes this one from the cloud.
 */
export async function memorySaveSend(
  parts: SaveParts,
  place: SavePlace,
  files: MemoryFile[],
  followed: string | undefined,
): Promise<MemorySendResult> {
  const { accounts, cloud, exchangeNotes } = parts
  if (!accounts.currentGet()) return { failure: 'UNSENT' }
  const save = pack(files, place)
  const { saveId } = exchangeNotes.noteGet(noteKeyOf(place))
  const bases = basesOf(parts, [saveId, followed])
  try {
    const newer = await newerFind(parts, place, bases)
    if (newer && !(await isSame(newer, save))) return { failure: 'OTHER_COMPUTER' }
    const id = newer?.id ?? (await cloud.send(place.cloud, save)).id
    if (id === undefined) return { failure: 'UNSENT' }
    saveLog(`sent the save of ${place.title} from memory`)
    await olderSettle(parts, place, bases).catch((error: Error) => {
      saveWarn(`the older save of ${place.title} is not noted as exchanged: ${error.message}`)
    })
    return { id }
  } catch (error) {
    saveWarn(`the save of ${place.title} was not sent from memory: ${(error as Error).message}`)
    return { failure: 'UNSENT' }
  }
}

function pack(files: MemoryFile[], { key }: SavePlace): SaveToSend {
  const [first] = files
  const base64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64')
  if (first && files.length === 1) return { kind: 'RAW', fileName: first.fileName, saveBase64: base64(first.bytes) }
  const entries = Object.fromEntries(files.map(({ fileName, bytes }) => [fileName, bytes]))
  // Without the time, the same files always make the same archive.
  const archive = zipSync(entries, { mtime: '1980-01-01' })
  return { kind: 'ZIP', fileName: `${key}.zip`, saveBase64: base64(archive) }
}

/** The saves from which the player went on, also through copies that still wait to be sent. */
function basesOf({ waiting }: SaveParts, known: (string | undefined)[]): string[] {
  const bases = known.flatMap((id) => id ?? [])
  // The list grows while it is gone through.
  for (const id of bases) bases.push(...(waiting.all().find((save) => waitingIdOf(save) === id)?.bases ?? []))
  return bases
}

async function newerFind(parts: SaveParts, place: SavePlace, bases: string[]): Promise<CloudSave | null> {
  const { others = [] } = parts.exchangeNotes.noteGet(noteKeyOf(place))
  for await (const newest of parts.cloud.newestFirst(place.cloud)) {
    if (bases.includes(newest.id)) return null
    const isPassed = others.includes(newest.id) || parts.uploads.isLate(newest.id)
    if (!isPassed && parts.files.isReadable(place, newest)) return newest
  }
  return null
}

/** The answer to an earlier sending may have been lost. */
async function isSame({ urlSave, fileName }: CloudSave, save: SaveToSend): Promise<boolean> {
  if (fileName !== save.fileName || !('saveBase64' in save)) return false
  const content = Buffer.from(await (await fetch(urlSave)).arrayBuffer())
  return content.toString('base64') === save.saveBase64
}

async function olderSettle({ waiting, files, exchangeNotes, notices }: SaveParts, place: SavePlace, bases: string[]) {
  for (const save of waiting.all()) if (bases.includes(waitingIdOf(save))) waiting.remove(save)
  notices.close(unsentNoticeOf(place))
  const older = await files.find(place)
  const cloudId = bases.find((id) => !id.startsWith('waiting:')) ?? ''
  if (older.names.length) exchangeNotes.exchanged(noteKeyOf(place), cloudId, await saveSetHash(older))
}

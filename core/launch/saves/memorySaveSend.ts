// On a full disk a save goes to the cloud straight from memory.
import { createHash } from 'node:crypto'
import { zipSync } from 'fflate'
import type { Id } from '../../../common/records'
import { type CloudSave, SaveMissingError, type SaveToSend } from './CloudSaves'
import { contentLoad } from './cloudSaveRead'
import { type SavePlace, slotKeyOf } from './SavePlace'
import { unsentNoticeOf } from './SaveSender'
import { hasFolders } from './saveFiles'
import { noteKeyOf, type SaveParts, saveLog, saveWarn } from './saveParts'
import { saveSetHash } from './saveSet'
import { isWaitingId, waitingIdOf } from './WaitingSaves'

export interface MemoryFile {
  fileName: string
  bytes: Uint8Array
}

type MemorySave = SaveToSend & { hash: string }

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
  if (!parts.accounts.currentGet()) return { failure: 'UNSENT' }
  const save = pack(files, place)
  const { saveId } = parts.exchangeNotes.noteGet(noteKeyOf(place))
  const bases = parts.waiting.basesOf(saveId, followed)
  try {
    const older = await diskHashGet(parts, place)
    const newer = await newerFind(parts, place, bases, save)
    if (newer === 'OTHER_COMPUTER') return { failure: newer }
    const id = newer?.id ?? (await upload(parts, place, save))
    if (id === undefined) return { failure: 'UNSENT' }
    const isUpload = !newer || newer.isUnanswered
    // What another computer has saved during a long upload wins over it.
    if (isUpload && (await newerFind(parts, place, bases, save, id)) === 'OTHER_COMPUTER') {
      await parts.cloud.remove(place.cloud, id)
      return { failure: 'OTHER_COMPUTER' }
    }
    saveLog(`sent the save of ${place.title} from memory`)
    await olderSettle(parts, place, bases, older, id).catch((error: Error) => {
      saveWarn(`the older save of ${place.title} is not noted as exchanged: ${error.message}`)
    })
    return { id }
  } catch (error) {
    saveWarn(`the save of ${place.title} was not sent from memory: ${(error as Error).message}`)
    return { failure: 'UNSENT' }
  }
}

function pack(files: MemoryFile[], { key, format }: SavePlace): MemorySave {
  const [first] = files
  const contentOf = (bytes: Uint8Array) => ({ saveBase64: Buffer.from(bytes).toString('base64'), hash: hashOf(bytes) })
  if (first && files.length === 1 && !hasFolders(format))
    return { kind: 'RAW', fileName: first.fileName, ...contentOf(first.bytes) }
  const entries = Object.fromEntries(files.map(({ fileName, bytes }) => [fileName, bytes]))
  // Without the time, the same files always make the same archive.
  const archive = zipSync(entries, { mtime: '1980-01-01' })
  return { kind: 'ZIP', fileName: `${key}.zip`, ...contentOf(archive) }
}

/**
 * The newest cloud save that the player did not go on from: this one, whose answer was lost, or another computer's. With
 * `uploadId`, only what lies below that upload counts.
 */
async function newerFind(
  parts: SaveParts,
  place: SavePlace,
  bases: string[],
  save: MemorySave,
  uploadId?: Id,
): Promise<{ id: Id; isUnanswered: boolean } | 'OTHER_COMPUTER' | null> {
  const { cloud, exchangeNotes, files, uploads, apiBase } = parts
  const { others = [] } = exchangeNotes.noteGet(noteKeyOf(place))
  for await (const newest of uploadId ? cloud.olderThan(place.cloud, uploadId) : cloud.newestFirst(place.cloud)) {
    if (bases.includes(newest.id)) return null
    if (others.includes(newest.id) || uploads.isLate(newest.id) || !files.isReadable(place, newest)) continue
    const hash = await cloudHashGet(parts, place, newest)
    if (hash === null) continue
    if (newest.computerName === apiBase.computerName) uploads.isUnanswered(slotKeyOf(place.cloud), hash, newest.id)
    if (hash === save.hash) {
      const isUnanswered = uploads.isLate(newest.id)
      uploads.arrivedInTime(newest.id)
      return { id: newest.id, isUnanswered }
    }
    if (!uploads.isLate(newest.id)) return 'OTHER_COMPUTER'
  }
  return null
}

/** Null when the content is gone for good. Until then nothing is sent over the save. */
async function cloudHashGet(parts: SaveParts, place: SavePlace, save: CloudSave): Promise<string | null> {
  try {
    return hashOf(await contentLoad(parts, save, () => parts.cloud.bytesGet(place.cloud, save)))
  } catch (error) {
    if (error instanceof SaveMissingError && parts.findings.isMissingForGood(save.id)) return null
    throw error
  }
}

async function upload({ cloud, uploads, findings }: SaveParts, place: SavePlace, save: MemorySave) {
  const slot = slotKeyOf(place.cloud)
  findings.emptyNote(slot, false)
  return (await uploads.follow({ slot, hash: save.hash }, () => cloud.send(place.cloud, save))).id
}

const hashOf = (bytes: Uint8Array) => createHash('sha1').update(bytes).digest('hex')

async function diskHashGet({ files }: SaveParts, place: SavePlace): Promise<string | null> {
  try {
    const found = await files.find(place)
    return found.names.length ? await saveSetHash(found) : null
  } catch (error) {
    saveWarn(`the save of ${place.title} on the disk cannot be read: ${(error as Error).message}`)
    return null
  }
}

async function olderSettle(parts: SaveParts, place: SavePlace, bases: string[], older: string | null, sentId: string) {
  const { waiting, exchangeNotes, notices } = parts
  for (const save of waiting.all()) if (bases.includes(waitingIdOf(save))) waiting.remove(save)
  notices.close(unsentNoticeOf(place))
  const present = await diskHashGet(parts, place)
  if (present === null) return
  const cloudId = bases.find((id) => !isWaitingId(id)) ?? ''
  // The disk may have taken a later save while this one was on its way. That one still has to go up.
  if (present === older) exchangeNotes.exchanged(noteKeyOf(place), cloudId, present)
  else exchangeNotes.exchanged(noteKeyOf(place), sentId, older ?? '')
}

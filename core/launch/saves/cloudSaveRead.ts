import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { CloudSave } from './CloudSaves'
import { type SavePlace, slotKeyOf } from './SavePlace'
import type { SaveParts } from './saveParts'
import type { SaveSet } from './saveSet'

export async function fileHash(path: string): Promise<string> {
  const hash = createHash('sha1')
  await pipeline(createReadStream(path), hash)
  return hash.digest('hex')
}

export interface CloudSaveRead {
  /** None: it is another emulator's. */
  files: SaveSet
  /** An upload of this computer whose answer never came. */
  isUnanswered: boolean
}

/** Fetches a save of the cloud and unpacks the files of this place below the folder. */
export async function cloudSaveRead(
  { cloud, files, uploads, apiBase }: SaveParts,
  place: SavePlace,
  save: CloudSave,
  folder: string,
): Promise<CloudSaveRead> {
  const { id, kind, fileName, computerName } = save
  const path = join(folder, kind === 'ZIP' ? 'save.zip' : 'save')
  await cloud.fetch(save, path)
  const isUnanswered =
    computerName === apiBase.computerName && uploads.isUnanswered(slotKeyOf(place.cloud), await fileHash(path), id)
  return { files: await files.unpack(place, { kind, fileName, path }, folder), isUnanswered }
}

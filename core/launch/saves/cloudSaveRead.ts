import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { type CloudSave, SaveMissingError } from './CloudSaves'
import { type SavePlace, slotKeyOf } from './SavePlace'
import { SaveDamagedError } from './saveFiles'
import { type SaveParts, saveWarn } from './saveParts'
import type { SaveSet } from './saveSet'

export async function fileHash(path: string): Promise<string> {
  const hash = createHash('sha1')
  await pipeline(createReadStream(path), hash)
  return hash.digest('hex')
}

export interface CloudSaveRead {
  /** Without names when the save is damaged or another emulator made it. */
  files: SaveSet
  /** Whether it is an upload of this computer that got no answer. */
  isUnanswered: boolean
}

/** Loads the content of a save, and notes whether the storage has it. */
export async function contentLoad<Content>(
  { findings }: Pick<SaveParts, 'findings'>,
  { id }: CloudSave,
  load: () => Promise<Content>,
): Promise<Content> {
  try {
    const content = await load()
    findings.missingNote(id, false)
    return content
  } catch (error) {
    if (error instanceof SaveMissingError) findings.missingNote(id, true)
    throw error
  }
}

/**
 * Downloads a cloud save and unpacks it below the folder. A notice tells the player of a damaged one. Throws a
 * `SaveMissingError` when the cloud lacks its content.
 */
export async function cloudSaveRead(
  parts: SaveParts,
  place: SavePlace,
  save: CloudSave,
  folder: string,
  standstillMs?: number,
): Promise<CloudSaveRead> {
  const { accounts, cloud, files, notices, uploads, apiBase } = parts
  const { id, kind, fileName, computerName } = save
  const path = join(folder, kind === 'ZIP' ? 'save.zip' : 'save')
  await contentLoad(parts, save, () => cloud.fetch(place.cloud, save, path, standstillMs))
  const isUnanswered =
    computerName === apiBase.computerName && uploads.isUnanswered(slotKeyOf(place.cloud), await fileHash(path), id)
  try {
    return { files: await files.unpack(place, { kind, fileName, path }, folder), isUnanswered }
  } catch (error) {
    if (!(error instanceof SaveDamagedError)) throw error
    saveWarn(`the cloud save ${id} of ${place.title} is damaged: ${error.message}`)
    const text = `The newest cloud save of ${place.title} is damaged. The game goes on from the one before it.`
    notices.add(accounts.currentGet() ?? '', `damaged/${id}`, text)
    return { files: { folder, names: [] }, isUnanswered }
  }
}

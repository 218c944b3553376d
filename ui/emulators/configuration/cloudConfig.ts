// The copies of settings files that the service keeps for an emulator or for one of its cores.
import { overrideTypeGet } from '../../../common/emulators/configFiles'
import { signInBlank } from '../../../common/emulators/signInBlank'
import type { EmulatorFile, Id, LaunchCore, LaunchEmulator, UserEmulatorFileOverride } from '../../../common/records'
import {
  apiListOrThrow,
  type ServiceAnswer,
  serviceAnswerOrThrow,
  serviceContentOrThrow,
} from '../../../common/serviceAnswer'
import { ANSWER_LIMIT_MS, answerWithin } from '../../state/loader/answerWithin'
import { contentJsonToText } from './configRecord'

export interface ConfigOwner {
  userEmulator: LaunchEmulator
  /** Given for what belongs to one core only. */
  userEmulatorCore?: LaunchCore
}

/** What tells the owner of a stored copy. */
export interface OwnerKey {
  userEmulator: Pick<LaunchEmulator, 'id' | 'os'>
  userEmulatorCore?: Pick<LaunchCore, 'id'>
}

export async function overrideGet(
  { userEmulator: { id: userEmulatorId, os }, userEmulatorCore }: OwnerKey,
  fileKey: string,
): Promise<UserEmulatorFileOverride | undefined> {
  const userEmulatorCoreId = userEmulatorCore?.id
  const query = { userEmulatorId, os, fileKey, ...(userEmulatorCoreId && { userEmulatorCoreId }) }
  const answer = await answerWithin(ipc.apiVantor.userEmulatorFileOverridesGet(query))
  return apiListOrThrow<UserEmulatorFileOverride>(answer, 'The stored settings could not be loaded.').find(
    (override) => (override.userEmulatorCoreId ?? undefined) === userEmulatorCoreId,
  )
}

/** Raises when the service refuses it. Names and passwords for other services stay here. */
export async function overrideStore(
  { userEmulator, userEmulatorCore }: ConfigOwner,
  fileKey: string,
  content: string,
): Promise<Id> {
  const record = {
    userEmulatorId: userEmulator.id,
    computerName: await ipc.apiBase.computerNameGet(),
    userEmulatorCoreId: userEmulatorCore?.id ?? null,
    systemCode: null,
    os: userEmulator.os,
    type: overrideTypeGet(fileKey),
    fileKey,
    content: signInBlank(content),
    contentJson: null,
  }
  const answer = await answerWithin(ipc.apiVantor.userEmulatorFileOverrideUpsert(record))
  return serviceContentOrThrow(answer, 'The settings could not be stored.').id
}

export async function overrideDelete(owner: ConfigOwner, fileKey: string): Promise<void> {
  const override = await overrideGet(owner, fileKey)
  if (override) serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.userEmulatorFileOverrideDelete(override.id)))
}

/** The text of a stored copy; empty when it holds nothing. */
export function overrideText({ content, contentJson }: Pick<UserEmulatorFileOverride, 'content' | 'contentJson'>) {
  if (content?.trim()) return content
  return contentJson && Object.keys(contentJson).length > 0 ? contentJsonToText(contentJson) : ''
}

/** The catalogue's own version of a settings file, or null where it has none. */
export async function configDefaultGet({ emulatorId, os }: LaunchEmulator, fileName: string): Promise<string | null> {
  if (!emulatorId) return null
  const answer = await answerWithin(ipc.apiVantor.emulatorFilesGet(emulatorId, { os }))
  const files = apiListOrThrow(answer as ServiceAnswer<EmulatorFile[]>, 'The default settings could not be loaded.')
  const nameOf = ({ file, fileKey }: EmulatorFile) => (file || fileKey).toLowerCase()
  const found = files.find((file) => (!os || file.os === os) && nameOf(file) === fileName.toLowerCase())
  if (!found?.url) return null
  const response = await fetch(found.url, { signal: AbortSignal.timeout(ANSWER_LIMIT_MS) })
  if (!response.ok) throw new Error('The default settings could not be loaded.')
  return response.text()
}

// Reads and stores the cloud copies of settings files (`UserEmulatorFileOverride`) of emulators and cores.
import { overrideTypeGet } from '../../../common/emulators/configFiles'
import { signInBlank } from '../../../common/emulators/ownSettings'
import type { EmulatorFile, Id, LaunchCore, LaunchEmulator, UserEmulatorFileOverride } from '../../../common/records'
import {
  apiListOrThrow,
  type ServiceAnswer,
  serviceAnswerOrThrow,
  serviceContentOrThrow,
} from '../../../common/serviceAnswer'
import { isPageType } from '../../../common/signInPage'
import { ANSWER_LIMIT_MS, answerWithin } from '../../state/loader/answerWithin'
import { contentJsonToText } from './configRecord'

export interface ConfigOwner {
  userEmulator: LaunchEmulator
  /** Set for the settings of a single core. */
  userEmulatorCore?: LaunchCore
}

/** The emulator or core to which a stored copy belongs. */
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

/** Stores the copy without the user names and passwords in it. Throws when the service refuses it. */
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

/** The text of a stored copy; empty when it has none. */
export function overrideText({ content, contentJson }: Pick<UserEmulatorFileOverride, 'content' | 'contentJson'>) {
  if (content?.trim()) return content
  return contentJson && Object.keys(contentJson).length > 0 ? contentJsonToText(contentJson) : ''
}

/** The default settings file of an emulator from the catalogue, or null where it has none. */
export async function configDefaultGet({ emulatorId, os }: LaunchEmulator, fileName: string): Promise<string | null> {
  if (!emulatorId) return null
  const answer = await answerWithin(ipc.apiVantor.emulatorFilesGet(emulatorId, { os }))
  const files = apiListOrThrow(answer as ServiceAnswer<EmulatorFile[]>, 'The default settings could not be loaded.')
  const nameOf = ({ file, fileKey }: EmulatorFile) => (file || fileKey).toLowerCase()
  const found = files.find((file) => (!os || file.os === os) && nameOf(file) === fileName.toLowerCase())
  if (!found?.url) return null
  const response = await fetch(found.url, { signal: AbortSignal.timeout(ANSWER_LIMIT_MS) })
  if (!response.ok || isPageType(response.headers.get('Content-Type')))
    throw new Error('The default settings could not be loaded.')
  return response.text()
}

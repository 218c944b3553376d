// The player's changes to an emulator's settings follow him: the service keeps a copy of each settings file for every
// emulator. Before play it is written over the local file, after play the local file goes up when it has changed. What was
// changed here and could not be sent stays.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { isFileOfPage, overrideTypeGet } from '../../../common/emulators/configFiles'
import { signInBlank, signInBlankRecord, signInKeep } from '../../../common/emulators/signInBlank'
import type { Id, LauncherDescriptor, UserEmulatorFileOverride, UserFile } from '../../../common/records'
import { apiListOrThrow, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherBase, LauncherServices } from '../launchers/LauncherBase'

/** The hash of a settings file without its sign-in lines, which never go to the cloud. */
const hashOf = (text: string) => createHash('sha1').update(signInBlank(text)).digest('hex')
const byteLength = (text: string | null | undefined) => Buffer.byteLength(text ?? '')
const log = (text: string) => loggerGet().info(`Config override sync${text}`)

interface SettingsFile {
  path: string
  fileName: string
}

function editableFilesOf(launcher: LauncherBase, userEmulator: LauncherDescriptor): SettingsFile[] {
  if (!(launcher instanceof EmulatorBase) || !userEmulator.id) return []
  // The emulator may lie on a disk that is not connected. Creating its folders would fill the mount point.
  if (!existsSync(userEmulator.path)) return []
  return launcher.resourceLocationsGet(userEmulator).flatMap(({ editable, path, fileName }) => {
    if (!editable || !path || !fileName) return []
    // The settings of another program may have the same name.
    if (launcher.isFolderKnown(path, userEmulator)) return [{ path: `${path}/${fileName}`, fileName }]
    loggerGet().warn(`The settings in ${path} are left alone: this computer does not know the folder`)
    return []
  })
}

/** The core whose settings count for a game. An emulator that is started alone has only its own. */
function coreIdOf({ cores }: LauncherDescriptor, systemCode: string | undefined): string | null {
  const core = cores?.find(({ primary }) => primary)
  if (!core || !systemCode) return null
  const links = core.emulatorCore?.systemEmulatorCores ?? []
  return !links.length || links.some(({ system }) => system?.code === systemCode) ? core.id : null
}

/** The core's own version of a file goes before that of the whole emulator. */
export function overrideOf(overrides: UserEmulatorFileOverride[], fileName: string, coreId: string | null) {
  const ofFile = overrides.filter(({ fileKey }) => fileKey.toLowerCase() === fileName.toLowerCase())
  return (
    (coreId && ofFile.find(({ userEmulatorCoreId }) => userEmulatorCoreId === coreId)) ||
    ofFile.find(({ userEmulatorCoreId }) => !userEmulatorCoreId)
  )
}

async function overridesGet(apiVantor: LauncherServices['apiVantor'], { id: userEmulatorId }: LauncherDescriptor) {
  const answer = await apiVantor.userEmulatorFileOverridesGet({ userEmulatorId })
  return apiListOrThrow<UserEmulatorFileOverride>(answer, 'Could not load the stored settings.')
}

async function syncStart(
  { apiVantor }: LauncherServices,
  launcher: LauncherBase,
  userFile: UserFile | null,
  userEmulator: LauncherDescriptor,
  when: string,
) {
  const files = editableFilesOf(launcher, userEmulator)
  if (!files.length) return null
  const overrides = await overridesGet(apiVantor, userEmulator)
  const coreId = coreIdOf(userEmulator, userFile?.systemCode)
  const counts = `editableResources=${files.length} overrides=${overrides.length}`
  log(`${when}: userEmulatorId=${userEmulator.id} userEmulatorCoreId=${coreId ?? 'none'} ${counts}`)
  return files.map((file) => ({ ...file, override: overrideOf(overrides, file.fileName, coreId) }))
}

/** Writes the stored copy over the file. Returns false when the local file is newer and stays. */
async function overrideTake(
  { apiFileSystem, exchangeNotes }: LauncherServices,
  path: string,
  override: UserEmulatorFileOverride,
): Promise<boolean> {
  const local = existsSync(path) ? readFileSync(path, 'utf8') : null
  const content = local === null ? override.content : signInKeep(override.content, local)
  const isDifferent = local !== content
  const { hash, sent } = exchangeNotes.noteGet(path)
  const isChangedOnlyHere =
    isDifferent && local !== null && (hash === hashOf(override.content) || sent?.includes(hashOf(local)))
  const sizes = `existingBytes=${byteLength(local)} overrideBytes=${byteLength(content)}`
  log(`: ${path} hasExistingFile=${local !== null} ${sizes} hasContentDiff=${isDifferent}`)
  if (isChangedOnlyHere) return false
  if (isDifferent) {
    // A copy of the file as it was stays beside it, without the sign-in.
    if (local !== null) fileReplace(`${path}.backup.${Date.now()}`, signInBlank(local))
    const { success, error } = await apiFileSystem.configFileSave(path, content)
    if (!success) {
      loggerGet().warn(`Failed syncing user_emulator_files override for ${path}: ${error || 'unknown error'}`)
      return true
    }
    log(`: wrote override to ${path}`)
  }
  exchangeNotes.exchanged(path, override.id, hashOf(override.content))
  return true
}

/** Stores the file without its sign-in, and returns the id of the copy. */
async function overrideSend(
  { apiVantor, apiBase, apiFileSystem, exchangeNotes }: LauncherServices,
  userEmulator: LauncherDescriptor,
  { path, fileName }: SettingsFile,
  userEmulatorCoreId: Id | null,
): Promise<Id> {
  const { content, parsed } = await apiFileSystem.configFileRead(path)
  const local = signInBlank(content)
  exchangeNotes.uploadBegins(path, hashOf(local))
  const answer = await apiVantor.userEmulatorFileOverrideUpsert({
    userEmulatorId: userEmulator.id,
    computerName: apiBase.computerNameGet(),
    userEmulatorCoreId,
    systemCode: null,
    os: userEmulator.os,
    type: overrideTypeGet(fileName),
    fileKey: fileName,
    content: local,
    contentJson: (signInBlankRecord(parsed) as UserEmulatorFileOverride['contentJson']) ?? null,
  })
  const { id } = serviceContentOrThrow(answer)
  exchangeNotes.exchanged(path, id, hashOf(local))
  return id
}

/** Never throws: the game also starts with the local settings. */
export async function userEmulatorConfigOverridesSyncBeforeLaunch(
  services: LauncherServices,
  launcher: LauncherBase,
  userFile: UserFile | null,
  userEmulator: LauncherDescriptor,
) {
  try {
    for (const { path, override } of (await syncStart(services, launcher, userFile, userEmulator, '')) ?? []) {
      if (typeof override?.content !== 'string') {
        log(`: skip no override for ${path}`)
        continue
      }
      await overrideTake(services, path, override)
    }
  } catch (error) {
    loggerGet().warn(`user_emulator_files pre-launch sync skipped: ${(error as Error).message}`)
  }
}

/** Never throws. */
export async function userEmulatorConfigOverridesSyncAfterLaunch(
  services: LauncherServices,
  launcher: LauncherBase,
  userFile: UserFile | null,
  userEmulator: LauncherDescriptor,
) {
  try {
    const files = await syncStart(services, launcher, userFile, userEmulator, ' after launch')
    for (const { path, fileName, override } of files ?? []) {
      const { exists, content } = await services.apiFileSystem.configFileRead(path)
      if (!exists) {
        log(` after launch: skip missing file ${path}`)
        continue
      }
      const local = signInBlank(content)
      const stored = typeof override?.content === 'string' ? signInBlank(override.content) : null
      const sizes = `localBytes=${byteLength(content)} overrideBytes=${byteLength(stored)}`
      log(` after launch: ${path} ${sizes} hasContentDiff=${local !== stored}`)
      if (local === stored) continue
      await overrideSend(services, userEmulator, { path, fileName }, override?.userEmulatorCoreId ?? null)
      log(` after launch: updated cloud override for ${path}`)
    }
  } catch (error) {
    loggerGet().warn(`user_emulator_files post-launch sync skipped: ${(error as Error).message}`)
  }
}

/**
 * For the pages that edit the files of an emulator or, given its id, of one core: brings them into step with their stored
 * copies, and returns the ids of these by path. A file that the player has just saved is newer than its copy.
 */
export async function userEmulatorConfigFilesSync(
  services: LauncherServices,
  launcher: LauncherBase,
  userEmulator: LauncherDescriptor,
  coreId: Id | null,
  pathSaved?: string,
): Promise<Record<string, Id>> {
  const files = editableFilesOf(launcher, userEmulator).filter(
    ({ path, fileName }) => isFileOfPage(fileName, coreId !== null) && (!pathSaved || path === pathSaved),
  )
  if (!files.length) return {}
  const localOf = ({ path }: SettingsFile) => (existsSync(path) ? signInBlank(readFileSync(path, 'utf8')) : '')
  // Noted before the upload: if the service cannot be reached, the next sync sees that the local file is newer.
  if (pathSaved) services.exchangeNotes.uploadBegins(pathSaved, hashOf(localOf(files[0]!)))
  const overrides = (await overridesGet(services.apiVantor, userEmulator)).filter(
    ({ userEmulatorCoreId }) => (userEmulatorCoreId ?? null) === coreId,
  )
  const ids: Record<string, Id> = {}
  const filesNewer: SettingsFile[] = []
  for (const file of files) {
    const override = overrideOf(overrides, file.fileName, coreId)
    if (override) ids[file.path] = override.id
    if (override?.content && !pathSaved && (await overrideTake(services, file.path, override))) continue
    const local = localOf(file)
    if (override && local === signInBlank(override.content))
      services.exchangeNotes.exchanged(file.path, override.id, hashOf(local))
    else if (local.trim()) filesNewer.push(file)
  }
  // Uploads come last, since the page waits for the local files and the service may be slow.
  for (const file of filesNewer) ids[file.path] = await overrideSend(services, userEmulator, file, coreId)
  return ids
}

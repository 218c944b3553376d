// The player's changes to an emulator's settings follow him: the service keeps a copy of each settings file for every
// emulator. Before play it is written over the local file, after play the local file goes up when it has changed. What was
// changed here and could not be sent stays.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { IniTemplateType } from '../../../common/enumerations'
import type { LauncherDescriptor, UserEmulatorFileOverride, UserFile } from '../../../common/records'
import { apiListOrThrow, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherBase, LauncherServices } from '../launchers/LauncherBase'
import { signInBlank, signInBlankRecord, signInKeep } from './signInBlank'

/** Of the text without the sign-in, which is never exchanged. */
const hashOf = (text: string) => createHash('sha1').update(signInBlank(text)).digest('hex')
const byteLength = (text: string | null | undefined) => Buffer.byteLength(text ?? '')
const log = (text: string) => loggerGet().info(`Config override sync${text}`)

export const overrideTypeGet = (fileName: string): IniTemplateType =>
  fileName.toLowerCase() === 'retroarch-core-options.cfg'
    ? IniTemplateType.INI_DEFAULT_CORE
    : IniTemplateType.INI_DEFAULT

function editableFilesOf(launcher: LauncherBase, userEmulator: LauncherDescriptor) {
  if (!(launcher instanceof EmulatorBase) || !userEmulator.id) return []
  return launcher
    .resourceLocationsGet(userEmulator)
    .flatMap(({ editable, path, fileName }) =>
      editable && path && fileName ? [{ path: `${path}/${fileName}`, fileName }] : [],
    )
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

async function syncStart(
  { apiVantor }: LauncherServices,
  launcher: LauncherBase,
  userFile: UserFile | null,
  userEmulator: LauncherDescriptor,
  when: string,
) {
  const files = editableFilesOf(launcher, userEmulator)
  if (!files.length) return null
  const answer = await apiVantor.userEmulatorFileOverridesGet({ userEmulatorId: userEmulator.id })
  const overrides = apiListOrThrow<UserEmulatorFileOverride>(answer, 'Could not load the stored settings.')
  const coreId = coreIdOf(userEmulator, userFile?.systemCode)
  const counts = `editableResources=${files.length} overrides=${overrides.length}`
  log(`${when}: userEmulatorId=${userEmulator.id} userEmulatorCoreId=${coreId ?? 'none'} ${counts}`)
  return files.map((file) => ({ ...file, override: overrideOf(overrides, file.fileName, coreId) }))
}

/** Never raises: the game also starts with the settings that lie here. */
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
      const local = existsSync(path) ? readFileSync(path, 'utf8') : null
      const content = local === null ? override.content : signInKeep(override.content, local)
      const isDifferent = local !== content
      const exchangedHash = services.exchangeNotes.noteGet(path).hash
      const isChangedOnlyHere = isDifferent && local !== null && exchangedHash === hashOf(override.content)
      const sizes = `existingBytes=${byteLength(local)} overrideBytes=${byteLength(content)}`
      log(`: ${path} hasExistingFile=${local !== null} ${sizes} hasContentDiff=${isDifferent}`)
      if (isChangedOnlyHere) continue
      if (isDifferent) {
        // A copy of the file as it was stays beside it, without the sign-in.
        if (local !== null) fileReplace(`${path}.backup.${Date.now()}`, signInBlank(local))
        const { success, error } = await services.apiFileSystem.configFileSave(path, content)
        if (!success) {
          loggerGet().warn(`Failed syncing user_emulator_files override for ${path}: ${error || 'unknown error'}`)
          continue
        }
        log(`: wrote override to ${path}`)
      }
      services.exchangeNotes.exchanged(path, override.id, hashOf(override.content))
    }
  } catch (error) {
    loggerGet().warn(`user_emulator_files pre-launch sync skipped: ${(error as Error).message}`)
  }
}

/** Never raises. */
export async function userEmulatorConfigOverridesSyncAfterLaunch(
  services: LauncherServices,
  launcher: LauncherBase,
  userFile: UserFile | null,
  userEmulator: LauncherDescriptor,
) {
  try {
    const files = await syncStart(services, launcher, userFile, userEmulator, ' after launch')
    for (const { path, fileName, override } of files ?? []) {
      const { exists, content, parsed } = await services.apiFileSystem.configFileRead(path)
      if (!exists) {
        log(` after launch: skip missing file ${path}`)
        continue
      }
      const local = signInBlank(content)
      const stored = typeof override?.content === 'string' ? signInBlank(override.content) : null
      const sizes = `localBytes=${byteLength(content)} overrideBytes=${byteLength(stored)}`
      log(` after launch: ${path} ${sizes} hasContentDiff=${local !== stored}`)
      if (local === stored) continue
      const { id } = serviceAnswerOrThrow(
        await services.apiVantor.userEmulatorFileOverrideUpsert({
          userEmulatorId: userEmulator.id,
          computerName: services.apiBase.computerNameGet(),
          userEmulatorCoreId: override?.userEmulatorCoreId ?? null,
          systemCode: null,
          os: userEmulator.os,
          type: overrideTypeGet(fileName),
          fileKey: fileName,
          content: local,
          contentJson: (signInBlankRecord(parsed) as UserEmulatorFileOverride['contentJson']) ?? null,
        }),
      )
      services.exchangeNotes.exchanged(path, id, hashOf(local))
      log(` after launch: updated cloud override for ${path}`)
    }
  } catch (error) {
    loggerGet().warn(`user_emulator_files post-launch sync skipped: ${(error as Error).message}`)
  }
}

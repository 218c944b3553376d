import { useEffect, useState } from 'react'
import { isFileOfPage } from '../../../common/emulators/configFiles'
import type { Id } from '../../../common/records'
import { answerWithin } from '../../state/loader/answerWithin'
import { isWebEmulator } from '../emulatorKinds'
import type { ConfigOwner } from './cloudConfig'

export interface ConfigFile {
  path: string
  fileName: string
}

interface ConfigFilesFound {
  files: ConfigFile[]
  /** Whether there are files that stay untouched until PLAY has asked the player about the emulator. */
  isUnknown?: boolean
  /** The id of each file's copy in the cloud, by path; null without a copy. */
  overrideIds: Record<string, Id | null>
  savesFolder?: string
}

/**
 * Synchronises the settings files on the disk with their copies in the cloud. Without the service the files can still
 * be edited.
 */
export async function configFilesSync({ userEmulator, userEmulatorCore }: ConfigOwner, pathSaved?: string) {
  const sync = ipc.apiEmulator.configFilesSync(userEmulator, userEmulatorCore?.id ?? null, pathSaved)
  try {
    return await answerWithin(sync)
  } catch (error) {
    console.error('[ConfigFiles] The settings are not in step with the cloud:', error)
    return {}
  }
}

/** The settings files of an emulator or of one of its cores; undefined until they are loaded. */
export function useConfigFiles({ userEmulator, userEmulatorCore }: ConfigOwner) {
  const [found, setFound] = useState<ConfigFilesFound>()
  const [questionsAnswered, setQuestionsAnswered] = useState(0)
  const isUnknown = found?.isUnknown
  const { id, path, pathData } = userEmulator
  const coreId = userEmulatorCore?.id

  // biome-ignore lint/correctness/useExhaustiveDependencies: other changes of the records must not cost the player his edits.
  useEffect(() => {
    let isCurrent = true
    const discover = async (): Promise<ConfigFilesFound> => {
      const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
      const isOnDisk = !isWebEmulator(userEmulator)
      const locationsWanted = locations.filter(
        ({ fileName, editable }) => editable && fileName?.trim() && isFileOfPage(fileName, Boolean(coreId)),
      )
      const isUnknown = isOnDisk && locationsWanted.some((location) => location.isUnknown)
      const files = isUnknown
        ? []
        : locationsWanted.map(({ path, fileName }) => ({ path: `${path}/${fileName}`, fileName: fileName! }))
      return {
        files,
        isUnknown,
        overrideIds: isOnDisk && files.length > 0 ? await configFilesSync({ userEmulator, userEmulatorCore }) : {},
        savesFolder: locations.find(({ type }) => type === 'saves')?.path,
      }
    }
    setFound(undefined)
    discover()
      .catch((error): ConfigFilesFound => {
        console.error('[ConfigFiles] The files of the emulator are not known:', error)
        return { files: [], overrideIds: {} }
      })
      .then((result) => isCurrent && setFound(result))
    return () => {
      isCurrent = false
    }
  }, [id, path, pathData, coreId, questionsAnswered])

  useEffect(() => {
    if (!isUnknown) return
    // PLAY has asked, and the player has answered.
    return ipc.apiEmulator.onProgramQuestion((question) => {
      if (!question) setQuestionsAnswered((count) => count + 1)
    })
  }, [isUnknown])

  const overrideIdSet = (path: string, overrideId: Id | null) =>
    setFound((held) => held && { ...held, overrideIds: { ...held.overrideIds, [path]: overrideId } })
  return { found, overrideIdSet }
}

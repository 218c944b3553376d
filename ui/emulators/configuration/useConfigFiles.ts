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
  const { id, path, pathData } = userEmulator
  const coreId = userEmulatorCore?.id

  // biome-ignore lint/correctness/useExhaustiveDependencies: other changes of the records must not cost the player his edits.
  useEffect(() => {
    let isCurrent = true
    const discover = async (): Promise<ConfigFilesFound> => {
      const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
      const files = locations.flatMap(({ path, fileName, editable }) =>
        editable && fileName?.trim() && isFileOfPage(fileName, Boolean(coreId))
          ? [{ path: `${path}/${fileName}`, fileName }]
          : [],
      )
      const isOnDisk = files.length > 0 && !isWebEmulator(userEmulator)
      return {
        files,
        overrideIds: isOnDisk ? await configFilesSync({ userEmulator, userEmulatorCore }) : {},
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
  }, [id, path, pathData, coreId])

  const overrideIdSet = (path: string, overrideId: Id | null) =>
    setFound((held) => held && { ...held, overrideIds: { ...held.overrideIds, [path]: overrideId } })
  return { found, overrideIdSet }
}

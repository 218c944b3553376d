import { useEffect, useMemo, useState } from 'react'
import type { AutoSaveEntry, StatesFile } from '../../../common/channel/saves'
import { fileNameOf } from '../../../common/fileNameOf'
import type { UserFile, UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { cloudStatesGet } from '../session/GameStates'
import type { StateEntry } from '../session/WebEmulatorSession'

export interface SaveState {
  id: string
  kind: 'Auto' | 'Manual' | 'Before loading'
  createdAt: string
  /** Of states in the cloud, which the player can rename. */
  title?: string | null
  urlThumb: string | null
  /** The argument for `gameStateLoad`. */
  entry: StateEntry
}

const cloudStates = keyedLoaderCreate(
  '[SaveStates] The states in the cloud could not be listed',
  async (file: StatesFile) => (await cloudStatesGet(file)).map(ofCloud),
)
const localStates = keyedLoaderCreate(
  '[SaveStates] The states on this computer could not be listed',
  async (file: StatesFile) => {
    const [autoSaves, undoStates] = await Promise.all([
      ipc.apiUserFileStates.autoSavesListFromDisk(file),
      ipc.apiUserFileStates.undoStatesGet(file),
    ])
    return [
      ...autoSaves.map((entry) => ofDisk(entry, `local-${entry.timestamp}`, 'Auto')),
      ...undoStates.map((entry) => ofDisk(entry, `undo-${entry.timestamp}`, 'Before loading')),
    ]
  },
)

function ofCloud({ id, sourceType, title, urlState, urlThumb, createdAt, takenAt }: UserFileState): SaveState {
  // The states on the disk, beside which it stands, have this computer's time.
  const time = takenAt ?? createdAt
  return {
    id,
    kind: sourceType === 'AUTO' ? 'Auto' : 'Manual',
    title,
    createdAt: time,
    urlThumb,
    entry: { id, source: 'cloud', urlState, createdAt: time },
  }
}

const ofDisk = (
  { timestamp, statePath, thumbBase64, createdAt }: AutoSaveEntry,
  id: string,
  kind: SaveState['kind'],
): SaveState => ({
  id,
  kind,
  createdAt,
  urlThumb: thumbBase64 ? `data:image/png;base64,${thumbBase64}` : null,
  entry: { id, source: 'local', statePath, timestamp },
})

/**
 * After this time the list is shown without the cloud's states, so that a slow service does not hide those on the disk.
 */
const CLOUD_PATIENCE_MS = 1500

/** The states that the running game can load, the oldest first. */
export function useSaveStates(userFile: UserFile | null) {
  const fileName = userFile && fileNameOf(userFile.path)
  const key = userFile && fileName ? { fileId: userFile.id, fileName, systemCode: userFile.systemCode } : null
  const local = useLoaded(localStates, key)
  const cloud = useLoaded(cloudStates, key)
  const [isPatient, setIsPatient] = useState(true)
  useEffect(() => {
    const timer = setTimeout(() => setIsPatient(false), CLOUD_PATIENCE_MS)
    return () => {
      clearTimeout(timer)
      // The loaders are cleared on closing: shown again, an old list would focus a state that is no longer the newest.
      for (const loader of [localStates, cloudStates]) loader.clear()
    }
  }, [])

  const states = useMemo(
    () =>
      [...(cloud.value ?? []), ...(local.value ?? [])].sort(
        (one, other) => utcTimeRead(one.createdAt).getTime() - utcTimeRead(other.createdAt).getTime(),
      ),
    [cloud.value, local.value],
  )
  return {
    states,
    isLoading: key !== null && (local.isLoading || (cloud.isLoading && isPatient)),
    error: local.error ?? cloud.error,
    retry: () => {
      if (local.error) local.retry()
      if (cloud.error) cloud.retry()
    },
  }
}

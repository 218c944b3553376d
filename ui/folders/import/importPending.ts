// An import may take longer than the program runs. The folders that it has not finished are stored for each player, and
// the next start goes on with them.
import { StorageKey } from '../../../common/enumerations'
import type { Id } from '../../../common/records'
import type { SystemFolderFound } from './autoImportRows'

type FoldersByUser = Record<Id, SystemFolderFound[]>

const storedGet = async () =>
  ((await ipc.apiLocalStorage.get(StorageKey.IMPORTS_PENDING)) as FoldersByUser | null | undefined) ?? {}

/** Changes run one after the other: each reads the stored folders and writes them back. */
let changeLast = Promise.resolve()

/** Never throws: an import works without its pending folders being stored. */
function foldersChange(userId: Id | null, change: (folders: SystemFolderFound[]) => SystemFolderFound[]) {
  if (userId === null) return changeLast
  changeLast = changeLast
    .then(async () => {
      const stored = await storedGet()
      await ipc.apiLocalStorage.set(StorageKey.IMPORTS_PENDING, { ...stored, [userId]: change(stored[userId] ?? []) })
    })
    .catch((error) => console.error('[AutoImport] What is left to import could not be stored:', error))
  return changeLast
}

const foldersWithout = (folders: SystemFolderFound[], removed: SystemFolderFound[]) =>
  folders.filter(({ folderPath }) => !removed.some((folder) => folder.folderPath === folderPath))

export const importPendingGet = async (userId: Id) => (await storedGet())[userId] ?? []

export const importPendingAdd = (userId: Id | null, added: SystemFolderFound[]) =>
  foldersChange(userId, (folders) => [
    ...foldersWithout(folders, added),
    ...added.map(({ folderName, folderPath, systemCode }) => ({ folderName, folderPath, systemCode })),
  ])

export const importPendingRemove = (userId: Id | null, removed: SystemFolderFound[]) =>
  foldersChange(userId, (folders) => foldersWithout(folders, removed))

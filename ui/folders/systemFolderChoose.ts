import { folderParent } from './folderParent'

/**
 * Opens the folder dialog for a system, in the parent of the folder that was chosen last (local storage key
 * `lastDirectoryKey`). Returns undefined when the player cancels.
 */
export async function systemFolderChoose(systemTitle: string, lastDirectoryKey: string): Promise<string | undefined> {
  const chosen = await ipc.apiFileSystem.folderSelectDialog({
    title: `Select folder for ${systemTitle}`,
    defaultPath: localStorage.getItem(lastDirectoryKey) || undefined,
  })
  if (!chosen) return
  localStorage.setItem(lastDirectoryKey, folderParent(chosen.folderPath))
  return chosen.folderPath
}

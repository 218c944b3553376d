import { folderParent } from './folderParent'

/**
 * Asks the player for a folder of a system, beginning where he found the last one, which `lastDirectoryKey` remembers.
 * Undefined when he has changed his mind.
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

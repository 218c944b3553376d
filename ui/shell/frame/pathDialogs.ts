import type { PathDialogs } from '../../kit/fields/pathDialogs'

export const pathDialogs: PathDialogs = {
  folderSelect: async (options) => (await ipc.apiFileSystem.folderSelectDialog(options))?.folderPath,
  fileSelect: async (options) => (await ipc.apiFileSystem.fileSelectDialog(options))?.filePath,
}

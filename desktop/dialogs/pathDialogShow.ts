import { opendir } from 'node:fs/promises'
import { dirname, resolve } from 'node:path'
import type { PathDialog } from '../Desktop'
import type { NativeDialog } from './native/NativeDialog'
import { kdialogDialog, osascriptDialog, powerShellDialog, zenityDialog } from './native/programDialogs'
import { pathPickerShow } from './pathPicker/pathPickerShow'
import type { SmallWindowHost } from './SmallWindow'

const NATIVE_DIALOGS: Partial<Record<NodeJS.Platform, NativeDialog[]>> = {
  linux: [
    async (options) => (await import('./native/portalDialog')).portalDialog(options),
    zenityDialog,
    kdialogDialog,
  ],
  darwin: [osascriptDialog],
  win32: [powerShellDialog],
}

export interface PathDialogHost extends SmallWindowHost {
  /** False in tests, which cannot answer the dialogs of the system. */
  isNativeWanted: boolean
}

/** Shows the file dialog of the system, or the program's own where the system has none. */
export async function pathDialogShow(host: PathDialogHost, dialog: PathDialog): Promise<string | null> {
  const startPath = dialog.startPath && (await folderNearestGet(dialog.startPath))
  const options = { ...dialog, startPath, parent: host.parent ?? null }
  for (const nativeShow of (host.isNativeWanted && NATIVE_DIALOGS[process.platform]) || []) {
    try {
      return await nativeShow(options)
    } catch {
      // This system does not have the dialog, so the next kind is tried.
    }
  }
  return pathPickerShow(host, options)
}

/** The folder itself, or its nearest parent that exists. */
async function folderNearestGet(path: string): Promise<string> {
  for (let folder = resolve(path); ; folder = dirname(folder)) {
    const opened = await opendir(folder).catch(() => null)
    await opened?.close()
    if (opened || folder === dirname(folder)) return folder
  }
}

// The program's own file dialog, for systems that bring none.
import { stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { resolve } from 'node:path'
import type { PathDialog } from '../../Desktop'
import { SmallWindow, type SmallWindowHost } from '../SmallWindow'
import { type FolderView, folderRead, placesRead } from './folderRead'
import { PICKER_PAGE } from './pickerPage'

const SIZE = { width: 780, height: 540 }

/** The path that the player wants to open or to choose. When he goes up, `from` is the folder that he leaves. */
interface PickerRequest {
  path: string
  isChosen?: boolean
  from?: string
}

type View = Partial<FolderView> & { from?: string; trouble?: string }

export async function pathPickerShow(host: SmallWindowHost, dialog: PathDialog): Promise<string | null> {
  let view: View = await folderRead(dialog.startPath || homedir(), dialog)
  let folder = view.path!
  const start = { isFile: dialog.kind === 'file', places: await placesRead() }
  const window = await SmallWindow.openHidden(host, { ...SIZE, title: dialog.title, html: PICKER_PAGE })
  await window.evaluate(`pickerStart(${JSON.stringify(start)})`)
  window.show()
  while (!window.isDestroyed) {
    const request = (await window.evaluate(`folderShow(${JSON.stringify(view)})`)) as PickerRequest | null | undefined
    const answer = request && (await Promise.race([requestAnswer(request, folder, dialog), window.closed]))
    if (!answer || typeof answer === 'string') {
      window.destroy()
      return answer || null
    }
    view = answer
    folder = view.path ?? folder
  }
  return null
}

/** Returns the chosen path, or the folder that the dialog shows next. */
async function requestAnswer(
  { path, isChosen, from }: PickerRequest,
  folder: string,
  dialog: PathDialog,
): Promise<string | View> {
  const wanted = resolve(folder, path.replace(/^~(?=[\\/]|$)/, homedir()))
  try {
    const isFolder = (await stat(wanted)).isDirectory()
    if (dialog.kind === 'file' ? !isFolder : isFolder && isChosen) return wanted
    return { ...(await folderRead(wanted, dialog)), from }
  } catch {
    return { trouble: `This cannot be opened: ${path}` }
  }
}

// The program's own file dialog, for systems that bring none.
import { stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { resolve } from 'node:path'
import type { PathDialog } from '../../Desktop'
import { SmallWindow, type SmallWindowPlace } from '../SmallWindow'
import { type FolderView, folderRead, placesRead } from './folderRead'
import { PICKER_PAGE } from './pickerPage'

const SIZE = { width: 780, height: 540 }

/** What the player did: opened a folder (coming up `from` one in it), or chose a path, or nothing. */
type Wish = { open: string; from?: string } | { choose: string | null }

export async function pathPickerShow(place: SmallWindowPlace, dialog: PathDialog): Promise<string | null> {
  let view: Partial<FolderView> & { from?: string; trouble?: string } = await folderRead(
    dialog.startPath || homedir(),
    dialog,
  )
  const start = { isFile: dialog.kind === 'file', places: await placesRead() }
  const window = await SmallWindow.openHidden(place, { ...SIZE, title: dialog.title, html: PICKER_PAGE })
  await window.evaluate(`pickerStart(${JSON.stringify(start)})`)
  window.show()
  for (;;) {
    const wish = (await window.evaluate(`folderShow(${JSON.stringify(view)})`)) as Wish | undefined
    if (!wish) return null // The player closed the window.
    const chosen = 'choose' in wish ? wish.choose : await fileTyped(wish.open, dialog)
    if ('choose' in wish || chosen) {
      window.destroy()
      return chosen
    }
    view = await folderRead(resolve(wish.open), dialog).then(
      (read) => ({ ...read, from: wish.from }),
      () => ({ trouble: `This folder cannot be opened: ${wish.open}` }),
    )
  }
}

/** The path field takes the path of a file, too. */
async function fileTyped(path: string, { kind }: PathDialog): Promise<string | null> {
  const isFile = kind === 'file' && (await stat(path).catch(() => null))?.isFile()
  return isFile ? resolve(path) : null
}

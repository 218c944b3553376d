import { createContext } from 'react'

export interface PathDialogOptions {
  title: string
  /** Where browsing starts. */
  defaultPath?: string
}

export interface FileFilter {
  name: string
  extensions: string[]
}

/** The desktop's dialogs for choosing a file or a folder; they answer nothing when the player cancels. */
export interface PathDialogs {
  folderSelect(options: PathDialogOptions): Promise<string | undefined>
  fileSelect(options: PathDialogOptions & { filters?: FileFilter[] }): Promise<string | undefined>
}

/** Handed in by the program's frame. Without them a path can only be typed. */
export const PathDialogsContext = createContext<PathDialogs | null>(null)

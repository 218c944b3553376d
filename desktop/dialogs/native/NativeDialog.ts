import type { PathDialog } from '../../Desktop'

export interface NativeDialogOptions extends PathDialog {
  /** The X server's number of the window that waits for the answer; null where there is none. */
  parent: number | null
}

/** Returns null when the player chose nothing, and throws where the system does not have this dialog. */
export type NativeDialog = (options: NativeDialogOptions) => Promise<string | null>

/** Such as `*.exe` and `*.EXE`: the dialogs of Linux mind the letter case. */
export function filePatterns(extensions: string[]): string[] {
  return extensions.flatMap((end) => (end === '*' ? ['*'] : [...new Set([`*.${end}`, `*.${end.toUpperCase()}`])]))
}

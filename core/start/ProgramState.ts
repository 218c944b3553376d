import type { DesktopWindow } from '../../desktop/Desktop'

/** What the parts of start-up and shutdown share, for the life of the process. */
export interface ProgramState {
  mainWindow: DesktopWindow | null
  /** Once set, closing the window ends the program instead of hiding it in the tray. */
  isQuitting: boolean
}

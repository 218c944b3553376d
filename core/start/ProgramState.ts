import type { DesktopWindow } from '../../desktop/Desktop'

/** State that start-up and shutdown share. */
export interface ProgramState {
  mainWindow: DesktopWindow | null
  /** Once set, closing the window ends the program instead of hiding it in the tray. */
  isQuitting: boolean
}

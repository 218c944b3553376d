import type { Tray, TrayOptions } from '../Desktop'

/** Rejects where no tray icon can be shown: a window hidden to the tray could then never be brought back. */
export async function trayCreate(options: TrayOptions): Promise<Tray> {
  if (process.platform === 'linux') return (await import('./StatusNotifierTray')).StatusNotifierTray.create(options)
  if (process.platform === 'win32') return (await import('./NotifyIconTray')).NotifyIconTray.create(options)
  throw new Error('This system has no tray that Vantor can use')
}

export type MenuEntries = Parameters<Tray['menuSet']>[0]

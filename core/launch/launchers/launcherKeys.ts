// Which class starts which emulator. The key is the name of the emulator's folder in the catalogue.
import { EmulatorBase } from './EmulatorBase'
import type { LauncherServices } from './LauncherBase'
import { RetroArchLauncher } from './RetroArchLauncher'

type LauncherClass = new (services: LauncherServices) => EmulatorBase

const LAUNCHERS: Record<string, LauncherClass | undefined> = {
  retroarch: RetroArchLauncher,
}

const EMULATOR_PATH_ALIASES: Record<string, string | undefined> = { xenia_canary: 'xenia-canary' }

/** "C:\Emulators\RetroArch\" and "RetroArch.app" are both `retroarch`. */
export function emulatorPathNormalize(path: string): string {
  const name = path.trim().toLowerCase().replaceAll('\\', '/').replace(/\/+$/, '').split('/').at(-1)!
  const key = name.replace(/\.app$/, '')
  return EMULATOR_PATH_ALIASES[key] ?? key
}

/** An emulator that nobody has written an adapter for is started as it is. */
export const launcherClassOf = (key: string): LauncherClass => LAUNCHERS[key] ?? EmulatorBase

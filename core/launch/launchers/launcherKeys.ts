// Which emulator is started how. The key is the name of the emulator's folder in the catalogue.
import { WebLauncher } from '../web/WebLauncher'
import { EmulatorBase } from './EmulatorBase'
import { emulatorFacts } from './emulatorFacts'
import { type EmulatorFacts, FactsLauncher } from './FactsLauncher'
import type { LauncherServices } from './LauncherBase'
import { MameLauncher } from './MameLauncher'
import { AzaharLauncher, CemuLauncher, DolphinLauncher, EdenLauncher } from './NintendoLaunchers'
import { Pcsx2Launcher } from './Pcsx2Launcher'
import { DuckStationLauncher, Rpcs3Launcher } from './PlayStationLaunchers'
import { RetroArchLauncher } from './RetroArchLauncher'
import { ScummVmLauncher } from './ScummVmLauncher'
import { Vita3kLauncher } from './Vita3kLauncher'
import { XemuLauncher, XeniaLauncher } from './XboxLaunchers'

type LauncherClass = new (services: LauncherServices) => EmulatorBase

/** Emulators with steps of their own. Of those in `emulatorFacts` alone, the facts suffice. */
const LAUNCHERS: Record<string, LauncherClass | undefined> = {
  retroarch: RetroArchLauncher,
  rpcs3: Rpcs3Launcher,
  cemu: CemuLauncher,
  dolphin: DolphinLauncher,
  pcsx2: Pcsx2Launcher,
  vita3k: Vita3kLauncher,
  duckstation: DuckStationLauncher,
  eden: EdenLauncher,
  xemu: XemuLauncher,
  xenia: XeniaLauncher,
  'xenia-canary': XeniaLauncher,
  mame: MameLauncher,
  scummvm: ScummVmLauncher,
  azahar: AzaharLauncher,
  vantor: WebLauncher,
}

const EMULATOR_PATH_ALIASES: Record<string, string | undefined> = { xenia_canary: 'xenia-canary' }

/** "C:\Emulators\RetroArch\" and "RetroArch.app" are both `retroarch`. */
export function emulatorPathNormalize(path: string): string {
  const name = path.trim().toLowerCase().replaceAll('\\', '/').replace(/\/+$/, '').split('/').at(-1)!
  const key = name.replace(/\.app$/, '')
  return EMULATOR_PATH_ALIASES[key] ?? key
}

/** What has left the catalogue is known by its program: "RetroArch-Linux-x86_64.AppImage" is `retroarch`, too. */
export const launcherKeyFind = (exe: string): string | undefined =>
  Object.keys({ ...LAUNCHERS, ...emulatorFacts }).find((key) => emulatorPathNormalize(exe).startsWith(key))

/** An emulator that the program knows nothing about is started as it is. */
export function launcherCreate(key: string, services: LauncherServices): EmulatorBase {
  const Launcher = rowOf<LauncherClass>(LAUNCHERS, key)
  if (Launcher) return new Launcher(services)
  const facts = rowOf<EmulatorFacts>(emulatorFacts, key)
  return facts ? new FactsLauncher(services, facts) : new EmulatorBase(services)
}

const rowOf = <Row>(table: Record<string, Row | undefined>, key: string): Row | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined

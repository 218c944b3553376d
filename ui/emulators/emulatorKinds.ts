import { OsType } from '../../common/enumerations'
import type { Emulator, LaunchEmulator } from '../../common/records'

type EmulatorFields = { kind?: Emulator['kind'] | null; os?: Emulator['os']; path?: string }

const pathOf = ({ path }: EmulatorFields) => path?.trim().toLowerCase()

/** Runs games with cores, each for its own systems. */
export const isCoreFrontend = ({ kind }: EmulatorFields) => kind === 'CORE_FRONTEND'

/** The emulator inside this program. */
export const isInAppEmulator = (emulator: EmulatorFields) => pathOf(emulator) === 'vantor'

export const isRetroArch = (emulator: EmulatorFields) => isCoreFrontend(emulator) && pathOf(emulator) === 'retroarch'

/** Nothing of it is downloaded: it is registered only. */
export const isWebEmulator = ({ os }: EmulatorFields) => os === OsType.WEB

/** The same for what is installed. */
export const isVantorWebEmulator = ({ os, emulator }: LaunchEmulator) =>
  isWebEmulator({ os }) && isInAppEmulator(emulator ?? {})

import { OsType } from '../../common/enumerations'
import type { Emulator, LaunchEmulator } from '../../common/records'

type EmulatorFields = { kind?: Emulator['kind'] | null; os?: Emulator['os']; path?: string }

const pathOf = ({ path }: EmulatorFields) => path?.trim().toLowerCase()

/** RetroArch and the in-app emulator run games with exchangeable cores. */
export const isCoreFrontend = ({ kind }: EmulatorFields) => kind === 'CORE_FRONTEND'

/** The emulator that plays games inside Vantor's window. */
export const isInAppEmulator = (emulator: EmulatorFields) => pathOf(emulator) === 'vantor'

export const isRetroArch = (emulator: EmulatorFields) => isCoreFrontend(emulator) && pathOf(emulator) === 'retroarch'

/** Web emulators are registered without a download. */
export const isWebEmulator = ({ os }: EmulatorFields) => os === OsType.WEB

/** The in-app emulator among the installed emulators. */
export const isVantorWebEmulator = ({ os, emulator }: LaunchEmulator) =>
  isWebEmulator({ os }) && isInAppEmulator(emulator ?? {})

import type { EnumerationValue } from './EnumerationValue'

export const EmulatorCode = {
  AZAHAR: 'AZAHAR',
  CEMU: 'CEMU',
  CITRA: 'CITRA',
  DAPHNE: 'DAPHNE',
  DOLPHIN: 'DOLPHIN',
  DUCKSTATION: 'DUCKSTATION',
  EDEN: 'EDEN',
  FLYCAST: 'FLYCAST',
  MAME: 'MAME',
  PC: 'PC',
  PCSX2: 'PCSX2',
  PPSSPP: 'PPSSPP',
  REDREAM: 'REDREAM',
  RETROARCH: 'RETROARCH',
  RETROARCH_WEB: 'RETROARCH_WEB',
  RPCS3: 'RPCS3',
  VITA3K: 'VITA3K',
  XENIA: 'XENIA',
  XENIA_CANARY: 'XENIA_CANARY',
  XEMU: 'XEMU',
  YUZU: 'YUZU',
} as const
export type EmulatorCode = EnumerationValue<typeof EmulatorCode>

export const EmulatorPackageKind = {
  EMULATOR: 'EMULATOR',
  CORE: 'CORE',
} as const
export type EmulatorPackageKind = EnumerationValue<typeof EmulatorPackageKind>

// INI_DEFAULT_CORE is the core options file ("retroarch-core-options.cfg"), INI_DEFAULT every other one.
export const IniTemplateType = {
  INI_DEFAULT: 'INI_DEFAULT',
  INI_DEFAULT_CORE: 'INI_DEFAULT_CORE',
} as const
export type IniTemplateType = EnumerationValue<typeof IniTemplateType>

// The core reports PLAYING and STOPPED only.
export const GamePlayStatus = {
  PLAYING: 'PLAYING',
  PAUSED: 'PAUSED',
  STOPPED: 'STOPPED',
} as const
export type GamePlayStatus = EnumerationValue<typeof GamePlayStatus>

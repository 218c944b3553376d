import type { EnumerationValue } from './EnumerationValue'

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

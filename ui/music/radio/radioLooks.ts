/*
 * Gives a station its tints, short label and tuner dial by the code of its system. The table holds
 * the looks that are set by hand, and an entry may lack a dial or tints. Each exported function
 * therefore has its own fallback, so a system that is not in the table can be drawn too.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { Playlist } from '../../../common/records'

export interface RadioTints {
  sa: string
  sb: string
}
export type RadioTunerDial = NonNullable<Playlist['radioStationMeta']>

interface StationLook {
  tints?: RadioTints
  shortLabel: string
  dial?: RadioTunerDial
}

/**
 * A part that is not given leaves no key behind, so the lookups below fall through to their
 * fallbacks.
 */
const look = (shortLabel: string, dial?: [string, string, number], tints?: [string, string]): StationLook => ({
  shortLabel,
  ...(dial && { dial: { callsign: dial[0], frequencyMhz: dial[1], signalBarsLit: dial[2] } }),
  ...(tints && { tints: { sa: tints[0], sb: tints[1] } }),
})

/** How the stations of the best-known systems look. */
const stationLooks: Partial<Record<SystemCodeType, StationLook>> = {
  DREAMCAST: look('DC', ['KDRM·DC', '94.5', 4], ['#3a1d6a', '#0c2a4a']),
  NES: look('NES', ['KNES·8B', '88.3', 3], ['#7a1d1d', '#1d3a7a']),
  GENESIS: look('GEN', ['KGEN·FM', '91.7', 4], ['#7a2a1d', '#5c3a08']),
  PS2: look('PS2', ['KPS2·HD', '96.2', 4], ['#1e2a6a', '#3a1d6a']),
  SATURN: look('SAT', ['KSAT·32', '93.8', 3], ['#7c2d12', '#dc2626']),
  SMS: look('SMS', ['KSMS·8', '87.6', 3], ['#0e7490', '#7c3aed']),
  SNES: look('SNES', ['KSNES·16', '89.1', 4]),
  PS1: look('PS1', ['KPS1·CD', '95.4', 4]),
  N64: look('N64'),
  GBA: look('GBA'),
  GBC: look('GBC'),
  GB: look('GB'),
}
const TINTS_OTHER: RadioTints = { sa: '#3a1a08', sb: '#1a0e1a' }

export const radioStationTints = (systemCode: SystemCodeType): RadioTints =>
  stationLooks[systemCode]?.tints ?? TINTS_OTHER

/**
 * DREAMCAST gives "DC"; a code outside the table is cut to four characters.
 */
export const radioStationShortLabel = (systemCode: SystemCodeType): string =>
  stationLooks[systemCode]?.shortLabel ?? systemCode.slice(0, 4)

/** Call sign, frequency and signal strength: the station's own, or made up from the letters of its system's code. */
export function radioStationTunerDial(systemCode: SystemCodeType, own?: RadioTunerDial | null): RadioTunerDial {
  const known = own ?? stationLooks[systemCode]?.dial
  if (known) return known
  // The same code gives the same dial on each call. For PSP the sum is 80 + 83 + 80 = 243, so the
  // frequency is 88 + 43 / 10 = 92.3, and the odd sum lights 4 bars. The remainder keeps
  // frequencies between 88.0 and 107.9.
  const sum = [...systemCode].reduce((total, letter) => total + letter.charCodeAt(0), 0)
  return {
    callsign: `K${systemCode.slice(0, 4)}·${radioStationShortLabel(systemCode)}`,
    frequencyMhz: (88 + (sum % 200) / 10).toFixed(1),
    signalBarsLit: 3 + (sum % 2),
  }
}

/** In seconds, for the bars of the compact card. */
export const RADIO_EQ_BAR_DELAYS = [-0.1, -0.2, -0.3, -0.4, -0.5, -0.6, -0.7, 0]

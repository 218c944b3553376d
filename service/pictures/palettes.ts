/*
 * Gives a game its six colours. `palettePick` looks up the short list of palette names for a
 * system, or takes the names of the whole table if the system has no list, and lets the caller's
 * random generator choose one. The choice costs one draw from that generator, so whatever the
 * caller draws afterwards depends on this call having come first.
 */
import type { SystemCodeType } from '../../common/enumerations'
import type { Random } from './random'

/** From the darkest to the lightest; `glow` is the sun, the fire, the thing one looks at. */
export interface Palette {
  night: string
  deep: string
  middle: string
  bright: string
  /**
   * Must be a hex colour of six digits: the city scene appends two more for the opacity.
   */
  glow: string
  paper: string
}

/**
 * All six arguments are strings, so a swapped pair still compiles and shows only in the picture.
 */
const palette = (
  night: string,
  deep: string,
  middle: string,
  bright: string,
  glow: string,
  paper: string,
): Palette => ({
  night,
  deep,
  middle,
  bright,
  glow,
  paper,
})

/**
 * Has no declared type, so the keys stay literal and a misspelt name in the lists below fails to
 * compile. Their order counts too: a system without a list picks by position among them.
 */
const palettes = {
  ember: palette('#1b0a12', '#5a1230', '#b3263f', '#ef5b3c', '#ffc15e', '#fff1dc'),
  violet: palette('#120b2b', '#36207a', '#6d3fc4', '#c06be0', '#ffb3d1', '#fdf0ff'),
  ocean: palette('#061726', '#0d3b5c', '#1c7293', '#3fb8af', '#ffd97a', '#f2fbf7'),
  forest: palette('#0a1a17', '#134237', '#2b7a4b', '#86b84b', '#f7e27c', '#fbfbe8'),
  dusk: palette('#150f2e', '#432371', '#a3437a', '#f4845f', '#fbd46d', '#fff4e3'),
  ice: palette('#0b1630', '#1f4788', '#4a8fd3', '#9fd8ef', '#ffffff', '#f4fbff'),
  sand: palette('#2a140c', '#7a3b1d', '#c46f34', '#edb458', '#ffe9b0', '#fff8e8'),
  neon: palette('#0a0a1f', '#20104d', '#7b1fa2', '#ff2e88', '#22e1ff', '#f5f0ff'),
  mint: palette('#0c1d26', '#17525f', '#2f9c95', '#8fe0b4', '#ffe28a', '#f3fff8'),
  steel: palette('#0e1218', '#2a3443', '#566579', '#94a7bd', '#ff8a3d', '#f3f6fa'),
  cherry: palette('#1d0716', '#6b0f3c', '#d0285f', '#ff7c7c', '#ffd9a0', '#fff2ee'),
  olive: palette('#11180a', '#38501f', '#6f8f2f', '#b9c95a', '#f4f0a4', '#fbfce6'),
  royal: palette('#080d2b', '#152a86', '#2f56d8', '#5fa8ff', '#ffcf3f', '#f1f6ff'),
  lava: palette('#12080a', '#4a0d10', '#a51d16', '#f0591e', '#ffd23d', '#fff3dd'),
  plum: palette('#190e24', '#4c2a5c', '#8d4f86', '#d98ba0', '#ffdcae', '#fff5ee'),
  lagoon: palette('#04202a', '#05566a', '#0f97a0', '#54d6b6', '#ff9f68', '#f0fffb'),
}
type PaletteName = keyof typeof palettes

/** Games of one system look like one shelf. */
const families: Partial<Record<SystemCodeType, PaletteName[]>> = {
  NES: ['ember', 'steel', 'cherry', 'dusk', 'royal'],
  SNES: ['violet', 'dusk', 'plum', 'lagoon', 'royal'],
  N64: ['royal', 'forest', 'ember', 'ocean', 'sand'],
  GB: ['olive', 'forest', 'mint', 'steel'],
  GBC: ['mint', 'neon', 'forest', 'cherry', 'royal'],
  GBA: ['violet', 'ice', 'lagoon', 'plum', 'dusk'],
  GENESIS: ['neon', 'royal', 'lava', 'steel', 'ocean'],
  SMS: ['royal', 'ember', 'ice', 'mint'],
  GG: ['lagoon', 'neon', 'royal', 'ocean'],
  PS1: ['steel', 'plum', 'ocean', 'lava', 'dusk', 'sand'],
  PS2: ['royal', 'steel', 'ocean', 'violet'],
  SATURN: ['plum', 'steel', 'ice', 'lava'],
  DREAMCAST: ['sand', 'ocean', 'lagoon', 'dusk'],
  MAME: ['neon', 'lava', 'cherry', 'violet'],
  PC: ['steel', 'forest', 'dusk', 'ocean', 'lava', 'plum'],
}

export function palettePick(systemCode: SystemCodeType, random: Random): Palette {
  // NES has five names, so a draw of 0.5 gives index 2, cherry. ANDROID has no list and chooses
  // among all sixteen.
  const names = families[systemCode] ?? (Object.keys(palettes) as PaletteName[])
  return palettes[random.pick(names)]
}

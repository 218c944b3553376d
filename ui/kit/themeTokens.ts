export interface ThemeToken {
  /** The style variable on the document's root element. */
  name: string
  /** Its name in the theme editor. */
  label: string
  /** "#" and six digits, or rgba(...) for a translucent colour. */
  value: string
}

/** In the theme editor's order. The style sheet declares the same colours. */
export const THEME_TOKENS: readonly ThemeToken[] = [
  { name: '--c-bg-deep', label: 'BG - Deep', value: '#0d1117' },
  { name: '--c-bg-base', label: 'BG - Base', value: '#111820' },
  { name: '--c-bg-elevated', label: 'BG - Elevated', value: '#1f2937' },
  { name: '--c-bg-menus', label: 'BG - Menus', value: '#0d1117' },
  { name: '--c-text-primary', label: 'Text - Primary', value: '#9ca3af' },
  { name: '--c-text-muted', label: 'Text - Muted', value: '#374151' },
  { name: '--c-text-bright', label: 'Text - Bright', value: '#ffffff' },
  { name: '--c-accent', label: 'Accent', value: '#f59e0b' },
  { name: '--c-accent-hover', label: 'Accent - Hover', value: '#d97706' },
  { name: '--c-gradient-start', label: 'Gradient - Start', value: '#f59e0b' },
  { name: '--c-gradient-end', label: 'Gradient - End', value: '#dc2626' },
  { name: '--c-bg-gradient-from', label: 'BG Gradient - From', value: '#131a22' },
  { name: '--c-bg-gradient-mid', label: 'BG Gradient - Mid', value: '#131a22' },
  { name: '--c-bg-gradient-to', label: 'BG Gradient - To', value: '#131a22' },
]

/** Red, green and blue from 0 to 255, alpha from 0 to 1. */
export interface Rgba {
  r: number
  g: number
  b: number
  a: number
}

const RGB_TEXT = /rgba?\((\d+),\s*(\d+),\s*(\d+)(?:,\s*(\d*\.?\d+))?\)/

/** Reads a token's value. What is no colour reads as black. */
export function parseColor(text: string): Rgba {
  const [, r, g, b, a = '1'] = text.match(RGB_TEXT) ?? []
  if (r !== undefined) return { r: Number(r), g: Number(g), b: Number(b), a: Number(a) }
  const digits = text.replace('#', '').match(/^[\da-f]+/i)?.[0] ?? '0'
  const bits = Number.parseInt(digits, 16)
  return { r: (bits >> 16) & 255, g: (bits >> 8) & 255, b: bits & 255, a: 1 }
}

export function formatColor(r: number, g: number, b: number, a = 1): string {
  if (a < 1) return `rgba(${r}, ${g}, ${b}, ${Math.round(a * 100) / 100})`
  return `#${[r, g, b].map((part) => part.toString(16).padStart(2, '0')).join('')}`
}

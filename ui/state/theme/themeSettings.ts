import { THEME_TOKENS, type ThemeToken } from '../../kit/themeTokens'

/** Stored whole under StorageKey.THEME_SETTINGS. */
export interface ThemeSettings {
  tokens: ThemeToken[]
  /** The window's zoom in percent. */
  zoomLevel: number
  /** "auto" follows the window's width. */
  zoomMode: 'auto' | 'manual'
  grainIntensity: 0
}

export const ZOOM_LEVEL_MIN = 50
export const ZOOM_LEVEL_MAX = 350
export const ZOOM_LEVEL_DEFAULT = 125

/** Up to this width the screens grow with the window. */
export const ZOOM_WIDTH_MAX = 3840

/** In a narrower window the screens shrink no further. */
const ZOOM_WIDTH_MIN = 1280

/** At this width of the window the automatic zoom is `ZOOM_LEVEL_DEFAULT`. */
const ZOOM_WIDTH_DEFAULT = 1920

export const THEME_SETTINGS_DEFAULTS: ThemeSettings = {
  tokens: [...THEME_TOKENS],
  zoomLevel: ZOOM_LEVEL_DEFAULT,
  zoomMode: 'auto',
  grainIntensity: 0,
}

export const zoomLevelClamp = (level: number): number => Math.min(ZOOM_LEVEL_MAX, Math.max(ZOOM_LEVEL_MIN, level))

/**
 * The zoom in percent that grows with the window's width (in device-independent pixels), so that every window shows the
 * same part of a page.
 */
export function autoZoomLevel(width: number, scaleFactor: number): number {
  const widthUsed = Math.min(width, ZOOM_WIDTH_MAX / (scaleFactor > 0 ? scaleFactor : 1))
  if (!(widthUsed > 0)) return ZOOM_LEVEL_DEFAULT
  return zoomLevelClamp(Math.round((widthUsed / ZOOM_WIDTH_DEFAULT) * ZOOM_LEVEL_DEFAULT * 10) / 10)
}

/** As `autoZoomLevel`, but a narrow window shows less of a page: type has a least size, and would outgrow its place. */
export const windowZoomLevel = (width: number, scaleFactor: number): number =>
  autoZoomLevel(width > 0 ? Math.max(width, ZOOM_WIDTH_MIN) : width, scaleFactor)

/** The record to start with, made of what is stored. */
export function themeSettingsFromStored(stored: unknown, width: number, scaleFactor: number): ThemeSettings {
  const { tokens, zoomLevel, zoomMode } = (stored ?? {}) as Partial<ThemeSettings>
  const isManual = zoomMode === 'manual'
  return {
    tokens: Array.isArray(tokens) ? tokensComplete(tokens) : [...THEME_TOKENS],
    zoomLevel:
      isManual && Number.isFinite(zoomLevel)
        ? zoomLevelClamp(zoomLevel as number)
        : windowZoomLevel(width, scaleFactor),
    zoomMode: isManual ? 'manual' : 'auto',
    grainIntensity: 0,
  }
}

function tokensComplete(stored: ThemeToken[]): ThemeToken[] {
  const names = new Set(stored.map((token) => token.name))
  return [...stored, ...THEME_TOKENS.filter((token) => !names.has(token.name))]
}

export function themeTokensApply(tokens: readonly ThemeToken[]): void {
  for (const token of tokens) document.documentElement.style.setProperty(token.name, token.value)
  grainReset()
}

/** Leaves the colours to the style sheet. */
export function themeTokensRemove(): void {
  for (const token of THEME_TOKENS) document.documentElement.style.removeProperty(token.name)
  grainReset()
}

export function grainReset(): void {
  document.documentElement.style.setProperty('--c-grain-intensity', '0')
}

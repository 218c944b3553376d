import type { Size } from '../../webEmulator/session/screenGeometry'

export const AUTOMAP_ZOOM_LEVELS = [0.25, 0.375, 0.5, 0.75, 1, 1.5, 2] as const
const ZOOM_INITIAL = 0.75
const ZOOM_FIT_MIN = 0.05
const ZOOM_MAX = 2
const MARGIN = 48
const STORED_KEY = 'bezelAutomapViewportZoom'

/** A level, or as large as the whole map fits. */
export type AutomapZoom = number | 'fit'

export function automapZoomRead(): AutomapZoom {
  try {
    const text = localStorage.getItem(STORED_KEY)
    return text === 'fit' ? text : (AUTOMAP_ZOOM_LEVELS.find((level) => String(level) === text) ?? ZOOM_INITIAL)
  } catch {
    return ZOOM_INITIAL // A browser can forbid the storage.
  }
}

export function automapZoomKeep(zoom: AutomapZoom) {
  try {
    localStorage.setItem(STORED_KEY, String(zoom))
  } catch {} // The zoom is then the initial one next time.
}

/** The zoom at which the whole content is seen; the area's size is null until it is known. */
export const automapZoomFit = (area: Size | null, content: Size): number =>
  area
    ? Math.min(
        ZOOM_MAX,
        Math.max(
          ZOOM_FIT_MIN,
          Math.min((area.width - MARGIN) / content.width, (area.height - MARGIN) / content.height),
        ),
      )
    : ZOOM_INITIAL

/** The next level in that direction; undefined beyond the last one. */
export const automapZoomStep = (zoom: number, isIn: boolean): number | undefined =>
  isIn
    ? AUTOMAP_ZOOM_LEVELS.find((level) => level > zoom + 1e-6)
    : AUTOMAP_ZOOM_LEVELS.findLast((level) => level < zoom - 1e-6)

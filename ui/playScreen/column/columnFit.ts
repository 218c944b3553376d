import { BEZEL_DESIGN_WIDTH } from '../../trackers/BezelFit'
import { type Size, screenFit } from '../../webEmulator/session/screenGeometry'

/** The largest part of the window's width that the column can take from the picture. */
const SHARE_MAX = 0.4

/**
 * Divides the window between the game's picture and the column beside it. The picture gets all the room it can fill,
 * and shrinks only when the column would be narrower than `minWidth`.
 */
export function columnFit(place: Size, systemCode: string, hasColumn: boolean, minWidth: number) {
  const whole = screenFit(place, systemCode)
  const least = Math.min(minWidth, Math.floor(place.width * SHARE_MAX))
  const width = hasColumn ? Math.max(least, Math.min(BEZEL_DESIGN_WIDTH, place.width - whole.width)) : 0
  const picture =
    width + whole.width > place.width ? screenFit({ ...place, width: place.width - width }, systemCode) : whole
  return { picture, columnWidth: width }
}

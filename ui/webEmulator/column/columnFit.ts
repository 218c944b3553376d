import { BEZEL_DESIGN_WIDTH } from '../../trackers/BezelFit'
import { type Size, screenFit } from '../session/screenGeometry'

/** Of a small window, the column takes no more than this. */
const SHARE_MAX = 0.4

/**
 * How large the game's picture is, and how wide what stands beside it. The picture has all the room there is, and only
 * gives way when it leaves the column less than `minWidth`.
 */
export function columnFit(place: Size, systemCode: string, hasColumn: boolean, minWidth: number) {
  const whole = screenFit(place, systemCode)
  const least = Math.min(minWidth, Math.floor(place.width * SHARE_MAX))
  const width = hasColumn ? Math.max(least, Math.min(BEZEL_DESIGN_WIDTH, place.width - whole.width)) : 0
  const picture =
    width + whole.width > place.width ? screenFit({ ...place, width: place.width - width }, systemCode) : whole
  return { picture, columnWidth: width }
}

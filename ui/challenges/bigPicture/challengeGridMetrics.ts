import { wideCardHeight, wideGridMetrics } from '../../bigPictureKit/gridMetrics'

/** Below the key art: title, stars and status. `sets.css` gives them this height. */
const TEXTS_HEIGHT = 92

export const challengeCardHeight = (width: number): number => wideCardHeight(width, TEXTS_HEIGHT)
export const challengeGridMetrics = wideGridMetrics({ textsHeight: TEXTS_HEIGHT })

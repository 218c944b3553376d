import { wideCardHeight, wideGridMetrics } from '../../bigPictureKit/gridMetrics'

/** Below the art: title, description and number of sets. `rewards.css` gives them this height. */
const TEXTS_HEIGHT = 168

export const rewardCardHeight = (width: number): number => wideCardHeight(width, TEXTS_HEIGHT)
export const rewardGridMetrics = (count: number) => wideGridMetrics({ textsHeight: TEXTS_HEIGHT, count })

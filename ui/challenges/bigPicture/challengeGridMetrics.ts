import { type BigPictureGridMetrics, BP_CARD_GAP, BP_GRID_MARGIN } from '../../bigPicture/kit/gridMetrics'

const CARD_WIDTH_MIN = 272
/** Below the key art: title, stars and status. `sets.css` gives them this height. */
const TEXTS_HEIGHT = 92

export const challengeCardHeight = (width: number): number => Math.round((width * 9) / 16) + TEXTS_HEIGHT

/** How large the cards of challenge sets are, and how many fit, in an area of this size. */
export function challengeGridMetrics(width: number, height: number): BigPictureGridMetrics {
  const usable = Math.max(CARD_WIDTH_MIN, width - 2 * BP_GRID_MARGIN.x)
  const columns = Math.max(1, Math.floor((usable + BP_CARD_GAP) / (CARD_WIDTH_MIN + BP_CARD_GAP)))
  const cardWidth = Math.floor((usable - (columns - 1) * BP_CARD_GAP) / columns)
  const cardHeight = challengeCardHeight(cardWidth)
  const coverHeight = cardHeight - TEXTS_HEIGHT
  const visibleRows = Math.max(1, Math.floor((height + BP_CARD_GAP) / (cardHeight + BP_CARD_GAP)))
  return { cardWidth, coverHeight, cardHeight, columns, visibleRows, gapPx: BP_CARD_GAP }
}

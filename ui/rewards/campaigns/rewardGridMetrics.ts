import { type BigPictureGridMetrics, BP_CARD_GAP, BP_GRID_MARGIN } from '../../bigPicture/kit/gridMetrics'

const CARD_WIDTH = { least: 272, most: 560 }
/** Below the art: title, description and number of sets. `rewards.css` gives them this height. */
const TEXTS_HEIGHT = 168

export const rewardCardHeight = (width: number): number => Math.round((width * 9) / 16) + TEXTS_HEIGHT

/** As many cards beside each other as fit. A few campaigns get large cards in place of a large void. */
export const rewardGridMetrics =
  (count: number) =>
  (width: number, height: number): BigPictureGridMetrics => {
    const usable = Math.max(CARD_WIDTH.least, width - 2 * BP_GRID_MARGIN.x)
    const fitting = Math.max(1, Math.floor((usable + BP_CARD_GAP) / (CARD_WIDTH.least + BP_CARD_GAP)))
    const wanted = Math.min(fitting, Math.max(1, count))
    const cardWidth = Math.min(CARD_WIDTH.most, Math.floor((usable - (wanted - 1) * BP_CARD_GAP) / wanted))
    const columns = Math.max(1, Math.floor((usable + BP_CARD_GAP) / (cardWidth + BP_CARD_GAP)))
    const cardHeight = rewardCardHeight(cardWidth)
    const visibleRows = Math.max(1, Math.floor((height + BP_CARD_GAP) / (cardHeight + BP_CARD_GAP)))
    return { cardWidth, coverHeight: cardHeight - TEXTS_HEIGHT, cardHeight, columns, visibleRows, gapPx: BP_CARD_GAP }
  }

/** Between the cards of a row, in pixels as everything here. */
export const BP_CARD_GAP = 20
export const BP_MIN_CARD_WIDTH = 220
/** Height by width. */
export const BP_COVER_ASPECT = 4 / 3
/** Below the cover, for the card's title. */
export const BP_CARD_INFO_HEIGHT = 50

/** Left and right of the cards, and above and below them, in an area that shows a grid. */
export const BP_GRID_MARGIN = { x: 48, y: 24 }

export interface BigPictureGridMetrics {
  cardWidth: number
  coverHeight: number
  cardHeight: number
  columns: number
  visibleRows: number
  gapPx: number
}

/** How large the cards of a grid are, and how many fit, in an area of this size. */
export function bigPictureGridMetrics(width: number, height: number): BigPictureGridMetrics {
  const gapPx = Math.round(Math.min(24, Math.max(16, 0.014 * width)))
  const usable = Math.max(BP_MIN_CARD_WIDTH, width - 2 * BP_GRID_MARGIN.x)
  const columns = Math.max(1, Math.floor((usable + gapPx) / (BP_MIN_CARD_WIDTH + gapPx)))
  const cardWidth = Math.floor((usable - (columns - 1) * gapPx) / columns)
  const coverHeight = Math.round(cardWidth * BP_COVER_ASPECT)
  const cardHeight = coverHeight + BP_CARD_INFO_HEIGHT
  const heightUsable = Math.max(cardHeight, height - 2 * BP_GRID_MARGIN.y)
  const visibleRows = Math.max(1, Math.floor((heightUsable + gapPx) / (cardHeight + gapPx)))
  return { cardWidth, coverHeight, cardHeight, columns, visibleRows, gapPx }
}

const WIDE_CARD_WIDTH = { least: 272, most: 560 }

export const wideCardHeight = (width: number, textsHeight: number): number => Math.round((width * 9) / 16) + textsHeight

interface WideCards {
  /** Below the picture. */
  textsHeight: number
  /** A few cards grow, so that they leave no large void. */
  count?: number
}

/** As `bigPictureGridMetrics`, for cards with a wide picture. */
export const wideGridMetrics =
  ({ textsHeight, count = Number.POSITIVE_INFINITY }: WideCards) =>
  (width: number, height: number): BigPictureGridMetrics => {
    const { least, most } = WIDE_CARD_WIDTH
    const usable = Math.max(least, width - 2 * BP_GRID_MARGIN.x)
    const columnsGet = (cardWidth: number) =>
      Math.max(1, Math.floor((usable + BP_CARD_GAP) / (cardWidth + BP_CARD_GAP)))
    const wanted = Math.min(columnsGet(least), Math.max(1, count))
    const cardWidth = Math.min(most, Math.floor((usable - (wanted - 1) * BP_CARD_GAP) / wanted))
    const cardHeight = wideCardHeight(cardWidth, textsHeight)
    return {
      cardWidth,
      cardHeight,
      coverHeight: cardHeight - textsHeight,
      columns: columnsGet(cardWidth),
      visibleRows: Math.max(1, Math.floor((height + BP_CARD_GAP) / (cardHeight + BP_CARD_GAP))),
      gapPx: BP_CARD_GAP,
    }
  }

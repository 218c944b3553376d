// The sizes of library cards, and how many of them fit beside each other.
import { CardType } from '../../../common/enumerations'

/** The width of a card in pixels, by card size. */
export const CARD_WIDTHS = [
  ...[80, 88, 96, 104, 112, 120, 124, 128, 132, 136],
  ...[140, 144, 148, 152, 156, 160, 164, 168, 172, 176],
  ...[180, 184, 188, 192, 200, 208, 216, 224, 232, 240],
] as const

const SIZE_FALLBACK = 3

/** Between the cards of a grid that fills its width with as many as fit. */
export const LIBRARY_CARD_GAP = 24
/** Between the cards of a grid with a fixed number of columns. */
export const LIBRARY_GRID_GAP = 12

const TEXT_HEIGHTS: Record<CardType, number> = { [CardType.POSTER]: 48, [CardType.VANTOR]: 24 }

/** Small cards fill a window with more games, and so ask for more at once. */
export const pageLimitForCardSize = (cardSize: number) => Math.max(60, 150 - 4 * cardSize)

/** In pixels; `aspectClass` is of the form "aspect-5/7". */
export function libraryCardDimensions(cardSize: number, aspectClass: string, cardType: CardType) {
  const width = CARD_WIDTHS[cardSize] ?? CARD_WIDTHS[SIZE_FALLBACK]
  const [, across = 3, down = 4] = /aspect-(\d+)\/(\d+)/.exec(aspectClass) ?? []
  const imageHeight = Math.round((width * Number(down)) / Number(across))
  const textHeight = TEXT_HEIGHTS[cardType] ?? TEXT_HEIGHTS.VANTOR
  return { cardWidth: width, cardHeight: imageHeight + textHeight, imageWidth: width, imageHeight }
}

export const libraryGridColumns = (containerWidth: number, cardWidth: number) =>
  containerWidth <= 0
    ? 1
    : Math.max(1, Math.floor((containerWidth + LIBRARY_CARD_GAP) / (cardWidth + LIBRARY_CARD_GAP)))

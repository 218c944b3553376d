import { tileOf, tilesDraw } from '../gameFiles/screenTiles'
import type { Picture } from './Machine'

const tiles = tilesDraw()

/** A tile of 8 × 8 pixels with a colour, or none, for each of its four values. */
export function tileDraw(
  { pixels, width }: Picture,
  tile: number,
  left: number,
  top: number,
  colours: (number | null)[],
) {
  for (const [at, colour] of tiles[tile]!.entries()) {
    const ink = colours[colour]
    if (ink) pixels[(top + (at >> 3)) * width + left + (at & 7)] = ink
  }
}

/** Draws a line of text, centred horizontally. */
export function textDraw(picture: Picture, text: string, top: number, colour: number) {
  const shown = text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toUpperCase()
    .replace(/[^ -_]/g, ' ')
    .slice(0, picture.width / 8 - 2)
  const left = (picture.width - shown.length * 8) >> 1
  for (const [at, sign] of [...shown].entries()) tileDraw(picture, tileOf(sign), left + at * 8, top, [null, colour])
}

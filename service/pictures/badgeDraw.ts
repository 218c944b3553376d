/*
 * Builds a 256 by 256 SVG badge from tiles eight dots wide: a figure of four tiles and, below it,
 * a row of upper-cased signs. The given text is also the seed, so the colours follow from it.
 * Places are counted on a grid of 32 dots, which the scale of 8 brings to full size.
 */
import { FIGURE_TILE, tileOf, tilesDraw } from '../gameFiles/screenTiles'
import { svg } from './gamePictures'
import { palettePick } from './palettes'
import { randomCreate } from './random'

const SIDE = 32
const OUTLINE = '#0d1015'
const FIGURE_COLOURS = [null, OUTLINE, '#f59e0b', '#ffdcc4']

/** The figure of the small games, and up to three signs below it. */
export function badgeDraw(signs: string): string {
  const colors = palettePick('ANDROID', randomCreate(signs))
  const tiles = tilesDraw()
  const tileDraw = (tile: number, left: number, top: number, colours: (string | null)[]) =>
    tiles[tile]!.map((value, at) => {
      // Value 0 finds null and a value beyond the list finds undefined; in both cases the dot
      // stays empty.
      const colour = colours[value]
      const place = `x="${left + (at % 8)}" y="${top + Math.floor(at / 8)}"`
      return colour ? `<rect ${place} width="1.02" height="1.02" fill="${colour}"/>` : ''
    }).join('')
  const figure = [0, 1, 2, 3].map((quarter) =>
    tileDraw(FIGURE_TILE + quarter, 8 + (quarter % 2) * 8, 3 + (quarter >> 1) * 8, FIGURE_COLOURS),
  )
  const shown = signs.toUpperCase().slice(0, 3)
  // Three signs start at 5, two at 9.
  const left = (SIDE - shown.length * 8) / 2 + 1
  const text = [...shown].map((sign, at) => tileDraw(tileOf(sign), left + at * 8, 22, [null, colors.paper]))
  return svg(
    256,
    256,
    `<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${colors.bright}"/><stop offset="1" stop-color="${colors.deep}"/></linearGradient></defs>
<rect width="256" height="256" fill="url(#a)"/><rect y="168" width="256" height="88" fill="${OUTLINE}" opacity=".55"/>
<g transform="scale(8)" shape-rendering="crispEdges">${figure.join('')}${text.join('')}</g>`,
  )
}

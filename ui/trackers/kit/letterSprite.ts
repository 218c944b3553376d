// Small pictures as rows of letters, one for each pixel: "." is clear, A, B, C and H are the shades of the item, and every
// other letter has a fixed colour.
import { type ShapeDrawing, shapesDraw } from './shapes'

export type LetterRows = readonly string[]

/** From the darkest to the lightest. */
export type Shades = readonly [a: string, b: string, c: string, h: string]
/** Colours of letters that are no shades. */
export type LetterColours = Readonly<Record<string, string>>

/** How one item is coloured. */
export interface SpritePalette {
  shades?: Shades
  /** Take the place of the set's colours for the same letters. */
  colours?: LetterColours
}

export interface SpriteSet {
  outline: string
  letters: LetterColours
  small: Readonly<Record<string, LetterRows>>
  large?: Readonly<Record<string, LetterRows>>
}

/** Written as one text, a line for each row. */
export const lettersRead = (text: string): LetterRows => text.trim().split('\n')

export const shapesRead = (drawings: Readonly<Record<string, ShapeDrawing>>): Record<string, LetterRows> =>
  Object.fromEntries(Object.entries(drawings).map(([name, drawing]) => [name, shapesDraw(drawing)]))

const GRID = 16
const LARGE_FROM = 32

/** Neighbours of one colour in a row. */
interface Bar {
  x: number
  y: number
  width: number
  colour: string
}

/** All that is drawn, outline included, row by row. */
function spriteBars(rows: LetterRows, colourOf: (letter: string) => string | undefined, outline: string) {
  const side = Math.max(GRID, rows.length)
  const top = Math.floor((side - rows.length) / 2)
  const isPainted = (x: number, y: number) => (rows[y]?.[x] ?? '.') !== '.'
  const bars: Bar[] = []
  for (let row = -1; row <= rows.length; row++) {
    const y = row + top
    if (y < 0 || y >= side) continue
    for (let x = 0; x < side; x++) {
      const isEdge = [isPainted(x - 1, row), isPainted(x + 1, row), isPainted(x, row - 1), isPainted(x, row + 1)]
      const colour = isPainted(x, row) ? colourOf(rows[row]![x]!) : isEdge.includes(true) ? outline : undefined
      const last = bars.at(-1)
      if (last && last.y === y && last.x + last.width === x && last.colour === colour) last.width++
      else if (colour) bars.push({ x, y, width: 1, colour })
    }
  }
  return { side, bars }
}

const pictures = new Map<string, string>()

/** The address of the drawn picture; null for a name without a drawing. Each picture is drawn once. */
export function spriteUrl(set: SpriteSet, name: string, size: number, palette: SpritePalette = {}): string | null {
  const large = size >= LARGE_FROM ? set.large?.[name] : undefined
  const rows = large ?? set.small[name]
  if (!rows) return null
  const key = JSON.stringify([set.outline, name, Boolean(large), palette.shades, palette.colours])
  const drawn = pictures.get(key) ?? svgUrl(set, rows, palette)
  pictures.set(key, drawn)
  return drawn
}

function svgUrl({ letters, outline }: SpriteSet, rows: LetterRows, { shades, colours }: SpritePalette): string {
  const colourOf = (letter: string) => shades?.['ABCH'.indexOf(letter)] ?? colours?.[letter] ?? letters[letter]
  const { side, bars } = spriteBars(rows, colourOf, outline)
  const paths = new Map<string, string>()
  // A little larger than their pixels, the bars leave no seams when the picture is scaled.
  for (const { x, y, width, colour } of bars)
    paths.set(colour, `${paths.get(colour) ?? ''}M${x} ${y}h${width}.02v1.02h-${width}.02z`)
  const drawn = [...paths].map(([colour, path]) => `<path fill="${colour}" d="${path}"/>`).join('')
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}" shape-rendering="crispEdges">${drawn}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

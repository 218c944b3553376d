// Small pictures as rows of letters, one for each pixel: "." is clear, A, B, C and H are the shades of the item, and every
// other letter has a fixed colour.
import { type ShapeDrawing, shapesDraw } from './shapes'

export type LetterRows = readonly string[]

/** From the darkest to the lightest. */
export type Shades = readonly [a: string, b: string, c: string, h: string]

export interface SpriteSet {
  outline: string
  /** Colours of the letters that are no shades. */
  letters: Readonly<Record<string, string>>
  small: Readonly<Record<string, LetterRows>>
  large?: Readonly<Record<string, LetterRows>>
}

/** Written as one text, a line for each row. */
export const lettersRead = (text: string): LetterRows => text.trim().split('\n')

export const shapesRead = (drawings: Readonly<Record<string, ShapeDrawing>>): Record<string, LetterRows> =>
  Object.fromEntries(Object.entries(drawings).map(([name, drawing]) => [name, shapesDraw(drawing)]))

const GRID = 16
const LARGE_FROM = 32

/** The colour of each pixel that is drawn, outline included, by its place on the grid. */
export function spritePixels(rows: LetterRows, colourOf: (letter: string) => string | undefined, outline: string) {
  const side = Math.max(GRID, rows.length)
  const top = Math.floor((side - rows.length) / 2)
  const isPainted = (x: number, y: number) => (rows[y]?.[x] ?? '.') !== '.'
  const pixels: { x: number; y: number; colour: string }[] = []
  for (let y = -1; y <= rows.length; y++) {
    if (y + top < 0 || y + top >= side) continue
    for (let x = 0; x < side; x++) {
      const isEdge = isPainted(x - 1, y) || isPainted(x + 1, y) || isPainted(x, y - 1) || isPainted(x, y + 1)
      const colour = isPainted(x, y) ? colourOf(rows[y]![x]!) : isEdge ? outline : undefined
      if (colour) pixels.push({ x, y: y + top, colour })
    }
  }
  return { side, pixels }
}

const pictures = new Map<string, string>()

/** The address of the drawn picture; null for a name without a drawing. Each picture is drawn once. */
export function spriteUrl(set: SpriteSet, name: string, size: number, shades?: Shades): string | null {
  const large = size >= LARGE_FROM ? set.large?.[name] : undefined
  const rows = large ?? set.small[name]
  if (!rows) return null
  const key = [set.outline, name, large ? 'large' : 'small', shades].join()
  const drawn = pictures.get(key) ?? svgUrl(set, rows, shades)
  pictures.set(key, drawn)
  return drawn
}

function svgUrl({ letters, outline }: SpriteSet, rows: LetterRows, shades: Shades | undefined): string {
  const colourOf = (letter: string) => shades?.['ABCH'.indexOf(letter)] ?? letters[letter]
  const { side, pixels } = spritePixels(rows, colourOf, outline)
  const paths = new Map<string, string>()
  // Squares a little larger than a pixel leave no seams when the picture is scaled.
  for (const { x, y, colour } of pixels) paths.set(colour, `${paths.get(colour) ?? ''}M${x} ${y}h1.02v1.02h-1.02z`)
  const drawn = [...paths].map(([colour, path]) => `<path fill="${colour}" d="${path}"/>`).join('')
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}" shape-rendering="crispEdges">${drawn}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

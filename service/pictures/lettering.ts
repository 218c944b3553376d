import action from '../data/letters/action.json'
import fight from '../data/letters/fight.json'
import platformer from '../data/letters/platformer.json'
import puzzle from '../data/letters/puzzle.json'
import racing from '../data/letters/racing.json'
import shooter from '../data/letters/shooter.json'
import story from '../data/letters/story.json'

// Capital letters as outlines: a picture inside a page cannot load a font, and the fonts of a computer differ.

interface Alphabet {
  capHeight: number
  glyphs: Record<string, (string | number)[]>
  kerning: Record<string, number>
}

export const alphabets = { action, fight, platformer, puzzle, racing, shooter, story } satisfies Record<
  string,
  Alphabet
>
export type AlphabetName = keyof typeof alphabets

/** One unit is a thousandth of the letters' size. */
export interface Lettering {
  width: number
  capHeight: number
  paths: string
}

const plain = (letter: string) => letter.normalize('NFD')[0] ?? ''

export function letteringCreate(name: AlphabetName, text: string, spacing = 0): Lettering {
  const { glyphs, kerning, capHeight }: Alphabet = alphabets[name]
  if (/\p{L}/u.test(text) && ![...text.toUpperCase()].some((letter) => /\p{L}/u.test(letter) && glyphs[plain(letter)]))
    return foreignCreate(text)
  let x = 0
  let before = ''
  let paths = ''
  for (const letter of text.toUpperCase()) {
    const known = glyphs[letter] ? letter : plain(letter)
    const glyph = glyphs[known]
    if (!glyph) continue
    x += kerning[before + known] ?? 0
    if (glyph[1]) paths += `<path transform="translate(${x})" d="${glyph[1]}"/>`
    x += Number(glyph[0]) + spacing
    before = known
  }
  return { width: Math.max(0, x - spacing), capHeight, paths }
}

/** With room for what hangs below the line. */
const FOREIGN_HEIGHT = 1000

/** Other scripts are left to the fonts of the computer, in a width that is the same on each. */
function foreignCreate(text: string): Lettering {
  const isWide = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Hangul}]/u.test(text)
  const width = [...text].length * (isWide ? 1000 : 520)
  const escaped = text.replace(/&/g, '&amp;').replace(/</g, '&lt;')
  const fit = `textLength="${width}" lengthAdjust="spacingAndGlyphs"`
  const paths = `<text font-family="sans-serif" font-weight="700" font-size="1000" ${fit}>${escaped}</text>`
  return { width, capHeight: FOREIGN_HEIGHT, paths }
}

interface Line {
  lettering: Lettering
  size: number
}

export interface TitleBox {
  width: number
  height: number
  /** The largest letters, as a share of the width. */
  maxSize?: number
  maxLines?: number
}

/** Every way to break words into lines, up to a number of lines. */
function* breaks(words: string[], maxLines: number): Generator<string[]> {
  if (maxLines === 1 || words.length === 1) {
    yield [words.join(' ')]
    return
  }
  yield [words.join(' ')]
  for (let first = 1; first < words.length; first++)
    for (const rest of breaks(words.slice(first), maxLines - 1)) yield [words.slice(0, first).join(' '), ...rest]
}

const LINE_GAP = 0.19

/**
 * Sets a title as a poster does: broken so that the letters become as large as the box allows, and lines that would be
 * short grown towards the full width.
 */
export function titleSet(name: AlphabetName, title: string, box: TitleBox): { lines: Line[]; height: number } {
  const words = title.split(/\s+/).filter(Boolean)
  const maxLines = Math.min(box.maxLines ?? 4, words.length > 9 ? 3 : 4)
  let best: { lines: Line[]; height: number; score: number } | undefined
  for (const texts of breaks(words.slice(0, 12), maxLines)) {
    const letterings = texts.map((text) => letteringCreate(name, text))
    const widest = Math.max(...letterings.map((lettering) => lettering.width), 1)
    const base = Math.min(box.width / widest, (box.maxSize ?? 0.4) * (box.width / 1000))
    const lines = letterings.map((lettering) => ({
      lettering,
      size: Math.min(base * 1.45, (box.maxSize ?? 0.4) * (box.width / 1000), box.width / lettering.width),
    }))
    let height = heightOf(lines)
    if (height > box.height) {
      for (const line of lines) line.size *= box.height / height
      height = box.height
    }
    // Large letters count, and a box that is well filled.
    const score = lines.reduce((sum, line) => sum + line.size * line.size * line.lettering.width, 0)
    if (!best || score > best.score) best = { lines, height, score }
  }
  return best ?? { lines: [], height: 0 }
}

function heightOf(lines: Line[]): number {
  return lines.reduce(
    (sum, { lettering, size }, index) => sum + lettering.capHeight * size * (index ? 1 + LINE_GAP : 1),
    0,
  )
}

/** The lines as one group, centred at x, with the top of the first letters at y. */
export function titleDraw({ lines }: { lines: Line[] }, x: number, y: number): string {
  let bottom = y
  return lines
    .map(({ lettering, size }, index) => {
      const height = lettering.capHeight * size
      bottom += height * (index ? 1 + LINE_GAP : 1)
      const left = x - (lettering.width * size) / 2
      return `<g transform="translate(${left.toFixed(1)} ${bottom.toFixed(1)}) scale(${size.toFixed(4)})">${lettering.paths}</g>`
    })
    .join('')
}

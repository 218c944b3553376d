// Fuzzy search for titles. Each search compares the wanted title with every title of the catalogue, so it must be fast:
// all titles lie in one block of bytes, titles that lack too many of the wanted letters are skipped, and the others are
// compared 32 letters at a time.
import { titleAdjust } from '../../common/library/titleAdjust'
import { titleNumbersGet } from './titleNumbersGet'

export interface FuzzyHit<Row> {
  item: Row
  /**
   * 0 for the same text. Else the share of wrong letters, plus the position in the title at which the wanted text
   * begins, divided by `distance`.
   */
  score: number
}

interface FuzzySettings {
  /** The highest score of a hit. */
  threshold: number
  distance: number
}

/**
 * `positions` has a number for every part of 32 letters and every character: its bits tell where the character stands.
 */
interface Wanted {
  text: string
  positions: Int32Array
}

// Adjusted titles are small ASCII letters and digits. All other characters count as the same one.
const CHARACTERS = 128
const characterAt = (text: string, at: number) => Math.min(text.charCodeAt(at), CHARACTERS - 1)

const PART = 32
// A longer title that begins with the wanted text stands behind the same text.
const SCORE_MIN_UNLESS_SAME = 0.001

export interface FuzzyRow {
  titleCompare: string
  title?: string
}

/** A row can hold an alternative name of its game. The numbers then come from the adjusted name. */
const numbersOf = ({ title = '', titleCompare }: FuzzyRow) =>
  titleNumbersGet(titleAdjust(title) === titleCompare ? title : titleCompare)

export class TitleFuzzyIndex<Row extends FuzzyRow> {
  private readonly rows: Row[]
  private readonly numbers: string[]
  private readonly characters: Uint8Array
  private readonly starts: Int32Array
  private readonly letterSets: LetterSets[]
  /** What one part of a long wanted text hands on to the next part, for each letter of the compared title. */
  private readonly carries: Uint8Array

  constructor(
    rows: Row[],
    private readonly settings: FuzzySettings,
  ) {
    this.rows = rows.filter(({ titleCompare }) => titleCompare)
    this.numbers = this.rows.map(numbersOf)
    this.starts = new Int32Array(this.rows.length + 1)
    let longest = 0
    for (const [row, { titleCompare }] of this.rows.entries()) {
      this.starts[row + 1] = this.starts[row]! + titleCompare.length
      longest = Math.max(longest, titleCompare.length)
    }
    this.characters = new Uint8Array(this.starts.at(-1)!)
    for (const [row, { titleCompare }] of this.rows.entries())
      for (let at = 0; at < titleCompare.length; at++)
        this.characters[this.starts[row]! + at] = characterAt(titleCompare, at)
    this.letterSets = this.rows.map(({ titleCompare }) => letterSetsOf(titleCompare))
    this.carries = new Uint8Array(longest)
  }

  /**
   * Best first, equal ones in the order of the rows. The text is an adjusted title. With `numbers`, only titles with
   * the same numbers are hits, however near the others are.
   */
  search(text: string, limit: number, numbers?: string): FuzzyHit<Row>[] {
    const hits: FuzzyHit<Row>[] = []
    if (!text) return hits
    const wanted = { text, positions: positionsOf(text) }
    const wantedLetters = letterSetsOf(text)
    let { threshold } = this.settings
    for (const [row, item] of this.rows.entries()) {
      if (numbers !== undefined && numbers !== this.numbers[row]) continue
      if (lettersMissing(wantedLetters, this.letterSets[row]!) / text.length > threshold) continue
      const likeness = this.scoreGet(wanted, row, threshold)
      if (likeness > threshold) continue
      const score = item.titleCompare === text ? 0 : Math.max(SCORE_MIN_UNLESS_SAME, likeness)
      hits.splice(hits.findLastIndex((hit) => hit.score <= score) + 1, 0, { item, score })
      if (hits.length > limit) hits.pop()
      if (hits.length === limit) threshold = hits.at(-1)!.score
    }
    return hits
  }

  /**
   * The score of one row, or infinity when it is surely above the threshold. This is Myers' bit-parallel edit distance,
   * read from the title's end: after each letter, `errors` tells how the wanted text differs from what begins there.
   */
  private scoreGet({ text, positions }: Wanted, row: number, threshold: number): number {
    const { characters, carries } = this
    const { distance } = this.settings
    const start = this.starts[row]!
    const last = this.starts[row + 1]! - start - 1
    const errorsMost = Math.ceil(threshold * text.length)
    let score = Number.POSITIVE_INFINITY
    for (let part = 0; part * PART < text.length; part++) {
      const isLastPart = (part + 1) * PART >= text.length
      const edge = isLastPart ? (text.length - 1) % PART : PART - 1
      let errors = text.length
      // Where the count of errors rises (plus) and falls (minus) from one letter of the wanted text to the next.
      let plus = -1
      let minus = 0
      for (let at = last; at >= 0; at--) {
        const carry = part ? carries[at]! : 0
        const same = positions[part * CHARACTERS + characters[start + at]!]!
        const sameOrMinus = same | minus
        const begun = same | (carry >> 1)
        const diagonal = (((begun & plus) + plus) ^ plus) | begun
        // Where the count rises and falls from one letter of the title to the next.
        let rise = minus | ~(diagonal | plus)
        let fall = plus & diagonal
        const edgeRise = (rise >>> edge) & 1
        const edgeFall = (fall >>> edge) & 1
        rise = (rise << 1) | (carry & 1)
        fall = (fall << 1) | (carry >> 1)
        plus = fall | ~(sameOrMinus | rise)
        minus = rise & sameOrMinus
        if (!isLastPart) carries[at] = edgeRise | (edgeFall << 1)
        else {
          errors += edgeRise - edgeFall
          if (errors <= errorsMost) score = Math.min(score, errors / text.length + at / distance)
        }
      }
    }
    return score
  }
}

function positionsOf(text: string): Int32Array {
  const positions = new Int32Array(Math.ceil(text.length / PART) * CHARACTERS)
  for (let position = 0; position < text.length; position++) {
    const character = characterAt(text, text.length - 1 - position)
    positions[Math.floor(position / PART) * CHARACTERS + character]! |= 1 << (position % PART)
  }
  return positions
}

/** The letters that a text has at all, and those that it has more than once, as bits. */
type LetterSets = [number, number]

function letterSetsOf(text: string): LetterSets {
  let once = 0
  let twice = 0
  for (let at = 0; at < text.length; at++) {
    const letter = 1 << (characterAt(text, at) % 32)
    twice |= once & letter
    once |= letter
  }
  return [once, twice]
}

/** How many of the wanted letters the title lacks: the two differ in at least as many letters. */
const lettersMissing = (wanted: LetterSets, found: LetterSets) =>
  bitsCount(wanted[0] & ~found[0]) + bitsCount(wanted[1] & ~found[1])

function bitsCount(bits: number): number {
  const pairs = bits - ((bits >>> 1) & 0x55555555)
  const fours = (pairs & 0x33333333) + ((pairs >>> 2) & 0x33333333)
  return Math.imul((fours + (fours >>> 4)) & 0x0f0f0f0f, 0x01010101) >>> 24
}

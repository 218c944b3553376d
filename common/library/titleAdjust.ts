// Removed in this order: each pattern is applied to what the earlier ones have left.
const DROPPED = [/\([^)]*\)/g, /\[[^\]]*\]/g, /\bthe\b/g, /\band\b/g, /\bvolume\b/g, /\bvol\.(?=\w)/g, /\bepisode\b/g]
// From 2 on. A lone "i" is more often a word than a number.
const NUMERALS = ['ii', 'iii', 'iv', 'v', 'vi', 'vii', 'viii', 'ix', 'x', 'xi', 'xii', 'xiii']
const NUMERAL_WORD = new RegExp(`\\b(${NUMERALS.join('|')})\\b`, 'g')

/**
 * The form in which titles are compared: "The Legend II (USA)" is "legend2". Catalogues carry it ready made as
 * `titleCompare`. A title without Latin letters or digits gives the empty text, which is the title of no game.
 */
export function titleAdjust(title: string | null | undefined): string {
  // macOS writes "é" in file names as two characters, of which the first would stay as an "e".
  const composed = (title ?? '').normalize('NFC').toLowerCase()
  const text = DROPPED.reduce((text, pattern) => text.replace(pattern, ''), composed)
  return numeralsConvert(text).replace(/[^a-z0-9]/g, '')
}

/** Writes the Roman numerals among lower-case words as numbers. */
export function numeralsConvert(text: string): string {
  return text.replace(NUMERAL_WORD, (numeral) => String(NUMERALS.indexOf(numeral) + 2))
}

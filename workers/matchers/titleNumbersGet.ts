import { DISC_OR_VERSION, TAGS } from './titleVersionRemove'

/** Up to 39: longer numerals are made of letters that also make words, as in "mix". */
const ROMAN_NUMERAL = /^(x{0,3})(ix|iv|v?i{0,3})$/
const ROMAN_UNITS = ['', 'i', 'ii', 'iii', 'iv', 'v', 'vi', 'vii', 'viii', 'ix']

/**
 * The numbers by which a title tells its game from the others of a series: "2" for "Star Quest II (Disc 1)". The first
 * game of a series is called "Star Quest 1" as often as "Star Quest", so a 1 alone counts as no number.
 */
export function titleNumbersGet(title: string): string {
  const text = title
    .toLowerCase()
    .replace(TAGS, ' ')
    .replace(/['’]/g, '')
    .replaceAll('_', ' ')
    .replace(DISC_OR_VERSION, ' ')
    // "40,000" is one number.
    .replace(/(\d),(?=\d{3}(?!\d))/g, '$1')
  // "X2" is read as "X 2", but "3D" is no third part.
  const words = text.match(/\d-?d(?!\p{L})|\d+|\p{L}+/gu) ?? []
  const numbers = words.flatMap((word) => numberRead(word) ?? [])
  return numbers.join() === '1' ? '' : numbers.sort().join(' ')
}

function numberRead(word: string): string | null {
  if (/^\d/.test(word)) return word.replace(/^0+(?=\d)/, '').replace('-', '')
  const [, tens, units] = ROMAN_NUMERAL.exec(word) ?? []
  return tens === undefined ? null : String(tens.length * 10 + ROMAN_UNITS.indexOf(units!))
}

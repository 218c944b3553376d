const NUMERALS: [string, number][] = [
  ['xiii', 13],
  ['xii', 12],
  ['xi', 11],
  ['viii', 8],
  ['vii', 7],
  ['vi', 6],
  ['ix', 9],
  ['iv', 4],
  ['iii', 3],
  ['ii', 2],
  ['x', 10],
  ['v', 5],
]

/** Titles that compare equal are the same game. The matching jobs adjust file names by the very same rules. */
export function titleCompareMake(title: string): string {
  let text = title
    .toLowerCase()
    .replace(/\([^)]*\)/g, '')
    .replace(/\[[^\]]*\]/g, '')
  for (const word of [/\bthe\b/g, /\band\b/g, /\bvolume\b/g, /\bvol\.(?=\w)/g, /\bepisode\b/g])
    text = text.replace(word, '')
  for (const [numeral, number] of NUMERALS) text = text.replace(new RegExp(`\\b${numeral}\\b`, 'g'), String(number))
  return text.replace(/[^a-z0-9]/g, '')
}

/** What searches look in: words of plain small letters and digits, one blank between them. */
export const searchTextMake = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()

/** Lists sort by this. Articles do not count; other alphabets and signs come first. */
export const sortKeyMake = (title: string) => searchTextMake(title).replace(/^(the|a|an) (?=.)/, '')

export const slugMake = (text: string) => searchTextMake(text).replaceAll(' ', '-')

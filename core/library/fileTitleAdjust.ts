import { numeralsConvert } from '../../common/library/titleAdjust'

// Removed in this order. Some patterns need the blanks around a word, so blanks are removed last.
const DROPPED = [/\(.*\)/g, /\[.*\]/g, /\bthe\b/g, /-the-/g, / volume /g, /\svol\.\s/g, / episode /g]

/** The adjusted title by which a single file is looked up. Unlike `titleAdjust`, it keeps "and". */
export function fileTitleAdjust(title: string): string {
  const text = DROPPED.reduce((text, pattern) => text.replace(pattern, ''), title.normalize('NFC').toLowerCase())
  return numeralsConvert(text).replace(/[^a-z0-9]/g, '')
}

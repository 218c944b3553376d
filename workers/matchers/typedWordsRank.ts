import { numeralsConvert, titleAdjust } from '../../common/library/titleAdjust'

/** How much of what the player typed a title holds. The lower rank goes first. */
export const TypedWordsRank = { ALL_WORDS: 0, PARTS_OF_WORDS: 1, NOT_ALL: 2 } as const
export type TypedWordsRank = (typeof TypedWordsRank)[keyof typeof TypedWordsRank]

export type TypedWordsRankGet = (title: string, titleCompare: string) => TypedWordsRank

export function typedWordsRankerCreate(typed: string): TypedWordsRankGet {
  // Titles are compared without these two.
  const typedWords = wordsOf(typed).filter((word) => word !== 'the' && word !== 'and')
  const wanted = titleAdjust(typed)
  return (title, titleCompare) => {
    const words = wordsOf(title)
    if (titleCompare === wanted || typedWords.every((word) => words.includes(word))) return TypedWordsRank.ALL_WORDS
    const isInParts = typedWords.every((typedWord) => words.some((word) => word.startsWith(typedWord)))
    return isInParts || titleCompare.includes(wanted) ? TypedWordsRank.PARTS_OF_WORDS : TypedWordsRank.NOT_ALL
  }
}

/** In small letters, without accents and apostrophes, and with Arabic numbers. */
const wordsOf = (text: string): string[] =>
  numeralsConvert(
    text
      .normalize('NFD')
      .replace(/[\p{M}'’]/gu, '')
      .toLowerCase(),
  ).match(/[\p{L}\p{N}]+/gu) ?? []

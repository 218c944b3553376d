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

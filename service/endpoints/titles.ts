/** What searches look in: words of plain small letters and digits, one blank between them. */
export const searchTextCreate = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\p{M}'’]/gu, '')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()

/** Lists sort by this. Articles do not count; other alphabets and signs come first. */
export const sortKeyCreate = (title: string) => searchTextCreate(title).replace(/^(the|a|an) (?=.)/, '')

export const slugCreate = (text: string) => searchTextCreate(text).replaceAll(' ', '-')

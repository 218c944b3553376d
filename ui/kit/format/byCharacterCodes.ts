/** For `sort`: the same order whatever the language of the computer, with capitals before small letters. */
export const byCharacterCodes = (one: string, other: string) => (one < other ? -1 : Number(one > other))

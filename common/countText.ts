/** The word for that many: "game" for one, otherwise "games". */
export const nounOf = (count: number, noun: string, plural = `${noun}s`): string => (count === 1 ? noun : plural)

/** A number with what it counts: "1 game", "2,400 games". */
export const countText = (count: number, noun: string, plural?: string): string =>
  `${count.toLocaleString()} ${nounOf(count, noun, plural)}`

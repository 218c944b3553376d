/** Stands where a quiz has no cover. */
export function quizTitleInitials(title: string): string {
  const words = title.trim().split(/\s+/).filter(Boolean)
  if (words.length === 0) return '…'
  const letters = words.length > 1 ? words[0]!.slice(0, 1) + words[1]!.slice(0, 1) : words[0]!.slice(0, 3)
  return letters.toUpperCase()
}

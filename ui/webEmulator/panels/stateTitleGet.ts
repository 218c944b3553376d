/** The title that the player gave a save state. All others have the game's title or none, which tells nothing here. */
export function stateTitleGet(title: string | null | undefined, gameTitle: string | null | undefined): string {
  const text = title?.trim() ?? ''
  return text.toLowerCase() === gameTitle?.trim().toLowerCase() ? '' : text
}

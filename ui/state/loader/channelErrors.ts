// The form in which the request channel reports what the core raised.
const CHANNEL_ERROR = /^Error invoking remote method '[^']*': (?:Error: )?(.+)$/s

/** What a failed call tells the player. */
export function ipcErrorMessage(error: unknown, fallback = 'Something went wrong. Please try again.'): string {
  const text = (error instanceof Error ? error.message : String(error ?? '')).trim()
  return CHANNEL_ERROR.exec(text)?.[1]?.trim() || text || fallback
}

const CREDENTIALS_REFUSED = /invalid user\/password|invalid retroachievements credentials/i

/** The same for linking a RetroAchievements account. */
export function raLinkErrorMessage(error: unknown): string {
  const text = ipcErrorMessage(error, 'Could not link your RetroAchievements account. Please try again.')
  return CREDENTIALS_REFUSED.test(text)
    ? 'We could not verify your RetroAchievements account. Please check your username and password.'
    : text
}

import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'

// The form in which the request channel reports what the core raised.
const CHANNEL_ERROR = /^Error invoking remote method '[^']*': (?:Error: )?(.+)$/s

/** What the file system and Node's network client say, and what the player reads in its place. */
const SYSTEM_ERRORS: [pattern: RegExp, sentence: string][] = [
  [/\b(ENOSPC|EDQUOT)\b/, 'The disk is full.'],
  [/^(terminated|other side closed)$/, 'The connection broke off. Please try again.'],
  [/^fetch failed$/, 'The server could not be reached. Please try again.'],
]

export const errorSentence = (text: string): string =>
  SYSTEM_ERRORS.find(([pattern]) => pattern.test(text))?.[1] ?? text

/** What a failed call tells the player. */
export function ipcErrorMessage(error: unknown, fallback = 'Something went wrong. Please try again.'): string {
  const text = (error instanceof Error ? error.message : String(error ?? '')).trim()
  return errorSentence(CHANNEL_ERROR.exec(text)?.[1]?.trim() || text) || fallback
}

export const SERVICE_SILENT = 'The online service does not answer.'

/** Whether a call got no answer at all, which the title bar and the notice of the screen tell already. */
export const isServiceSilent = (error: unknown): boolean => ipcErrorMessage(error) === SERVICE_FAILURE_FALLBACK.message

/** Why a screen has nothing to show. */
export const loadErrorMessage = (error: unknown): string =>
  isServiceSilent(error) ? SERVICE_SILENT : ipcErrorMessage(error)

const CREDENTIALS_REFUSED = /invalid user\/password|invalid retroachievements credentials/i

/** The same for linking a RetroAchievements account. */
export function raLinkErrorMessage(error: unknown): string {
  const text = ipcErrorMessage(error, 'Could not link your RetroAchievements account. Please try again.')
  return CREDENTIALS_REFUSED.test(text)
    ? 'We could not verify your RetroAchievements account. Please check your username and password.'
    : text
}

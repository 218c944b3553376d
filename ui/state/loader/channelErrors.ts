import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'

// The form in which the request channel reports what the core threw.
const CHANNEL_ERROR = /^Error invoking remote method '[^']*': (?:Error: )?(.+)$/s

/** Errors of Node's file system, as in "ENOSPC: no space left on device, copyfile …". */
const DISK_FULL = /\b(ENOSPC|EDQUOT)\b/

/** A request without an answer, also one that the core has given up on. */
const UNANSWERED = new RegExp(`\\bTimeoutError\\b|^${SERVICE_FAILURE_FALLBACK.message}$`)

/** A page that the browser could not load, as in "net::ERR_FAILED loading 'https://…'". */
const PAGE_FAILED = /\bnet::ERR_\w+/

/** Replaces the text of a system error by a sentence for the player. */
export function errorSentence(text: string): string {
  if (UNANSWERED.test(text)) return SERVICE_SILENT
  if (PAGE_FAILED.test(text)) return 'The page could not be loaded. Check your connection, and try again.'
  return DISK_FULL.test(text) ? 'The disk is full.' : text
}

/** What a failed call tells the player. */
export function ipcErrorMessage(error: unknown, fallback = 'Something went wrong. Please try again.'): string {
  const text = (error instanceof Error ? error.message : String(error ?? '')).trim()
  return errorSentence(CHANNEL_ERROR.exec(text)?.[1]?.trim() || text) || fallback
}

export const SERVICE_SILENT = 'The online service does not answer.'

/** Whether a call got no answer at all, which the title bar and the notice of the screen tell already. */
export const isServiceSilent = (error: unknown): boolean => ipcErrorMessage(error) === SERVICE_SILENT

const CREDENTIALS_REFUSED = /invalid user\/password|invalid retroachievements credentials/i

/** What the player is told when linking a RetroAchievements account has failed. */
export function raLinkErrorMessage(error: unknown): string {
  const text = ipcErrorMessage(error, 'Could not link your RetroAchievements account. Please try again.')
  return CREDENTIALS_REFUSED.test(text)
    ? 'We could not verify your RetroAchievements account. Please check your username and password.'
    : text
}

/** The time for one question. */
export const QUIZ_TIME_LIMIT_MS = 60_000
export const QUIZ_FREE_PLAY_QUESTION_COUNT = 10
/** After this time in a question, the player can pick from several titles instead of typing one. */
export const QUIZ_MC_UNLOCK_MS = 30_000
/**
 * For this long after a panel has taken another one's place, presses are ignored: the second half of a double press was
 * meant for the panel before.
 */
export const QUIZ_PANEL_REST_MS = 400
/** Titles are suggested once the player has not typed for this long. */
export const QUIZ_AUTOCOMPLETE_DEBOUNCE_MS = 300
/** Shorter guesses get no suggestions. */
export const QUIZ_AUTOCOMPLETE_MIN_CHARS = 5
/** Has a guess judged while the player is still typing it. */
export const QUIZ_LIVE_CHECK_ENABLED: boolean = false

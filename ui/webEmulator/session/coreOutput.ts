// Reads the core's printed lines: cores report achievements and leaderboards only there.
import { toastSuccess } from '../../kit/AppToasts'
import { uiLogAdd } from '../../state/log/uiLog'

const ACHIEVEMENTS = /cheevos|achievement|mastered|leaderboard|login|hardcore/
const TROUBLE = /error|failed|could not|can't|cannot|core|content|disc|gdrom|chd/
const UNLOCK = /unlock|mastered|mastery/
const LEADERBOARD = /start|submit|active|cancel|tracker|failed/
const REPEAT_MS = 5000
const NOTICES_KEPT = 100

/** Returns a function that takes each printed line of one game. */
export function coreOutputRead(): (line: unknown) => void {
  const shownAt = new Map<string, number>()
  const noticeShow = (text: string) => {
    const key = text.toLowerCase()
    const now = performance.now()
    if (now - (shownAt.get(key) ?? Number.NEGATIVE_INFINITY) < REPEAT_MS) return
    shownAt.set(key, now)
    if (shownAt.size > NOTICES_KEPT) shownAt.delete(shownAt.keys().next().value!)
    toastSuccess(text)
  }
  return (line) => {
    const text = String(line ?? '')
      .trim()
      .replace(/^\[[^\]]*\]\s*/, '')
      .replace(/\s+/g, ' ')
      .trim()
    if (!text) return
    const words = text.toLowerCase()
    if (ACHIEVEMENTS.test(words)) uiLogAdd('combined', `[RA][log] ${text}`)
    if (TROUBLE.test(words)) uiLogAdd('combined', `[RA][runtime] ${text}`)
    const isUnlock = /achievement|mastered/.test(words) && UNLOCK.test(words)
    if (isUnlock || (words.includes('leaderboard') && LEADERBOARD.test(words))) noticeShow(text)
  }
}

// Texts, colours and percentages for the player's progress at RetroAchievements.
import type { RaAchievementGrid, RaCompletionEntry } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'

export type RaGridAchievement = RaAchievementGrid['achievements'][number]

export const raBadgeUrl = (badgeName: string | null | undefined): string | undefined =>
  badgeName?.trim() ? `${ipc.retroAchievementsMediaUrl}/Badge/${badgeName.trim()}.png` : undefined

/** Game icons are stored as paths on the site, or as whole addresses. */
export const raImageUrl = (pathOrUrl: string | null | undefined): string =>
  pathOrUrl?.startsWith('http') ? pathOrUrl : `${ipc.retroAchievementsUrl}${pathOrUrl || '/Images/000000.png'}`

/**
 * Missing numbers count as 0, so an empty entry gives 0. With 7 of 9 awarded, 77.8 is rounded to
 * 78.
 */
export const raCompletionPercent = ({ numAwarded, maxPossible }: Partial<RaCompletionEntry>): number =>
  raPercent(numAwarded ?? 0, maxPossible ?? 0)

/** A whole percentage; 0 when the total is 0. */
export const raPercent = (value: number, total: number): number =>
  total > 0 ? Math.min(100, Math.round((100 * value) / total)) : 0

export type RaProgressStatus = 'mastered' | 'beaten' | 'in-progress' | 'not-started'

/**
 * Awards that are not listed here, and a missing one, leave the status to the number of unlocks.
 */
const AWARD_STATUS: Partial<Record<string, RaProgressStatus>> = {
  mastered: 'mastered',
  completed: 'mastered',
  'beaten-hardcore': 'beaten',
  'beaten-softcore': 'beaten',
}

/**
 * The award is asked first, so a beaten game stays 'beaten' however many unlocks it has. Without
 * an award, a single unlock of either sort is enough for 'in-progress'.
 */
export const raProgressStatus = (
  entry: Pick<RaCompletionEntry, 'highestAwardKind' | 'numAwarded' | 'numAwardedHardcore'>,
): RaProgressStatus =>
  AWARD_STATUS[entry.highestAwardKind ?? ''] ??
  (entry.numAwarded > 0 || entry.numAwardedHardcore > 0 ? 'in-progress' : 'not-started')

/**
 * Replaces the first hyphen only, which is enough because no status has two: 'in-progress' becomes
 * 'IN PROGRESS'.
 */
export const raProgressStatusLabel = (entry: Parameters<typeof raProgressStatus>[0]): string =>
  raProgressStatus(entry).replace('-', ' ').toUpperCase()

export const RA_STATUS_DOT_SIZE = 9

/**
 * Class names are written out in full because Tailwind finds them by reading the source as text;
 * names put together from a colour at run time would get no styles. The Record type demands an
 * entry for each status.
 */
const STATUS_LOOK: Record<RaProgressStatus, { dot: string; pill: string }> = {
  mastered: { dot: 'bg-amber-300 ring-amber-300/25', pill: 'border-amber-300/40 bg-amber-300/10 text-amber-300' },
  beaten: {
    dot: 'bg-emerald-400 ring-emerald-400/25',
    pill: 'border-emerald-400/40 bg-emerald-400/10 text-emerald-400',
  },
  'in-progress': { dot: 'bg-amber-500 ring-amber-500/25', pill: 'border-amber-500/40 bg-amber-500/10 text-amber-500' },
  'not-started': { dot: 'bg-steel ring-steel/25', pill: 'border-line bg-elevated text-steel' },
}

export const raStatusDotClass = (status: RaProgressStatus): string =>
  `inline-block shrink-0 rounded-full ring-3 ${STATUS_LOOK[status].dot}`
export const raStatusPillClass = (status: RaProgressStatus): string =>
  `rounded-chip border px-2 py-0.5 font-bold text-micro tracking-wider ${STATUS_LOOK[status].pill}`

type UnlockDates = Pick<RaGridAchievement, 'dateEarned' | 'dateEarnedHardcore'>

/** When the player earned it; the hardcore unlock counts for more. Null while it is locked. */
export const raUnlockTime = ({ dateEarned, dateEarnedHardcore }: UnlockDates): string | null =>
  dateEarnedHardcore || dateEarned || null

export function raLastUnlockDate(achievements: UnlockDates[]): Date | null {
  // NaN fails the comparison with 0, so a time that cannot be read drops out here. A single NaN
  // left in the list would make the result of Math.max NaN, too.
  const times = achievements
    .map((achievement) => utcTimeRead(raUnlockTime(achievement) ?? '').getTime())
    .filter((time) => time > 0)
  // Math.max without arguments is -Infinity, which makes an invalid date, hence null for an empty
  // list.
  return times.length ? new Date(Math.max(...times)) : null
}

/**
 * The remainder shortens only the year: 2026 becomes '26' and 2005 becomes '05'. Months and days
 * are below 100 and merely get their leading zero.
 */
const twoDigits = (value: number) => String(value % 100).padStart(2, '0')

/** The 5th of March 2026 is 03/05/26. */
export const raShortDate = (date: Date): string =>
  [date.getMonth() + 1, date.getDate(), date.getFullYear()].map(twoDigits).join('/')

/** The day of an unlock. A text that is no date is cut at its first space. */
export function raUnlockDayText(time: string): string {
  // The time is read as UTC, but raShortDate takes the day in the computer's time zone, so an
  // unlock shortly after midnight UTC shows the day before in America.
  const date = utcTimeRead(time)
  return Number.isNaN(date.getTime()) ? time.split(' ')[0]! : raShortDate(date)
}

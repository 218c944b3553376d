import { formatDistanceStrict, formatDistanceToNow } from 'date-fns'
import { utcTimeRead } from '../../../common/records/utcTimeRead'

const DAY_SECONDS = 86_400

export const formatNumber = (value: number): string => value.toLocaleString()

/** The length of a track, or a position in it, in minutes and seconds: 65 is "1:05", an hour "60:00". */
export function formatDuration(seconds: number | null | undefined): string {
  if (seconds == null || !Number.isFinite(seconds)) return ''
  const total = Math.round(seconds)
  return `${Math.floor(total / 60)}:${String(total % 60).padStart(2, '0')}`
}

/** A play time in hours and minutes: "2h 15m", "3h", "45m". */
export function formatPlayTime(seconds: number | null | undefined): string {
  if (!seconds || seconds < 0) return '0m'
  const total = Math.round(seconds)
  const hours = Math.floor(total / 3600)
  const minutes = Math.floor((total % 3600) / 60)
  if (hours === 0) return `${minutes}m`
  return minutes === 0 ? `${hours}h` : `${hours}h ${minutes}m`
}

/** How long ago a stored time was, in words: "about 3 hours ago". */
export function fromNowLocal(time: string | Date): string {
  // The clocks of the service and of this computer differ a little, and nothing was played in the future.
  const date = Math.min(utcTimeRead(time).getTime(), Date.now())
  return Number.isNaN(date) ? '' : formatDistanceToNow(date, { addSuffix: true })
}

/** How long ago a stored time was, to the second for the last hour and to the minute for the last day. */
export function timeAgo(time: string | Date): string {
  const date = utcTimeRead(time)
  const now = new Date()
  const seconds = Math.floor((now.getTime() - date.getTime()) / 1000)
  if (Number.isNaN(seconds)) return ''
  // The clocks of the service and of this computer differ a little.
  if (seconds < 0) return 'just now'
  if (seconds >= DAY_SECONDS) return formatDistanceStrict(date, now, { addSuffix: true }).replace(/^1 /, 'a ')
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor((seconds % 3600) / 60)
  if (hours > 0) return minutes > 0 ? `${hours}h ${minutes}m ago` : `${hours}h ago`
  if (minutes > 0) return seconds % 60 > 0 ? `${minutes}m ${seconds % 60}s ago` : `${minutes}m ago`
  return `${seconds}s ago`
}

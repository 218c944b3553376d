import { differenceInMilliseconds, formatDistanceStrict } from 'date-fns'
import { utcTimeRead } from '../../../../common/records/utcTimeRead'

const DAY_SECONDS = 86_400

/** How long ago a stored time was, to the second for the last hour and to the minute for the last day. */
export function timeAgo(time: string | Date): string {
  const date = utcTimeRead(time)
  const now = new Date()
  const seconds = Math.floor(differenceInMilliseconds(now, date) / 1000)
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

export const formatNumber = (value: number): string => value.toLocaleString()

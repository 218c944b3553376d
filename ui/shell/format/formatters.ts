import { formatDistanceToNow } from 'date-fns'
import { utcTimeRead } from '../../../common/records/utcTimeRead'

/** The length of a track, or a position in it, in minutes and seconds: 65 is "1:05", an hour "60:00". */
export function formatDuration(seconds: number): string {
  if (Number.isNaN(seconds)) return ''
  const total = Math.round(seconds)
  return `${Math.floor(total / 60)}:${String(total % 60).padStart(2, '0')}`
}

/** A play time in hours and minutes: "2h 15m", "3h", "45m". */
export function formatPlayTime(seconds: number): string {
  if (Number.isNaN(seconds) || seconds < 0) return '0m'
  const total = Math.round(seconds)
  const hours = Math.floor(total / 3600)
  const minutes = Math.floor((total % 3600) / 60)
  if (hours === 0) return `${minutes}m`
  return minutes === 0 ? `${hours}h` : `${hours}h ${minutes}m`
}

/** How long ago a stored time was. */
export function fromNowLocal(time: string | Date): string {
  const date = utcTimeRead(time)
  return Number.isNaN(date.getTime()) ? '' : formatDistanceToNow(date, { addSuffix: true })
}

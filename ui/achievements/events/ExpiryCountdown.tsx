import { useEffect, useState } from 'react'

interface ExpiryCountdownProps {
  /** In milliseconds; without it there is nothing to count. */
  expiresAtMs: number | null | undefined
  /** What has ended then: "Daily expired". */
  scopeLabel?: string
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

export function formatTimeLeft(ms: number): string {
  if (ms <= 0) return 'Expired'
  const seconds = Math.floor(ms / 1000)
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor((seconds % 3600) / 60)
  if (hours >= 24) return `${Math.floor(hours / 24)}d ${hours % 24}h`
  const tail = twoDigits(seconds % 60)
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${tail}` : `${minutes}:${tail}`
}

/** How long something can still be earned. */
export function ExpiryCountdown({ expiresAtMs, scopeLabel = 'Daily' }: ExpiryCountdownProps) {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!expiresAtMs) return
    setNow(Date.now())
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [expiresAtMs])
  if (!expiresAtMs) return null
  const isExpired = expiresAtMs <= now
  return (
    <span role="timer" className="event-countdown" data-expired={isExpired || undefined}>
      {isExpired ? (
        `${scopeLabel} expired`
      ) : (
        <>
          Expires in <b>{formatTimeLeft(expiresAtMs - now)}</b>
        </>
      )}
    </span>
  )
}

/*
 * Turns a minute of the day and a day count, both already decoded, into the clock card: the
 * heading, a bar for the current day or night, and a scale of endings with a marker. Nothing is
 * kept between renders, and the thresholds come from cv2Clock.
 */
import { TrackerCard } from '../kit/TrackerPanel'
import { DAYS_SHOWN, ENDINGS, halfDayShare, isDay } from './cv2Clock'

interface Cv2ClockCardProps {
  /** Of the day. */
  minute: number
  /** Null while it is not known. */
  days: number | null
}

/**
 * Rounds down because the minute has fractions while the clock glides.
 */
const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0')

/** Day and time, and which ending the days taken so far lead to. */
export function Cv2ClockCard({ minute, days }: Cv2ClockCardProps) {
  // A count of 0 is shown as day 1, which also keeps the marker from starting left of the scale.
  const day = days === null ? null : Math.max(1, days)
  const ending = day === null ? null : ENDINGS.find(({ until }) => day < until)
  // Day 8 at 12:00 gives (7 + 0.5) / 20, so 37.5%; from day 21 on the marker rests at the right
  // end.
  const marker = day === null ? 0 : Math.min(DAYS_SHOWN, day - 1 + minute / 1440) / DAYS_SHOWN
  return (
    <TrackerCard className="cv2-clock">
      <h2>
        Day {day ?? '?'} — {twoDigits(minute / 60)}:{twoDigits(minute % 60)}
      </h2>
      <div className="cv2-half-day" data-day={isDay(minute) || undefined}>
        <i style={{ width: `${halfDayShare(minute) * 100}%` }} />
      </div>
      <div className="cv2-ending" title="Ending is decided by days taken">
        {ENDINGS.map(({ name }) => (
          <i key={name} data-ending={name} />
        ))}
        <b style={{ left: `${marker * 100}%` }} />
      </div>
      <div className="cv2-ending-names">
        {ENDINGS.map(({ name, label }) => (
          <span key={name} data-current={name === ending?.name || undefined}>
            {label}
          </span>
        ))}
      </div>
    </TrackerCard>
  )
}

// The game's own clock, and what its sky looks like at each minute of the day.
const DAY_MINUTES = 1440
const HALF_DAY = 720
const DAWN = 360
const DUSK = 1080

export const minuteWrap = (minute: number): number => ((minute % DAY_MINUTES) + DAY_MINUTES) % DAY_MINUTES
export const isDay = (minute: number): boolean => minute >= DAWN && minute < DUSK

/** The shorter way round from one minute to another, negative for one back in time. */
export function minuteDistance(from: number, to: number): number {
  const distance = minuteWrap(to) - minuteWrap(from)
  if (distance > HALF_DAY) return distance - DAY_MINUTES
  return distance <= -HALF_DAY ? distance + DAY_MINUTES : distance
}

/** From 0 in full daylight to 1 at night. */
export function nightFactor(minute: number): number {
  if (minute >= 420 && minute <= 1020) return 0
  if (minute >= 1140 || minute <= 300) return 1
  return minute < 420 ? (420 - minute) / 120 : (minute - 1020) / 120
}

type Rgb = readonly [red: number, green: number, blue: number]
const SKY: readonly { minute: number; top: Rgb; bottom: Rgb }[] = [
  { minute: 0, top: [10, 6, 32], bottom: [42, 20, 82] },
  { minute: 300, top: [22, 16, 64], bottom: [60, 36, 98] },
  { minute: 360, top: [58, 52, 120], bottom: [229, 138, 106] },
  { minute: 450, top: [63, 127, 208], bottom: [168, 205, 236] },
  { minute: 720, top: [58, 140, 224], bottom: [196, 226, 246] },
  { minute: 960, top: [74, 134, 204], bottom: [216, 200, 160] },
  { minute: 1080, top: [74, 47, 122], bottom: [224, 112, 90] },
  { minute: 1150, top: [26, 18, 72], bottom: [70, 40, 106] },
  { minute: 1440, top: [10, 6, 32], bottom: [42, 20, 82] },
]

export function skyGradient(minute: number): string {
  const at = SKY.findLastIndex((step, index) => step.minute <= minute && index < SKY.length - 1)
  const [from, to] = [SKY[at]!, SKY[at + 1]!]
  const share = (minute - from.minute) / (to.minute - from.minute)
  const mix = (one: Rgb, other: Rgb) =>
    `rgb(${one.map((channel, place) => Math.round(channel + (other[place]! - channel) * share)).join(',')})`
  return `linear-gradient(${mix(from.top, to.top)}, ${mix(from.bottom, to.bottom)})`
}

/** How far the sun and the moon are on their way, from 0 to 1. */
export const sunProgress = (minute: number): number => Math.min(1, Math.max(0, (minute - DAWN) / HALF_DAY))
export const moonProgress = (minute: number): number =>
  minute >= DUSK ? (minute - DUSK) / HALF_DAY : minute < DAWN ? (minute + DAWN) / HALF_DAY : minute < HALF_DAY ? 1 : 0

/** How much of the day or of the night is over. */
export const halfDayShare = (minute: number): number =>
  isDay(minute) ? (minute - DAWN) / HALF_DAY : minuteWrap(minute - DUSK) / HALF_DAY

/** The cards darken with the sky. */
export function cardColour(minute: number): string {
  const night = nightFactor(minute)
  const [red, green, blue] = [12 + 8 * (1 - night), 8 + 24 * (1 - night), 30 + 40 * (1 - night)].map(Math.round)
  return `rgba(${red},${green},${blue},${(0.42 + 0.14 * night).toFixed(2)})`
}

export const DAYS_SHOWN = 20
/** The number of days that the quest takes decides its ending. `until` is the first day of the next one. */
export const ENDINGS = [
  { name: 'best', label: 'Best <8', until: 8 },
  { name: 'normal', label: 'Normal 8–15', until: 16 },
  { name: 'worst', label: 'Worst 16+', until: Number.POSITIVE_INFINITY },
] as const

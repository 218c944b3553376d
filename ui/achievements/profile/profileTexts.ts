import { formatNumber } from '../../kit/format/formatters'

/** "45 min", "2h", "2h 15m". */
export function playTimeMinutesText(minutes: number): string {
  if (minutes < 60) return `${formatNumber(minutes)} min`
  const rest = minutes % 60
  const hours = `${formatNumber(Math.floor(minutes / 60))}h`
  return rest === 0 ? hours : `${hours} ${rest}m`
}

/** In the player's language. Null without a code. */
export function countryDisplayName(code: string | null | undefined): string | null {
  if (!code) return null
  try {
    return new Intl.DisplayNames(undefined, { type: 'region' }).of(code.toUpperCase()) ?? code
  } catch {
    // The text is no code of a region.
    return code
  }
}

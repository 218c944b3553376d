/*
 * Tells how much experience a character still lacks for the next level, and shortens that number
 * for display. Null stands for no next level and is shown as a dash.
 */
import type { CharacterKey } from './phantasyStar1State'

/** The experience with which each level is reached, from level 0 on. */
const PHANTASY_STAR1_XP_TABLE: Readonly<Record<CharacterKey, readonly number[]>> = {
  alis: [
    ...[0, 0, 20, 50, 100, 230, 330, 450, 600, 800, 1050, 1300, 1700, 2200, 2800, 3500, 4100, 5000, 6000, 7200, 8500],
    ...[10000, 12000, 14500, 17500, 23000, 30000, 38000, 45000, 52000, 63000],
  ],
  myau: [
    ...[
      0, 0, 50, 120, 220, 350, 680, 950, 1150, 1400, 1700, 2100, 2600, 3200, 3900, 4500, 5200, 6100, 7000, 8200, 9500,
    ],
    ...[10500, 13000, 15000, 18000, 22000, 30000, 36000, 42000, 50000, 60000],
  ],
  odin: [
    ...[
      0, 0, 80, 160, 250, 350, 480, 630, 850, 1100, 1400, 1700, 2300, 3000, 3800, 4100, 5000, 6000, 7400, 9000, 10500,
    ],
    ...[12000, 13500, 15500, 17500, 20000, 28000, 35000, 41000, 50000, 60000],
  ],
  noah: [
    ...[
      0, 0, 50, 160, 250, 350, 480, 630, 850, 900, 1100, 1400, 1900, 2500, 3300, 4200, 5300, 6500, 8800, 10000, 12000,
    ],
    ...[14000, 15800, 18000, 19500, 21000, 25000, 30000, 38000, 45000, 50000],
  ],
}

/** What is missing for the next level; null at the last one. */
export function phantasyStar1NextXp(character: CharacterKey, level: number, exp: number): number | null {
  // The index is the level itself, so the next level's total is at `level + 1`. At level 30 that
  // is past the end of the table and gives undefined, which becomes null, as does a level below 1.
  const needed = level < 1 ? undefined : PHANTASY_STAR1_XP_TABLE[character][level + 1]
  return needed === undefined ? null : Math.max(0, needed - exp)
}

export function phantasyStar1FormatXp(exp: number | null): string {
  if (exp === null) return '—'
  // Rounds to the nearest thousand: 1499 becomes 1K and 1500 becomes 2K.
  return exp < 1000 ? String(exp) : `${Math.round(exp / 1000)}K`
}

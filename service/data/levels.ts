const BELTS = [
  ['WHITE BELT', 'Newcomer'],
  ['YELLOW BELT', 'Explorer'],
  ['ORANGE BELT', 'Regular'],
  ['GREEN BELT', 'High Scorer'],
  ['BLUE BELT', 'Secret Hunter'],
  ['PURPLE BELT', 'Collector'],
  ['RED BELT', 'Arcade Ace'],
  ['BROWN BELT', 'Grand Master'],
  ['BLACK BELT', 'Living Legend'],
] as const

/** Three levels to a belt. Each level asks for a little more than the one before. */
export const levels = BELTS.flatMap(([levelTier, name], belt) =>
  ['I', 'II', 'III'].map((numeral, step) => {
    const level = belt * 3 + step + 1
    return { level, levelName: `${name} ${numeral}`, levelTier, xpLevelMin: 25 * level * (level - 1) }
  }),
)

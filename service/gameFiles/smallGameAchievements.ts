// What can be earned in the small games of the demo library: all of them count points, which lie at one place of the
// console's memory.
import type { SystemCodeType } from '../../common/enumerations'
import { GAME_BOY_POINTS_ADDRESS } from './gameBoyGame'
import { GBA_POINTS_ADDRESS } from './gbaGame'
import { NES_POINTS_ADDRESS } from './nesGame'
import { SCENE_POINTS_ADDRESS } from './nesSceneGame'
import { isTrackedGame } from './trackedGames'

interface SmallGameAchievement {
  title: string
  description: string
  points: number
  /** A few signs for its badge. */
  sign: string
  definition: string
}

/** The site begins to count where the Game Boy Advance has its inner memory. */
const GBA_MEMORY = 0x0300_0000
const pointsAddresses: Partial<Record<SystemCodeType, number>> = {
  NES: NES_POINTS_ADDRESS,
  GB: GAME_BOY_POINTS_ADDRESS,
  GBC: GAME_BOY_POINTS_ADDRESS,
  GBA: GBA_POINTS_ADDRESS - GBA_MEMORY,
}

/** Null for a console whose demo files are no games. */
export function smallGameAchievements(systemCode: SystemCodeType, title: string) {
  const hasScenes = systemCode === 'NES' && isTrackedGame({ systemCode, title })
  const address = hasScenes ? SCENE_POINTS_ADDRESS : pointsAddresses[systemCode]
  if (address === undefined) return null
  const now = `0xH${address.toString(16)}`
  const before = `d${now}`
  const onePoint = `A:1_${before}=${now}`
  const achievements: SmallGameAchievement[] = [
    { title: 'First Point', description: 'Score a point.', points: 1, sign: '1', definition: onePoint },
    {
      title: 'Lucky Seven',
      description: 'Have seven points.',
      points: 5,
      sign: '7',
      definition: `${before}=6_${now}=7`,
    },
    {
      title: 'Quarter to Hundred',
      description: 'Have 25 points.',
      points: 10,
      sign: '25',
      definition: `${before}=24_${now}=25`,
    },
    {
      title: 'Quick Thumb',
      description: 'Score ten points within ten seconds.',
      points: 10,
      sign: 'X10',
      definition: `${onePoint}.10._R:1=1.600.`,
    },
    {
      title: 'The Long Haul',
      description: 'Have fifty points.',
      points: 25,
      sign: '50',
      definition: `M:${now}>=50`,
    },
  ]
  const leaderboards = [
    {
      title: 'From Ten to Twenty',
      definition: `STA:${before}=10_${now}=11::CAN:${now}=0::SUB:${now}=20::VAL:M:1=1`,
      isLowerBetter: true,
    },
  ]
  return { achievements, leaderboards }
}

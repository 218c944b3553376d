/** How much easier the game is made. 1 and false change nothing. */
export interface DifficultyProfile {
  id: 'normal' | 'easy'
  xpMultiplier: number
  mesetaMultiplier: number
  dungeonEncounterRateMultiplier: number
  /** Takes effect from 2 on. */
  overheadMapSpeedMultiplier: number
  instantDialogueText: boolean
}

export const difficultyProfiles: Readonly<Record<DifficultyProfile['id'], DifficultyProfile>> = {
  normal: {
    id: 'normal',
    xpMultiplier: 1,
    mesetaMultiplier: 1,
    dungeonEncounterRateMultiplier: 1,
    overheadMapSpeedMultiplier: 1,
    instantDialogueText: false,
  },
  easy: {
    id: 'easy',
    xpMultiplier: 3.5,
    mesetaMultiplier: 4,
    dungeonEncounterRateMultiplier: 0.2,
    overheadMapSpeedMultiplier: 2,
    instantDialogueText: true,
  },
}

/** The difficulty with which the game is played. */
export const phantasyStar1Difficulty = (): DifficultyProfile => difficultyProfiles.easy

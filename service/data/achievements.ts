import type { AchievementCategory, AchievementTier } from '../../common/records'
import { idOf } from '../store/ids'

/** What can be counted of an account; endpoints/achievements/measures.ts says how. */
export type Measure =
  | 'gamesOwned'
  | 'systemsOwned'
  | 'gamesPlayed'
  | 'minutesPlayed'
  | 'favorites'
  | 'collectionGames'
  | 'librarySearches'
  | 'tracksPlayed'
  | 'tracksRated'
  | 'quizzesFinished'
  | 'quizAnswersRight'

export interface AchievementRow {
  id: string
  code: string
  category: AchievementCategory
  tier: AchievementTier
  points: number
  title: string
  description: string
  measure: Measure
  goal: number
  isHidden: boolean
}

const row = (
  category: AchievementCategory,
  code: string,
  tier: AchievementTier,
  title: string,
  description: string,
  measure: Measure,
  goal: number,
  isHidden = false,
): AchievementRow => {
  const points = { BRONZE: 10, SILVER: 25, GOLD: 50, PLATINUM: 100 }[tier]
  return {
    id: idOf('achievement', code),
    code,
    category,
    tier,
    points,
    title,
    description,
    measure,
    goal,
    isHidden,
  }
}

/** In the order in which they are shown. */
export const achievementRows: readonly AchievementRow[] = [
  row('LIBRARY', 'FIRST_PLAY', 'BRONZE', 'Press Start', 'Play a game.', 'gamesPlayed', 1),
  row('LIBRARY', 'GAMES_PLAYED_25', 'SILVER', 'Well Travelled', 'Play 25 different games.', 'gamesPlayed', 25),
  row('LIBRARY', 'MINUTES_PLAYED_6000', 'GOLD', 'One Hundred Hours', 'Play for 100 hours.', 'minutesPlayed', 6000),
  row('LIBRARY', 'SYSTEMS_12', 'SILVER', 'Bottom Shelf', 'Own games of 12 systems.', 'systemsOwned', 12),
  row('LIBRARY', 'FAVORITES_10', 'BRONZE', 'Soft Spot', 'Mark ten games as favourites.', 'favorites', 10),
  row('LIBRARY', 'COLLECTION_50', 'GOLD', 'Curator', 'Sort 50 games into collections.', 'collectionGames', 50),
  row('LIBRARY', 'GAMES_1000', 'PLATINUM', 'Four Digits', 'Own 1,000 games.', 'gamesOwned', 1000),
  row('LIBRARY', 'SEARCH_1', 'BRONZE', 'Needle, Haystack', 'Find something by search.', 'librarySearches', 1, true),
  row('MUSIC', 'TRACK_PLAYED', 'BRONZE', 'Needle Drop', 'Listen to a track.', 'tracksPlayed', 1),
  row('MUSIC', 'TRACK_RATED', 'BRONZE', 'Critic', 'Rate a track.', 'tracksRated', 1),
  row('MUSIC', 'QUIZ_FINISHED', 'SILVER', 'Name That Tune', 'Finish a music quiz.', 'quizzesFinished', 1),
  row('MUSIC', 'QUIZ_RIGHT_50', 'GOLD', 'Perfect Pitch', 'Name 50 games by their music.', 'quizAnswersRight', 50, true),
]

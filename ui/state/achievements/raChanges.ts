// Clears loaded RetroAchievements data that a change has made outdated.
import { raGameProgressLoader } from './RaGameProgressStore'
import { raGameGridLoader, raRecentAchievementsLoader, raTotalPointsRefresh, raUserProgressLoader } from './RaUserStore'
import { activeEventsLoader, playJamInvalidate, playJamLoader } from './raEvents'

/** The player has linked another RetroAchievements account, or none any more. */
export function raAccountChanged(): void {
  raUserProgressLoader.clear()
  raRecentAchievementsLoader.clear()
  raGameGridLoader.clear()
  raGameProgressLoader.clear()
  playJamLoader.clear()
  activeEventsLoader.clear()
  raTotalPointsRefresh()
}

/** The player has left a game in which he may have earned something. Lists of achievements load anew by themselves. */
export function raGamePlayed(): void {
  raRecentAchievementsLoader.outdate()
  playJamInvalidate()
  raTotalPointsRefresh()
}

import { useNavigate } from 'react-router'
import { type LaunchItem, UNLINKED_TEXTS, useGameLaunch } from '../game/useCardGameLauncher'
import {
  bigPictureGameHref,
  type DashboardSectionId,
  dashboardCardQuery,
  webEmulatorPlayHref,
} from '../state/bigPicture/BigPictureRoutes'

export interface BigPictureLaunchOptions {
  /** Where the player goes when he leaves a game in the window. */
  returnHref?: string
  /** For a launch from a card of the dashboard. */
  gamePageFromDashboard?: { section: DashboardSectionId; sectionIndex: number }
}

/** Starts games from cards of the TV mode that know nothing but the game. */
export function useBigPictureGameLauncher() {
  const gameLaunch = useGameLaunch()
  const navigate = useNavigate()

  const launcher =
    (unlinkedText: string) =>
    (item: LaunchItem, { returnHref, gamePageFromDashboard }: BigPictureLaunchOptions = {}) => {
      const gameId = item.appGameId ?? ''
      const code = item.systemCode ?? ''
      const place = gamePageFromDashboard
        ? `&${dashboardCardQuery(gamePageFromDashboard.section, gamePageFromDashboard.sectionIndex)}`
        : ''
      return gameLaunch(item, {
        unlinkedText,
        gamePageOpen: () => navigate(`${bigPictureGameHref({ id: gameId, code })}${place}`),
        playHrefGet: (userFileId) => webEmulatorPlayHref({ gameId, userFileId, code, returnHref }),
      })
    }
  return {
    launchAchievementGame: launcher(UNLINKED_TEXTS.achievement),
    launchPlayJamGame: launcher(UNLINKED_TEXTS.playJam),
  }
}

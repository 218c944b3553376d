import { type LaunchItem, UNLINKED_TEXTS, useGameLaunch } from '../game/useCardGameLauncher'
import {
  bigPictureGameHref,
  type DashboardSectionId,
  dashboardCardQuery,
  webEmulatorPlayHref,
} from '../state/bigPicture/BigPictureRoutes'
import { useReturnNavigate } from '../state/bigPicture/useReturnNavigate'

export interface BigPictureLaunchOptions {
  /** Where the player goes when he leaves a game in the window, or the page on which he chooses between its versions. */
  returnHref: string
  /** For a launch from a card of the dashboard. */
  gamePageFromDashboard?: { section: DashboardSectionId; sectionIndex: number }
}

/** Starts games from cards of the TV mode that know nothing but the game. */
export function useBigPictureGameLauncher() {
  const gameLaunch = useGameLaunch()
  const returnNavigate = useReturnNavigate()

  const launcher =
    (unlinkedText: string) =>
    (item: LaunchItem, { returnHref, gamePageFromDashboard }: BigPictureLaunchOptions) => {
      const gameId = item.appGameId ?? ''
      const code = item.systemCode ?? ''
      const place = gamePageFromDashboard
        ? `&${dashboardCardQuery(gamePageFromDashboard.section, gamePageFromDashboard.sectionIndex)}`
        : ''
      return gameLaunch(item, {
        unlinkedText,
        gamePageOpen: () => returnNavigate(`${bigPictureGameHref({ id: gameId, code })}${place}`, returnHref),
        playHrefGet: (userFileId) => webEmulatorPlayHref({ gameId, userFileId, code, returnHref }),
      })
    }
  return {
    launchAchievementGame: launcher(UNLINKED_TEXTS.achievement),
    launchPlayJamGame: launcher(UNLINKED_TEXTS.playJam),
  }
}

import { useAuth } from '../../state/account/AuthenticationProvider'
import { canAuthorChallenges } from '../../state/account/permissions'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { bezelArtUrl } from '../../trackers/bezelArtUrl'
import { useRunningRaGame } from '../../webEmulator/achievements/useRunningRaGame'
import { usePlayerSession } from '../../webEmulator/panels/usePlayerSession'
import { useSideColumnStore } from './SideColumnStore'
import { type SideColumnId, sideColumns } from './sideColumns'

/** The column beside the running game: the player's choice, or else the best one that the game has. */
export function useSideColumn() {
  const game = useGameDetailsStore((state) => state.game)
  const { challengeMode, userFile } = usePlayerSession()
  const { betaFeatures, userType } = useAuth()
  const canAuthor = canAuthorChallenges(betaFeatures, userType) && Boolean(userFile?.fileHash)
  const columnGame = { ...useRunningRaGame(), canAuthor }
  const { retroAchieveMode, challengeAuthorMode } = useAppSettings().appSettings
  const choice = useSideColumnStore((state) => state.choice)

  const available = challengeMode ? [] : sideColumns.filter(({ isAvailable }) => isAvailable(columnGame))
  const byId = (id: SideColumnId | null) => available.find((column) => column.id === id)
  const best = () =>
    (challengeAuthorMode && byId('challengeAuthor')) || byId('game') || (retroAchieveMode && byId('ra'))
  const column = (choice === undefined ? best() : byId(choice)) || null
  const artUrl = challengeMode ? null : bezelArtUrl(game)
  return {
    available,
    /** Null when no column is shown. */
    column,
    minWidth: column?.minWidth(columnGame) ?? 0,
    /** The game's bezel artwork, which is shown when there is no column. */
    artUrl: column || choice === null ? null : artUrl,
    hasChoice: available.length > 0 || artUrl !== null,
  }
}

import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { bezelArtUrl } from '../../trackers/bezelArtUrl'
import { useRunningRaGame } from '../achievements/useRunningRaGame'
import { usePlayerSession } from '../panels/usePlayerSession'
import { useSideColumnStore } from './SideColumnStore'
import { sideColumns } from './sideColumns'

/** The column beside the running game: the player's choice, or else the best one that the game has. */
export function useSideColumn() {
  const game = useGameDetailsStore((state) => state.game)
  const raGame = useRunningRaGame()
  const { retroAchieveMode } = useAppSettings().appSettings
  const choice = useSideColumnStore((state) => state.choice)
  const { challengeMode } = usePlayerSession()

  const available = challengeMode ? [] : sideColumns.filter(({ isAvailable }) => isAvailable(raGame))
  const byId = (id: unknown) => available.find((column) => column.id === id)
  const column = (choice === undefined ? (byId('game') ?? (retroAchieveMode && byId('ra'))) : byId(choice)) || null
  const artUrl = challengeMode ? null : bezelArtUrl(game)
  return {
    available,
    /** Null when no column is shown. */
    column,
    minWidth: column?.minWidth(raGame) ?? 0,
    /** The game's bezel artwork, which is shown when there is no column. */
    artUrl: column || choice === null ? null : artUrl,
    hasChoice: available.length > 0 || artUrl !== null,
  }
}

import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { bezelArtUrl } from '../../trackers/bezelArtUrl'
import { useRunningRaGame } from '../achievements/useRunningRaGame'
import { useSideColumnStore } from './SideColumnStore'
import { sideColumns } from './sideColumns'

/** What stands beside the running game: what the player has chosen, or else the best that there is for the game. */
export function useSideColumn() {
  const game = useGameDetailsStore((state) => state.game)
  const raGame = useRunningRaGame()
  const { retroAchieveMode } = useAppSettings().appSettings
  const choice = useSideColumnStore((state) => state.choice)

  const available = sideColumns.filter(({ isAvailable }) => isAvailable(raGame))
  const byId = (id: unknown) => available.find((column) => column.id === id)
  const column = (choice === undefined ? (byId('game') ?? (retroAchieveMode && byId('ra'))) : byId(choice)) || null
  const artUrl = bezelArtUrl(game)
  return {
    available,
    /** Null when none of them is shown. */
    column,
    minWidth: column?.minWidth(raGame) ?? 0,
    /** The picture that stands there instead. */
    artUrl: column || choice === null ? null : artUrl,
    hasChoice: available.length > 0 || artUrl !== null,
  }
}

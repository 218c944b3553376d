import type { RaLookup } from '../../../common/records'
import { raImageUrl } from '../../state/achievements/raProgress'
import { raGameIdParse, useRaGameLookup } from '../../state/achievements/useRaGameLookup'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useWebEmulator } from '../session/WebEmulatorSession'

export interface RunningRaGame {
  /** 0 until it is known, and for a game that RetroAchievements does not know. */
  raGameId: number
  title: string
  /** The game's icon at RetroAchievements. */
  iconUrl?: string
  /** The site has the game. */
  isKnown: boolean
  /** The lookup is under way, and may still find another game. */
  isLoading: boolean
  /** Missing until the service knows all achievements of the game. */
  achievements?: RaLookup['achievements']
}

/**
 * The RetroAchievements game that runs in the window. The file's hash identifies it more exactly than the catalogue.
 */
export function useRunningRaGame(): RunningRaGame {
  const game = useGameDetailsStore((state) => state.game)
  const raGameId = raGameIdParse(game?.idRa)
  const { data, isLoading, isHydrating } = useRaGameLookup(useWebEmulator()?.userFile?.fileHash, raGameId)
  return {
    raGameId: (data?.raGame?.raGameId || raGameId) ?? 0,
    title: (data?.raGame?.title || game?.title || 'this game').trim(),
    iconUrl: data?.raGame?.imageIcon ? raImageUrl(data.raGame.imageIcon) : undefined,
    isKnown: Boolean(data?.raGame),
    isLoading,
    achievements: data?.raGame && !isHydrating ? data.achievements : undefined,
  }
}

import { useRef } from 'react'
import type { SystemCodeType } from '../../common/enumerations'
import type { Id, UserGame } from '../../common/records'
import { isServiceFailure, serviceAnswerOrThrow } from '../../common/serviceAnswer'
import { toastError, toastSuccess } from '../kit/AppToasts'
import { ipcErrorMessage } from '../state/loader/channelErrors'
import { useHistoryNavigate } from '../state/navigation/useHistoryNavigate'
import { useGamePlay } from '../state/play/GamePlayProvider'
import { useFileLaunch } from '../state/play/useFileLaunch'
import { gamePageUrl } from './gamePageUrl'
import { playFilesGet } from './playFiles'

/** What a card knows of its game, if it belongs to one of the catalogue at all. */
export interface LaunchItem {
  appGameId?: Id | null
  systemCode?: string | null
}

export const UNLINKED_TEXTS = {
  achievement: 'This game is not linked in your library yet.',
  playJam: 'This PlayJam title is not linked in your library yet.',
}

/** For cards of RetroAchievements events. */
export const useAchievementGameLauncher = () => useCardGameLauncher(UNLINKED_TEXTS.achievement)

/** For cards of PlayJam games. */
export const usePlayJamGameLauncher = () => useCardGameLauncher(UNLINKED_TEXTS.playJam)

function useCardGameLauncher(unlinkedText: string) {
  const gameLaunch = useGameLaunch()
  const { navigate } = useHistoryNavigate()

  const openGamePage = ({ appGameId, systemCode }: LaunchItem) => {
    const href = gamePageUrl({ id: appGameId ?? undefined, systemCode: systemCode as SystemCodeType })
    if (href) navigate(href)
    else toastError(unlinkedText)
  }
  return {
    playGame: (item: LaunchItem) => gameLaunch(item, { unlinkedText, gamePageOpen: () => openGamePage(item) }),
    openGamePage,
  }
}

interface GameLaunchPlaces {
  /** For an item without a game of the catalogue. */
  unlinkedText: string
  /** Where the player chooses between several versions. */
  gamePageOpen: () => void
  /** Where the in-app emulator plays the file, with a way back of the screen's own. */
  playHrefGet?: (userFileId: Id) => string
}

/** Starts the player's file of a game that a card stands for, and leaves a choice between several to the game's page. */
export function useGameLaunch() {
  const { isGamePlaying } = useGamePlay()
  const fileLaunch = useFileLaunch()
  const isLoading = useRef(false)

  return async (item: LaunchItem, { unlinkedText, gamePageOpen, playHrefGet }: GameLaunchPlaces) => {
    const { appGameId, systemCode } = item
    if (!appGameId || !systemCode) return void toastError(unlinkedText)
    if (isGamePlaying || isLoading.current) return
    isLoading.current = true
    try {
      const userGame = await userGameGetOrEnsure(appGameId, systemCode as SystemCodeType)
      const { files, file } = playFilesGet(userGame)
      if (files.length === 0) return void toastError('No game file found for this title.')
      if (!file) {
        toastSuccess('Multiple versions available. Choose one on the game page.')
        return gamePageOpen()
      }
      await fileLaunch(file, appGameId, { playHref: playHrefGet?.(file.id) })
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Could not launch game.'))
    } finally {
      isLoading.current = false
    }
  }
}

/** The player's side of a game; null when it is not in the library. */
async function userGameGetOrEnsure(gameId: Id, systemCode: SystemCodeType): Promise<UserGame | null> {
  const answer = await ipc.apiVantor.userGameGet(gameId).catch(async () => {
    await ipc.apiVantor.userGameEnsure(gameId, systemCode)
    return ipc.apiVantor.userGameGet(gameId)
  })
  return isServiceFailure(answer) && answer.statusCode === 404 ? null : serviceAnswerOrThrow(answer)
}

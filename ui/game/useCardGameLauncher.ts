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

/** What a card knows of its game, if it belongs to one of the catalogue at all. */
export interface LaunchItem {
  appGameId?: Id | null
  systemCode?: string | null
}

/** For cards of RetroAchievements events. */
export const useAchievementGameLauncher = () => useCardGameLauncher('This game is not linked in your library yet.')

/** For cards of PlayJam games. */
export const usePlayJamGameLauncher = () => useCardGameLauncher('This PlayJam title is not linked in your library yet.')

function useCardGameLauncher(unlinkedText: string) {
  const { isGamePlaying } = useGamePlay()
  const fileLaunch = useFileLaunch()
  const { navigate } = useHistoryNavigate()
  const isLoading = useRef(false)

  const openGamePage = ({ appGameId, systemCode }: LaunchItem) => {
    const href = gamePageUrl({ id: appGameId ?? undefined, systemCode: systemCode as SystemCodeType })
    if (href) navigate(href)
    else toastError(unlinkedText)
  }

  /** Starts the player's file of the game, and leaves a choice between several to the game's page. */
  const playGame = async (item: LaunchItem) => {
    const { appGameId, systemCode } = item
    if (!appGameId || !systemCode) return void toastError(unlinkedText)
    if (isGamePlaying || isLoading.current) return
    isLoading.current = true
    try {
      const userGame = await userGameGetOrEnsure(appGameId, systemCode as SystemCodeType)
      const { userFiles = [], defaultUserFileId } = userGame ?? {}
      const file = userFiles.find(({ id }) => id === defaultUserFileId) ?? userFiles[0]
      if (!file) return void toastError('No game file found for this title.')
      if (userFiles.length > 1 && file.id !== defaultUserFileId) {
        toastSuccess('Multiple versions available. Choose one on the game page.')
        return openGamePage(item)
      }
      await fileLaunch(file, appGameId)
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Could not launch game.'))
    } finally {
      isLoading.current = false
    }
  }
  return { playGame, openGamePage }
}

/** The player's side of a game; null when it is not in the library. */
async function userGameGetOrEnsure(gameId: Id, systemCode: SystemCodeType): Promise<UserGame | null> {
  const answer = await ipc.apiVantor.userGameGet(gameId).catch(async () => {
    await ipc.apiVantor.userGameEnsure(gameId, systemCode)
    return ipc.apiVantor.userGameGet(gameId)
  })
  return isServiceFailure(answer) && answer.statusCode === 404 ? null : serviceAnswerOrThrow(answer)
}

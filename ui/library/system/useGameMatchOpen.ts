import { useCallback, useRef } from 'react'
import { countText } from '../../../common/countText'
import type { UserGame } from '../../../common/records'
import { userGameFilesGet } from '../../game/userGameFiles'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { useModal } from '../../kit/ModalProvider'
import { usePagedUserGames } from '../../state/games/PagedUserGamesProvider'

const filesText = (count: number) => countText(count, 'file')

/** Opens the dialog that matches a game's files by hand, and shows what has come of it. Always the same function. */
export function useGameMatchOpen(): (userGame: UserGame) => void {
  const { modalOpen } = useModal()
  const games = usePagedUserGames()
  const latestGames = useRef(games)
  latestGames.current = games

  return useCallback(
    async ({ gameId }) => {
      const onComplete = async (matched: number, unmatched: number) => {
        if (matched <= 0 && unmatched <= 0) return
        toastSuccess(matched > 0 ? `Matched ${filesText(matched)}` : `Unmatched ${filesText(unmatched)}`)
        await latestGames.current.refreshUserGameByGameId(gameId)
        // A file that has changed its game may have brought another one into the list.
        if (matched > 0) latestGames.current.refresh()
      }
      try {
        const files = await userGameFilesGet(gameId)
        if (files.length) modalOpen('gameMatch', { files, onComplete })
        else toastError('No files found for this game')
      } catch (error) {
        console.error('[LibraryGameGrid] The files could not be read:', error)
        toastError('Could not load game files')
      }
    },
    [modalOpen],
  )
}

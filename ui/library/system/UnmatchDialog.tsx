import { useState } from 'react'
import type { UserGame } from '../../../common/records'
import { unmatchUserFiles, userGameFilesGet } from '../../game/userGameFiles'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ConfirmDialog } from '../../kit/dialog/ConfirmDialog'
import { usePagedUserGames } from '../../state/games/PagedUserGamesProvider'
import { ipcErrorMessage } from '../../state/loader/channelErrors'

interface UnmatchDialogProps {
  /** Null while the dialog is closed. */
  userGame: UserGame | null
  onClose: () => void
}

/** Asks before a game loses its place in the catalogue, and with it in the library. */
export function UnmatchDialog({ userGame, onClose }: UnmatchDialogProps) {
  const { removeUserGameByGameId, refreshUserGameByGameId } = usePagedUserGames()
  const [isBusy, setIsBusy] = useState(false)
  const title = userGame?.title?.trim() || userGame?.game?.title || 'this game'

  const unmatch = async ({ gameId }: UserGame) => {
    const files = await userGameFilesGet(gameId)
    if (!files.length) return toastError('No files found for this game')
    try {
      await unmatchUserFiles(files)
      removeUserGameByGameId(gameId)
    } catch (error) {
      // Some files may have been unmatched all the same, or all of them when only an answer was lost.
      const { isGone } = await refreshUserGameByGameId(gameId)
      if (!isGone) throw error
    }
    toastSuccess('Unmatched from catalog')
    onClose()
  }
  const onUnmatch = async () => {
    if (!userGame || isBusy) return
    setIsBusy(true)
    try {
      await unmatch(userGame)
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Could not unmatch from catalog'))
    }
    setIsBusy(false)
  }

  return (
    <ConfirmDialog
      isOpen={userGame !== null}
      title="Unmatch from catalog?"
      message={`This will unlink "${title}" from the catalog. It will leave your library until its files are matched again.`}
      confirmLabel="Unmatch"
      isWorking={isBusy}
      onConfirm={onUnmatch}
      onClose={onClose}
    />
  )
}

import { useRef } from 'react'
import type { UserGame } from '../../../common/records'
import { userGameCoverUrl } from '../../game/GameAssetSelect'
import { AiCoverModal, LIBRARY_PORTRAIT_ID } from './AiCoverModal'

interface LibraryAiCoverProps {
  /** Whose cover is drawn anew; null while the dialog is closed. */
  userGame: UserGame | null
  onClose: () => void
  /** What of the game has changed on the service. */
  onUserGameChange: (gameId: string, changes: Partial<UserGame>) => void
}

/** The dialog for a cover as the player's library shows it. */
export function LibraryAiCover({ userGame, onClose, onUserGameChange }: LibraryAiCoverProps) {
  // The cover to go back to is the one from when the dialog opened: the grid's record has the new one already.
  const opened = useRef<UserGame | null>(null)
  if (!userGame) opened.current = null
  else if (opened.current?.gameId !== userGame.gameId) opened.current = userGame
  const game = opened.current
  return (
    <AiCoverModal
      isOpen={game !== null}
      onClose={onClose}
      gameId={game?.gameId}
      asset={
        game && {
          id: LIBRARY_PORTRAIT_ID,
          gameId: game.gameId,
          url: userGameCoverUrl(game) ?? '',
          gameTitle: game.game.title,
          game: game.game,
        }
      }
      portraitUrlBeforeSession={game?.urlFrontCoverPortrait ?? null}
      onUserGameSynced={({ game: _, userFiles, ...changes }) =>
        onUserGameChange(changes.gameId, userFiles?.length ? { ...changes, userFiles } : changes)
      }
    />
  )
}

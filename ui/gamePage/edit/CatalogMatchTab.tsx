/*
 * Lets the player match the files of one game to catalogue entries, one by one in a panel or all
 * at once through a question. The tab keeps no copy of the match itself: it draws what the parent
 * passes in and reports each change back through callbacks, after which the parent reloads or
 * closes. Only whether the question is open is held here. The question does the unmatching for all
 * files and asks the parent to refresh when that call fails.
 */
import { useState } from 'react'
import type { Game, UserFile, UserGame } from '../../../common/records'
import { unmatchUserFiles } from '../../game/userGameFiles'
import { toastSuccess } from '../../kit/AppToasts'
import { PlainButton } from '../../kit/ComponentKit'
import { ConfirmDialog } from '../../kit/dialog/ConfirmDialog'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { GameMatchPanel } from '../match/GameMatchPanel'

interface CatalogMatchTabProps {
  game: Game
  userGame: UserGame
  onMatched: (file: UserFile) => void
  onUnmatched: () => void
  onUnmatchedAll: () => void
  /** Asks the service what has become of the game; when it is gone, the dialog closes. */
  onRefresh: () => Promise<{ isGone: boolean }>
}

/** Which game of the catalogue the files belong to. */
export function CatalogMatchTab({
  game,
  userGame,
  onMatched,
  onUnmatched,
  onUnmatchedAll,
  onRefresh,
}: CatalogMatchTabProps) {
  const [isAsking, setIsAsking] = useState(false)
  // A file that comes without its own game gets the one of this page, while its gameId stays as it
  // is. The button for unmatching everything therefore still depends on gameId, not on the game
  // filled in here.
  const files = userGame.userFiles.map((file) => ({ ...file, game: file.game ?? game }))
  // Empty titles are passed over like null ones because of ||, so a title of '' falls through to
  // the next source.
  const title = game.title || userGame.game?.title || userGame.title || 'this catalog game'
  if (files.length === 0) return <p className="edit-tab">This game has no files to match.</p>
  return (
    <div className="edit-tab">
      <div className="flex items-center justify-between gap-4">
        <div className="min-w-0">
          <h3 className="kit-field-label">Current catalog match</h3>
          <p className="mt-1 truncate font-semibold text-base text-bright">{title}</p>
        </div>
        {files.some(({ gameId }) => gameId) && (
          <PlainButton onClick={() => setIsAsking(true)}>Unmatch all files</PlainButton>
        )}
      </div>
      <GameMatchPanel
        variant="embedded"
        intro={null}
        files={files}
        onFileMatched={onMatched}
        onFileUnmatched={onUnmatched}
      />
      <UnmatchAllDialog
        isOpen={isAsking}
        files={files}
        title={title}
        onClose={() => setIsAsking(false)}
        onUnmatchedAll={onUnmatchedAll}
        onRefresh={onRefresh}
      />
    </div>
  )
}

interface UnmatchAllDialogProps extends Pick<CatalogMatchTabProps, 'onUnmatchedAll' | 'onRefresh'> {
  isOpen: boolean
  files: UserFile[]
  title: string
  onClose: () => void
}

function UnmatchAllDialog({ isOpen, files, title, onClose, onUnmatchedAll, onRefresh }: UnmatchAllDialogProps) {
  const [isWorking, run] = useBusyAction()
  const unmatch = () =>
    run(async () => {
      try {
        // Closing and reporting come after the await, so a failed call skips both and goes to the
        // catch.
        await unmatchUserFiles(files)
        onClose()
        onUnmatchedAll()
      } catch (error) {
        // Some files may have been unmatched all the same, or all of them when only an answer was lost.
        const { isGone } = await onRefresh()
        // A game that is gone counts as success although the call failed, and the success toast
        // below still appears. If it is still there, the error is thrown on to the busy action and
        // no toast is shown.
        if (!isGone) throw error
      }
      toastSuccess('Unmatched from catalog')
    })
  const filesText = files.length === 1 ? 'this file' : `all ${files.length} files`
  return (
    <ConfirmDialog
      isOpen={isOpen}
      title="Unmatch from catalog?"
      message={`This will unlink ${filesText} from "${title}". The game will leave your library until the files are matched again.`}
      confirmLabel="Unmatch"
      isWorking={isWorking}
      onConfirm={unmatch}
      onClose={onClose}
    />
  )
}

import { lazy, Suspense, useRef } from 'react'
import type { Id, UserFile, UserGame } from '../../../common/records'
import { Modal } from '../../kit/Modal'
import { Spinner } from '../../kit/Spinner'

export interface EditGameModalProps {
  isOpen: boolean
  /** The game of the catalogue, whether or not it is in the library. */
  gameId?: Id | null
  /** One of the ids of the dialog's tabs. */
  initialTabId?: string | null
  onClose: () => void
  onUserGameUpdated?: (userGame: UserGame) => void
  onCatalogOwnershipLost?: (gameId: Id) => void
  /** The last file of the game has been matched to another one. */
  onMoved?: (file: UserFile) => void
}

const EditGameDialog = lazy(() => import('./EditGameDialog'))

/** Where the player puts a game right: titles, files, match, pictures. */
export function EditGameModal({ isOpen, gameId, initialTabId, ...dialog }: EditGameModalProps) {
  const mayClose = useRef<() => boolean>(null)
  return (
    <Modal
      isOpen={isOpen && Boolean(gameId)}
      closeModal={dialog.onClose}
      mayClose={() => mayClose.current?.() ?? true}
      fillWindow
      lockScroll
    >
      <Suspense fallback={<Spinner isLate className="h-full" />}>
        {gameId && (
          <EditGameDialog
            key={gameId}
            gameId={gameId}
            initialTabId={initialTabId ?? undefined}
            mayCloseRef={mayClose}
            {...dialog}
          />
        )}
      </Suspense>
    </Modal>
  )
}

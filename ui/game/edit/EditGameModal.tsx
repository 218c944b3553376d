import { lazy, Suspense } from 'react'
import type { Id, UserGame } from '../../../common/records'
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
}

const EditGameDialog = lazy(() => import('./EditGameDialog'))

/** Where the player puts a game right: titles, files, match, pictures. */
export const EditGameModal = ({ isOpen, gameId, initialTabId, ...dialog }: EditGameModalProps) => (
  <Modal isOpen={isOpen && Boolean(gameId)} closeModal={dialog.onClose} fillWindow lockScroll>
    <Suspense fallback={<Spinner isLate className="h-full" />}>
      {gameId && <EditGameDialog key={gameId} gameId={gameId} initialTabId={initialTabId ?? undefined} {...dialog} />}
    </Suspense>
  </Modal>
)

import { useEffect } from 'react'
import { useLocation } from 'react-router'
import type { UserFile } from '../../../common/records'
import { gamePageUrl } from '../../game/gamePageUrl'
import { useModal } from '../../kit/ModalProvider'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CheatsDialog } from '../cheats/CheatsDialog'
import { EditGameModal } from './EditGameModal'

/** The dialogs about one game that the screens of the library open by their id. */
export function GameDialogs() {
  const { modalDataGet, modalClose } = useModal()
  const edited = modalDataGet('gameEdit')
  const cheated = modalDataGet('gameCheats')

  const { navigate } = useHistoryNavigate()
  /** After the last file of the page's game has been matched to another game, opens the page of that one. */
  const movedFollow = ({ gameId, systemCode }: UserFile) => {
    const url = gamePageUrl({ id: gameId ?? undefined, systemCode })
    if (url && edited?.gameId === useGameDetailsStore.getState().currentGameId) navigate(url)
  }

  // The title bar leads to other screens, over which the dialog of this one has no place.
  const { key } = useLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the player has gone on.
  useEffect(
    () => () => {
      modalClose('gameEdit')
      modalClose('gameCheats')
    },
    [key, modalClose],
  )
  return (
    <>
      <EditGameModal
        isOpen={edited !== undefined}
        {...edited}
        onClose={() => modalClose('gameEdit')}
        onMoved={movedFollow}
      />
      <CheatsDialog isOpen={cheated !== undefined} {...cheated} onClose={() => modalClose('gameCheats')} />
    </>
  )
}

import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useModal } from '../../kit/ModalProvider'
import { CheatsDialog } from '../cheats/CheatsDialog'
import { EditGameModal } from './EditGameModal'

/** The dialogs about one game that the screens of the library open by their id. */
export function GameDialogs() {
  const { modalDataGet, modalClose } = useModal()
  const edited = modalDataGet('gameEdit')
  const cheated = modalDataGet('gameCheats')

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
      <EditGameModal isOpen={edited !== undefined} {...edited} onClose={() => modalClose('gameEdit')} />
      <CheatsDialog isOpen={cheated !== undefined} {...cheated} onClose={() => modalClose('gameCheats')} />
    </>
  )
}

import { useModal } from '../../kit/ModalProvider'
import { CheatsDialog } from '../cheats/CheatsDialog'
import { EditGameModal } from './EditGameModal'

/** The dialogs about one game that the screens of the library open by their id. */
export function GameDialogs() {
  const { modalDataGet, modalClose } = useModal()
  const edited = modalDataGet('gameEdit')
  const cheated = modalDataGet('gameCheats')
  return (
    <>
      <EditGameModal isOpen={edited !== undefined} {...edited} onClose={() => modalClose('gameEdit')} />
      <CheatsDialog isOpen={cheated !== undefined} {...cheated} onClose={() => modalClose('gameCheats')} />
    </>
  )
}

import { useRef } from 'react'
import { Modal } from '../../kit/Modal'
import { useModal } from '../../kit/ModalProvider'
import { GameMatchPanel, type GameMatchPanelHandle } from './GameMatchPanel'

/** Shows the match dialog while a screen has it open, and tells that screen afterwards what has come of it. */
export function GameMatchHost() {
  const { modalDataGet, modalClose } = useModal()
  const panelRef = useRef<GameMatchPanelHandle>(null)
  const data = modalDataGet('gameMatch')
  const close = async () => {
    const counts = panelRef.current?.countsGet()
    modalClose('gameMatch')
    const { matched, unmatched } = (await counts) ?? { matched: 0, unmatched: 0 }
    data?.onComplete?.(matched, unmatched)
  }
  return (
    <Modal isOpen={data !== undefined} closeModal={close} lockScroll>
      <GameMatchPanel ref={panelRef} variant="dialog" files={data?.files ?? []} onDialogClose={close} />
    </Modal>
  )
}

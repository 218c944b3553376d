import { useState } from 'react'
import type { SaveNotice } from '../../../common/channel/emulator'
import { OptionPickerModal } from '../../bigPictureKit/OptionPickerModal'
import { useGamePlay } from '../../state/play/GamePlayProvider'
import { saveNoticeClose, useSaveNotices, useSavePutBack } from '../../state/play/useSaveNotices'

/** The player did not open the dialog: a button that he presses just then is meant for the screen below. */
const UNEXPECTED_MS = 1000

/** Asks about saves that were set aside, one after the other, until each is answered. A running game comes first. */
export function SaveChoice() {
  const notice = useSaveNotices().find(({ canPutBack }) => canPutBack)
  const { isGamePlaying } = useGamePlay()
  return notice && !isGamePlaying ? <SaveChoiceModal key={notice.id} notice={notice} /> : null
}

function SaveChoiceModal({ notice: { id, text } }: { notice: SaveNotice }) {
  const { isPuttingBack, putBack } = useSavePutBack(id)
  const [openedAt] = useState(() => performance.now())
  if (isPuttingBack) return null
  return (
    <OptionPickerModal
      eyebrow="Your saves"
      title="Which save do you want?"
      header={() => <p className="mt-3 text-base">{text}</p>}
      options={[
        { id: 'keep', label: 'Go on like this' },
        { id: 'putBack', label: 'Put it back', description: 'The other save is set aside in its place.' },
      ]}
      onSelect={(choice) => {
        if (performance.now() < openedAt + UNEXPECTED_MS) return
        if (choice === 'putBack') putBack()
        else void saveNoticeClose(id)
      }}
    />
  )
}

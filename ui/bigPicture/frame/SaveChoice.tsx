import { useState } from 'react'
import type { SaveNotice } from '../../../common/channel/emulator'
import { OptionPickerModal } from '../../bigPictureKit/OptionPickerModal'
import { useGamePlay } from '../../state/play/GamePlayProvider'
import {
  isAskedOnTv,
  saveNoticeClose,
  saveNoticeTextGet,
  useSaveNotices,
  useSaveOffer,
} from '../../state/play/useSaveNotices'

/** The player did not open the dialog: a button that he presses just then is meant for the screen below. */
const UNEXPECTED_MS = 1000

/** What the player is asked first, and after he has put the other save back. */
const FIRST = {
  title: 'Which save do you want?',
  keep: 'Go on like this',
  putBack: 'Put it back',
  description: 'The other save is set aside in its place.',
}
const AGAIN = {
  title: 'Is this the right save?',
  keep: 'Yes, go on like this',
  putBack: 'No, take the other one',
  description: 'You can still change it after you leave Big Picture.',
}

/** Asks about saves that were set aside, one after the other, until each is answered. A running game comes first. */
export function SaveChoice() {
  const { offer, putBack } = useSaveOffer(useSaveNotices().filter(isAskedOnTv))
  const { isGamePlaying } = useGamePlay()
  return offer && !isGamePlaying ? <SaveChoiceModal key={offer.id} notice={offer} onPutBack={putBack} /> : null
}

function SaveChoiceModal({ notice, onPutBack }: { notice: SaveNotice; onPutBack: (id: string) => void }) {
  const [openedAt] = useState(() => performance.now())
  const { title, keep, putBack, description } = notice.exchangeCount ? AGAIN : FIRST
  return (
    <OptionPickerModal
      eyebrow="Your saves"
      title={title}
      header={() => <p className="mt-3 text-base">{saveNoticeTextGet(notice)}</p>}
      options={[
        { id: 'keep', label: keep },
        { id: 'putBack', label: putBack, description },
      ]}
      onSelect={(choice) => {
        if (performance.now() < openedAt + UNEXPECTED_MS) return
        if (choice === 'putBack') onPutBack(notice.id)
        else void saveNoticeClose(notice.id)
      }}
    />
  )
}

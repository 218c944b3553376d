// Toasts about the player's saves. Most come when a game starts, and its window then covers this one: each stays until he is
// back and has had time to read it, and one that offers a choice until he closes it.
import { Save } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import toast from 'react-hot-toast'
import { useLocation } from 'react-router'
import type { SaveNotice } from '../../../common/channel/emulator'
import { NoticeToast } from '../../kit/NoticeToast'
import { useBigPictureStore } from '../bigPicture/BigPictureStore'
import { useGamePlay } from './GamePlayProvider'
import { isEmulatorPath } from './isEmulatorPath'
import { isAskedOnTv, saveNoticeClose, saveNoticeTextGet, useSaveNotices, useSaveOffer } from './useSaveNotices'

const READ_MS = 12_000
/** The newest. After days without the cloud there are dozens, and nobody would see those above the window's edge. */
const SHOWN_MAX = 2
const TOAST_PREFIX = 'save/'

export function SaveNotices() {
  const notices = useSaveNotices()
  const [hasFocus, setHasFocus] = useState(() => document.hasFocus())
  const { isGamePlaying } = useGamePlay()
  const isInWindow = isEmulatorPath(useLocation().pathname)
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  const isBack = hasFocus && (isInWindow || !isGamePlaying)
  const { offer, putBack } = useSaveOffer(isBigPicture ? notices.filter(isAskedOnTv) : notices)

  useEffect(() => {
    const focusRead = () => setHasFocus(document.hasFocus())
    window.addEventListener('focus', focusRead)
    window.addEventListener('blur', focusRead)
    return () => {
      window.removeEventListener('focus', focusRead)
      window.removeEventListener('blur', focusRead)
    }
  }, [])

  // No button of a gamepad reaches a toast, so the TV mode asks in a dialog (`SaveChoice`).
  const isAskedElsewhere = isBigPicture && !isInWindow
  const shown = notices.filter(({ canPutBack }) => !canPutBack).slice(-SHOWN_MAX)
  if (offer && !isAskedElsewhere) shown.push(offer)
  return shown.map((notice) => (
    <SaveNoticeToast key={notice.id} notice={notice} isBack={isBack} isInWindow={isInWindow} onPutBack={putBack} />
  ))
}

interface SaveNoticeToastProps {
  notice: SaveNotice
  isBack: boolean
  /** A game runs in the window. Its save cannot be exchanged meanwhile, so the choice comes after it. */
  isInWindow: boolean
  onPutBack: (id: string) => void
}

function SaveNoticeToast({ notice, isBack, isInWindow, onPutBack }: SaveNoticeToastProps) {
  const { id, canPutBack } = notice
  const text = saveNoticeTextGet(notice)
  const isChoice = canPutBack && !isInWindow
  const putBack = useEffectEvent(() => onPutBack(id))
  useEffect(() => {
    toast.custom(
      ({ visible }) => (
        <NoticeToast
          isVisible={visible}
          icon={Save}
          title="Your saves"
          actions={[
            { label: 'Close', onClick: () => void saveNoticeClose(id) },
            ...(isChoice ? [{ label: 'Put it back', onClick: () => putBack() }] : []),
          ]}
        >
          {text}
        </NoticeToast>
      ),
      { id: TOAST_PREFIX + id, duration: Number.POSITIVE_INFINITY },
    )
  }, [id, text, isChoice])
  useEffect(() => () => toast.dismiss(TOAST_PREFIX + id), [id])

  useEffect(() => {
    if (!isBack || isChoice) return
    const timer = setTimeout(() => {
      if (canPutBack) toast.dismiss(TOAST_PREFIX + id)
      else void ipc.apiEmulator.saveNoticeClose(id)
    }, READ_MS)
    return () => clearTimeout(timer)
  }, [id, isBack, canPutBack, isChoice])
  return null
}

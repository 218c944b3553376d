// Toasts about the player's saves. Most come when a game starts, and its window then covers this one: each stays until he is
// back and has had time to read it.
import { Save } from 'lucide-react'
import { useEffect, useState } from 'react'
import toast from 'react-hot-toast'
import { useLocation } from 'react-router'
import type { SaveNotice } from '../../../common/channel/emulator'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { NoticeToast } from '../../kit/NoticeToast'
import { ipcErrorMessage } from '../loader/channelErrors'
import { useGamePlay } from './GamePlayProvider'
import { isEmulatorPath } from './isEmulatorPath'

const READ_MS = 12_000
const DECIDE_MS = 60_000
const TOAST_PREFIX = 'save/'

export function SaveNotices() {
  const [notices, setNotices] = useState<SaveNotice[]>([])
  const [hasFocus, setHasFocus] = useState(() => document.hasFocus())
  const { isGamePlaying } = useGamePlay()
  const isInWindow = isEmulatorPath(useLocation().pathname)
  const isBack = hasFocus && (isInWindow || !isGamePlaying)

  useEffect(() => {
    let isLate = false
    const unsubscribe = ipc.apiEmulator.onSaveNotices((latest) => {
      isLate = true
      setNotices(latest)
    })
    ipc.apiEmulator.saveNoticesGet().then(
      (first) => !isLate && setNotices(first),
      (error) => console.error('[SaveNotices] The notices could not be read:', error),
    )
    const focusRead = () => setHasFocus(document.hasFocus())
    window.addEventListener('focus', focusRead)
    window.addEventListener('blur', focusRead)
    return () => {
      isLate = true
      unsubscribe()
      window.removeEventListener('focus', focusRead)
      window.removeEventListener('blur', focusRead)
    }
  }, [])

  return notices.map((notice) => (
    <SaveNoticeToast key={notice.id} notice={notice} isBack={isBack} isInWindow={isInWindow} />
  ))
}

interface SaveNoticeToastProps {
  notice: SaveNotice
  isBack: boolean
  /** A game runs in the window. Its save cannot be exchanged meanwhile, so the choice comes after it. */
  isInWindow: boolean
}

function SaveNoticeToast({ notice: { id, text, canPutBack }, isBack, isInWindow }: SaveNoticeToastProps) {
  const isChoice = canPutBack && !isInWindow
  // A cloud that does not answer can take some seconds, and a second press would be refused.
  const [isPuttingBack, setIsPuttingBack] = useState(false)
  useEffect(() => {
    if (isPuttingBack) return void toast.dismiss(TOAST_PREFIX + id)
    const close = () => ipc.apiEmulator.saveNoticeClose(id).catch((error) => void toastError(ipcErrorMessage(error)))
    const putBack = () => {
      setIsPuttingBack(true)
      return ipc.apiEmulator.savePutBack(id).then(
        () => void toastSuccess('Your save is back.'),
        (error) => {
          toastError(ipcErrorMessage(error))
          setIsPuttingBack(false)
        },
      )
    }
    toast.custom(
      ({ visible }) => (
        <NoticeToast
          isVisible={visible}
          icon={Save}
          title="Your saves"
          actions={[
            { label: 'Close', onClick: close },
            ...(isChoice ? [{ label: 'Put it back', onClick: () => void putBack() }] : []),
          ]}
        >
          {text}
        </NoticeToast>
      ),
      { id: TOAST_PREFIX + id, duration: Number.POSITIVE_INFINITY },
    )
  }, [id, text, isChoice, isPuttingBack])
  useEffect(() => () => toast.dismiss(TOAST_PREFIX + id), [id])

  useEffect(() => {
    if (!isBack) return
    const timer = setTimeout(
      () => {
        if (canPutBack && isInWindow) toast.dismiss(TOAST_PREFIX + id)
        else void ipc.apiEmulator.saveNoticeClose(id)
      },
      isChoice ? DECIDE_MS : READ_MS,
    )
    return () => clearTimeout(timer)
  }, [id, isBack, isInWindow, canPutBack, isChoice])
  return null
}

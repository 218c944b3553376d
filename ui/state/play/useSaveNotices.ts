// What the player has to know of his saves, and what he can do about it. The library shows it as toasts, the TV mode asks.
import { useEffect, useState } from 'react'
import type { SaveNotice } from '../../../common/channel/emulator'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ipcErrorMessage } from '../loader/channelErrors'

export function useSaveNotices(): SaveNotice[] {
  const [notices, setNotices] = useState<SaveNotice[]>([])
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
    return () => {
      isLate = true
      unsubscribe()
    }
  }, [])
  return notices
}

export const saveNoticeClose = (id: string): Promise<void> =>
  ipc.apiEmulator.saveNoticeClose(id).catch((error) => void toastError(ipcErrorMessage(error)))

/** Puts the save of a notice back. A toast tells how it went. */
export function useSavePutBack(id: string): { isPuttingBack: boolean; putBack(): void } {
  // A cloud that does not answer can take some seconds, and a second press would be refused.
  const [isPuttingBack, setIsPuttingBack] = useState(false)
  const putBack = () => {
    if (isPuttingBack) return
    setIsPuttingBack(true)
    ipc.apiEmulator.savePutBack(id).then(
      () => void toastSuccess('Your save is back.'),
      (error) => {
        toastError(ipcErrorMessage(error))
        setIsPuttingBack(false)
      },
    )
  }
  return { isPuttingBack, putBack }
}

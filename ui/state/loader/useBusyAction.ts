import { useRef, useState } from 'react'
import { toastError } from '../../kit/AppToasts'
import { ipcErrorMessage } from './channelErrors'

/**
 * For a control that starts something: whether that is under way, and what starts it. A second press meanwhile does
 * nothing, and a failure is told to the player.
 */
export function useBusyAction(): [isBusy: boolean, run: (action: () => Promise<unknown>) => Promise<void>] {
  const [isBusy, setIsBusy] = useState(false)
  const isRunning = useRef(false)
  const run = async (action: () => Promise<unknown>) => {
    if (isRunning.current) return
    isRunning.current = true
    setIsBusy(true)
    try {
      await action()
    } catch (error) {
      toastError(ipcErrorMessage(error))
    } finally {
      isRunning.current = false
      setIsBusy(false)
    }
  }
  return [isBusy, run]
}

import { useRef, useState } from 'react'
import { toastError } from '../kit/AppToasts'
import { ipcErrorMessage } from '../state/loader/channelErrors'

type AuthorWork = 'capture' | 'load' | 'test' | 'service'

/** Does one thing at a time: what is asked for meanwhile is left out. The author is told what has failed. */
export function useAuthorWork() {
  const [work, setWork] = useState<AuthorWork | null>(null)
  const isWorking = useRef(false)

  async function workDo(kind: AuthorWork, failureText: string, act: () => Promise<void>): Promise<void> {
    if (isWorking.current) return
    isWorking.current = true
    setWork(kind)
    try {
      await act()
    } catch (error) {
      console.error(`[ChallengeAuthor] ${failureText}`, error)
      toastError(ipcErrorMessage(error, failureText))
    } finally {
      isWorking.current = false
      setWork(null)
    }
  }
  return { work, workDo }
}

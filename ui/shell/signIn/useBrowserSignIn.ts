import { useEffect, useRef, useState } from 'react'
import type { AccessToken } from '../../../common/channel/auth'
import type { DeviceCode } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { useAuth } from '../../state/account/AuthenticationProvider'

const POLL_INTERVAL_S = 5

export interface BrowserSignInOptions<Way extends string> {
  /** The page that the system's browser opens. */
  pageUrl(code: DeviceCode, way: Way): string
  texts: { startFailed: string; expired: string; pollFailed: string }
}

/**
 * Signing in through the system's browser: the service gives a code, the player confirms it there, and until then the
 * screen asks again and again whether that has happened.
 */
export function useBrowserSignIn<Way extends string>({ pageUrl, texts }: BrowserSignInOptions<Way>) {
  const { tokenSet } = useAuth()
  const [wayPending, setWayPending] = useState<Way | null>(null)
  const [userCode, setUserCode] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  const pollTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isMounted = useRef(true)

  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
      clearTimeout(pollTimer.current)
    }
  }, [])

  const stop = (text: string | null) => {
    setError(text)
    setWayPending(null)
  }

  const poll = async (deviceCode: string, intervalS: number) => {
    try {
      // An error body does not end the polling, because the player can still confirm the code. It may hold a longer
      // `interval`.
      const reply = await ipc.apiAuth.deviceTokenPoll(deviceCode)
      const answer = (reply ?? {}) as Partial<AccessToken & { status: string; interval: number }>
      if (answer.access_token) {
        setUserCode(null)
        // `tokenSet` opens the library when the session has begun.
        await tokenSet(answer.access_token)
        return stop(null)
      }
      if (answer.status === 'expired') {
        setUserCode(null)
        return stop(texts.expired)
      }
      const nextS = answer.interval || intervalS
      if (isMounted.current) pollTimer.current = setTimeout(() => poll(deviceCode, nextS), nextS * 1000)
    } catch {
      stop(texts.pollFailed)
    }
  }

  const start = async (way: Way) => {
    clearTimeout(pollTimer.current)
    setWayPending(way)
    setError(null)
    setUserCode(null)
    let code: DeviceCode
    try {
      const answer = await ipc.apiAuth.deviceCodeCreate()
      if (isServiceFailure(answer) || !answer.deviceCode) return stop(texts.startFailed)
      code = answer
      setUserCode(code.userCode)
      await ipc.externalLinkOpen(pageUrl(code, way))
    } catch {
      setUserCode(null)
      return stop(texts.startFailed)
    }
    await poll(code.deviceCode, code.interval || POLL_INTERVAL_S)
  }

  return { wayPending, userCode, error, start, errorClear: () => setError(null) }
}

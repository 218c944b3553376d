import { useEffect, useRef, useState } from 'react'
import type { DeviceCode } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { serviceAnswerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'

const POLL_INTERVAL_S = 5

const STILL_ASKING = 'The online service cannot confirm your sign-in yet. Vantor keeps asking.'
/** The service may give the session only once, and tells of a code that is used up as of one that has expired. */
const SIGN_IN_LOST = 'Your sign-in did not come through. Please try again.'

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
  /** Aborted by the next attempt, and when the player leaves the screen: nobody is signed in behind his back. */
  const attempt = useRef<AbortController>(undefined)

  useEffect(() => () => attempt.current?.abort(), [])

  /** What comes now for the latest attempt changes nothing any more. */
  const cancel = () => {
    attempt.current?.abort()
    setUserCode(null)
    stop(null)
  }

  const stop = (text: string | null) => {
    setError(text)
    setWayPending(null)
  }

  const tokenUse = async (token: string, way: Way) => {
    cancel()
    setWayPending(way)
    // `tokenSet` opens the library when the session has begun.
    await tokenSet(token).then(
      () => stop(null),
      (failure) => stop(ipcErrorMessage(failure)),
    )
  }

  /** Answers whether the player has confirmed the code. */
  const tokenAsk = (deviceCode: string, way: Way, signal: AbortSignal) => {
    const request = ipc.apiAuth.deviceTokenPoll(deviceCode).then(async (answer) => {
      // However late it comes: there may be no second one.
      if (!signal.aborted && answer && 'access_token' in answer) await tokenUse(answer.access_token, way)
      return answer
    })
    return serviceAnswerWithin(request)
  }

  const poll = async ({ deviceCode, interval }: DeviceCode, way: Way, signal: AbortSignal) => {
    let intervalS = interval || POLL_INTERVAL_S
    let hasLostAnswers = false
    while (!signal.aborted) {
      const answer = await tokenAsk(deviceCode, way, signal)
      if (signal.aborted) return
      // An error body does not end the polling, because the player can still confirm the code. It may hold a longer
      // `interval`.
      const { status, interval: intervalNext } = (answer ?? {}) as { status?: string; interval?: number }
      if (status === 'expired') {
        setUserCode(null)
        return stop(hasLostAnswers ? SIGN_IN_LOST : texts.expired)
      }
      if (isServiceFailure(answer)) {
        hasLostAnswers = true
        // From now on, the player may also begin anew.
        stop(STILL_ASKING)
      } else setError(null)
      intervalS = intervalNext || intervalS
      await new Promise((resolve) => setTimeout(resolve, intervalS * 1000))
    }
  }

  const start = async (way: Way) => {
    cancel()
    attempt.current = new AbortController()
    const { signal } = attempt.current
    setWayPending(way)
    let code: DeviceCode
    try {
      const answer = await serviceAnswerWithin(ipc.apiAuth.deviceCodeCreate())
      if (signal.aborted) return
      if (isServiceFailure(answer) || !answer.deviceCode) return stop(texts.startFailed)
      code = answer
      setUserCode(code.userCode)
      await ipc.externalLinkOpen(pageUrl(code, way))
    } catch {
      if (signal.aborted) return
      setUserCode(null)
      return stop(texts.startFailed)
    }
    await poll(code, way, signal).catch(() => {
      if (!signal.aborted) stop(texts.pollFailed)
    })
  }

  return { wayPending, userCode, error, start, cancel }
}

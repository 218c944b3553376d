/*
 * While the service is online and the token has no user id yet, signs in with the same token
 * again, ten seconds after each attempt has ended.
 */
import { useEffect } from 'react'
import { useAppApiStatus } from '../connection/AppApiStatusProvider'
import { useAuth } from './AuthenticationProvider'

const PAUSE_MS = 10_000

/** Without the profile at most the player's name is known. The rest follows once the service answers. */
export function useProfileCatchUp(): void {
  const { token, userId, tokenSet } = useAuth()
  const { apiIsOnline } = useAppApiStatus()
  const isDue = Boolean(apiIsOnline && token && userId === null)
  useEffect(() => {
    if (!isDue || !token) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isOver = false
    const profileAsk = async () => {
      await tokenSet(token).catch((error) =>
        console.error('[useProfileCatchUp] The session could not be renewed:', error),
      )
      if (!isOver) timer = setTimeout(profileAsk, PAUSE_MS)
    }
    void profileAsk()
    return () => {
      // Clearing the timer is not enough: an attempt still under way would set a new one when it
      // ends.
      isOver = true
      clearTimeout(timer)
    }
  }, [isDue, token, tokenSet])
}

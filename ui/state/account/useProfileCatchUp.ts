import { useEffect } from 'react'
import { useAppApiStatus } from '../connection/AppApiStatusProvider'
import { useAuth } from './AuthenticationProvider'

/** After a start without the service only the player's name is known. The rest follows once the service answers. */
export function useProfileCatchUp(): void {
  const { token, userId, tokenSet } = useAuth()
  const { apiIsOnline } = useAppApiStatus()
  const isDue = Boolean(apiIsOnline && token && userId === null)
  useEffect(() => {
    if (isDue && token) {
      tokenSet(token).catch((error) => console.error('[useProfileCatchUp] The session could not be renewed:', error))
    }
  }, [isDue, token, tokenSet])
}

import { useEffect } from 'react'
import { useAuth } from '../state/account/AuthenticationProvider'
import { unlockPollingStart, unlockShowSet } from '../state/achievements/AchievementsStore'
import { achievementToastShow } from './achievementToastShow'

/** Shows what the player unlocks from now on, whichever screen is open. */
export function useUnlockToasts(): void {
  const { token } = useAuth()
  useEffect(() => unlockShowSet(achievementToastShow), [])
  useEffect(() => {
    if (token !== null) unlockPollingStart()
  }, [token])
}

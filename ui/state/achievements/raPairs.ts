// Name and key of the player's RetroAchievements account. Several players may share this computer, each with his own.
import { useEffect } from 'react'
import type { RaCredentials } from '../../../common/channel/localStorage'
import type { Id } from '../../../common/records'
import { useAuth } from '../account/AuthenticationProvider'
import { raAccountChanged } from './raChanges'

export async function raPairSave(accountId: Id, pair: RaCredentials): Promise<void> {
  const { retroAchievementsByAccount: pairs } = await ipc.apiLocalStorage.credentialsGet()
  await ipc.apiLocalStorage.credentialSet('retroAchievementsByAccount', { ...pairs, [accountId]: pair })
  await pairUse(pair)
}

/**
 * Deletes the stored pair of the signed-in player from this computer. While the service has not told who he is, his pair
 * is known by its name only, which another player may have stored, too.
 */
export async function raPairRemove(accountId: Id | null): Promise<void> {
  const { retroAchievements: used, retroAchievementsByAccount: pairs = {} } = await ipc.apiLocalStorage.credentialsGet()
  const others = Object.entries(pairs).filter(([id, { username }]) =>
    accountId === null ? username !== used?.username : id !== accountId,
  )
  await ipc.apiLocalStorage.credentialSet('retroAchievementsByAccount', Object.fromEntries(others))
  await pairUse(undefined)
}

async function pairUse(pair: RaCredentials | undefined) {
  if (pair) await ipc.apiLocalStorage.credentialSet('retroAchievements', pair)
  else await ipc.apiLocalStorage.credentialRemove('retroAchievements')
  raAccountChanged()
}

/** When another player signs in, he finds his own pair or none. */
export function useOwnRaPair(): void {
  const { userId } = useAuth()
  useEffect(() => {
    if (userId === null) return
    const pairCheck = async () => {
      const { retroAchievements: used, retroAchievementsByAccount: pairs } = await ipc.apiLocalStorage.credentialsGet()
      const own = pairs ? pairs[userId] : used
      // Versions before the first release stored one pair for all players. The first who signs in keeps it.
      if (!pairs && own) await ipc.apiLocalStorage.credentialSet('retroAchievementsByAccount', { [userId]: own })
      if (own?.username !== used?.username || own?.password !== used?.password) await pairUse(own)
    }
    pairCheck().catch((error) => console.error('[RaPairs] The pair of the account was not taken up:', error))
  }, [userId])
}

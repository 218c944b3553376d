import { StorageKey } from '../../../common/enumerations'

/**
 * Another player may be signing in, and his profile may come late or not at all: until then he must not be shown under the
 * last player's name, nor earn achievements for the last player's RetroAchievements account.
 */
export async function lastPlayerForget(): Promise<void> {
  await ipc.apiLocalStorage.remove(StorageKey.USER_NAME)
  const { retroAchievements: used, retroAchievementsByAccount: pairs } = await ipc.apiLocalStorage.credentialsGet()
  // A pair of versions before the first release has no copy: `useOwnRaPair` gives it to the next player whose id is known.
  const hasCopy = Object.values(pairs ?? {}).some(({ username }) => username === used?.username)
  if (hasCopy) await ipc.apiLocalStorage.credentialRemove('retroAchievements')
}

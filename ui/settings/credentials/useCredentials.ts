import type { Credentials } from '../../../common/channel/localStorage'
import { toastError } from '../../kit/AppToasts'
import { accountGuard } from '../../state/account/accountStores'
import { raAccountChanged } from '../../state/achievements/raChanges'
import { ipcErrorMessage, raLinkErrorMessage } from '../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

const credentialsLoader = keyedLoaderCreate('[Credentials] Not read', async () => {
  const [credentials, path] = await Promise.all([
    ipc.apiLocalStorage.credentialsGet(),
    ipc.apiLocalStorage.credentialsPathGet(),
  ])
  return { credentials: credentials ?? {}, path }
})

const credentialsRead = () => credentialsLoader.load(undefined, { force: true })

const STILL_LINKED =
  'Removed from this computer, but your Vantor account is still linked to RetroAchievements. To unlink it, save the pair and remove it again.'

/** Answers what went wrong, for the player to read. */
async function credentialSave<Key extends keyof Credentials>(key: Key, value: Credentials[Key]) {
  try {
    await ipc.apiLocalStorage.credentialSet(key, value)
    await credentialsRead()
    return null
  } catch (error) {
    return ipcErrorMessage(error)
  }
}

/** The service checks the pair, and links the account with it. */
async function raCredentialsSave(pair: Required<Credentials>['retroAchievements']): Promise<string | null> {
  const isCurrentAccount = accountGuard()
  try {
    await ipc.apiAuth.accountUpdate({ raUsername: pair.username, raPassword: pair.password })
  } catch (error) {
    return raLinkErrorMessage(error)
  }
  if (!isCurrentAccount()) return null
  const error = await credentialSave('retroAchievements', pair)
  if (error === null) raAccountChanged()
  return error
}

/** Answers whether the entry is gone. */
async function credentialEntryRemove(key: keyof Credentials): Promise<boolean> {
  try {
    await ipc.apiLocalStorage.credentialRemove(key)
    await credentialsRead()
    return true
  } catch (error) {
    toastError(ipcErrorMessage(error))
    return false
  }
}

async function raCredentialsRemove(): Promise<void> {
  if (!(await credentialEntryRemove('retroAchievements'))) return
  raAccountChanged()
  try {
    await ipc.apiAuth.accountUpdate({ raUsername: null })
  } catch (error) {
    console.error('[Credentials] The RetroAchievements account is still linked:', error)
    toastError(STILL_LINKED)
  }
}

export const useCredentials = () => useLoaded(credentialsLoader)

export const credentialActions = {
  igdbSave: (pair: Required<Credentials>['igdb']) => credentialSave('igdb', pair),
  igdbRemove: async () => void (await credentialEntryRemove('igdb')),
  raCredentialsSave,
  raCredentialsRemove,
}

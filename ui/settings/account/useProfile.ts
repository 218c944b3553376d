import { useCallback, useEffect } from 'react'
import { useForm } from 'react-hook-form'
import toast from 'react-hot-toast'
import type { Profile, Url } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { accountGuard } from '../../state/account/accountStores'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { uiLogAdd } from '../../state/log/uiLog'

export interface AccountValues {
  username: string
  email: string
  tagline: string
  nsfwEnabled: boolean
}

const valuesOf = ({ name, email, tagline, nsfwEnabled }: Partial<Profile>): AccountValues => ({
  username: name ?? '',
  email: email ?? '',
  tagline: tagline ?? '',
  nsfwEnabled: nsfwEnabled ?? true,
})

const profileLoader = keyedLoaderCreate('Failed to fetch profile', async () =>
  serviceContentOrThrow(await ipc.apiAuth.profileGet()),
)

/** Loads the player's profile into a form, and stores his changes. */
export function useProfile() {
  const { updateAuthUserDisplay } = useAuth()
  const { value: profile, isLoading, error, retry: profileLoad } = useLoaded(profileLoader)
  const form = useForm<AccountValues>({ defaultValues: valuesOf(profile ?? {}) })
  const { reset } = form
  // react-hook-form tracks `dirtyFields` only once they have been read.
  void form.formState.dirtyFields

  useEffect(() => {
    if (!profile) return
    // A reloaded profile does not replace fields that the player has changed.
    reset(valuesOf(profile), { keepDirtyValues: true })
    updateAuthUserDisplay({ userThumb: profile.thumb || null, userName: profile.name ?? null })
  }, [profile, reset, updateAuthUserDisplay])

  // A failed reload shows a toast while an older profile is on the page, and otherwise a failure in its place.
  const isOutdated = error !== undefined && profile !== undefined
  useEffect(() => {
    // A page that opens again asks anew, and the failure of last time says nothing any more.
    if (!isOutdated || profileLoader.stateGet().isLoading) return
    const toastId = toastError('Failed to fetch profile.')
    return () => toast.dismiss(toastId)
  }, [isOutdated])

  const profileSave = form.handleSubmit(async (values) => {
    const isCurrentAccount = accountGuard()
    const { username, tagline, nsfwEnabled } = values
    try {
      await ipc.apiAuth.accountUpdate({ name: username, tagline, nsfwEnabled })
    } catch (failure) {
      if (!isCurrentAccount()) return
      const text = ipcErrorMessage(failure, 'Failed to update account.')
      uiLogAdd('error', `Failed to update account: ${text}`)
      toastError(text)
      return
    }
    if (!isCurrentAccount()) return
    // Fields that the player changed while the update was under way still count as changed.
    reset(values, { keepValues: true })
    if (profile) profileLoader.valueSet(undefined, { ...profile, name: username, tagline, nsfwEnabled })
    toastSuccess('Account updated.')
  })

  const thumbSet = useCallback((thumb: Url | null) => {
    const { value } = profileLoader.stateGet()
    if (value) profileLoader.valueSet(undefined, { ...value, thumb })
  }, [])

  return { form, profile, isLoading, profileLoad, profileSave, thumbSet }
}

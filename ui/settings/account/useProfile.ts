import { useCallback, useEffect, useState } from 'react'
import { useForm } from 'react-hook-form'
import type { Profile, Url } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { accountGuard } from '../../state/account/accountStores'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { shellLogAdd } from '../../state/log/uiLog'

export interface AccountValues {
  username: string
  email: string
  tagline: string
  nsfwEnabled: boolean
}

export interface ProfileShown {
  name: string
  thumb: Url | null
  discordId: string | null
}

const valuesOf = ({ name, email, tagline, nsfwEnabled }: Profile): AccountValues => ({
  username: name ?? '',
  email: email ?? '',
  tagline: tagline ?? '',
  nsfwEnabled: nsfwEnabled ?? true,
})

/** The player's profile, and the form that changes it. */
export function useProfile() {
  const { updateAuthUserDisplay } = useAuth()
  const { apiIsOnline } = useAppApiStatus()
  const form = useForm<AccountValues>({ defaultValues: { username: '', email: '', tagline: '', nsfwEnabled: true } })
  const { reset } = form
  // Read here, or the form does not know what the player has changed.
  void form.formState.dirtyFields
  const [profile, setProfile] = useState<ProfileShown | null>(null)
  const [hasFailed, setHasFailed] = useState(false)

  const profileLoad = useCallback(async () => {
    const isCurrentAccount = accountGuard()
    try {
      const answer = serviceContentOrThrow(await ipc.apiAuth.profileGet())
      if (!isCurrentAccount()) return
      // What the player is typing is newer than what the service has.
      reset(valuesOf(answer), { keepDirtyValues: true })
      setProfile({ name: answer.name ?? '', thumb: answer.thumb || null, discordId: answer.discordId || null })
      setHasFailed(false)
      updateAuthUserDisplay({ userThumb: answer.thumb ?? null, userName: answer.name ?? null })
    } catch (error) {
      if (!isCurrentAccount()) return
      setHasFailed(true)
      shellLogAdd('error', `Failed to fetch profile: ${ipcErrorMessage(error)}`)
      toastError('Failed to fetch profile.')
    }
  }, [reset, updateAuthUserDisplay])

  useEffect(() => void profileLoad(), [profileLoad])

  // biome-ignore lint/correctness/useExhaustiveDependencies: once when the service is back, not after every failure.
  useEffect(() => {
    if (apiIsOnline && hasFailed) void profileLoad()
  }, [apiIsOnline])

  const profileSave = form.handleSubmit(async (values) => {
    const isCurrentAccount = accountGuard()
    const { username, tagline, nsfwEnabled } = values
    try {
      await ipc.apiAuth.accountUpdate({ name: username, tagline, nsfwEnabled })
    } catch (error) {
      if (!isCurrentAccount()) return
      const text = ipcErrorMessage(error, 'Failed to update account.')
      shellLogAdd('error', `Failed to update account: ${text}`)
      toastError(text)
      return
    }
    if (!isCurrentAccount()) return
    reset(values, { keepValues: true })
    setProfile((current) => current && { ...current, name: username })
    updateAuthUserDisplay({ userName: username })
    toastSuccess('Account updated.')
  })

  const thumbSet = useCallback(
    (thumb: Url | null) => {
      setProfile((current) => current && { ...current, thumb })
      updateAuthUserDisplay({ userThumb: thumb })
    },
    [updateAuthUserDisplay],
  )

  return { form, profile, hasFailed, profileLoad, profileSave, thumbSet }
}

import { useEffect, useState } from 'react'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { PlainButton } from '../../kit/ComponentKit'
import { SettingsBox } from '../SettingsBox'

interface DiscordLinkSectionProps {
  discordId: string | null
  onProfileRefresh: () => void
}

export function DiscordLinkSection({ discordId, onProfileRefresh }: DiscordLinkSectionProps) {
  const [isLoading, setIsLoading] = useState(false)
  const [isAwaitingReturn, setIsAwaitingReturn] = useState(false)

  // The player links Discord in the browser. The status is loaded again when he returns to the window.
  useEffect(() => {
    if (!isAwaitingReturn) return
    const onFocus = () => {
      setIsAwaitingReturn(false)
      onProfileRefresh()
    }
    window.addEventListener('focus', onFocus)
    return () => window.removeEventListener('focus', onFocus)
  }, [isAwaitingReturn, onProfileRefresh])

  const link = async () => {
    setIsLoading(true)
    try {
      const { url } = serviceAnswerOrThrow(await ipc.apiAuth.discordAccountLinkUrlGet())
      if (!url) throw new Error('The service gave no address')
      await ipc.externalLinkOpen(url)
      setIsAwaitingReturn(true)
      toastSuccess('Discord authorization opened in your browser.')
    } catch {
      toastError('Failed to start Discord account linking.')
    } finally {
      setIsLoading(false)
    }
  }

  return (
    <SettingsBox
      title="Discord account"
      text={
        discordId
          ? 'Your Discord account is linked for community sync.'
          : 'Link Discord so your community posts and Discord replies can be matched to your profile.'
      }
      status={
        discordId && (
          <span className="flex items-center gap-1.5 font-medium text-emerald-400 text-xs">
            <span className="size-1.5 rounded-full bg-current" /> Connected
          </span>
        )
      }
    >
      <div className="mt-auto pt-4">
        <PlainButton disabled={isLoading} onClick={link}>
          {discordId ? 'Reconnect Discord' : 'Link Discord'}
        </PlainButton>
      </div>
    </SettingsBox>
  )
}

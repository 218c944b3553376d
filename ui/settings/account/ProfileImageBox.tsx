import { ImageUp } from 'lucide-react'
import { type ChangeEvent, useRef, useState } from 'react'
import type { Url } from '../../../common/records'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { PlainButton } from '../../kit/ComponentKit'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { accountGuard } from '../../state/account/accountStores'
import { SettingsBox } from '../SettingsBox'

interface ProfileImageBoxProps {
  name: string
  thumb: Url | null
  onThumb: (thumb: Url | null) => void
}

export function ProfileImageBox({ name, thumb, onThumb }: ProfileImageBoxProps) {
  const pickerRef = useRef<HTMLInputElement>(null)
  // The chosen picture, shown while it is being uploaded.
  const [preview, setPreview] = useState<string | null>(null)
  const isUploading = preview !== null
  const image = preview ?? thumb

  const upload = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    const file = target.files?.[0]
    if (!file) return
    const isCurrentAccount = accountGuard()
    const url = URL.createObjectURL(file)
    setPreview(url)
    try {
      const buffer = new Uint8Array(await file.arrayBuffer())
      const answer = await ipc.apiAuth.profileImageUpload({ name: file.name, type: file.type, buffer })
      if (!isCurrentAccount()) return
      onThumb(answer?.thumb || null)
      toastSuccess('Profile image updated.')
    } catch {
      if (isCurrentAccount()) toastError('Failed to upload profile image.')
    } finally {
      URL.revokeObjectURL(url)
      setPreview(null)
      // A file input fires no event when the same file is chosen again, unless it is emptied.
      target.value = ''
    }
  }

  return (
    <SettingsBox title="Profile image" text="This image will be shown next to your posts and comments in community.">
      <div className="mt-auto flex items-center gap-4 pt-4">
        <div className="flex size-20 shrink-0 items-center justify-center overflow-hidden rounded-full border border-muted bg-elevated font-semibold text-3xl text-bright">
          <FallbackPicture url={image} className="size-full object-cover">
            {initialOf(name)}
          </FallbackPicture>
        </div>
        <div>
          <PlainButton disabled={isUploading} onClick={() => pickerRef.current?.click()}>
            <ImageUp size={15} aria-hidden />
            {isUploading ? 'Uploading...' : 'Upload image'}
          </PlainButton>
          <p className="mt-2 text-hint text-xs">PNG, JPG, or WebP. Max 5MB.</p>
          <input ref={pickerRef} type="file" accept="image/*" aria-label="Profile image" hidden onChange={upload} />
        </div>
      </div>
    </SettingsBox>
  )
}

const initialOf = (name: string) => Array.from(name.trim())[0]?.toUpperCase() ?? '?'

/*
 * Takes a batch of picture files from choice to upload. Chosen files are checked and become rows
 * in state, the form edits these rows by id, and an upload sends the pending ones through a few
 * workers that share one list and write progress back into the rows. A batch is submitted once:
 * after that, neither more files nor a second upload are accepted while the hook stays mounted.
 * The section is synced before the banner tells the result. Every row owns an object URL, which is
 * released when the row is removed, the list is cleared or the component unmounts.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { AssetType, RegionType } from '../../../../common/enumerations'
import type { Id } from '../../../../common/records'
import { answerWithin, PICTURE_LIMIT_MS } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'
import type { Banners } from './useBanners'

export interface UploadQueueItem {
  id: string
  /** Names the item's fields in the form. */
  formKey: string
  file: File
  /** An address of the file itself, for its picture. */
  previewUrl: string
  type: AssetType
  region: RegionType
  label: string
  /** Percent. */
  progress: number
  status: 'queued' | 'uploading' | 'success' | 'failed'
  error: string | null
  /** Refused when it was chosen, and never sent. */
  uploadBlocked: boolean
  /** Of the asset that came of it. */
  assetId?: Id
}

export const UPLOAD_EXTENSIONS = ['png', 'jpg', 'jpeg', 'webp']
export const UPLOAD_MAX_BYTES = 5 * 1024 * 1024
const AT_ONCE = 3

/**
 * A row that failed while being sent still counts as pending, as does one on its way; only success
 * or a refusal takes it out of the count.
 */
const isPending = ({ uploadBlocked, status }: UploadQueueItem) => !uploadBlocked && status !== 'success'

/** Why a file is never sent; null for one that may be. */
function refusalOf({ type, name, size }: File): string | null {
  const isImage = type.toLowerCase().startsWith('image/')
  // The extension matters only when the type is not an image type: "Photo.PNG" with an empty type
  // gives "png" and passes. Splitting yields at least one part, so a name without a dot is
  // compared whole.
  if (!isImage && !UPLOAD_EXTENSIONS.includes(name.split('.').at(-1)!.toLowerCase()))
    return 'Unsupported image type. Remove this file and choose JPG, PNG, or WebP.'
  // A file of exactly 5,242,880 bytes still passes.
  if (size > UPLOAD_MAX_BYTES) return 'Image exceeds 5MB. Remove this file and choose a smaller image.'
  return null
}

interface UploadQueueOptions {
  gameId: Id
  bannersSet: (changes: Partial<Banners>) => void
  onSynced: () => Promise<void>
}

/** The player's own pictures on their way into the catalogue. One batch each time that the section is open. */
export function useUploadQueue({ gameId, bannersSet, onSynced }: UploadQueueOptions) {
  const [isOpen, setIsOpen] = useState(false)
  const [items, setItems] = useState<UploadQueueItem[]>([])
  const [isUploading, setIsUploading] = useState(false)
  const [isSubmitted, setIsSubmitted] = useState(false)
  // State changes show only in the next render, so two quick calls from the same render would both
  // see the old value. The ref changes at once and stops the second.
  const isSubmittedNow = useRef(false)

  // Reads the rows of the latest render when the cleanup runs. A plain closure in an effect
  // without dependencies would hold the empty list of the first render and release nothing.
  const allPreviewsRelease = useEffectEvent(() => previewsRelease(items))
  useEffect(() => () => allPreviewsRelease(), [])

  const itemChange = (id: string, changes: Partial<UploadQueueItem>) =>
    setItems((held) => held.map((item) => (item.id === id ? { ...item, ...changes } : item)))

  const filesAdd = (files: File[]) => {
    if (isSubmitted || files.length === 0) return
    // One stamp serves the whole call, and the index tells its files apart, so the same file
    // chosen twice in one go still gets two ids.
    const stamp = Date.now()
    const added = files.map((file, index): UploadQueueItem => {
      const error = refusalOf(file)
      return {
        id: [file.name, file.size, file.lastModified, stamp, index].join('-'),
        formKey: `assetUpload${stamp}${index}`,
        file,
        previewUrl: URL.createObjectURL(file),
        type: AssetType.SCREENSHOT_GAMEPLAY,
        region: RegionType.US,
        label: '',
        progress: error ? 100 : 0,
        status: error ? 'failed' : 'queued',
        error,
        uploadBlocked: error !== null,
      }
    })
    setItems((held) => [...held, ...added])
    bannersSet({ error: null })
  }

  const itemUpload = async ({ id, file, type, region, label }: UploadQueueItem): Promise<boolean> => {
    // The percentages are fixed steps, not bytes sent: 10 at the start, 45 once the file is read,
    // 100 at either end.
    itemChange(id, { status: 'uploading', progress: 10, error: null })
    try {
      const fileData = await file.arrayBuffer()
      itemChange(id, { progress: 45 })
      const asset = await answerWithin(
        ipc.apiVantor.gameAssetUserImageUpload(gameId, {
          fileData,
          fileName: file.name,
          mimeTypeHint: file.type,
          type,
          region,
          label: label.trim() || undefined,
        }),
        PICTURE_LIMIT_MS,
      )
      itemChange(id, { status: 'success', progress: 100, assetId: asset.id })
      return true
    } catch (error) {
      itemChange(id, { status: 'failed', progress: 100, error: ipcErrorMessage(error, 'Upload failed') })
      return false
    }
  }

  const upload = async () => {
    const waiting = items.filter(isPending)
    if (waiting.length === 0 || isSubmittedNow.current) return
    isSubmittedNow.current = true
    setIsSubmitted(true)
    setIsUploading(true)
    bannersSet({ success: null, error: null })
    let successes = 0
    let failures = 0
    const work = async () => {
      // Taking the next row involves no wait, so no two workers get the same one. With five rows,
      // three start at once and the other two go to whichever workers are free first.
      for (let item = waiting.shift(); item; item = waiting.shift()) {
        if (await itemUpload(item)) successes++
        else failures++
      }
    }
    // A failed upload comes back as false instead of throwing, so one failure does not end the
    // wait for the others.
    await Promise.all(Array.from({ length: AT_ONCE }, work))
    if (successes > 0) await onSynced()
    if (failures === 0)
      bannersSet({
        success:
          successes === 1 ? 'Asset uploaded for admin review.' : `${successes} assets uploaded for admin review.`,
      })
    else bannersSet({ error: successes ? `Uploaded ${successes}, failed ${failures}.` : 'Asset upload failed.' })
    setIsUploading(false)
  }

  return {
    isOpen,
    setIsOpen,
    items,
    isUploading,
    isSubmitted,
    pendingCount: items.filter(isPending).length,
    filesAdd,
    itemChange,
    itemRemove: (item: UploadQueueItem) => {
      previewsRelease([item])
      setItems((held) => held.filter(({ id }) => id !== item.id))
    },
    clear: () => {
      previewsRelease(items)
      setItems([])
    },
    upload,
  }
}

export type UploadQueue = ReturnType<typeof useUploadQueue>

function previewsRelease(items: readonly UploadQueueItem[]): void {
  for (const { previewUrl } of items) URL.revokeObjectURL(previewUrl)
}

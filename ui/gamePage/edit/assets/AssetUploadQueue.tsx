/*
 * Shows the dialog in which pictures are queued, described and sent as one batch. The queue itself
 * lives in `uploads`: chosen files enter through `filesAdd`, each `UploadCard` writes its edits
 * back with `itemChange` or leaves through `itemRemove`, and the footer starts `upload`. Two flags
 * govern what can be done: `isUploading` keeps the sheet from being closed, and `isSubmitted` ends
 * choosing, editing and removing.
 */
import { ImageOff, ImagePlus, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { AssetType, RegionType } from '../../../../common/enumerations'
import { ActionButton, FormSelect, InputTextConfig, PlainButton, type SelectOption } from '../../../kit/ComponentKit'
import { Modal } from '../../../kit/Modal'
import { ModalPanel } from '../../../kit/ModalPanel'
import { ProgressBar } from '../../../kit/ProgressBar'
import { Spinner } from '../../../kit/Spinner'
import { MENU_Z_INDEX } from '../ControlsTab'
import { UPLOAD_EXTENSIONS, type UploadQueue, type UploadQueueItem } from './useUploadQueue'

/**
 * Types that the menu does not offer, as this sheet takes still images only.
 */
const NO_IMAGES: AssetType[] = [AssetType.VIDEO_TRAILER, AssetType.MANUAL]
// These two come only from file names, which the matching jobs read.
const NO_REGIONS: RegionType[] = [RegionType.JU, RegionType.PC10]

/**
 * Only the label loses its underscores: `SCREENSHOT_GAMEPLAY` reads `SCREENSHOT GAMEPLAY`, while
 * the value stays the enum's own string, which is what goes back into the queue.
 */
const TYPE_OPTIONS: SelectOption[] = Object.values(AssetType)
  .filter((type) => !NO_IMAGES.includes(type))
  .map((type) => ({ value: type, label: type.replaceAll('_', ' ') }))
/**
 * Filtered from the enum, so a region added there appears in the menu unless `NO_REGIONS` lists
 * it.
 */
const REGION_OPTIONS: SelectOption[] = Object.values(RegionType)
  .filter((region) => !NO_REGIONS.includes(region))
  .map((region) => ({ value: region, label: region }))

/**
 * MIME types and file endings in one list. `accept` merely guides the file dialog and does not
 * bind the player, so the queue has to check each file itself.
 */
const ACCEPTED = ['image/png', 'image/jpeg', 'image/webp', ...UPLOAD_EXTENSIONS.map((ending) => `.${ending}`)].join(',')

interface AssetUploadQueueProps {
  gameTitle: string
  uploads: UploadQueue
}

/** The sheet on which the player gathers pictures and sends them together. */
export function AssetUploadQueue({ gameTitle, uploads }: AssetUploadQueueProps) {
  // `items` holds refused files too, `pendingCount` does not: nine chosen files with two refused
  // read `9 images selected` and `Upload 7 Assets`.
  const { isOpen, items, isUploading, isSubmitted, pendingCount } = uploads
  const inputRef = useRef<HTMLInputElement>(null)
  // Backs the named `FormSelect` fields of the cards. It is not submitted here; the values that
  // count are those in the queue.
  const form = useForm()
  // Serves the Close button, the panel and the modal alike, so none of them can hide the sheet
  // during an upload.
  const close = () => {
    if (!isUploading) uploads.setIsOpen(false)
  }
  return (
    <Modal isOpen={isOpen} closeModal={close} fillWindow lockScroll>
      <ModalPanel
        label="Asset Upload"
        title="Upload Image Assets"
        meta={gameTitle}
        onClose={close}
        footer={
          <footer className="edit-footer">
            <p className="mr-auto">Submitted assets are disabled until admin review.</p>
            <PlainButton disabled={isUploading} onClick={close}>
              Close
            </PlainButton>
            <ActionButton disabled={pendingCount === 0 || isSubmitted} loading={isUploading} onClick={uploads.upload}>
              {isUploading && <Spinner size={16} />}
              {pendingCount > 1 ? `Upload ${pendingCount} Assets` : 'Upload Asset'}
            </ActionButton>
          </footer>
        }
      >
        <div className="edit-tab">
          <p>
            Images must be JPG, PNG, or WebP and 5MB or smaller. Choose multiple images, then set the type, region, and
            optional label for each queued asset.
          </p>
          <div className="flex items-center gap-3">
            <PlainButton disabled={isSubmitted} onClick={() => inputRef.current?.click()}>
              <ImagePlus size={16} aria-hidden />
              Choose Images
            </PlainButton>
            <PlainButton disabled={items.length === 0 || isSubmitted} onClick={uploads.clear}>
              Clear
            </PlainButton>
            <span className="text-steel">{selectedText(items.length)}</span>
            <input
              ref={inputRef}
              type="file"
              multiple
              hidden
              accept={ACCEPTED}
              aria-label="Images"
              onChange={({ target }) => {
                // Copied into an array before the reset below, because clearing the value also
                // empties the input's list of files.
                const files = [...(target.files ?? [])]
                // The same files can be chosen again.
                target.value = ''
                uploads.filesAdd(files)
              }}
            />
          </div>
          {items.length === 0 ? (
            <p className="upload-empty">Choose one or more image files to build the upload queue.</p>
          ) : (
            <FormProvider {...form}>
              {items.map((item) => (
                <UploadCard key={item.id} item={item} uploads={uploads} />
              ))}
            </FormProvider>
          )}
        </div>
      </ModalPanel>
    </Modal>
  )
}

/**
 * Gives `1 image selected` for 1 and `3 images selected` for 3.
 */
const selectedText = (count: number) =>
  count === 0 ? 'No images selected' : `${count} image${count > 1 ? 's' : ''} selected`

/**
 * Being a `Record` over the status type, this fails to compile when a new status has no look.
 * `text` colours the status line, `fill` the bar.
 */
const STATUS_LOOKS: Record<UploadQueueItem['status'], { text: string; fill: string }> = {
  queued: { text: 'text-steel', fill: 'bg-accent' },
  uploading: { text: 'text-accent', fill: 'bg-accent' },
  success: { text: 'text-emerald-400', fill: 'bg-emerald-500' },
  failed: { text: 'text-red-400', fill: 'bg-red-500' },
}

/**
 * Builds all four texts and picks the one for the status. A refused file shows its reason through
 * `error`; a failure without a reason reads `Failed`.
 */
const statusText = ({ status, progress, error }: UploadQueueItem) =>
  ({
    queued: '',
    uploading: `Uploading ${progress}%`,
    success: 'Uploaded for review',
    failed: error || 'Failed',
  })[status]

/**
 * One file of the queue. Type, region and label are read from `item` and changed through
 * `itemChange`, so the card has no copy of them that could differ from what is sent.
 */
function UploadCard({ item, uploads }: { item: UploadQueueItem; uploads: UploadQueue }) {
  const { isUploading, isSubmitted, itemChange, itemRemove } = uploads
  // `formKey` goes into the names of the form fields and keeps the selects of different cards
  // apart in the one form they share.
  const { id, formKey, file, status, type, region, label, progress } = item
  // Turns false when the browser cannot draw the preview, as with a text file, and an icon takes
  // its place while the card is mounted.
  const [isPicture, setIsPicture] = useState(true)
  // A blocked item cannot be edited but can still be removed, because the Remove button looks only
  // at `isUploading` and `isSubmitted`.
  const isFixed = isUploading || isSubmitted || item.uploadBlocked
  // `as const` keeps `'filter'` a literal type; in a plain object it would widen to `string`
  // before being spread into the selects.
  const field = { disabled: isFixed, variant: 'filter', portalZIndex: MENU_Z_INDEX } as const
  // The selects take a whole option as their default, not its bare value. The result is undefined
  // when the menu lacks the value, as for a type in `NO_IMAGES`.
  const optionOf = (options: SelectOption[], value: string) => options.find((option) => option.value === value)
  const look = STATUS_LOOKS[status]
  return (
    <article className="kit-card upload-card" data-status={status} aria-label={file.name}>
      <div className="upload-picture">
        {isPicture ? (
          <img src={item.previewUrl} alt="" draggable={false} onError={() => setIsPicture(false)} />
        ) : (
          <ImageOff size={32} strokeWidth={1.5} aria-hidden />
        )}
      </div>
      <div className="flex min-w-0 flex-1 flex-col gap-3">
        <header className="flex items-center gap-3">
          <h3 className="min-w-0 flex-1 truncate text-bright" title={file.name}>
            {file.name}
          </h3>
          {!isUploading && !isSubmitted && (
            <PlainButton size="small" aria-label="Remove image" onClick={() => itemRemove(item)}>
              <Trash2 size={14} aria-hidden />
              Remove
            </PlainButton>
          )}
        </header>
        <div className="edit-file-fields">
          <FormSelect
            {...field}
            name={`assetUpload.${formKey}.type`}
            label="Type"
            options={TYPE_OPTIONS}
            defaultValue={optionOf(TYPE_OPTIONS, type)}
            onChange={({ value }) => itemChange(id, { type: value as AssetType })}
          />
          <FormSelect
            {...field}
            name={`assetUpload.${formKey}.region`}
            label="Region"
            options={REGION_OPTIONS}
            defaultValue={optionOf(REGION_OPTIONS, region)}
            onChange={({ value }) => itemChange(id, { region: value as RegionType })}
          />
          <InputTextConfig
            label="Label"
            placeholder="Optional"
            maxLength={100}
            disabled={isFixed}
            value={label}
            onChange={({ target }) => itemChange(id, { label: target.value })}
          />
        </div>
        <ProgressBar
          label={`Upload of ${file.name}`}
          value={progress}
          size="xs"
          fillClassName={look.fill}
          labelRowClassName="mb-1"
          labelRow={{
            left: <span role="status">{statusText(item)}</span>,
            leftClassName: look.text,
            right: status === 'success' && '100%',
          }}
        />
      </div>
    </article>
  )
}

/*
 * Provides the cards from which the player picks artwork: one for an offered picture, one for
 * uploading a file, and the grid and skeleton around them. The variant runs through them all and
 * looks up the aspect ratio and card widths in artworkSlots, so pictures and placeholders take the
 * same shape. The cards hold no choice or progress themselves; the parent passes these in and is
 * told of clicks, files and failed images.
 */
import { ImageUp } from 'lucide-react'
import { type ImgHTMLAttributes, type ReactNode, useRef } from 'react'
import { Spinner } from '../../kit/Spinner'
import { type ArtworkVariant, artworkSlots } from './artworkVariants'
import './artwork.css'

interface ArtworkPickerCardProps {
  variant: ArtworkVariant
  /**
   * Null or an empty string shows a dash in place of the picture; the card can still be clicked.
   */
  imageUrl: string | null
  alt?: string
  onClick: () => void
  disabled?: boolean
  isSelected?: boolean
  /**
   * Stands both on the badge and in the footer of a selected card. While the card is busy the
   * footer says so instead.
   */
  selectedLabel?: string
  /**
   * Also disables the button, so a second click cannot start another import.
   */
  isBusy?: boolean
  width?: number | null
  height?: number | null
  /**
   * Called when the browser cannot load the picture, so that the parent can react, for example by
   * passing another imageUrl. The image is keyed by its URL and starts afresh then.
   */
  onImageError?: () => void
  referrerPolicy?: ImgHTMLAttributes<HTMLImageElement>['referrerPolicy']
}

/** A picture that the player can take. */
export function ArtworkPickerCard({
  variant,
  imageUrl,
  alt = '',
  onClick,
  disabled = false,
  isSelected = false,
  selectedLabel = 'Current',
  isBusy = false,
  width,
  height,
  onImageError,
  referrerPolicy,
}: ArtworkPickerCardProps) {
  // Zero, negative and missing sides become null. 600 by null reads "600×—", and with both sides
  // null the label is left out.
  const sides = [width, height].map((side) => (side && side > 0 ? side : null))
  return (
    <button
      type="button"
      className="artwork-card"
      data-variant={variant}
      data-selected={isSelected || undefined}
      aria-busy={isBusy || undefined}
      aria-label={isBusy ? 'Importing artwork' : undefined}
      disabled={disabled || isBusy}
      data-busy={isBusy || undefined}
      onClick={onClick}
    >
      <ArtArea variant={variant}>
        {imageUrl ? (
          <img
            key={imageUrl}
            src={imageUrl}
            alt={alt}
            loading="lazy"
            draggable={false}
            referrerPolicy={referrerPolicy}
            onError={onImageError}
          />
        ) : (
          '—'
        )}
        {sides.some(Boolean) && <span className="artwork-size">{sides.map((side) => side ?? '—').join('×')}</span>}
        {isSelected && <span className="artwork-badge">{selectedLabel}</span>}
        {isBusy && <Overlay text="Importing…" />}
      </ArtArea>
      <span className="artwork-footer">{isBusy ? 'Importing…' : isSelected ? selectedLabel : 'Use this'}</span>
    </button>
  )
}

/**
 * Takes its height from the aspect ratio of the slot, so the card keeps its size before the
 * picture has loaded.
 */
const ArtArea = ({ variant, children }: { variant: ArtworkVariant; children: ReactNode }) => (
  <span className="artwork-art" style={{ aspectRatio: artworkSlots[variant].aspect }}>
    {children}
  </span>
)

const Overlay = ({ text }: { text: string }) => (
  <span className="artwork-overlay">
    <Spinner size={36} />
    {text}
  </span>
)

interface ArtworkUploadCardProps {
  variant: ArtworkVariant
  disabled: boolean
  isBusy: boolean
  onFile: (file: File) => void
}

/** Takes a picture from the player's disk. */
export function ArtworkUploadCard({ variant, disabled, isBusy, onFile }: ArtworkUploadCardProps) {
  // The file input is hidden, so the visible button opens the file dialog by clicking it through
  // this ref.
  const inputRef = useRef<HTMLInputElement>(null)
  return (
    <>
      <button
        type="button"
        className="artwork-card"
        aria-label={isBusy ? 'Uploading' : `Upload ${variant} image`}
        disabled={disabled || isBusy}
        data-busy={isBusy || undefined}
        onClick={() => inputRef.current?.click()}
      >
        <ArtArea variant={variant}>
          <ImageUp size={30} strokeWidth={1.5} aria-hidden />
          {isBusy && <Overlay text="Uploading…" />}
        </ArtArea>
        <span className="artwork-footer">{isBusy ? 'Uploading…' : `UPLOAD ${variant.toUpperCase()}`}</span>
      </button>
      <input
        ref={inputRef}
        type="file"
        accept="image/*"
        hidden
        onChange={({ target }) => {
          // Must be read before the value is cleared, as clearing also empties the list of files.
          // The File itself stays usable.
          const file = target.files?.[0]
          // The same file can be chosen again.
          target.value = ''
          // Without a chosen file nothing is reported.
          if (file) onFile(file)
        }}
      />
    </>
  )
}

interface ArtworkGridProps {
  variant: ArtworkVariant
  /**
   * Chooses the least card width and the number of skeleton cards.
   */
  preset: 'vantor' | 'steam'
  children: ReactNode
}

/**
 * Fits as many columns as the least width allows and stretches them over the row. A vantor logo,
 * for instance, gets minmax(10rem, 1fr).
 */
export const ArtworkGrid = ({ variant, preset, children }: ArtworkGridProps) => (
  <div
    className="artwork-grid"
    style={{ gridTemplateColumns: `repeat(auto-fill, minmax(${artworkSlots[variant].cardWidths[preset]}rem, 1fr))` }}
  >
    {children}
  </div>
)

const SKELETON_CARDS = { vantor: 7, steam: 6 }

/**
 * Uses the same grid and aspect ratio as the real cards, so that little moves when they take its
 * place. Screen readers skip it.
 */
export const ArtworkPickerSkeleton = ({ variant, preset }: Omit<ArtworkGridProps, 'children'>) => (
  <div aria-hidden>
    <ArtworkGrid variant={variant} preset={preset}>
      {Array.from({ length: SKELETON_CARDS[preset] }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same.
        <span key={index} className="artwork-card">
          <span className="artwork-art kit-skeleton" style={{ aspectRatio: artworkSlots[variant].aspect }} />
          <span className="kit-skeleton mx-auto my-2 h-3 w-14" />
        </span>
      ))}
    </ArtworkGrid>
  </div>
)

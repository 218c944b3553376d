/*
 * Fits a collection's name and picture to `CoverCard`, with a library symbol as the placeholder.
 */
import { Library } from 'lucide-react'
import { CoverCard, type CoverCardProps } from '../../kit/covers/CoverCard'

/**
 * These three go through unchanged; they are spread first, so the props set by the tile itself
 * would win over them.
 */
interface CollectionTileProps extends Pick<CoverCardProps, 'width' | 'badge' | 'overlay'> {
  /**
   * An empty `label` falls back to this name too, both as the title and over the picture.
   */
  collection: { name: string }
  /** In place of the collection's name. */
  label?: string
  imageUrl?: string | null
  aspectRatio?: string
  onImageError?: () => void
  onClick: () => void
}

/** A collection or franchise: its picture with the name over it. */
export const CollectionTile = ({
  collection,
  label,
  imageUrl,
  aspectRatio = 'aspect-3/4',
  onImageError,
  onClick,
  ...card
}: CollectionTileProps) => (
  <CoverCard
    {...card}
    picture={imageUrl}
    title={label || collection.name}
    over={<span className="line-clamp-2">{label || collection.name}</span>}
    aspectRatio={aspectRatio}
    placeholder={
      <span className="cover-symbol">
        <Library size={40} strokeWidth={1.5} aria-hidden />
      </span>
    }
    onOpen={onClick}
    onPictureFail={onImageError}
  />
)

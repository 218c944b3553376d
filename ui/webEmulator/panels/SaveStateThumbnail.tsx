/*
 * Draws the picture of a save state in a box of fixed shape, 4:3 by default. The `key` gives
 * another state a fresh CoverPicture, so no component state carries over from the previous
 * picture.
 */
import './SaveStateThumbnail.css'
import { CoverPicture } from '../../kit/covers/CoverPicture'

interface SaveStateThumbnailProps {
  userFileState: { id: string; urlThumb: string | null; createdAt: string }
  /** Width divided by height. */
  aspectRatio?: number
  className?: string
}

/** The screenshot of a save state. */
export const SaveStateThumbnail = ({
  userFileState: { id, urlThumb, createdAt },
  aspectRatio = 4 / 3,
  className = '',
}: SaveStateThumbnailProps) => (
  <div className={`cover-card state-picture ${className}`} style={{ aspectRatio }}>
    <CoverPicture key={id} source={urlThumb} alt={createdAt} />
  </div>
)

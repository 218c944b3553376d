import { pixelPath } from './pixelPath'
import { PIXEL_PICTURES, type PixelPictureName } from './pixelPictures'

interface PixelPictureProps {
  name: PixelPictureName
  /** The size of one of its pixels. */
  pixelSize?: number
  className?: string
  style?: React.CSSProperties
}

/** A thing of old games, in the colours of the theme. */
export function PixelPicture({ name, pixelSize = 7, className = '', style }: PixelPictureProps) {
  const rows: readonly string[] = PIXEL_PICTURES[name]
  const width = Math.max(...rows.map((row) => row.length))
  return (
    <svg
      viewBox={`0 0 ${width} ${rows.length}`}
      width={width * pixelSize}
      height={rows.length * pixelSize}
      className={`pixel-picture ${className}`}
      style={style}
      shapeRendering="crispEdges"
      aria-hidden="true"
    >
      <path d={pixelPath(rows)} />
    </svg>
  )
}

import { PIXEL_PICTURES, type PixelPicture } from './pixelPictures'

/** Where each picture stands, in percent of the window, with the size of its pixels and how clearly it shows. */
const places: { picture: PixelPicture; left: number; top: number; pixelSize: number; opacity: number }[] = [
  { picture: 'pad', left: 13, top: 22, pixelSize: 11, opacity: 0.16 },
  { picture: 'heart', left: 27, top: 9, pixelSize: 5, opacity: 0.12 },
  { picture: 'cartridge', left: 8, top: 58, pixelSize: 8, opacity: 0.12 },
  { picture: 'key', left: 24, top: 44, pixelSize: 5, opacity: 0.1 },
  { picture: 'joystick', left: 20, top: 82, pixelSize: 12, opacity: 0.18 },
  { picture: 'star', left: 34, top: 93, pixelSize: 5, opacity: 0.1 },
  { picture: 'potion', left: 72, top: 12, pixelSize: 6, opacity: 0.12 },
  { picture: 'joystick', left: 95, top: 40, pixelSize: 6, opacity: 0.1 },
  { picture: 'cartridge', left: 86, top: 22, pixelSize: 11, opacity: 0.16 },
  { picture: 'star', left: 77, top: 45, pixelSize: 6, opacity: 0.12 },
  { picture: 'heart', left: 90, top: 63, pixelSize: 9, opacity: 0.14 },
  { picture: 'pad', left: 78, top: 83, pixelSize: 9, opacity: 0.14 },
  { picture: 'key', left: 95, top: 91, pixelSize: 6, opacity: 0.12 },
]

/** Things of old games, far behind a screen that has no pictures of its own. */
export function PixelBackdrop() {
  return (
    <div aria-hidden="true" className="pixel-backdrop">
      {places.map(({ picture, left, top, pixelSize, opacity }) => {
        const rows = PIXEL_PICTURES[picture]
        const width = Math.max(...rows.map((row) => row.length))
        return (
          <svg
            key={`${left} ${top}`}
            viewBox={`0 0 ${width} ${rows.length}`}
            width={width * pixelSize}
            height={rows.length * pixelSize}
            style={{ left: `${left}%`, top: `${top}%`, opacity }}
            shapeRendering="crispEdges"
            aria-hidden="true"
          >
            <path d={pixelPath(rows)} />
          </svg>
        )
      })}
    </div>
  )
}

const pixelPath = (rows: readonly string[]) =>
  rows
    .flatMap((row, y) => [...row.matchAll(/#+/g)].map((run) => `M${run.index} ${y}h${run[0].length}v1H${run.index}z`))
    .join('')

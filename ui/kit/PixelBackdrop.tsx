import { PixelPicture } from './PixelPicture'
import type { PixelPictureName } from './pixelPictures'

/** Where each picture stands, in percent of the window, with the size of its pixels and how clearly it shows. */
const places: { name: PixelPictureName; left: number; top: number; pixelSize: number; opacity: number }[] = [
  { name: 'pad', left: 13, top: 22, pixelSize: 11, opacity: 0.16 },
  { name: 'heart', left: 27, top: 9, pixelSize: 5, opacity: 0.12 },
  { name: 'cartridge', left: 8, top: 58, pixelSize: 8, opacity: 0.12 },
  { name: 'key', left: 24, top: 44, pixelSize: 5, opacity: 0.1 },
  { name: 'joystick', left: 20, top: 82, pixelSize: 12, opacity: 0.18 },
  { name: 'star', left: 34, top: 93, pixelSize: 5, opacity: 0.1 },
  { name: 'potion', left: 72, top: 12, pixelSize: 6, opacity: 0.12 },
  { name: 'joystick', left: 95, top: 40, pixelSize: 6, opacity: 0.1 },
  { name: 'cartridge', left: 86, top: 22, pixelSize: 11, opacity: 0.16 },
  { name: 'star', left: 77, top: 45, pixelSize: 6, opacity: 0.12 },
  { name: 'heart', left: 90, top: 63, pixelSize: 9, opacity: 0.14 },
  { name: 'pad', left: 78, top: 83, pixelSize: 9, opacity: 0.14 },
  { name: 'key', left: 95, top: 91, pixelSize: 6, opacity: 0.12 },
]

/** Things of old games, far behind a screen that has no pictures of its own. */
export function PixelBackdrop() {
  return (
    <div aria-hidden="true" className="pixel-backdrop">
      {places.map(({ left, top, opacity, ...picture }) => (
        <PixelPicture key={`${left} ${top}`} {...picture} style={{ left: `${left}%`, top: `${top}%`, opacity }} />
      ))}
    </div>
  )
}

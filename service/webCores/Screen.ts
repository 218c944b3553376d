import type { Picture } from './Machine'
import { textDraw } from './pictureText'

const WHITE = 0xffffffff
const AMBER = 0xff0b9ef5
const GROUND = 0xff221b17
const LINE_HEIGHT = 14

/** The program's canvas. It keeps the size of the console's picture, and its style stretches it. */
export class Screen {
  private image: ImageData | null = null
  /** The image, or a panel over it. */
  private shown: ImageData | null = null

  constructor(private readonly canvas: HTMLCanvasElement) {}

  /** Does what Emscripten's function of this name does: it also clears the size at which the page shows the canvas. */
  setCanvasSize = (width: number, height: number) => {
    const { canvas, shown } = this
    Object.assign(canvas, { width, height })
    canvas.style.removeProperty('width')
    canvas.style.removeProperty('height')
    if (shown) this.draw(shown)
  }

  private draw(image: ImageData) {
    const { canvas } = this
    const { width, height } = image
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    canvas.getContext('2d')?.putImageData(image, 0, 0)
    this.shown = image
  }

  show({ width, height, pixels }: Picture) {
    if (this.image?.width !== width || this.image.height !== height) this.image = new ImageData(width, height)
    new Uint32Array(this.image.data.buffer).set(pixels)
    this.draw(this.image)
  }

  /** Draws a text panel over the darkened last frame. The first line is the heading. */
  panelShow(...lines: string[]) {
    const { width, height, data } = this.image ?? new ImageData(256, 240)
    const pixels = new Uint32Array(data.buffer.slice(0))
    for (let at = 0; at < pixels.length; at++) pixels[at] = ((pixels[at]! >>> 2) & 0x003f3f3f) | 0xff000000
    const top = (height - (lines.length + 1) * LINE_HEIGHT) >> 1
    const half = Math.max(...lines.map(({ length }) => length)) * 4 + 8
    for (let y = top; y < height - top; y++)
      pixels.fill(
        GROUND,
        y * width + Math.max(0, (width >> 1) - half),
        y * width + Math.min(width, (width >> 1) + half),
      )
    const picture = { width, height, pixels }
    for (const [at, line] of lines.entries())
      textDraw(picture, line, top + 10 + at * LINE_HEIGHT, at === 0 ? AMBER : WHITE)
    this.draw(new ImageData(new Uint8ClampedArray(pixels.buffer), width, height))
  }

  /** What the game showed last as a PNG file, once it is packed. */
  async picturePack(): Promise<Uint8Array<ArrayBuffer> | null> {
    const { image } = this
    if (!image) return null
    const copy = new OffscreenCanvas(image.width, image.height)
    copy.getContext('2d')!.putImageData(image, 0, 0)
    const file = await copy.convertToBlob({ type: 'image/png' })
    return new Uint8Array(await file.arrayBuffer())
  }
}

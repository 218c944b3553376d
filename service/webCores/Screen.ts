import type { Picture } from './Machine'

/** The program's canvas. It keeps the size of the console's picture, and its style stretches it. */
export class Screen {
  private image: ImageData | null = null

  constructor(private readonly canvas: HTMLCanvasElement) {}

  show({ width, height, pixels }: Picture) {
    const { canvas } = this
    const context = canvas.getContext('2d')
    if (!context) return
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    if (this.image?.width !== width || this.image.height !== height) this.image = context.createImageData(width, height)
    new Uint32Array(this.image.data.buffer).set(pixels)
    context.putImageData(this.image, 0, 0)
  }

  /** A line over the last picture. */
  write(text: string) {
    const { width, height } = this.canvas
    const context = this.canvas.getContext('2d')
    if (!context) return
    context.fillStyle = 'black'
    context.fillRect(0, height / 2 - 12, width, 24)
    context.fillStyle = 'white'
    context.font = '12px sans-serif'
    context.textAlign = 'center'
    context.fillText(text, width / 2, height / 2 + 4, width - 8)
  }

  /** What is shown now as a PNG file, once it is packed. */
  async picturePack(): Promise<Uint8Array<ArrayBuffer> | null> {
    const { image } = this
    if (!image) return null
    const copy = new OffscreenCanvas(image.width, image.height)
    copy.getContext('2d')!.putImageData(image, 0, 0)
    const file = await copy.convertToBlob({ type: 'image/png' })
    return new Uint8Array(await file.arrayBuffer())
  }
}

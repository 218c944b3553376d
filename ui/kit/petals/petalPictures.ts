const COLORS = ['#ffc9d9', '#ffb3c6', '#ff9ebb', '#fda4af', '#fce7f3', '#fff1f2', '#f9a8d4']
export const PETAL_COLOR_COUNT = COLORS.length

/** The petal's box, with room for its glow around it. */
const WIDTH = 24
const HEIGHT = 32
const GLOW = 8
const OUTLINE = 'M12 1C15 6.5 22.5 13 22.5 21.5C22.5 27.5 17.8 31 12 31C6.2 31 1.5 27.5 1.5 21.5C1.5 13 9 6.5 12 1Z'
const HIGHLIGHT = 'M12 4.5C13.6 11 15 17 12 27C9 17 10.4 11 12 4.5Z'

/** Larger than any petal is shown. */
const DRAWN_SCALE = 1.3

/** One picture for each colour. The glow is drawn once with it: as a filter it would be computed for every frame. */
export const petalPicturesCreate = (pixelRatio: number): ImageBitmap[] =>
  COLORS.map((color) => {
    const scale = DRAWN_SCALE * pixelRatio
    const canvas = new OffscreenCanvas((WIDTH + 2 * GLOW) * scale, (HEIGHT + 2 * GLOW) * scale)
    const context = canvas.getContext('2d')!
    context.scale(scale, scale)
    context.translate(GLOW, GLOW)
    context.shadowColor = 'rgb(255 143 184 / 0.85)'
    context.shadowBlur = 6 * scale
    context.fillStyle = color
    context.fill(new Path2D(OUTLINE))
    context.shadowColor = 'transparent'
    context.fillStyle = 'rgb(255 255 255 / 0.28)'
    context.fill(new Path2D(HIGHLIGHT))
    // Of a canvas the browser would take a copy each time it is drawn.
    return canvas.transferToImageBitmap()
  })

/** Draws a picture around the origin, so that the petal in it is `width` wide. */
export function petalDraw(context: CanvasRenderingContext2D, picture: ImageBitmap, width: number): void {
  const scale = width / WIDTH
  const [drawnWidth, drawnHeight] = [(WIDTH + 2 * GLOW) * scale, (HEIGHT + 2 * GLOW) * scale]
  context.drawImage(picture, -drawnWidth / 2, -drawnHeight / 2, drawnWidth, drawnHeight)
}

// Drawings of 24 pixels and more are told as shapes, from the back to the front, and shaded as if the light came from the
// upper left.
type Point = readonly [x: number, y: number]

export interface Shape {
  /**
   * One of these four. `circle` is centre and radius, with a second radius for an oval; `line` is from, to and width;
   * `arc` is centre, inner and outer radius, and two angles in degrees, clockwise from the right.
   */
  circle?: readonly [x: number, y: number, radius: number, radiusY?: number]
  line?: readonly [x1: number, y1: number, x2: number, y2: number, width: number]
  points?: readonly Point[]
  arc?: readonly [x: number, y: number, inner: number, outer: number, start: number, end: number]
  /** Three or four letters from the light to the shadow, or one for all of it. "." cuts the shape out. */
  paint?: string
  /** Stands on both sides. */
  mirrored?: true
}

export interface ShapeDrawing {
  side: number
  shapes: readonly Shape[]
}

const LIGHT_TO_SHADOW = 'HCBA'
/** How far down the shape's diagonal each letter reaches, by the number of letters. */
const DEPTHS: Partial<Record<number, readonly number[]>> = { 3: [0.28, 0.7], 4: [0.2, 0.55, 0.82] }

function isInside({ circle, line, arc, points = [] }: Shape, x: number, y: number): boolean {
  if (circle) {
    const [centreX, centreY, radiusX, radiusY = radiusX] = circle
    return ((x - centreX) / radiusX) ** 2 + ((y - centreY) / radiusY) ** 2 <= 1
  }
  if (line) {
    const [x1, y1, x2, y2, width] = line
    const [dx, dy] = [x2 - x1, y2 - y1]
    const along = Math.max(0, Math.min(1, ((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy || 1)))
    return Math.hypot(x - x1 - along * dx, y - y1 - along * dy) <= width / 2
  }
  if (arc) {
    const [centreX, centreY, inner, outer, start, end] = arc
    const distance = Math.hypot(x - centreX, y - centreY)
    const angle = ((Math.atan2(y - centreY, x - centreX) * 180) / Math.PI + 360) % 360
    const isBetween = start <= end ? angle >= start && angle <= end : angle >= start || angle <= end
    return isBetween && distance >= inner && distance <= outer
  }
  // A point is inside when a ray to its right crosses the outline an odd number of times.
  let isIn = false
  for (const [at, [x1, y1]] of points.entries()) {
    const [x2, y2] = points.at(at - 1)!
    if (y1 > y !== y2 > y && x < ((x2 - x1) * (y - y1)) / (y2 - y1) + x1) isIn = !isIn
  }
  return isIn
}

const mirror = ({ circle, line, points, paint }: Shape, side: number): Shape => ({
  paint,
  circle: circle && [side - circle[0], circle[1], circle[2], circle[3]],
  line: line && [side - line[0], line[1], side - line[2], line[3], line[4]],
  points: points?.map(([x, y]) => [side - x, y] as const),
})

/** The drawing as rows of letters. */
export function shapesDraw({ side, shapes }: ShapeDrawing): string[] {
  const rows = Array.from({ length: side }, () => Array<string>(side).fill('.'))
  for (const shape of shapes.flatMap((each) => (each.mirrored ? [each, mirror(each, side)] : [each]))) {
    const pixels = rows.flatMap((row, y) => row.flatMap((_, x) => (isInside(shape, x + 0.5, y + 0.5) ? [[x, y]] : [])))
    const depths = pixels.map(([x = 0, y = 0]) => x + y)
    const [first, last] = [Math.min(...depths), Math.max(...depths)]
    const { paint = LIGHT_TO_SHADOW } = shape
    for (const [x = 0, y = 0] of pixels) {
      const depth = first === last ? 0.5 : (x + y - first) / (last - first)
      const shade = (DEPTHS[paint.length] ?? []).findIndex((limit) => depth < limit)
      rows[y]![x] = paint.at(shade)!
    }
  }
  return rows.map((row) => row.join(''))
}

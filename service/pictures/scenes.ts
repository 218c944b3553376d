/*
 * Turns a genre and a canvas into a run of SVG shapes without an svg element around them.
 * `sceneDraw` spends one draw on choosing a scene function, which then takes its places and sizes
 * from the same generator. An added, dropped or moved draw therefore changes everything after it
 * for the same seed. Each scene joins its layers from back to front, as later shapes cover earlier
 * ones, and y grows downwards, so a height is subtracted from a base line.
 */
import type { Palette } from './palettes'
import type { Random } from './random'

// Landscapes and patterns behind the titles: one kind for each kind of game. Only flat shapes and gradients, so that a
// page with a hundred of them scrolls smoothly.

export interface Canvas {
  width: number
  height: number
  colors: Palette
  /**
   * Carries state that the caller and all the helpers share; the order of calls is part of the
   * picture.
   */
  random: Random
  /** Unique in the picture; names its gradients. */
  id: string
}

/**
 * One decimal keeps the text of a picture short: 12.345 becomes 12.3.
 */
const round = (value: number) => Math.round(value * 10) / 10
/**
 * Drops the fraction of the count, so `random.between(3, 6)` gives 3, 4 or 5 items. They are made
 * in order of their index, which keeps the random draws in a fixed order.
 */
const list = <Value>(count: number, make: (index: number) => Value) =>
  Array.from({ length: Math.floor(count) }, (_, i) => make(i))

/**
 * Spreads the stops evenly; four of them stand at 0, 0.3, 0.7 and 1 after rounding. It needs at
 * least two, since the step divides by their number less one.
 */
const gradient = (id: string, stops: string[], isRadial = false) => {
  const kind = isRadial ? 'radialGradient' : 'linearGradient'
  const marks = stops.map(
    (color, index) => `<stop offset="${round(index / (stops.length - 1))}" stop-color="${color}"/>`,
  )
  // A linear gradient would run from left to right by default; these end points turn it downwards.
  // A radial one starts with its first colour in the centre.
  return `<${kind} id="${id}"${isRadial ? '' : ' x2="0" y2="1"'}>${marks.join('')}</${kind}>`
}

/**
 * Takes the id with the ending `s`, so a scene that adds its own gradient, mask or clip must
 * choose another letter.
 */
const sky = ({ width, height, id }: Canvas, ...colors: string[]) =>
  `<defs>${gradient(`${id}s`, colors)}</defs><rect width="${width}" height="${height}" fill="url(#${id}s)"/>`

const circle = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(radius)}" fill="${fill}" ${more}/>`

/**
 * `part` is the share of the height, from the top, in which stars may stand. Each star costs four
 * draws: x, y, radius and opacity.
 */
const stars = ({ width, height, colors, random }: Canvas, count: number, part = 0.7) =>
  list(count, () =>
    circle(
      random.next() * width,
      random.next() * height * part,
      random.between(0.7, 2.6),
      colors.paper,
      `opacity="${round(random.between(0.3, 0.95))}"`,
    ),
  ).join('')

/** A closed shape from a line of points down to the bottom edge. */
const ground = ({ width, height }: Canvas, points: [number, number][], fill: string) =>
  `<path fill="${fill}" d="M0 ${height}L${points.map(([x, y]) => `${round(x)} ${round(y)}`).join('L')}L${width} ${height}z"/>`

/**
 * Makes one point more than `steps`, from the left edge to the right. Odd points rise by 0.45 to 1
 * of `rough` and even ones by at most 0.35, so peaks and dips alternate whatever the draws are.
 * With 7 steps on a width of 700 a point stands every 100, the last one a peak.
 */
function ridge({ width, random }: Canvas, base: number, rough: number, steps: number): [number, number][] {
  const points = list(steps + 1, (i): [number, number] => [
    (i / steps) * width,
    base - rough * (i % 2 ? random.between(0.45, 1) : random.between(0, 0.35)),
  ])
  return points
}

/**
 * A sine wave of 1.1 to 2 periods, cut into 24 straight pieces. The sine is scaled to 0 to 1, so
 * the edge stays between `base - rise` and `base`.
 */
function hill({ width, height, random }: Canvas, base: number, rise: number, fill: string) {
  const phase = random.next() * 7
  const waves = random.between(1.1, 2)
  const points = list(25, (i): [number, number] => {
    const x = i / 24
    return [x * width, base - rise * (0.5 + 0.5 * Math.sin(phase + x * waves * Math.PI * 2))]
  })
  // The cast is enough because `ground` reads nothing but the width and height.
  return ground({ width, height } as Canvas, points, fill)
}

function hills(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const cloud = () => {
    // The array is evaluated from left to right, so each cloud draws its x, y and size in that
    // order. The x is the left end, and a cloud may run out of the picture on the right.
    const [x, y, size] = [random.next() * width, random.between(0.06, 0.5) * height, unit * random.between(0.05, 0.1)]
    const pill = (dx: number, dy: number, w: number) =>
      `<rect x="${round(x + dx * size)}" y="${round(y + dy * size)}" width="${round(w * size)}" height="${round(size * 0.62)}" rx="${round(size * 0.31)}"/>`
    return `<g fill="${colors.paper}" opacity=".78">${pill(0, 0, 3)}${pill(0.6, -0.42, 1.7)}</g>`
  }
  const block = unit * 0.068
  // The row of blocks is settled before any cloud or hill is drawn, although it is painted after
  // them; moving these lines would change the rest of the scene.
  const [startX, startY] = [random.between(0.08, 0.5) * width, height * random.between(0.56, 0.64)]
  const blocks = list(random.between(3, 6), (i) => {
    const x = round(startX + i * (block + 3))
    // There are at least three blocks, so the second one exists in every picture.
    const isPrize = i === 1
    return `<rect x="${x}" y="${round(startY)}" width="${round(block)}" height="${round(block)}" rx="${round(block * 0.14)}" fill="${isPrize ? colors.glow : colors.bright}" stroke="${colors.night}" stroke-width="3"/>${isPrize ? circle(x + block / 2, startY + block / 2, block * 0.2, colors.night) : ''}`
  })
  // The blocks must follow the first two hills: the farther one can rise to 0.64 of the height and
  // would hide blocks that stand there.
  return [
    sky(canvas, colors.middle, colors.bright, colors.glow),
    circle(width * random.between(0.2, 0.8), height * 0.52, unit * 0.24, colors.paper, 'opacity=".45"'),
    list(4, cloud).join(''),
    hill(canvas, height * 0.78, height * 0.14, colors.middle),
    hill(canvas, height * 0.87, height * 0.12, colors.deep),
    blocks.join(''),
    hill(canvas, height * 0.97, height * 0.08, colors.night),
  ].join('')
}

/**
 * A planet whose ring passes behind it and in front of it. One ellipse is drawn twice, each time
 * clipped to one half, with the planet between the two.
 */
function space(canvas: Canvas): string {
  const { width, height, colors, random, id } = canvas
  const unit = Math.min(width, height)
  const [x, y, radius] = [
    width * random.between(0.2, 0.85),
    height * random.between(0.6, 0.78),
    unit * random.between(0.3, 0.42),
  ]
  const tilt = round(random.between(-24, 24))
  // Six bands, each shifted at random within its share of the height. The last can start at (5 * 2
  // + 1) / 5.4, about 2.04 radii below the top, so together they spread over the whole disc of 2
  // radii. Their ends are square and need the clip to the planet.
  const bands = list(6, (i) => {
    const top = y - radius + (i * 2 + random.next()) * (radius / 5.4)
    return `<rect x="${round(x - radius)}" y="${round(top)}" width="${round(radius * 2)}" height="${round(radius * random.between(0.06, 0.2))}" fill="${i % 2 ? colors.glow : colors.deep}" opacity=".35"/>`
  })
  // `half` is the last letter of a clip id: `b` keeps what lies above the centre, `f` what lies
  // below. Both clips reach one width past either side, so that they cut the ring only along the
  // middle.
  const ring = (half: string) =>
    `<g clip-path="url(#${id}${half})"><ellipse cx="${round(x)}" cy="${round(y)}" rx="${round(radius * 1.65)}" ry="${round(radius * 0.36)}" fill="none" stroke="${colors.paper}" stroke-width="${round(radius * 0.09)}" opacity=".85"/></g>`
  const shot = () => {
    const [sx, sy] = [random.next() * width, random.between(0.3, 0.95) * height]
    return `<rect x="${round(sx)}" y="${round(sy)}" width="${round(unit * random.between(0.06, 0.2))}" height="4" rx="2" fill="${colors.glow}"/>`
  }
  // The tilt is on the group around planet and ring, so the clips turn with them. The large circle
  // inside is a shadow made of its stroke alone: `circle` requires a fill, which is why its
  // opacity is set to 0.
  return [
    sky(canvas, colors.night, colors.deep, colors.middle),
    stars(canvas, 70, 1),
    `<defs>${gradient(`${id}p`, [colors.glow, colors.bright, colors.middle])}<clipPath id="${id}c">${circle(x, y, radius, '#000')}</clipPath>
<clipPath id="${id}b"><rect x="${-width}" y="${round(y - height)}" width="${width * 3}" height="${height}"/></clipPath><clipPath id="${id}f"><rect x="${-width}" y="${round(y)}" width="${width * 3}" height="${height}"/></clipPath></defs>`,
    `<g transform="rotate(${tilt} ${round(x)} ${round(y)})">${ring('b')}${circle(x, y, radius, `url(#${id}p)`)}<g clip-path="url(#${id}c)">${bands.join('')}${circle(x - radius * 0.5, y + radius * 0.25, radius * 1.25, colors.night, `fill-opacity="0" stroke="${colors.night}" stroke-opacity=".35" stroke-width="${round(radius * 0.5)}"`)}</g>${ring('f')}</g>`,
    circle(width * random.between(0.1, 0.9), height * 0.42, unit * 0.045, colors.paper, 'opacity=".9"'),
    list(4, shot).join(''),
  ].join('')
}

/**
 * All measures are in units of 5% of the shorter side. The walls go 4 units below `baseY`, for the
 * nearest ridge in `peaks` to cover. On 768 by 1024 the feet stand at about 1003, and that ridge
 * is nowhere lower than about 993.
 */
function castle({ width, height, colors, random }: Canvas, baseY: number): string {
  const x = width * random.between(0.3, 0.62)
  const unit = Math.min(width, height) * 0.05
  // `dx`, `rise` and `wide` count in units. The roof is a triangle 1.25 times as high as the tower
  // is wide, on top of `rise`.
  const tower = (dx: number, rise: number, wide: number) => {
    const [left, top] = [x + dx * unit, baseY - rise * unit]
    return `M${round(left)} ${round(baseY + unit * 4)}V${round(top)}L${round(left + (wide * unit) / 2)} ${round(top - wide * unit * 1.25)}L${round(left + wide * unit)} ${round(top)}V${round(baseY + unit * 4)}z`
  }
  // Offset and height of one window for each tower. They are tied to the three calls of `tower`
  // below: 2.25 lies inside the tower from 1.6 to 3.2, so a tower that moves must take its window
  // along.
  const windows = [
    [0.55, 2.2],
    [2.25, 3.4],
    [3.75, 1.8],
  ].map(
    ([dx, rise]) =>
      `<rect x="${round(x + dx! * unit)}" y="${round(baseY - rise! * unit)}" width="${round(unit * 0.26)}" height="${round(unit * 0.5)}" rx="${round(unit * 0.13)}"/>`,
  )
  // Towers and wall are one path and all run clockwise; a part running the other way would leave a
  // hole where two overlap.
  return `<path fill="${colors.night}" d="${tower(0, 3, 1.3)}${tower(1.6, 4.6, 1.6)}${tower(3.4, 2.6, 1.1)}M${round(x)} ${round(baseY - unit)}h${round(unit * 4.4)}v${round(unit * 5)}h${round(-unit * 4.4)}z"/><g fill="${colors.glow}">${windows.join('')}</g>`
}

function peaks(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  // Settled beforehand because the glow and the disc of the moon share one centre.
  const moonX = width * random.between(0.25, 0.75)
  const moonY = height * random.between(0.5, 0.58)
  // The castle stands between the second and the third ridge: painted earlier it would sink into
  // the second, painted later its feet would show.
  return [
    sky(canvas, colors.night, colors.deep, colors.middle, colors.bright),
    stars(canvas, 46, 0.5),
    circle(moonX, moonY, unit * 0.25, colors.glow, 'opacity=".22"'),
    circle(moonX, moonY, unit * 0.185, colors.glow),
    ground(canvas, ridge(canvas, height * 0.76, height * 0.17, 7), colors.middle),
    ground(canvas, ridge(canvas, height * 0.85, height * 0.15, 6), colors.deep),
    castle(canvas, height * 0.83),
    ground(canvas, ridge(canvas, height * 0.97, height * 0.1, 9), colors.night),
  ].join('')
}

/**
 * A sun over a plain in perspective. Everything on the ground runs towards the point at `x` on the
 * horizon, which may lie up to a tenth of the width off the middle.
 */
function road(canvas: Canvas): string {
  const { width, height, colors, random, id } = canvas
  const horizon = height * 0.64
  const x = width * random.between(0.4, 0.6)
  const radius = Math.min(width, height) * 0.28
  // Black parts of a mask hide, so these strips cut gaps into the sun. They get thinner upwards,
  // from 0.085 of the radius at the horizon to 0.025 at the sixth.
  const slits = list(
    6,
    (i) =>
      `<rect x="0" y="${round(horizon - radius * 0.12 - i * radius * 0.17)}" width="${width}" height="${round(radius * (0.085 - i * 0.012))}" fill="#000"/>`,
  )
  // A line from the bottom edge to the horizon. Both arguments are shares of the width, counted
  // from the middle below and from the vanishing point above; `lane(0, 0)` is the centre line of
  // the road.
  const lane = (bottom: number, top: number) =>
    `M${round(width / 2 + bottom * width)} ${height}L${round(x + top * width)} ${round(horizon)}`
  const rows = list(9, (i) => `M0 ${round(horizon + (height - horizon) * (i / 9) ** 2.1)}H${width}`)
  // The sun hangs partly below the horizon and the ridge is filled to the bottom, so the dark
  // rectangle must follow both. The grid's outer lines start 2.52 widths from the middle, far
  // outside the picture, to fill the corners near the horizon.
  return [
    sky(canvas, colors.night, colors.deep, colors.middle, colors.bright),
    stars(canvas, 30, 0.4),
    `<defs>${gradient(`${id}u`, [colors.paper, colors.glow, colors.bright])}<mask id="${id}m"><rect width="${width}" height="${height}" fill="#fff"/>${slits.join('')}</mask></defs>`,
    `<g mask="url(#${id}m)">${circle(x, horizon - radius * 0.35, radius, `url(#${id}u)`)}</g>`,
    ground(canvas, ridge({ ...canvas, height: horizon } as Canvas, horizon, height * 0.06, 12), colors.deep),
    `<rect y="${round(horizon)}" width="${width}" height="${round(height - horizon)}" fill="${colors.night}"/>`,
    `<path stroke="${colors.middle}" stroke-width="2.5" opacity=".8" d="${rows.join('')}${list(13, (i) => lane((i - 6) * 0.42, (i - 6) * 0.045)).join('')}"/>`,
    `<path fill="${colors.deep}" d="M${round(width * 0.12)} ${height}L${round(x - width * 0.018)} ${round(horizon)}H${round(x + width * 0.018)}L${round(width * 0.88)} ${height}z"/>`,
    `<path stroke="${colors.glow}" stroke-width="9" stroke-dasharray="46 34" d="${lane(0, 0)}"/>`,
  ].join('')
}

function tiles(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  // Five tiles fit along the shorter side. On 768 by 1024 a tile measures 153.6, which gives 5
  // columns and 7 rows, the last row cut off by the edge.
  const size = Math.min(width, height) / 5
  const paints = [colors.deep, colors.middle, colors.bright, colors.glow, colors.paper]
  // Each shape fits a square from 0 to `size`, so that it can be turned about the middle. The full
  // disc is an arc ending 0.1 beside its start, because SVG leaves out an arc whose two ends are
  // the same.
  const shapes = [
    () => `M0 0H${size}A${size} ${size} 0 0 1 0 ${size}z`,
    () => `M0 0L${size} ${size}H0z`,
    () => `M0 ${size / 2}A${size / 2} ${size / 2} 0 0 1 ${size} ${size / 2}z`,
    () => `M${size / 2} ${size * 0.12}A${size * 0.38} ${size * 0.38} 0 1 1 ${size / 2 - 0.1} ${size * 0.12}z`,
    () => `M0 0H${size / 2}V${size}H0z`,
  ]
  const cells = list(Math.ceil(width / size) * Math.ceil(height / size), (i) => {
    const column = i % Math.ceil(width / size)
    const row = Math.floor(i / Math.ceil(width / size))
    const back = random.pick(paints.slice(0, 3))
    // The background is taken out first, or the shape could vanish into its tile.
    const front = random.pick(paints.filter((paint) => paint !== back))
    const turn = Math.floor(random.next() * 4) * 90
    const place = `translate(${round(column * size)} ${round(row * size)})`
    // Tiles are 0.6 larger than their spacing, so neighbours overlap slightly and rounded
    // positions leave no gaps.
    return `<g transform="${place}"><rect width="${round(size + 0.6)}" height="${round(size + 0.6)}" fill="${back}"/><path transform="rotate(${turn} ${round(size / 2)} ${round(size / 2)})" fill="${front}" d="${random.pick(shapes)()}"/></g>`
  })
  return `<rect width="${width}" height="${height}" fill="${colors.night}"/>${cells.join('')}`
}

function burst(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const [x, y] = [width * random.between(0.35, 0.65), height * 0.68]
  // Longer than the diagonal, so the rays leave the picture in every direction from any centre
  // inside it.
  const reach = width + height
  const count = 18
  const turn = random.next()
  const rays = list(count, (i) => {
    // A ray fills the first half of its step: with 18 rays that is 10 degrees of colour and 10 of
    // gap. `turn` shifts the whole fan by less than one step.
    const [from, to] = [((i + turn) / count) * Math.PI * 2, ((i + turn + 0.5) / count) * Math.PI * 2]
    return `M${round(x)} ${round(y)}L${round(x + Math.cos(from) * reach)} ${round(y + Math.sin(from) * reach)}L${round(x + Math.cos(to) * reach)} ${round(y + Math.sin(to) * reach)}z`
  })
  const unit = Math.min(width, height)
  // Even points lie outside and odd ones inside, which makes 14 spikes. The two ranges of radii do
  // not touch, so no spike can flatten out.
  const star = list(28, (i) => {
    const angle = (i / 28) * Math.PI * 2
    const radius = unit * (i % 2 ? random.between(0.15, 0.19) : random.between(0.27, 0.36))
    return `${round(x + Math.cos(angle) * radius)} ${round(y + Math.sin(angle) * radius)}`
  })
  const spacing = unit / 24
  // Eleven rows counted from the bottom, every other one shifted by half a spacing. The radius
  // shrinks from 0.44 of the spacing in row 0 to 0.04 in row 10, so the pattern fades upwards.
  const dots = list(11 * Math.ceil(width / spacing), (i) => {
    const row = Math.floor(i / Math.ceil(width / spacing))
    const column = i % Math.ceil(width / spacing)
    return circle(
      (column + (row % 2) / 2) * spacing,
      height - row * spacing * 0.86,
      spacing * 0.44 * (1 - row / 11),
      colors.night,
    )
  })
  // The same points are used twice, first dark and moved by 8 and 10 as a shadow, so they have to
  // be drawn at random only once.
  return [
    `<rect width="${width}" height="${height}" fill="${colors.middle}"/><path fill="${colors.bright}" d="${rays.join('')}"/>`,
    `<path fill="${colors.night}" transform="translate(8 10)" d="M${star.join('L')}z"/><path fill="${colors.glow}" d="M${star.join('L')}z"/>`,
    circle(x, y, unit * 0.1, colors.paper),
    `<g opacity=".85">${dots.join('')}</g>`,
  ].join('')
}

function forest(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const row = (base: number, size: number, fill: string) => {
    // Trees stand 0.34 of their size apart. The two extra ones put the last beyond the right edge,
    // before its small random shift.
    const trees = list(width / (size * 0.34) + 2, (i) => {
      const [x, tall] = [i * size * 0.34 + random.between(-0.1, 0.1) * size, size * random.between(0.75, 1.25)]
      // `top` and `bottom` are shares of the tree's height. Each tier starts above the lower edge
      // of the one over it, 0.8 against 0.55, so the three join into one tree.
      const tier = (top: number, bottom: number, wide: number) =>
        `M${round(x)} ${round(base - tall * top)}L${round(x + size * wide)} ${round(base - tall * bottom)}H${round(x - size * wide)}z`
      return tier(1, 0.55, 0.16) + tier(0.8, 0.28, 0.22) + tier(0.55, 0, 0.28)
    })
    // The ground begins 2 units above the feet of the trees, which closes any seam between them.
    return `<path fill="${fill}" d="${trees.join('')}M0 ${round(base - 2)}H${width}V${height}H0z"/>`
  }
  // The rows get larger, darker and lower towards the viewer, and must be painted in that order
  // for the near trees to cover the far ones.
  return [
    sky(canvas, colors.deep, colors.middle, colors.bright, colors.glow),
    circle(width * random.between(0.25, 0.75), height * 0.57, unit * 0.16, colors.paper, 'opacity=".92"'),
    ground(canvas, ridge(canvas, height * 0.74, height * 0.1, 8), colors.bright),
    row(height * 0.8, unit * 0.17, colors.middle),
    row(height * 0.89, unit * 0.26, colors.deep),
    row(height * 1.01, unit * 0.38, colors.night),
  ].join('')
}

function city(canvas: Canvas): string {
  const { width, height, colors, random, id } = canvas
  const unit = Math.min(width, height)
  // Sets towers side by side from just outside the left edge until the right one is passed.
  // Windows are made only if `lights` is given, and only then do they cost random draws.
  const skyline = (base: number, tall: number, fill: string, lights?: string) => {
    let x = -10
    let towers = ''
    let windows = ''
    // Ends because each tower is at least 0.08 of the shorter side wide; the canvas must not have
    // a side of zero.
    while (x < width) {
      const wide = unit * random.between(0.08, 0.17)
      const top = base - tall * random.between(0.35, 1)
      towers += `M${round(x)} ${height}V${round(top)}h${round(wide)}V${height}z`
      if (lights)
        for (let wy = top + 14; wy < height; wy += 22)
          for (let wx = x + 9; wx < x + wide - 12; wx += 17)
            if (random.next() < 0.34) windows += `M${round(wx)} ${round(wy)}h7v10h-7z`
      x += wide + (random.next() < 0.3 ? 10 : 0)
    }
    return `<path fill="${fill}" d="${towers}"/>${lights ? `<path fill="${lights}" opacity=".85" d="${windows}"/>` : ''}`
  }
  // A narrow triangle standing on its tip at the bottom edge; `lean` moves its upper end sideways,
  // to the left if negative.
  const beam = (x: number, lean: number) =>
    `<path fill="url(#${id}l)" opacity=".3" d="M${round(x)} ${height}L${round(x + lean - unit * 0.1)} 0h${round(unit * 0.2)}z"/>`
  return [
    sky(canvas, colors.night, colors.deep, colors.middle, colors.bright),
    `<defs>${gradient(`${id}l`, [`${colors.glow}00`, colors.glow])}</defs>`,
    circle(width * random.between(0.2, 0.8), height * 0.62, unit * 0.2, colors.glow),
    beam(width * random.between(0.1, 0.4), unit * 0.3),
    beam(width * random.between(0.6, 0.9), -unit * 0.35),
    skyline(height * 0.92, height * 0.32, colors.middle),
    skyline(height * 0.99, height * 0.3, colors.deep),
    skyline(height * 1.02, height * 0.24, colors.night, colors.glow),
  ].join('')
}

function court(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const [x, y] = [width * random.between(0.3, 0.7), height * 0.7]
  // Each stripe leans right by half the width, so the first starts three stripes left of the edge.
  // Its upper corner lands at -0.48 + 0.5 = 0.02 of the width; the sliver beside it shows the
  // background, which has the same colour as that stripe.
  const stripes = list(
    12,
    (i) =>
      `<path fill="${i % 2 ? colors.middle : colors.deep}" d="M${round((i - 3) * width * 0.16)} ${height}l${round(width * 0.5)} ${-height}h${round(width * 0.16)}L${round((i - 2) * width * 0.16)} ${height}z"/>`,
  )
  const ball = round(unit * 0.2)
  const side = round(unit * 0.13)
  // Drawn around 0, 0 so that one transform can move and turn the seams together with the outline
  // of the ball.
  const seams = `M0 ${-ball}V${ball}M${-ball} 0H${ball}M${-side} ${-side}Q${round(unit * -0.03)} 0 ${-side} ${side}M${side} ${-side}Q${round(unit * 0.03)} 0 ${side} ${side}`
  // The ball's shadow comes after the lines on the floor and before the ball, which covers its
  // upper part.
  return [
    `<rect width="${width}" height="${height}" fill="${colors.deep}"/>${stripes.join('')}`,
    `<g fill="none" stroke="${colors.paper}" stroke-width="7" opacity=".7">${[0.34, 0.62, 0.9].map((radius) => `<circle cx="${round(x)}" cy="${round(y)}" r="${round(unit * radius)}"/>`).join('')}<path d="M0 ${round(y)}H${width}"/></g>`,
    `<ellipse cx="${round(x + 12)}" cy="${round(y + unit * 0.21)}" rx="${round(unit * 0.2)}" ry="${round(unit * 0.05)}" fill="${colors.night}" opacity=".6"/>`,
    circle(x, y, unit * 0.2, colors.glow),
    `<g fill="none" stroke="${colors.night}" stroke-width="7" transform="translate(${round(x)} ${round(y)}) rotate(${round(random.between(-50, 50))})"><path d="${seams}"/><circle r="${ball}"/></g>`,
  ].join('')
}

/**
 * Blocks in a slanted view, made of a diamond on top and two walls. Rows are painted from back to
 * front, so each block covers the walls of those behind it.
 */
function islands(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const wide = Math.min(width, height) / 6.4
  const tall = wide * 0.56
  // The two extra columns make up for the start half a tile outside the left edge and for the
  // shift of every other row.
  const columns = Math.ceil(width / wide) + 2
  const cells = list(columns * 16, (i) => {
    const row = Math.floor(i / columns)
    const x = ((i % columns) - 0.5 + (row % 2) / 2) * wide
    // About 42% of the tiles stay flat and take no second draw, so the number of draws depends on
    // the values themselves.
    const rise = random.next() < 0.42 ? 0 : random.between(0.2, 1.5) * tall
    const y = height * 0.42 + row * tall * 0.5 - rise
    // The exact test for 0 works because flat tiles are given that very value. Blocks higher than
    // one diamond get the lightest of the three colours.
    const top = rise === 0 ? colors.middle : rise > tall ? colors.glow : colors.bright
    const half = wide / 2
    // The walls go 0.6 of a diamond below ground level, more than the half diamond between two
    // rows, so no gap opens in front of a block.
    const side = rise + tall * 0.6
    // The point x, y is the left corner of the diamond, not its middle; the right wall starts from
    // the opposite corner, one tile further.
    return `<path fill="${top}" d="M${round(x)} ${round(y)}l${round(half)} ${round(-tall / 2)}l${round(half)} ${round(tall / 2)}l${round(-half)} ${round(tall / 2)}z"/><path fill="${colors.deep}" d="M${round(x)} ${round(y)}l${round(half)} ${round(tall / 2)}v${round(side)}l${round(-half)} ${round(-tall / 2)}z"/><path fill="${colors.night}" d="M${round(x + wide)} ${round(y)}l${round(-half)} ${round(tall / 2)}v${round(side)}l${round(half)} ${round(-tall / 2)}z"/>`
  })
  return [sky(canvas, colors.night, colors.deep, colors.middle), stars(canvas, 24, 0.4), cells.join('')].join('')
}

/**
 * A stack of lines with humps. Each is filled with the dark colour, so a hump in front hides the
 * lines behind it. The fill closes straight from the last point to the first, but the stroke
 * leaves that side open.
 */
function waves(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const lines = list(26, (i) => {
    const y = height * 0.42 + i * height * 0.024
    const peak = unit * random.between(0.05, 0.2)
    const center = width * random.between(0.3, 0.7)
    const points = list(31, (step) => {
      const x = (step / 30) * width
      // A bell curve: full height at the centre, about 0.37 of it at 0.17 of the width away,
      // nearly nothing further out. The draw for each point makes the slope jagged.
      const lift = Math.exp(-(((x - center) / (width * 0.17)) ** 2)) * peak * random.between(0.5, 1)
      return `${round(x)} ${round(y - lift)}`
    })
    return `<path fill="${colors.night}" stroke="${i % 5 === 4 ? colors.glow : colors.bright}" stroke-width="3" d="M${points.join('L')}"/>`
  })
  return [
    sky(canvas, colors.deep, colors.night),
    circle(width / 2, height * 0.44, unit * 0.25, colors.middle),
    lines.join(''),
  ].join('')
}

function canyon(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const mesas = (base: number, tall: number, fill: string) => {
    // Starts up to a fifth of the width outside the picture, so that the left edge may cut through
    // a rock.
    let x = -width * random.between(0, 0.2)
    const points: [number, number][] = [[0, base]]
    while (x < width) {
      const wide = unit * random.between(0.16, 0.34)
      const top = base - tall * random.between(0.5, 1)
      const lean = unit * 0.035
      // Four corners of one rock, its top narrower by `lean` on both sides. The smallest width of
      // 0.16 still leaves a flat top of 0.09 of the shorter side.
      points.push([x, base], [x + lean, top], [x + wide - lean, top], [x + wide, base])
      x += wide + unit * random.between(0.06, 0.26)
    }
    return ground(canvas, points, fill)
  }
  const cactus = (x: number, size: number) => {
    // Goes sideways from the stem at height `from`, then up to height `to`, both shares of the
    // size; a negative `dx` gives the left arm.
    const arm = (dx: number, from: number, to: number) =>
      `M${round(x)} ${round(height * 0.96 - size * from)}h${round(dx * size)}V${round(height * 0.96 - size * to)}`
    return `<path fill="none" stroke="${colors.night}" stroke-width="${round(size * 0.17)}" stroke-linecap="round" stroke-linejoin="round" d="M${round(x)} ${height}V${round(height * 0.96 - size)}${arm(0.32, 0.35, 0.72)}${arm(-0.32, 0.5, 0.85)}"/>`
  }
  // The last hill follows the cacti and covers the foot of their stems, which run down to the
  // bottom edge.
  return [
    sky(canvas, colors.deep, colors.middle, colors.bright, colors.glow),
    circle(width * random.between(0.2, 0.8), height * 0.56, unit * 0.19, colors.paper, 'opacity=".9"'),
    mesas(height * 0.8, height * 0.2, colors.bright),
    mesas(height * 0.88, height * 0.2, colors.middle),
    hill(canvas, height * 0.96, height * 0.07, colors.deep),
    cactus(width * random.between(0.12, 0.4), unit * 0.19),
    cactus(width * random.between(0.6, 0.9), unit * 0.13),
    hill(canvas, height * 1.01, height * 0.06, colors.night),
  ].join('')
}

function sea(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const sunX = width * random.between(0.3, 0.7)
  // Eight sheets of water, each filled to the bottom, with larger crests towards the viewer.
  const water = list(8, (row) => {
    const [y, size] = [height * 0.68 + row * height * 0.042, unit * (0.07 + row * 0.012)]
    const shift = random.next() * size
    // Three extra crests cover the start, which lies up to two crests outside on the left. A curve
    // rises to half the height of its control point, so a crest is 0.21 of its length high.
    const crests = list(width / size + 3, () => `q${round(size / 2)} ${round(-size * 0.42)} ${round(size)} 0`)
    // Two rows share a colour, from bright at the back to night in front; the limit of 3 would
    // serve any further rows.
    const fill = [colors.bright, colors.middle, colors.deep, colors.night][Math.min(3, Math.floor(row / 2))]
    return `<path fill="${fill}" d="M${round(-size - shift)} ${round(y)}${crests.join('')}V${height}H${round(-size - shift)}z"/>`
  })
  // Drawn in its own units around the foot of the mast. The scale keeps two decimals, as `round`
  // alone would turn 2.56 into 2.6.
  const boat = (x: number, y: number, size: number) =>
    `<g transform="translate(${round(x)} ${round(y)}) scale(${round(size * 10) / 10})"><path fill="${colors.night}" d="M-30 0H34L22 16H-20zM-2 -4V-62H2V-4z"/><path fill="${colors.glow}" d="M6 -60Q34 -34 32 -8H6zM-6 -48Q-26 -26 -26 -8H-6z"/></g>`
  // The boat goes between the second and third rows of water, so the nearer waves can wash over
  // its hull.
  return [
    sky(canvas, colors.deep, colors.middle, colors.bright, colors.glow),
    circle(sunX, height * 0.62, unit * 0.3, colors.glow, 'opacity=".35"'),
    circle(sunX, height * 0.62, unit * 0.21, colors.paper),
    water.slice(0, 2).join(''),
    boat(width * random.between(0.2, 0.8), height * 0.72, unit / 300),
    water.slice(2).join(''),
  ].join('')
}

function skies(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const unit = Math.min(width, height)
  const island = (x: number, y: number, size: number) => {
    // The underside, from right to left. The last factor is 1 in the middle and a third at the
    // ends, so the rock hangs deepest below its centre.
    const rock = list(
      7,
      (i) =>
        `L${round(x + size * (1 - (i + 0.5) / 3.5))} ${round(y + size * (i % 2 ? random.between(0.35, 0.75) : random.between(0.15, 0.45)) * (1 - Math.abs(i - 3) / 4.5))}`,
    )
    const tree = (dx: number, tall: number) =>
      `<path stroke="${colors.night}" stroke-width="${round(size * 0.045)}" d="M${round(x + dx * size)} ${round(y)}v${round(-size * tall)}"/>${circle(x + dx * size, y - size * tall, size * 0.17, colors.middle)}${circle(x + dx * size - size * 0.05, y - size * (tall + 0.05), size * 0.09, colors.bright)}`
    // The trees come first, and the slab of ground then hides the ends of their trunks.
    return `${tree(random.between(-0.5, -0.1), 0.34)}${tree(random.between(0.15, 0.55), 0.24)}<path fill="${colors.deep}" d="M${round(x - size)} ${round(y)}H${round(x + size)}${rock.join('')}z"/><rect x="${round(x - size * 1.04)}" y="${round(y - size * 0.08)}" width="${round(size * 2.08)}" height="${round(size * 0.2)}" rx="${round(size * 0.1)}" fill="${colors.bright}"/>`
  }
  const puffs = list(9, (i) =>
    circle((i / 8) * width, height * 1.01, unit * random.between(0.09, 0.17), colors.paper, 'opacity=".5"'),
  )
  // The islands grow as they come lower, from 0.13 to 0.27 of the shorter side, so the nearest is
  // painted last.
  return [
    sky(canvas, colors.middle, colors.bright, colors.glow),
    circle(width * random.between(0.2, 0.8), height * 0.5, unit * 0.17, colors.paper, 'opacity=".8"'),
    island(width * random.between(0.66, 0.86), height * 0.59, unit * 0.13),
    island(width * random.between(0.1, 0.26), height * 0.66, unit * 0.16),
    island(width * random.between(0.44, 0.6), height * 0.79, unit * 0.27),
    puffs.join(''),
  ].join('')
}

/**
 * Hexagons within each other, each turned a little further than the last, which gives the look of
 * a twisting shaft.
 */
function tunnel(canvas: Canvas): string {
  const { width, height, colors, random } = canvas
  const [x, y] = [width * random.between(0.4, 0.6), height * 0.66]
  const reach = Math.max(width, height)
  const turn = random.between(6, 14)
  // The deep colour stands twice, so that every other ring is dark and neighbours differ.
  const paints = [colors.deep, colors.middle, colors.deep, colors.bright]
  const rings = list(15, (i) => {
    // Each ring has 0.78 of the radius before it: the first 0.88 of the longer side, the fifteenth
    // about 0.027. They must be painted from large to small, and the glow of 0.045 then covers the
    // last.
    const radius = reach * 0.88 * 0.78 ** i
    const corners = list(6, (corner) => {
      const angle = (corner / 6) * Math.PI * 2
      return `${round(x + Math.cos(angle) * radius)} ${round(y + Math.sin(angle) * radius)}`
    })
    return `<path transform="rotate(${round(i * turn)} ${round(x)} ${round(y)})" fill="${paints[i % 4]}" stroke="${colors.night}" stroke-width="${round(radius * 0.03)}" d="M${corners.join('L')}z"/>`
  })
  return [
    `<rect width="${width}" height="${height}" fill="${colors.night}"/>${rings.join('')}`,
    circle(x, y, reach * 0.045, colors.glow),
    circle(x, y, reach * 0.02, colors.paper),
  ].join('')
}

/** Several scenes for the common kinds, so that a whole shelf does not look alike. */
const scenes: Record<string, ((canvas: Canvas) => string)[]> = {
  Platformer: [hills, skies, canyon, forest, hills, skies],
  Shooter: [space, tunnel, space, city],
  RPG: [peaks, sea, forest, peaks],
  Racing: [road],
  Puzzle: [tiles, tunnel, tiles],
  Party: [tiles],
  'Board Game': [tiles],
  Fighting: [burst],
  "Beat 'em up": [city, burst],
  Action: [city, tunnel, canyon, peaks],
  Adventure: [forest, sea, peaks, canyon],
  Sports: [court],
  Strategy: [islands],
  Simulation: [islands, skies],
  Pinball: [waves],
  Music: [waves],
  Summit: [peaks],
}

/**
 * A genre that is null or not in the table gets one of four general scenes. A scene listed twice
 * is twice as likely: a Platformer shows `hills` in 2 of 6 cases. Even a list of one costs a draw,
 * so lengthening it leaves the later draws where they were.
 */
export const sceneDraw = (genre: string | null, canvas: Canvas): string =>
  canvas.random.pick(scenes[genre ?? ''] ?? [forest, city, peaks, waves])(canvas)

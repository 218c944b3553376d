/*
 * Draws one SVG picture without any input: a runner with a flag on a mountain top under a rainbow.
 * The stars come from a generator with a constant seed. Parts are painted from back to front, so
 * the sun lies over the rainbow and the mountains hide the lower halves of its circles.
 */
import { svg } from './gamePictures'
import { randomCreate } from './random'

/**
 * The shapes below are written for 640, so this number cannot change alone.
 */
const SIZE = 640
const RAINBOW = ['#ff5d6c', '#ff9a3d', '#ffd84a', '#5fe08a', '#4fb4ff', '#a77bff']

/** A runner with a flag, one character for each dot. */
const RUNNER = [
  '     ##      fffffff',
  '    ####     ffffff ',
  '    ####     fffffff',
  '     ##      f      ',
  '  ########   f      ',
  ' ## #### ####f      ',
  '##  ####     f      ',
  '    ####     f      ',
  '    #####    f      ',
  '   ##  ##    f      ',
  '  ##    ##   f      ',
  ' ##      ##  f      ',
]
/**
 * Runner and flag become separate paths, so that each can have its own colour; spaces match
 * neither sign. The extra 0.4 makes neighbouring dots overlap.
 */
const dots = (sign: string, dot: number) =>
  RUNNER.flatMap((row, y) =>
    [...row].flatMap((each, x) =>
      each === sign ? `M${x * dot} ${y * dot}h${dot + 0.4}v${dot + 0.4}h-${dot + 0.4}z` : [],
    ),
  ).join('')

/**
 * In SVG the pairs after the first one behind M count as lines, so a plain list of points is
 * enough.
 */
const mountain = (points: string, fill: string) => `<path d="M${points}z" fill="${fill}"/>`

/** What a player gets who has mastered the campaign: the runner on the summit, beneath his rainbow. */
export function grantDraw(): string {
  const random = randomCreate('summit')
  const stars = Array.from({ length: 70 }, () => {
    // Stars fade towards the horizon: opacity is 1 at y 0 and 0.06 at y 300.
    const [x, y, radius] = [random.between(0, SIZE), random.between(0, 300), random.between(0.6, 2)]
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${radius.toFixed(1)}" opacity="${(1 - y / 320).toFixed(2)}"/>`
  }).join('')
  // Radii go from 292 down to 217 in steps of 15, and a stroke of 15.5 closes the gaps.
  const bows = RAINBOW.map(
    (color, at) => `<circle cx="320" cy="450" r="${292 - at * 15}" fill="none" stroke="${color}" stroke-width="15.5"/>`,
  ).join('')
  // The runner is 12 rows of 8 high, so from 204 the feet end at 300, where the summit is.
  return svg(
    SIZE,
    SIZE,
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#141036"/><stop offset=".45" stop-color="#5b2a7c"/><stop offset=".72" stop-color="#f0697a"/><stop offset="1" stop-color="#ffc46b"/></linearGradient>
<radialGradient id="sun"><stop stop-color="#fffbe6"/><stop offset=".25" stop-color="#ffe08a" stop-opacity=".95"/><stop offset="1" stop-color="#ff9a5c" stop-opacity="0"/></radialGradient>
<linearGradient id="rock" x2="1" y2="1"><stop stop-color="#6d4a8f"/><stop offset="1" stop-color="#1d1440"/></linearGradient></defs>
<rect width="640" height="640" fill="url(#sky)"/><g fill="#fff">${stars}</g><g opacity=".8">${bows}</g>
<circle cx="320" cy="330" r="230" fill="url(#sun)"/>
${mountain('0 470 90 400 170 455 260 380 360 470 470 395 560 450 640 405 640 640 0 640', '#8a4a86')}
${mountain('0 560 110 470 190 520 320 300 450 515 540 465 640 545 640 640 0 640', 'url(#rock)')}
${mountain('320 300 262 398 290 384 306 410 326 380 348 412 366 388 384 404', '#fdf4ff')}
${mountain('0 640 0 590 150 545 300 600 470 550 640 600 640 640', '#150e30')}
<g transform="translate(276 204)" shape-rendering="crispEdges"><path fill="#1d1440" d="${dots('#', 8)}"/><path fill="#ffd84a" d="${dots('f', 8)}"/></g>`,
  )
}

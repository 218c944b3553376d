// The faces of Phantasy Star's party, 64 units square. Light falls from the upper left.

const INK = '#161226'

/**
 * Without a shade, `face` and `neck` paint the shadow in the colour of the skin, where it does not
 * stand out.
 */
interface Paint {
  fill: string
  /** On the side away from the light. */
  shade?: string
}

/**
 * `more` goes into the tag as it stands, for attributes such as an opacity or a stroke.
 */
const fill = (path: string, colour: string, more = '') => `<path d="${path}" fill="${colour}" ${more}/>`
const outlined = (path: string, colour: string) =>
  fill(path, colour, `stroke="${INK}" stroke-width="1.6" stroke-linejoin="round"`)
/**
 * Filling is turned off because SVG fills even an open path, which would make a solid patch of a
 * curved brow or mouth.
 */
const line = (path: string, colour: string, width: number) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
/** Stands on both sides of the face. */
const both = (drawing: string) => `${drawing}<g transform="matrix(-1 0 0 1 64 0)">${drawing}</g>`

/**
 * The gradient has the same id in every portrait, so each portrait needs a document of its own for
 * the id to stay unique.
 */
const sky = (top: string, bottom: string) =>
  `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient></defs><path d="M0 0h64v64H0z" fill="url(#sky)"/>`
/**
 * Runs clockwise from the top tip in relative steps. With size 4 the tips lie 4 units from the
 * centre and the notches at 1 and 1. The minus signs are written into the path and also separate
 * the numbers, so the size must be positive.
 */
const star = (x: number, y: number, size: number) =>
  fill(
    `M${x} ${y - size}l${size / 4} ${size * 0.75} ${size * 0.75} ${size / 4}-${size * 0.75} ${size / 4}-${size / 4} ${size * 0.75}-${size / 4}-${size * 0.75}-${size * 0.75}-${size / 4} ${size * 0.75}-${size / 4}z`,
    '#fff',
    'opacity=".7"',
  )

/**
 * Even about x = 32, from 20 to 44, so that features mirrored by `both` sit alike on either side.
 */
const FACE = 'M20 27c0-9 5-14 12-14s12 5 12 14c0 10-5 19-12 19S20 37 20 27z'
/**
 * The shadow is a crescent along the right edge, from the temple down to the chin at 32, 46.
 */
const face = ({ fill: skin, shade = skin }: Paint) =>
  outlined(FACE, skin) + fill('M37 14c5 2 7 7 7 13 0 10-5 19-12 19 5-5 8-12 8-20 0-5-1-9-3-12z', shade)
/**
 * Belongs before `face` in a portrait: it starts at y = 40, and the chin reaches down to 46 and
 * has to cover its top.
 */
const neck = ({ fill: skin, shade = skin }: Paint) =>
  outlined('M26 40h12v11l-6 5-6-5z', skin) + fill('M27 43c3 4 7 4 10 0v5c-4 1-7 0-10-5z', shade)
/**
 * Drawn for the left side only; `both` maps x to 64 - x, so the iris at 26.4 appears again at
 * 37.6. White, iris, pupil and lid must keep this order, each lying on the one before.
 */
const eye = (colour: string) =>
  both(
    fill('M23 29.4c1.4-2 5-2.2 6.4 0-1 2.6-5 2.8-6.4 0z', '#fff') +
      `<circle cx="26.4" cy="29.5" r="1.7" fill="${colour}"/><circle cx="26.4" cy="29.5" r=".8" fill="${INK}"/>` +
      line('M22.6 29c1.6-2.2 5.4-2.4 7 0', INK, 1.1),
  )

/**
 * Painted from back to front: hair behind, clothes, neck, face, features, then the fringe and the
 * band over the forehead. The clothes run down to y = 66, so that their lower outline falls
 * outside the 64 units that are shown.
 */
const alis = [
  sky('#2c4c94', '#e08c9c'),
  star(9, 10, 3) + star(55, 17, 2.4),
  // The hair behind the shoulders.
  outlined('M15 30C12 12 22 5 33 5s20 8 17 25c0 10 3 16 6 22H8c4-6 7-12 7-22z', '#8c4424'),
  outlined('M4 66c1-9 8-13 20-15l8 5 8-5c12 2 19 6 20 15z', '#f0ecf4'),
  fill('M41 51c11 2 18 6 19 15H46c1-6-1-11-5-15z', '#c0b4d0'),
  outlined('M24 51l8 6 8-6 3 2-11 10-11-10z', '#d8487c'),
  neck({ fill: '#f4c49c', shade: '#d0946c' }),
  face({ fill: '#fcd8b4', shade: '#eeb88e' }),
  eye('#2c7c5c'),
  both(line('M22.5 25.5c2-1.4 4.5-1.4 6.5-.4', '#6c3018', 1.1)),
  line('M32 31l-1 4h1.6', '#c8845c', 1),
  line('M29 39.5c2 1.3 4 1.3 6 0', '#b83c4c', 1.4),
  outlined('M18 33C15 18 22 9 33 9c10 0 16 8 13 24-2-3-3-6-3-10-5 0-10-3-12-7-1 5-6 8-10 9-1 3-2 5-3 8z', '#b4602c'),
  line('M22 20c2-4 5-7 9-8M36 12c4 2 6 5 7 8', '#e49c54', 1.6),
  // A band around the forehead, with a stone in it.
  line('M20.5 21.5c7-3 16-3 23 0', '#f4d06c', 2),
  fill('M32 16.5l2.6 2.8-2.6 3.2-2.6-3.2z', '#58d8f0'),
].join('')

const FUR = { fill: '#f0c860', shade: '#c8923c' }
/**
 * Has a head of its own instead of `face` and `neck`. The ears come before the head, which hides
 * where they are joined, and the shaded side comes before the stripes and the muzzle, which would
 * otherwise lie partly under it.
 */
const myau = [
  sky('#1c5c5c', '#a4d88c'),
  star(54, 10, 3) + star(8, 20, 2.2),
  outlined('M10 66c0-12 8-18 22-18s22 6 22 18z', FUR.fill),
  fill('M42 50c8 3 12 8 12 16H42c3-6 3-11 0-16z', FUR.shade),
  both(
    outlined('M12 30C8 20 8 10 10 4c7 2 13 7 17 13z', FUR.fill) +
      fill('M13.5 22c-2-5-2-9-1.5-13 4 2 7 5 9 8z', '#e88c7c'),
  ),
  outlined(
    'M32 13c14 0 22 8 22 19 0 6 3 9 5 11-5 0-8 1-10 3-4 5-10 7-17 7s-13-2-17-7c-2-2-5-3-10-3 2-2 5-5 5-11 0-11 8-19 22-19z',
    FUR.fill,
  ),
  fill('M42 15c8 3 12 9 12 17 0 6 3 9 5 11-5 0-8 1-10 3-3 4-7 6-12 7 7-8 10-25 5-38z', FUR.shade),
  // Stripes on the forehead, and a light muzzle.
  line('M32 15v8M26 16l1.5 6M38 16l-1.5 6', '#a0642c', 2),
  fill('M32 34c7 0 11 4 11 9s-5 8-11 8-11-3-11-8 4-9 11-9z', '#fff4d4'),
  both(
    fill('M16 32c2-5 9-6 12 0-2 4-9 5-12 0z', '#f4fcd0', `stroke="${INK}" stroke-width="1.3"`) +
      '<ellipse cx="22.3" cy="31.5" rx="3.2" ry="3.5" fill="#3cac6c"/>' +
      `<ellipse cx="22.3" cy="31.5" rx="1.2" ry="3.3" fill="${INK}"/><circle cx="21.3" cy="30.3" r=".9" fill="#fff"/>`,
  ),
  fill('M29 36h6l-3 3.6z', '#c84c5c'),
  line('M32 39.5v2.5M27 42.5c2 2 4 1.5 5-.5 1 2 3 2.5 5 .5', INK, 1.2),
  both(line('M20 42 9 40M20 45 10 47', '#fff8e0', 0.9)),
  // The bottle around the neck.
  line('M16 52c9 5 23 5 32 0', '#c83c4c', 3),
  outlined('M29 54h6v3c3 1 4 3 4 6H25c0-3 1-5 4-6z', '#7cdcf0'),
].join('')

/**
 * The skull spans 18 to 46, where the shared face spans 20 to 44, yet the shared eyes still fit.
 * The mouth has to follow the beard, which would cover it. The scar is not passed through `both`,
 * since it belongs on one cheek.
 */
const odin = [
  sky('#5c2c3c', '#e8a454'),
  star(9, 13, 2.6),
  outlined('M0 66c0-11 8-16 21-18h22c13 2 21 7 21 18z', '#4c74a8'),
  fill('M43 48c13 2 21 7 21 18H48c1-8-1-13-5-18z', '#2c4874'),
  both(outlined('M0 58c1-8 7-12 17-11l3 8c-8 0-14 2-17 8z', '#9cc4e4')),
  outlined('M24 38h16v12l-8 5-8-5z', '#d89868'),
  // Broader than the others.
  outlined('M18 25c0-10 5-15 14-15s14 5 14 15c0 7-1 12-3 16-3 4-7 7-11 7s-8-3-11-7c-2-4-3-9-3-16z', '#eeb484'),
  fill('M38 11c6 2 8 7 8 14 0 7-1 12-3 16-3 4-7 7-11 7 6-7 9-15 9-24 0-5-1-9-3-13z', '#cf8e5e'),
  eye('#3c5c9c'),
  both(line('M21.5 25.8l7.5 1', '#7c2c10', 2)),
  line('M32 29l-2 6.5h3.6', '#a8683c', 1.3),
  // Beard and hair.
  outlined('M18.5 30c2 4 4 6 8 6.5 3-1 8-1 11 0 4-.5 6-2.5 8-6.5 0 12-4 21-13.5 21S18.5 42 18.5 30z', '#c8542c'),
  fill('M45.5 30c0 12-4 21-13.5 21 5-4 8-9 8.5-15 2-1 4-3 5-6z', '#98381c'),
  line('M28.5 41c2-1 5-1 7 0', '#4c1408', 1.8),
  outlined('M15 30C12 13 19 4 32 4s20 9 17 26l-3.5 1c0-5-1-9-3-12-7 1-15 0-21-1-2 3-3 8-3 13z', '#c8542c'),
  line('M20 15c3-4 7-7 12-7M25 16c2-2 5-3 8-3', '#f0905c', 1.8),
  // A scar.
  line('M41 32l3 5', '#8c4428', 1.2),
].join('')

/**
 * The collar is drawn as one half, whose inner corner at x = 32 meets its mirror image in the
 * middle. Neck and face follow and cover its inner edges; the front hair comes after the eyes and
 * brows.
 */
const noah = [
  sky('#1c1c54', '#7c5cc4'),
  star(8, 9, 3) + star(57, 25, 2.4) + star(52, 8, 2),
  outlined('M13 34C10 14 20 5 32 5s22 9 19 29c0 8 2 13 4 18H9c2-5 4-10 4-18z', '#3c9cb4'),
  outlined('M3 66c1-10 9-15 21-17h16c12 2 20 7 21 17z', '#f4f0fc'),
  fill('M40 49c12 2 20 7 21 17H45c2-7 0-13-5-17z', '#b4a8dc'),
  // A high collar.
  both(outlined('M17 53c0-6 2-10 5-13l10 14-4 8z', '#7c4cc0')),
  neck({ fill: '#ecc4a8', shade: '#c08c7c' }),
  face({ fill: '#f8dcc8', shade: '#dcb0a4' }),
  eye('#7c3cc8'),
  both(line('M22.5 25.8c2-1 4.5-1 6.5 0', '#1c5c74', 1.1)),
  line('M32 31l-1 4.5h1.6', '#b4806c', 1),
  line('M29.5 39.8h5', '#a04c5c', 1.3),
  outlined('M17 42C12 22 20 8 33 8c12 0 18 12 14 34-3-4-4-10-4-17-4-1-7-4-9-9-3 5-7 8-12 9-1 7-2 13-5 17z', '#58c4d0'),
  line('M20 27c1-7 4-12 9-15M38 12c4 3 6 8 7 14', '#b4f0ec', 1.6),
  outlined('M29.5 15.5 32 11l2.5 4.5L32 21z', '#f4d06c'),
].join('')

/**
 * Built once when the module loads and the same ever after, as no random numbers are involved.
 * Each value is a run of shapes that still needs an svg element of 64 by 64 units around it.
 */
export const partyPortraits: Readonly<Record<string, string>> = { alis, myau, odin, noah }

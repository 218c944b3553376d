import type { StoredCuratedCollection, StoredGame } from '../store/recordKinds'
import { coverDraw, svg } from './gamePictures'
import { letteringCreate } from './lettering'
import { palettePick } from './palettes'
import { randomCreate } from './random'
import { sceneDraw } from './scenes'

const THEMES = ['Platformer', 'RPG', 'Adventure', 'Puzzle', 'Shooter', 'Strategy', 'Racing', 'Action', 'Music']

/** From the back to the front: where a cover lies, how far it is turned, and how wide it is. */
const FAN = [
  { x: 176, y: 262, angle: -11, width: 262 },
  { x: 424, y: 262, angle: 11, width: 262 },
  { x: 300, y: 264, angle: 0, width: 312 },
]

/** The first games of a collection, spread out like cards. The lower third is free for the label that screens lay there. */
export function collectionDraw(collection: StoredCuratedCollection, games: StoredGame[]): string {
  const [width, height] = [600, 800]
  const random = randomCreate(collection.id)
  const colors = palettePick('ANDROID', random)
  const scene = sceneDraw(random.pick(THEMES), { width, height, colors, random, id: 'a' })
  const covers = FAN.slice(-games.length).map(({ x, y, angle, width }, at, places) => {
    const cover = coverDraw(games[places.length - 1 - at]!)
    return `<g transform="translate(${x} ${y}) rotate(${angle}) scale(${width / 600}) translate(-300 -400)">
<rect x="-14" y="-2" width="628" height="830" rx="30" opacity=".4"/>${idsRename(cover, `c${at}`)}</g>`
  })
  return svg(
    width,
    height,
    `${scene}<rect width="${width}" height="${height}" fill="${colors.night}" opacity=".35"/>${covers.join('')}`,
  )
}

/** Several pictures in one file need names of their own for their parts. */
const idsRename = (picture: string, prefix: string) => picture.replace(/(\bid="|url\(#|href="#)/g, `$1${prefix}`)

/** A face of square dots for players who have no picture of their own. */
export function avatarDraw(name: string): string {
  const random = randomCreate(name)
  const colors = palettePick('ANDROID', random)
  let face = ''
  for (let row = 0; row < 7; row++)
    for (let column = 0; column < 4; column++) {
      const isEye = row === 3 && column === 2
      if (isEye || (random.next() < 0.42 && !(row > 1 && row < 6 && column > 1))) continue
      for (const place of new Set([column, 6 - column])) face += `M${72 + place * 16} ${72 + row * 16}h16.5v16.5h-16.5z`
    }
  return svg(
    256,
    256,
    `<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${colors.bright}"/><stop offset="1" stop-color="${colors.deep}"/></linearGradient></defs>
<rect width="256" height="256" fill="url(#a)"/><path fill="${colors.paper}" shape-rendering="crispEdges" d="${face}"/>`,
  )
}

/** A plain badge with the first letters of an emulator. */
export function emulatorDraw(name: string): string {
  const random = randomCreate(name)
  const colors = palettePick('ANDROID', random)
  const letters = letteringCreate('puzzle', name.replace(/[^a-z0-9]/gi, '').slice(0, 2))
  const size = Math.min(0.13, 150 / Math.max(1, letters.width))
  return svg(
    256,
    256,
    `<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="${colors.middle}"/><stop offset="1" stop-color="${colors.deep}"/></linearGradient></defs>
<rect width="256" height="256" rx="56" fill="url(#a)"/><g fill="${colors.paper}" transform="translate(${(128 - (letters.width * size) / 2).toFixed(1)} ${(128 + (letters.capHeight * size) / 2).toFixed(1)}) scale(${size.toFixed(4)})">${letters.paths}</g>`,
  )
}

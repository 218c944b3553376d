import type { StoredCuratedCollection } from '../store/recordKinds'
import { raised, smallLine, svg } from './gamePictures'
import { letteringMake, titleDraw, titleSet } from './lettering'
import { palettePick } from './palettes'
import { randomCreate } from './random'
import { sceneDraw } from './scenes'

const THEMES = ['Platformer', 'RPG', 'Adventure', 'Puzzle', 'Shooter', 'Strategy', 'Racing', 'Action', 'Music']

/** A poster for a collection, in the manner of the covers. */
export function collectionDraw(collection: StoredCuratedCollection): string {
  const [width, height] = [600, 800]
  const random = randomCreate(collection.id)
  const colors = palettePick('ANDROID', random)
  const scene = sceneDraw(random.pick(THEMES), { width, height, colors, random, id: 'a' })
  const title = titleSet('action', collection.name, { width: 500, height: 340, maxSize: 0.34 })
  const top = 400 - title.height / 2
  const kind = collection.type === 'FRANCHISE' ? 'FRANCHISE' : 'COLLECTION'
  return svg(
    width,
    height,
    `${scene}<rect width="${width}" height="${height}" fill="${colors.night}" opacity=".5"/>
<rect x="26" y="26" width="548" height="748" fill="none" stroke="${colors.paper}" stroke-width="3" opacity=".55"/>
${raised('m', titleDraw(title, 300, top), colors.paper, colors.night, 8)}
<g fill="${colors.glow}">${smallLine('action', kind, 300, top - 40, 26, 400)}${smallLine('action', `${collection.gameIds.length} GAMES`, 300, top + title.height + 66, 26, 400)}</g>`,
  )
}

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
  const letters = letteringMake('puzzle', name.replace(/[^a-z0-9]/gi, '').slice(0, 2))
  const size = Math.min(0.13, 150 / Math.max(1, letters.width))
  return svg(
    256,
    256,
    `<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="${colors.middle}"/><stop offset="1" stop-color="${colors.deep}"/></linearGradient></defs>
<rect width="256" height="256" rx="56" fill="url(#a)"/><g fill="${colors.paper}" transform="translate(${(128 - (letters.width * size) / 2).toFixed(1)} ${(128 + (letters.capHeight * size) / 2).toFixed(1)}) scale(${size.toFixed(4)})">${letters.paths}</g>`,
  )
}

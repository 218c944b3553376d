/*
 * Draws the SVG pictures of one game: cover, bezel, background, screenshots and logo. They take
 * their colours from lookOf, which seeds a generator with the game's id, so the pictures match.
 * For cover, bezel and background that generator goes on to sceneDraw, and the title is then set,
 * drawn and raised over the scene where one is wanted. Screenshots seed a generator of their own
 * with id and number, and the logo has no scene. An added draw changes whatever is drawn from the
 * same generator after it.
 */
import { systemRows } from '../data/systems'
import type { StoredGame } from '../store/recordKinds'
import { type AlphabetName, letteringCreate, titleDraw, titleSet } from './lettering'
import { type Palette, palettePick } from './palettes'
import { type Random, randomCreate } from './random'
import { sceneDraw } from './scenes'
import { screenSizeOf } from './screenSizes'

type PicturedGame = Pick<StoredGame, 'id' | 'title' | 'systemCode' | 'genreName' | 'year' | 'developers'>

const genreAlphabets: Record<string, AlphabetName> = {
  Platformer: 'platformer',
  Shooter: 'shooter',
  RPG: 'story',
  Adventure: 'story',
  Racing: 'racing',
  Puzzle: 'puzzle',
  Party: 'puzzle',
  Music: 'puzzle',
  Pinball: 'puzzle',
  'Board Game': 'puzzle',
  Simulation: 'platformer',
  Fighting: 'fight',
  "Beat 'em up": 'fight',
}

const systemTitles = new Map(systemRows.map((system) => [system.code, system.title]))

/**
 * The viewBox is the space of the drawing, and the shown size may differ from it, as it does for
 * screenshots. With slice the picture fills a frame of another shape and loses its edges.
 */
export const svg = (
  width: number,
  height: number,
  content: string,
  [shownWidth, shownHeight]: readonly [number, number] = [width, height],
) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${shownWidth}" height="${shownHeight}" viewBox="0 0 ${width} ${height}" preserveAspectRatio="xMidYMid slice">${content}</svg>`

export interface Look {
  random: Random
  colors: Palette
  alphabet: AlphabetName
}

/** What all pictures of one game share. */
export function lookOf(game: PicturedGame): Look {
  // The palette takes its draws first, and callers continue with the generator from there.
  const random = randomCreate(game.id)
  return {
    random,
    colors: palettePick(game.systemCode, random),
    alphabet: genreAlphabets[game.genreName ?? ''] ?? 'action',
  }
}

/** "Castlevania: Symphony of the Night" has a name and a line below it. */
export function titleSplit(title: string): [string, string | undefined] {
  // The name needs at least three characters before ": " or " - ", so "Go: Again" stays whole.
  // Without a match exec gives null, hence the empty list.
  const [, main, sub] = /^(.{3,}?)(?:: | - )(.+)$/.exec(title) ?? []
  return main ? [main, sub] : [title, undefined]
}

/** One line of small letters, fitted into a width. */
export function smallLine(
  alphabet: AlphabetName,
  text: string,
  x: number,
  y: number,
  size: number,
  width: number,
  anchor = 0.5,
) {
  const lettering = letteringCreate(alphabet, text, 60)
  // Letters are measured in thousandths of their size, so size 23 gives 0.023. A text 30000 units
  // wide in a width of 500 gets 0.0167 instead. The 1 avoids a division by zero for an empty text.
  const scale = Math.min(size / 1000, width / Math.max(1, lettering.width))
  // An anchor of 0 puts the left end at x, 0.5 the middle and 1 the right end; y is the baseline.
  return `<g transform="translate(${(x - lettering.width * scale * anchor).toFixed(1)} ${y.toFixed(1)}) scale(${scale.toFixed(4)})">${lettering.paths}</g>`
}

/** Letters that stand out from any picture: light, on a dark copy of themselves. */
export function raised(id: string, letters: string, fill: string, shade: string, depth: number) {
  // A depth of 10 gives five copies, the farthest 6 to the right and 10 down.
  const copies = Array.from(
    { length: Math.max(1, Math.round(depth / 2)) },
    (_, index) => `<use href="#${id}" x="${((index + 1) * 2 * 0.6).toFixed(1)}" y="${(index + 1) * 2}"/>`,
  )
  // The letters must have no fill of their own, because each use hands its colour down to them.
  // Two raised groups in one picture need different ids, which is why titles take m and subtitles
  // t.
  return `<defs><g id="${id}">${letters}</g></defs><g fill="${shade}" stroke="${shade}" stroke-width="26" stroke-linejoin="round"><use href="#${id}"/>${copies.reverse().join('')}</g><use href="#${id}" fill="${fill}"/>`
}

export function coverDraw(game: PicturedGame): string {
  const [width, height] = [600, 800]
  const { random, colors, alphabet } = lookOf(game)
  const scene = sceneDraw(game.genreName, { width, height, colors, random, id: 'a' })
  const [main, sub] = titleSplit(game.title)
  // A subtitle takes room from the title. At the most its baseline lies at 92 + 250 + 56 = 398.
  const title = titleSet(alphabet, main, { width: 520, height: sub ? 250 : 300, maxSize: 0.36 })
  const top = 92
  const subtitle = sub
    ? raised('t', smallLine(alphabet, sub, 300, top + title.height + 56, 46, 500), colors.glow, colors.night, 4)
    : ''
  const system = systemTitles.get(game.systemCode) ?? game.systemCode
  // A missing developer or year leaves its corner empty. The maker may reach from 40 to 400 and
  // the year from 440 to 560, so they cannot meet.
  const maker = game.developers[0]
  return svg(
    width,
    height,
    `${scene}
<defs><linearGradient id="v" x2="0" y2="1"><stop offset="0" stop-color="${colors.night}" stop-opacity=".78"/><stop offset=".5" stop-color="${colors.night}" stop-opacity="0"/><stop offset=".8" stop-color="${colors.night}" stop-opacity="0"/><stop offset="1" stop-color="${colors.night}" stop-opacity=".9"/></linearGradient></defs>
<rect width="${width}" height="${height}" fill="url(#v)"/>
<g fill="${colors.paper}" opacity=".88">${smallLine('action', system, 300, 52, 23, 500)}</g>
${raised('m', titleDraw(title, 300, top), colors.paper, colors.night, 10)}${subtitle}
<g fill="${colors.paper}" opacity=".85">${maker ? smallLine('action', maker, 40, 766, 21, 360, 0) : ''}${game.year ? smallLine('action', String(game.year), 560, 766, 21, 120, 1) : ''}</g>`,
  )
}

/** A tall picture for the place beside the running game. Its title can be read in a narrow one, too. */
export function bezelDraw(game: PicturedGame, hasTitle = true): string {
  const [width, height] = [480, 1080]
  const { random, colors, alphabet } = lookOf(game)
  const scene = sceneDraw(game.genreName, { width, height, colors, random, id: 'a' })
  if (!hasTitle) return svg(width, height, scene)
  // The title spans at most 95 to 385 of 480, so a frame that cuts a little off both sides still
  // shows it.
  const title = titleSet(alphabet, titleSplit(game.title)[0], { width: 290, height: 300, maxSize: 0.36 })
  const letters = raised('m', titleDraw(title, width / 2, 120), colors.paper, colors.night, 8)
  return svg(width, height, `${scene}${letters}`)
}

/** The landscape of a game's cover, wide and without letters. */
export function backgroundDraw(game: PicturedGame): string {
  const [width, height] = [1920, 1080]
  const { random, colors } = lookOf(game)
  return svg(width, height, sceneDraw(game.genreName, { width, height, colors, random, id: 'a' }))
}

/** A small figure of square dots, the same on its left and right. */
function figure(random: Random, x: number, y: number, dot: number, fill: string): string {
  let path = ''
  for (let row = 0; row < 8; row++)
    for (let column = 0; column < 4; column++) {
      // Rows 2 to 5 of the two inner columns stay solid, which gives a body of 4 by 4 dots after
      // mirroring. These dots take nothing from the generator; the other 24 take one number each.
      const isBody = row > 1 && row < 6 && column > 1
      if (!isBody && random.next() < 0.45) continue
      for (const place of [column, 7 - column]) path += `M${x + place * dot} ${y + row * dot}h${dot}v${dot}h${-dot}z`
    }
  return `<path fill="${fill}" d="${path}"/>`
}

/** Number 0 is the title screen; the others show the game as it may look while it is played. */
export function screenshotDraw(game: PicturedGame, number: number): string {
  // Drawn large, but as small as the console's own picture: pages stretch it themselves.
  const shownSize = screenSizeOf(game)
  const width = 1280
  // A shown size of 320 by 240 gives a height of 960.
  const height = Math.round((width * shownSize[1]) / shownSize[0])
  const { colors, alphabet } = lookOf(game)
  const random = randomCreate(`${game.id} ${number}`)
  const scene = sceneDraw(game.genreName, { width, height, colors, random, id: 'a' })
  if (number === 0) {
    const [main, sub] = titleSplit(game.title)
    const title = titleSet(alphabet, main, { width: 860, height: 260, maxSize: 0.24 })
    const top = height * 0.26 - title.height / 4
    const below = sub ? smallLine(alphabet, sub, 640, top + title.height + 66, 56, 800) : ''
    return svg(
      width,
      height,
      `${scene}<rect width="${width}" height="${height}" fill="${colors.night}" opacity=".35"/>
${raised('m', titleDraw(title, 640, top), colors.paper, colors.night, 14)}<g fill="${colors.glow}">${below}</g>
<g fill="${colors.paper}">${smallLine('action', 'PRESS START', 640, height * 0.82, 44, 600)}</g>`,
      shownSize,
    )
  }
  const line = (text: string, x: number, anchor: number) => smallLine('action', text, x, 66, 38, 400, anchor)
  // The last digit is 0 and the padding keeps six digits: 42 becomes 000420.
  const score = String(Math.floor(random.next() * 99999) * 10).padStart(6, '0')
  // Screen 1 fills two of the four hearts, screen 2 three, and from 3 on all are full.
  const hearts = Array.from(
    { length: 4 },
    (_, index) =>
      `<path fill="${index < 1 + number ? colors.glow : colors.night}" transform="translate(${1070 + index * 42} 38)" d="M16 30L2 14Q-4 2 8 0q6 0 8 7q2-7 8-7q12 2 6 14z"/>`,
  )
  const floor = height * 0.86
  // A figure is eight dots high, so 88 and 72 put its feet on the floor with dots of 11 and 9. The
  // last one may float up to 120 above it.
  const figures = [
    figure(random, width * random.between(0.2, 0.4), floor - 88, 11, colors.paper),
    figure(random, width * random.between(0.55, 0.65), floor - 72, 9, colors.glow),
    figure(random, width * random.between(0.72, 0.88), floor - 72 - random.between(0, 120), 9, colors.glow),
  ]
  return svg(
    width,
    height,
    `${scene}<g shape-rendering="crispEdges">${figures.join('')}</g>
<rect width="${width}" height="96" fill="${colors.night}" opacity=".72"/><g fill="${colors.paper}">${line(score, 40, 0)}${line(`STAGE ${number}-${1 + Math.floor(random.next() * 4)}`, 640, 0.5)}</g>${hearts.join('')}`,
    shownSize,
  )
}

/** The title alone, on nothing. */
export function logoDraw(game: PicturedGame): string {
  const [width, height] = [800, 300]
  const { colors, alphabet } = lookOf(game)
  const [main, sub] = titleSplit(game.title)
  const title = titleSet(alphabet, main, { width: 740, height: sub ? 180 : 240, maxSize: 0.28, maxLines: 2 })
  // The subtitle counts as 62 in the centring: with a title of 180 the top is (300 - 180 - 62) / 2
  // = 29.
  const top = (height - title.height - (sub ? 62 : 0)) / 2
  const below = sub
    ? raised('t', smallLine(alphabet, sub, 400, top + title.height + 58, 50, 700), colors.glow, colors.night, 4)
    : ''
  // A logo has to be seen whole, so meet takes the place of slice. This relies on the exact words
  // that svg writes into the opening tag, where replace finds its first match.
  return svg(width, height, raised('m', titleDraw(title, 400, top), colors.paper, colors.night, 8) + below).replace(
    'xMidYMid slice',
    'xMidYMid meet',
  )
}

/*
 * Draws the SVG pictures that belong to no single game: posters, key art, achievement medals and
 * level discs. Posters and key art share one path, from a generator seeded with the name through
 * palette and scene to a fitted title. Medals and discs look up their row first and give undefined
 * for an unknown code or number. Generators are used up in a fixed order, so moving one draw
 * changes what comes after it.
 */
import { achievementRows } from '../data/achievements'
import { levels } from '../data/levels'
import { raised, svg } from './gamePictures'
import { letteringCreate, titleDraw, titleSet } from './lettering'
import { palettePick } from './palettes'
import { randomCreate } from './random'
import { sceneDraw } from './scenes'

const THEMES = ['Music', 'Racing', 'Shooter', 'Adventure', 'Puzzle', 'Platformer']

interface Poster {
  width: number
  height: number
  themes: readonly string[]
  /** Around the title: at the sides, above and below. */
  margin: number
}

function namedPictureDraw(name: string, { width, height, themes, margin }: Poster): string {
  const random = randomCreate(name)
  const colors = palettePick('ANDROID', random)
  const scene = sceneDraw(random.pick([...themes]), { width, height, colors, random, id: 'a' })
  // A poster leaves 480 by 480 inside its margins, and the height is cut to 300. Key art gets 740
  // by 300, as 540 - 2 * 110 is 320.
  const space = { width: width - 2 * margin, height: Math.min(300, height - 2 * margin), maxSize: 0.28 }
  const title = titleSet('racing', name, space)
  const raisedTitle = raised(
    'm',
    titleDraw(title, width / 2, (height - title.height) / 2),
    colors.paper,
    colors.night,
    8,
  )
  return svg(
    width,
    height,
    `${scene}<rect width="${width}" height="${height}" fill="${colors.night}" opacity=".35"/>${raisedTitle}`,
  )
}

/** A square picture with a name on it, for radio stations. */
export const posterDraw = (name: string) =>
  namedPictureDraw(name, { width: 600, height: 600, themes: THEMES, margin: 60 })

/** A wide one for challenge sets and their campaigns. */
export const keyArtDraw = (name: string) =>
  namedPictureDraw(name, {
    width: 960,
    height: 540,
    margin: 110,
    themes: name === 'Summit Trials' ? ['Summit'] : ['Summit', 'Platformer', 'Adventure', 'Music', 'Shooter'],
  })

const METALS = {
  BRONZE: ['#f0b07a', '#8a4a20'],
  SILVER: ['#e8eef5', '#76869a'],
  GOLD: ['#ffe28a', '#b07a12'],
  PLATINUM: ['#c8f6ff', '#2f8fa8'],
}

const metal = ([light, dark]: readonly string[]) =>
  `<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>`

/** A medal of the achievement's metal, with a sign of its own made of dots. */
export function achievementDraw(code: string): string | undefined {
  const achievement = achievementRows.find((row) => row.code === code)
  if (!achievement) return undefined
  const random = randomCreate(code)
  const colors = palettePick('ANDROID', random)
  let sign = ''
  // Four columns are filled by chance, more densely towards the middle (0.30, 0.42, 0.54, 0.66),
  // and mirrored to seven. Column 3 mirrors to itself, and the Set keeps it from being added
  // twice. Dots of 14.5 on a step of 14 overlap, so no seams show.
  for (let row = 0; row < 7; row++)
    for (let column = 0; column < 4; column++)
      if (random.next() < 0.3 + column * 0.12)
        for (const place of new Set([column, 6 - column]))
          sign += `M${79 + place * 14} ${79 + row * 14}h14.5v14.5h-14.5z`
  return svg(
    256,
    256,
    `${metal(METALS[achievement.tier])}<path fill="url(#a)" d="M128 8l104 60v120l-104 60l-104-60V68z"/>
<path fill="${colors.deep}" d="M128 30l85 49v98l-85 49l-85-49V79z"/><path fill="${colors.glow}" shape-rendering="crispEdges" d="${sign}"/>`,
  )
}

/**
 * Each levelTier in the level data needs an entry here, since levelDraw looks it up without a
 * check.
 */
const BELTS: Record<string, readonly [string, string]> = {
  'WHITE BELT': ['#ffffff', '#b8c0cc'],
  'YELLOW BELT': ['#ffe45c', '#c99a10'],
  'ORANGE BELT': ['#ffb057', '#c25a0c'],
  'GREEN BELT': ['#6fe09a', '#17794a'],
  'BLUE BELT': ['#74bdff', '#2448b8'],
  'PURPLE BELT': ['#c79bff', '#7a22b8'],
  'RED BELT': ['#ff8585', '#b3123c'],
  'BROWN BELT': ['#b98450', '#4f2c10'],
  'BLACK BELT': ['#5a6270', '#0c0e12'],
}

/** The number of a level on a disc in the colour of its belt. */
export function levelDraw(number: string): string | undefined {
  // Compared as text: "7" finds level 7, "07" finds nothing.
  const level = levels.find((candidate) => String(candidate.level) === number)
  if (!level) return undefined
  const digits = letteringCreate('action', number)
  // Digits 1200 units wide shrink to 0.1 to stay within 120; at 600 units the limit of 0.13 holds.
  const size = Math.min(0.13, 120 / digits.width)
  // Letters rise from their baseline, so y lies half their height below the centre.
  const [x, y] = [128 - (digits.width * size) / 2, 128 + (digits.capHeight * size) / 2]
  return svg(
    256,
    256,
    `${metal(BELTS[level.levelTier]!)}<circle cx="128" cy="128" r="118" fill="url(#a)"/><circle cx="128" cy="128" r="88" fill="#12161f"/>
<g fill="#ffffff" transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) scale(${size.toFixed(4)})">${digits.paths}</g>`,
  )
}

import { type Code, codeCreate, label, near, word } from './machineCode'
import { FIGURE_TILE, POINTS_LEFT, POINTS_TOP, screenDraw, tileOf, tilesDraw } from './screenTiles'

const CARTRIDGE_LENGTH = 32_768
const CODE_START = 0x150
const SCREEN = { columns: 20, rows: 18, mapColumns: 32 }

// In the console's memory: the points, the figure's place and the buttons of the last picture. In the battery memory:
// the starts, then the points.
export const GAME_BOY_POINTS_ADDRESS = 0xc000
const POINTS = [0x00, 0xc0] as const
const X = [0x01, 0xc0] as const
const Y = [0x02, 0xc0] as const
const BUTTONS = [0x03, 0xc0] as const
const STARTS_KEPT = [0x00, 0xa0] as const
const POINTS_KEPT = [0x01, 0xa0] as const

const COLOURS = [0x4400, 0x2c0a, 0x1812, 0x0194, 0x01a6, 0x2500, 0x5083, 0x3800]
const WHITE = 0x7fff
const BLACK = 0x0000
const ORANGE = 0x021f
const SKIN = 0x4f1f

/** Sprites are placed from a corner outside of the picture. */
const OUTSIDE_X = 8
const OUTSIDE_Y = 16

const copy = (from: string, to: number, length: number): Code[] => [
  [0x21, word(from), 0x11, to & 0xff, to >> 8, 0x01, length & 0xff, length >> 8, 0xcd, word('copy')],
]
const coloursWrite = (register: number, colours: number[]): Code[] => [
  [0x3e, 0x80, 0xe0, register],
  colours.flatMap((colour) => [0x3e, colour & 0xff, 0xe0, register + 1, 0x3e, colour >> 8, 0xe0, register + 1]),
]
/** The figure's place is in D and E. */
const figureSprite = (quarter: number): Code[] => [
  [0x7a, 0xc6, OUTSIDE_Y + Math.floor(quarter / 2) * 8, 0x22, 0x7b, 0xc6, OUTSIDE_X + (quarter % 2) * 8, 0x22],
  [0x3e, FIGURE_TILE + quarter, 0x22, 0xaf, 0x22],
]
/** The digit is in A and goes to the next free sprite. */
const digitSprite = (x: number): Code[] => [
  [0xc6, tileOf('0'), 0x57, 0x3e, POINTS_TOP + OUTSIDE_Y, 0x22, 0x3e, POINTS_LEFT + OUTSIDE_X + x, 0x22],
  [0x7a, 0x22, 0x3e, 1, 0x22],
]

function program(title: string, background: number): Code[] {
  const screen = screenDraw(title, SCREEN)
  return [
    [0xf3, 0x31, 0xfe, 0xff],
    label('dark'),
    [0xf0, 0x44, 0xfe, 144, 0x20, near('dark'), 0xaf, 0xe0, 0x40], // the picture goes off only between two pictures
    copy('tiles', 0x8000, TILES.length),
    copy('screen', 0x9800, screen.length),
    [0x21, 0x00, 0xfe, 0x06, 160, 0xaf],
    label('sprite'),
    [0x22, 0x05, 0x20, near('sprite')],
    [0x3e, 0x0a, 0xea, 0x00, 0x00], // battery memory on
    // One more start. New battery memory holds 0 or 255.
    [0xfa, STARTS_KEPT, 0x3c, 0x20, near('counted'), 0xea, POINTS_KEPT, 0x3c],
    label('counted'),
    [0xea, STARTS_KEPT, 0xfa, POINTS_KEPT, 0xea, POINTS],
    [0x3e, 72, 0xea, X, 0x3e, 96, 0xea, Y, 0xaf, 0xea, BUTTONS],
    [0x3e, 0x6c, 0xe0, 0x47, 0xe0, 0x48, 0xe0, 0x49],
    coloursWrite(0x68, [background, WHITE, WHITE, WHITE]),
    coloursWrite(0x6a, [background, BLACK, ORANGE, SKIN, background, WHITE, WHITE, WHITE]),
    [0x3e, 0x80, 0xe0, 0x26, 0x3e, 0x77, 0xe0, 0x24, 0x3e, 0x11, 0xe0, 0x25], // sound on
    [0x3e, 0x93, 0xe0, 0x40], // picture on
    label('main'),
    [0xf0, 0x44, 0xfe, 144, 0x20, near('main')],
    // B gets the directions, C the buttons.
    [0x3e, 0x20, 0xe0, 0x00, 0xf0, 0x00, 0xf0, 0x00, 0x2f, 0xe6, 0x0f, 0x47],
    [0x3e, 0x10, 0xe0, 0x00, 0xf0, 0x00, 0xf0, 0x00, 0xf0, 0x00, 0x2f, 0xe6, 0x0f, 0x4f],
    [0x21, X, 0xcb, 0x40, 0x28, 1, 0x34, 0xcb, 0x48, 0x28, 1, 0x35],
    [0x2c, 0xcb, 0x50, 0x28, 1, 0x35, 0xcb, 0x58, 0x28, 1, 0x34],
    // A pressed just now: a point and a sound.
    [0xfa, BUTTONS, 0x2f, 0xa1, 0x47, 0x79, 0xea, BUTTONS, 0xcb, 0x40, 0x28, near('drawn')],
    [0xfa, POINTS, 0x3c, 0xfe, 100, 0x20, 1, 0xaf, 0xea, POINTS, 0xea, POINTS_KEPT],
    [0x3e, 0x80, 0xe0, 0x11, 0x3e, 0xf3, 0xe0, 0x12, 0x3e, 0x83, 0xe0, 0x13, 0x3e, 0x87, 0xe0, 0x14],
    label('drawn'),
    [0xfa, Y, 0x57, 0xfa, X, 0x5f, 0x21, 0x00, 0xfe],
    [0, 1, 2, 3].map(figureSprite),
    [0xfa, POINTS, 0x06, 0],
    label('ten'),
    [0xfe, 10, 0x38, near('digits'), 0xd6, 10, 0x04, 0x18, near('ten')],
    label('digits'),
    [0x4f, 0x78, digitSprite(0), 0x79, digitSprite(8)],
    label('rest'),
    [0xf0, 0x44, 0xfe, 144, 0x28, near('rest'), 0xc3, word('main')],
    label('copy'),
    [0x2a, 0x12, 0x13, 0x0b, 0x78, 0xb1, 0x20, near('copy'), 0xc9],
    label('tiles'),
    TILES,
    label('screen'),
    screen,
  ]
}

/** Each row of a tile is a byte with the low bits of its pixels and one with the high bits. */
function tilesPack(): Buffer {
  const tiles = tilesDraw()
  const bytes = Buffer.alloc(tiles.length * 16)
  for (const [tile, pixels] of tiles.entries())
    for (const [at, colour] of pixels.entries())
      for (const plane of [0, 1])
        if ((colour >> plane) & 1) bytes[tile * 16 + (at >> 3) * 2 + plane]! |= 0x80 >> (at & 7)
  return bytes
}

const TILES = tilesPack()

/** A cartridge with battery memory: a figure that follows the pad, and a point with a sound for button A. */
export function gameBoyGame(title: string, seed: number, isColour = false): Buffer {
  const cartridge = Buffer.alloc(CARTRIDGE_LENGTH)
  cartridge.set([0x00, 0xc3, CODE_START & 0xff, CODE_START >> 8], 0x100)
  // Emulators know a cartridge by these four bytes.
  cartridge.set([0xce, 0xed, 0x66, 0x66], 0x104)
  cartridge.write(
    title
      .toUpperCase()
      .replace(/[^A-Z0-9 ]/g, '')
      .slice(0, 15),
    0x134,
    'ascii',
  )
  cartridge.set([isColour ? 0x80 : 0, 0, 0, 0, 0x03, 0, 0x02, 1], 0x143)
  codeCreate(CODE_START, program(title, COLOURS[seed % COLOURS.length]!)).copy(cartridge, CODE_START)
  for (const byte of cartridge.subarray(0x134, 0x14d)) cartridge[0x14d] = cartridge[0x14d]! - byte - 1
  return cartridge
}

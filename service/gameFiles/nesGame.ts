import { type Code, codeCreate, label, near, word } from './machineCode'
import { FIGURE_TILE, POINTS_LEFT, POINTS_TOP, screenDraw, tileOf, tilesDraw } from './screenTiles'

// Memory of the game. The first byte of the battery memory counts the starts, the second one keeps the points.
export const NES_POINTS_ADDRESS = 0x10
/** Where the figure stands. It begins at 120, 160. */
export const NES_X_ADDRESS = 0x11
export const NES_Y_ADDRESS = 0x12
const POINTS = NES_POINTS_ADDRESS
const X = NES_X_ADDRESS
const Y = NES_Y_ADDRESS
const PAD_BEFORE = 0x13
const PICTURES = 0x14
const PAD = 0x15

const ORIGIN = 0xc000
const PROGRAM_LENGTH = 16_384
const BACKGROUNDS = [0x01, 0x02, 0x03, 0x04, 0x05, 0x06, 0x07, 0x08, 0x09, 0x0a, 0x0b, 0x0c]

const PICTURE_WAIT: Code[] = [0x2c, 0x02, 0x20, 0x10, 0xfb] // BIT $2002, BPL back
const pictureAddress = (high: number): Code[] => [0xa9, high, 0x8d, 0x06, 0x20, 0xa9, 0, 0x8d, 0x06, 0x20]

/** The left or right half of the figure, eight pixels apart, in the sprite table at $0200. */
const figureSprite = (sprite: number): Code[] => [
  [0xa5, Y, 0x18, 0x69, sprite < 2 ? 0 : 8, 0x8d, sprite * 4, 0x02],
  [0xa5, X, 0x18, 0x69, (sprite % 2) * 8, 0x8d, sprite * 4 + 3, 0x02],
]

const program = (title: string, background: number): Code[] => [
  label('start'),
  [0x78, 0xd8, 0xa2, 0xff, 0x9a, 0xe8, 0x8e, 0x00, 0x20, 0x8e, 0x01, 0x20], // picture off
  PICTURE_WAIT,
  PICTURE_WAIT,
  pictureAddress(0x3f),
  label('colour'),
  [0xbd, word('colours'), 0x8d, 0x07, 0x20, 0xe8, 0xe0, 32, 0xd0, near('colour')],
  pictureAddress(0x20),
  // The address of the screen goes to $00, then its four pages to the picture memory.
  [0xad, word('screenAt'), 0x85, 0x00, 0xad, word('screenAt', 1), 0x85, 0x01, 0xa2, 4, 0xa0, 0],
  label('tile'),
  [0xb1, 0x00, 0x8d, 0x07, 0x20, 0xc8, 0xd0, near('tile'), 0xe6, 0x01, 0xca, 0xd0, near('tile')],
  // Sprites that are not used stand below the picture.
  [0xa9, 0xff],
  label('sprite'),
  [0x9d, 0x00, 0x02, 0xe8, 0xd0, near('sprite')],
  label('used'),
  [0xbd, word('sprites'), 0x9d, 0x00, 0x02, 0xe8, 0xe0, 24, 0xd0, near('used')],
  // One more start. New battery memory holds 0 or 255.
  [0xae, 0x00, 0x60, 0xe8, 0xd0, near('counted'), 0x8e, 0x01, 0x60, 0xe8],
  label('counted'),
  [0x8e, 0x00, 0x60, 0xad, 0x01, 0x60, 0x85, POINTS],
  [0xa9, 120, 0x85, X, 0xa9, 160, 0x85, Y, 0xa9, 0, 0x85, PAD_BEFORE, 0xa9, 1, 0x8d, 0x15, 0x40],
  [0xa9, 0x80, 0x8d, 0x00, 0x20, 0xa9, 0x1e, 0x8d, 0x01, 0x20], // picture on
  label('main'),
  [0xa5, PICTURES],
  label('wait'),
  [0xc5, PICTURES, 0xf0, near('wait')],
  [0xa9, 0, 0x8d, 0x03, 0x20, 0x8d, 0x05, 0x20, 0x8d, 0x05, 0x20, 0xa9, 2, 0x8d, 0x14, 0x40],
  // The pad, one button after another, A first.
  [0xa9, 1, 0x8d, 0x16, 0x40, 0xa9, 0, 0x8d, 0x16, 0x40, 0xa2, 8],
  label('button'),
  [0xad, 0x16, 0x40, 0x4a, 0x26, PAD, 0xca, 0xd0, near('button')],
  [0xa5, PAD, 0x4a, 0x90, 2, 0xe6, X, 0x4a, 0x90, 2, 0xc6, X, 0x4a, 0x90, 2, 0xe6, Y, 0x4a, 0x90, 2, 0xc6, Y],
  // A pressed just now: a point and a sound.
  [0xa5, PAD_BEFORE, 0x49, 0xff, 0x25, PAD, 0x10, near('drawn')],
  [0xe6, POINTS, 0xa5, POINTS, 0xc9, 100, 0xd0, near('kept'), 0xa9, 0, 0x85, POINTS],
  label('kept'),
  [0x8d, 0x01, 0x60],
  [0xa9, 0x85, 0x8d, 0x00, 0x40, 0xa9, 8, 0x8d, 0x01, 0x40, 0xa9, 0x7e, 0x8d, 0x02, 0x40, 0xa9, 8, 0x8d, 0x03, 0x40],
  label('drawn'),
  [0xa5, PAD, 0x85, PAD_BEFORE],
  [0, 1, 2, 3].map(figureSprite),
  // The points as two digits.
  [0xa5, POINTS, 0xa2, 0],
  label('ten'),
  [0xc9, 10, 0x90, near('digits'), 0xe9, 10, 0xe8, 0xd0, near('ten')],
  label('digits'),
  [0x18, 0x69, tileOf('0'), 0x8d, 0x15, 0x02, 0x8a, 0x18, 0x69, tileOf('0'), 0x8d, 0x11, 0x02],
  [0x4c, word('main')],
  label('picture'),
  [0xe6, PICTURES, 0x40],
  label('colours'),
  [
    background,
    0x30,
    0x10,
    0x20,
    background,
    0x30,
    0x10,
    0x20,
    background,
    0x30,
    0x10,
    0x20,
    background,
    0x30,
    0x10,
    0x20,
  ],
  [
    background,
    0x0f,
    0x27,
    0x36,
    background,
    0x30,
    0x10,
    0x20,
    background,
    0x30,
    0x10,
    0x20,
    background,
    0x30,
    0x10,
    0x20,
  ],
  label('sprites'),
  [0, 1, 2, 3].map((quarter) => [0, FIGURE_TILE + quarter, 0, 0]),
  [0, 8].map((x) => [POINTS_TOP - 1, tileOf('0'), 1, POINTS_LEFT + x]),
  label('screenAt'),
  word('screen'),
  label('screen'),
  screenDraw(title, { columns: 32, rows: 30, mapColumns: 32 }),
  Array<number>(64).fill(0),
]

/** Each row of a tile is one byte for the low bits of its pixels; the high bits follow eight rows later. */
export function nesTilesPack(): Buffer {
  const tiles = Buffer.alloc(8192)
  for (const [tile, pixels] of tilesDraw().entries())
    for (const [at, colour] of pixels.entries())
      for (const plane of [0, 1])
        if ((colour >> plane) & 1) tiles[tile * 16 + plane * 8 + (at >> 3)]! |= 0x80 >> (at & 7)
  return tiles
}
const TILES = nesTilesPack()

/** A cartridge with battery memory: a figure that follows the pad, and a point with a sound for button A. */
export function nesGame(title: string, seed: number): Buffer {
  const header = Buffer.from([0x4e, 0x45, 0x53, 0x1a, 1, 1, 0x02, 0, 0, 0, 0, 0, 0, 0, 0, 0])
  const code = codeCreate(ORIGIN, [
    ...program(title, BACKGROUNDS[seed % BACKGROUNDS.length]!),
    label('vectors'),
    [word('picture'), word('start'), word('start')],
  ])
  const cartridge = Buffer.alloc(PROGRAM_LENGTH)
  code.copy(cartridge, 0, 0, code.length - 6)
  code.copy(cartridge, PROGRAM_LENGTH - 6, code.length - 6)
  return Buffer.concat([header, cartridge, TILES])
}

import { type Code, codeCreate, label, near, word } from './machineCode'
import { FIGURE_TILE, POINTS_LEFT, POINTS_TOP, screenDraw, tileOf, tilesDraw } from './screenTiles'

// Memory of the game. The first byte of the battery memory counts the starts, the second one keeps the points.
const POINTS = 0x10
const X = 0x11
const Y = 0x12
const BUTTON_BEFORE = 0x13
const STARTS_SAVED = [0, 0, 0x70]
const POINTS_SAVED = [1, 0, 0x70]

const ORIGIN = 0x8000
const CARTRIDGE_LENGTH = 32_768
const HEADER_AT = 0x7fc0
/** In the picture memory, which counts in words. */
const MAP = 0x4000
const FIGURE_TILES = 0x6000
const POINTS_AT = MAP + (POINTS_TOP / 8) * 32 + POINTS_LEFT / 8

const BACKGROUNDS = [0x4400, 0x2c0a, 0x1812, 0x0194, 0x01a6, 0x2500, 0x5083, 0x3800]
const WHITE = 0x7fff
const BLACK = 0x0000
const ORANGE = 0x021f
const SKIN = 0x4f1f

const halfWord = (value: number) => [value & 0xff, value >> 8]
const register = (at: number, ...values: number[]): Code[] => values.map((value) => [0xa9, value, 0x8d, at, 0x21])
const pictureAddress = (address: number): Code[] => [0xa2, halfWord(address), 0x8e, 0x16, 0x21]

/** Sends the bytes at the place, two at a time. */
const pictureCopy = (place: string, address: number, length: number): Code[] => [
  [pictureAddress(address), 0xa2, 0, 0],
  label(`${place}Next`),
  [0xbd, word(place), 0x8d, 0x18, 0x21, 0xe8, 0xbd, word(place), 0x8d, 0x19, 0x21, 0xe8],
  [0xe0, halfWord(length), 0xd0, near(`${place}Next`)],
]
const coloursCopy = (place: string, first: number): Code[] => [
  [register(0x21, first), 0xa2, 0, 0],
  label(`${place}Next`),
  [0xbd, word(place), 0x8d, 0x22, 0x21, 0xe8, 0xe0, 8, 0, 0xd0, near(`${place}Next`)],
]

interface Picture {
  tiles: Buffer
  figure: Buffer
  map: Buffer
}

const program = ({ tiles, figure, map }: Picture, background: number): Code[] => [
  label('start'),
  // All of the processor, with registers of 8 bits for values and of 16 bits for places.
  [0x78, 0x18, 0xfb, 0xc2, 0x10, 0xe2, 0x20, 0xa2, 0xff, 0x1f, 0x9a],
  [register(0x00, 0x8f), register(0x01, FIGURE_TILES >> 13), register(0x05, 0), register(0x06, 0)], // picture off
  [register(0x07, MAP >> 8), register(0x0b, 0), register(0x0d, 0, 0), register(0x0e, 0, 0), register(0x15, 0x80)],
  [register(0x23, 0), register(0x25, 0), register(0x2c, 0x11), register(0x2e, 0), register(0x2f, 0)],
  [register(0x30, 0x30), register(0x31, 0), register(0x33, 0)],
  pictureCopy('tiles', 0, tiles.length),
  pictureCopy('figure', FIGURE_TILES, figure.length),
  pictureCopy('map', MAP, map.length),
  coloursCopy('colours', 0),
  coloursCopy('figureColours', 128),
  // The first sprite is the figure, all others stand below the picture.
  [0xa2, 0, 0, 0x8e, 0x02, 0x21, register(0x04, 120, 160, 0, 0x30), 0xa2, 127, 0],
  label('sprite'),
  [register(0x04, 0, 240, 0, 0), 0xca, 0xd0, near('sprite'), register(0x04, 2), 0xa2, 31, 0],
  label('size'),
  [register(0x04, 0), 0xca, 0xd0, near('size')],
  // One more start. New battery memory holds 0 or 255.
  [0xaf, STARTS_SAVED, 0x1a, 0xd0, near('counted'), 0x8f, POINTS_SAVED, 0x1a],
  label('counted'),
  [0x8f, STARTS_SAVED, 0xaf, POINTS_SAVED, 0x85, POINTS],
  [0xa9, 120, 0x85, X, 0xa9, 160, 0x85, Y, 0x64, BUTTON_BEFORE, 0xa9, 1, 0x8d, 0x00, 0x42],
  register(0x00, 0x0f), // picture on
  label('main'),
  [0xad, 0x12, 0x42, 0x30, near('main')],
  label('wait'),
  [0xad, 0x12, 0x42, 0x10, near('wait')],
  label('pad'),
  [0xad, 0x12, 0x42, 0x4a, 0xb0, near('pad'), 0xad, 0x19, 0x42],
  [0x4a, 0x90, 2, 0xe6, X, 0x4a, 0x90, 2, 0xc6, X, 0x4a, 0x90, 2, 0xe6, Y, 0x4a, 0x90, 2, 0xc6, Y],
  // A pressed just now: a point.
  [0xa5, BUTTON_BEFORE, 0x49, 0xff, 0x2d, 0x18, 0x42, 0x10, near('drawn')],
  [0xe6, POINTS, 0xa5, POINTS, 0xc9, 100, 0xd0, near('kept'), 0x64, POINTS],
  label('kept'),
  [0xa5, POINTS, 0x8f, POINTS_SAVED],
  label('drawn'),
  [0xad, 0x18, 0x42, 0x85, BUTTON_BEFORE],
  [0xa2, 0, 0, 0x8e, 0x02, 0x21, 0xa5, X, 0x8d, 0x04, 0x21, 0xa5, Y, 0x8d, 0x04, 0x21],
  // The points as two digits.
  [pictureAddress(POINTS_AT), 0xa5, POINTS, 0xa2, 0, 0],
  label('ten'),
  [0xc9, 10, 0x90, near('digits'), 0xe9, 10, 0xe8, 0xd0, near('ten')],
  label('digits'),
  [0x48, 0x8a, 0x18, 0x69, tileOf('0'), 0x8d, 0x18, 0x21, 0x9c, 0x19, 0x21],
  [0x68, 0x18, 0x69, tileOf('0'), 0x8d, 0x18, 0x21, 0x9c, 0x19, 0x21, 0x4c, word('main')],
  label('interrupt'),
  0x40,
  [label('tiles'), tiles, label('figure'), figure, label('map'), map],
  [label('colours'), [background, WHITE, WHITE, WHITE].map(halfWord)],
  [label('figureColours'), [0, BLACK, ORANGE, SKIN].map(halfWord)],
]

/** Two bytes for each row of a tile: the low bits of its pixels, then the high ones. */
const tilePack = (pixels: number[]) =>
  Buffer.from(
    Array.from({ length: 16 }, (_, at) =>
      pixels
        .slice((at >> 1) * 8, (at >> 1) * 8 + 8)
        .reduce((byte, pixel) => (byte << 1) | ((pixel >> (at & 1)) & 1), 0),
    ),
  )

function pictureCreate(title: string): Picture {
  const tiles = tilesDraw().map(tilePack)
  // A sprite's tiles have four bits a pixel, and those of its lower half follow sixteen tiles later.
  const figure = Buffer.alloc(18 * 32)
  for (const [quarter, place] of [0, 1, 16, 17].entries()) tiles[FIGURE_TILE + quarter]!.copy(figure, place * 32)
  const signs = screenDraw(title, { columns: 32, rows: 28, mapColumns: 32 })
  const map = Buffer.alloc(32 * 32 * 2)
  for (const [at, sign] of signs.entries()) map[at * 2] = sign
  return { tiles: Buffer.concat(tiles), figure, map }
}

/** A cartridge with battery memory: a figure that follows the pad, and a point for button A. */
export function snesGame(title: string, seed: number): Buffer {
  const vectors = [label('vectors'), word('interrupt'), word('start')]
  const code = codeCreate(ORIGIN, [
    ...program(pictureCreate(title), BACKGROUNDS[seed % BACKGROUNDS.length]!),
    ...vectors,
  ])
  const cartridge = Buffer.alloc(CARTRIDGE_LENGTH)
  code.copy(cartridge, 0, 0, code.length - 4)
  const [interrupt, start] = [code.readUInt16LE(code.length - 4), code.readUInt16LE(code.length - 2)]
  const name = title.toUpperCase().replace(/[^A-Z0-9 ]/g, '')
  cartridge.write(name.slice(0, 21).padEnd(21), HEADER_AT, 'ascii')
  // Its layout, battery memory, 32 kB of program, 2 kB of memory, sold in America.
  Buffer.from([0x20, 0x02, 0x05, 0x01, 0x01, 0x33, 0x00]).copy(cartridge, HEADER_AT + 21)
  for (let at = 0x7fe4; at < 0x8000; at += 2) cartridge.writeUInt16LE(interrupt, at)
  cartridge.writeUInt16LE(start, 0x7ffc)
  // The checksum and its opposite, which add 510 to it whatever they are.
  const sum = (cartridge.reduce((total, byte) => total + byte, 0) + 510) & 0xffff
  cartridge.writeUInt16LE(sum ^ 0xffff, HEADER_AT + 28)
  cartridge.writeUInt16LE(sum, HEADER_AT + 30)
  return cartridge
}

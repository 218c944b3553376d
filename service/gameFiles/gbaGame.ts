/*
 * Builds a Game Boy Advance cartridge: small helpers encode ARM instructions, `program` strings
 * them into the game, and `gbaGame` puts a header before them and the colours, tiles and screen
 * map after. The addresses of that data are written into the instructions, so the data starts at a
 * fixed place, whatever the length of the code. When it runs, the game copies the data to video
 * memory, counts the start in battery memory, and then goes round one loop per picture that reads
 * the pad, moves the figure, scores and places the sprites.
 */
import { branch, type Code, codeCreate, label } from './machineCode'
import { FIGURE_TILE, POINTS_LEFT, POINTS_TOP, screenDraw, tileOf, tilesDraw } from './screenTiles'

const CODE_START = 0xc0
const DATA_START = 0x600
const CARTRIDGE = 0x0800_0000
const REGISTERS = 0x0400_0000
const MEMORY = 0x0300_0000
const SAVE_MEMORY = 0x0e00_0000
const COLOURS = 0x0500_0000
const FIGURE_COLOURS = 0x0500_0200
const TILES = 0x0600_0000
const MAP = 0x0600_4000
const FIGURE_TILES = 0x0601_0000
const SPRITES = 0x0700_0000
/**
 * The count itself stays in a register. This byte is written at the start and after each point but
 * not read back, so changing it does not change the score.
 */
export const GBA_POINTS_ADDRESS = MEMORY

const BACKGROUNDS = [0x4400, 0x2c0a, 0x1812, 0x0194, 0x01a6, 0x2500, 0x5083, 0x3800]
const WHITE = 0x7fff
const BLACK = 0x0000
const ORANGE = 0x021f
const SKIN = 0x4f1f

// The processor's registers, by what the game keeps in them.
const A = 0
const B = 1
const C = 2
const D = 3
/**
 * Registers from here on keep their values between passes of the main loop. The four before are
 * scratch: `set`, `copy`, `halfSet` and `digitSprite` overwrite some of them without saving.
 */
const POINTS = 4
const X = 5
const Y = 6
const BUTTONS_BEFORE = 7
const BUTTONS = 8
const KEYS = 9
const RAM = 10
const SAVE = 11
const IO = 12

const ALWAYS = 0xe
const EQUAL = 0x0
const NOT_EQUAL = 0x1
const NOT_LESS = 0x2

const instruction = (value: number, condition = ALWAYS): Code[] => {
  const bytes = Buffer.alloc(4)
  // A condition of 8 or more sets the sign bit of a JavaScript number, and `>>> 0` makes it the
  // unsigned value that the write accepts.
  bytes.writeUInt32LE((value | (condition << 28)) >>> 0)
  return [bytes]
}
/**
 * For arithmetic, `value` is a byte in bits 0 to 7 and half its rotation to the right in bits 8 to
 * 11. So (10 << 8) | 1 is 1 rotated by 20, or 0x1000, and a plain 256 would be read as 0.
 */
const three = (kind: number) => (to: number, from: number, value: number, condition?: number) =>
  instruction((kind << 20) | (from << 16) | (to << 12) | value, condition)
const [add, subtract, subtractAndCompare, and] = [three(0x28), three(0x24), three(0x25), three(0x20)]
const move = (to: number, value: number, condition?: number) => three(0x3a)(to, 0, value, condition)
const compare = (from: number, value: number) => three(0x35)(0, from, value)
const test = (from: number, value: number) => three(0x31)(0, from, value)
/**
 * These instructions split their offset into two groups of four bits around the fixed 0xb0, so it
 * must stay between 0 and 255: 0x84 becomes 0x8b4.
 */
const half =
  (kind: number) =>
  (register: number, at: number, offset = 0) =>
    instruction((kind << 20) | (at << 16) | (register << 12) | ((offset & 0xf0) << 4) | 0xb0 | (offset & 0xf))
const [halfLoad, halfStore, halfLoadNext, halfStoreNext] = [half(0x1d), half(0x1c), half(0x0d), half(0x0c)]
const [byteLoad, byteStore, wordStoreNext] = [three(0x5d), three(0x5c), three(0x48)]
const jump = (to: string, condition = ALWAYS) => branch((condition << 4) | 0xa, to)

/** A constant is put together from its bytes. */
const set = (to: number, value: number): Code[] => [
  move(to, value & 0xff),
  [1, 2, 3].map((at) => {
    const byte = (value >>> (at * 8)) & 0xff
    // Rotating right by 24, 16 or 8 moves the byte up to its place, and zero bytes need no
    // instruction. 0x0400_0000 takes two: move 0, then combine with 4 rotated by 8.
    return byte ? three(0x38)(to, to, ((16 - at * 4) << 8) | byte) : []
  }),
]
const halfSet = (offset: number, value: number): Code[] => [set(A, value), halfStore(A, IO, offset)]

/**
 * Copies two bytes at a time, as video memory does not take single bytes properly. The length must
 * be even and above zero, because the count is tested only after the first copy.
 */
const copy = (from: number, to: number, length: number): Code[] => {
  // Labels share one namespace, so the destination keeps them apart; two copies to the same
  // address would clash.
  const name = `copy${to}`
  return [
    [set(A, from), set(B, to), set(C, length / 2), label(name)],
    [halfLoadNext(D, A, 2), halfStoreNext(D, B, 2), subtractAndCompare(C, C, 1), jump(name, NOT_EQUAL)],
  ]
}

/** Its address is in B; the tile in `tile` is a register. */
const digitSprite = (sprite: number, tile: number): Code[] => [
  [move(D, POINTS_TOP), halfStore(D, B, sprite * 8), move(D, POINTS_LEFT + (sprite - 1) * 8)],
  [
    halfStore(D, B, sprite * 8 + 2),
    add(D, tile, tileOf('0')),
    add(D, D, (10 << 8) | 1),
    halfStore(D, B, sprite * 8 + 4),
  ],
]

const program = (data: Record<'colours' | 'tiles' | 'map', { at: number; length: number }>): Code[] => [
  [set(IO, REGISTERS), set(KEYS, REGISTERS + 0x100), set(RAM, MEMORY), set(SAVE, SAVE_MEMORY)],
  copy(data.colours.at, COLOURS, 32),
  copy(data.colours.at + 32, FIGURE_COLOURS, 64),
  copy(data.tiles.at, TILES, data.tiles.length),
  copy(data.tiles.at, FIGURE_TILES, data.tiles.length),
  copy(data.map.at, MAP, data.map.length),
  [set(B, SPRITES), move(C, 128), set(D, 0x0200)],
  label('sprite'),
  [wordStoreNext(D, B, 8), subtractAndCompare(C, C, 1), jump('sprite', NOT_EQUAL)],
  // One more start. New battery memory holds 0 or 255.
  [byteLoad(A, SAVE, 0), add(A, A, 1), and(A, A, 0xff), compare(A, 0), jump('counted', NOT_EQUAL)],
  [byteStore(A, SAVE, 1), move(A, 1)],
  label('counted'),
  [byteStore(A, SAVE, 0), byteLoad(POINTS, SAVE, 1), byteStore(POINTS, RAM, 0)],
  [move(X, 112), move(Y, 116), move(BUTTONS_BEFORE, 0)],
  [halfSet(0x84, 0x80), halfSet(0x80, 0x1177), halfSet(0x82, 2), halfSet(0x08, 0x0800), halfSet(0x00, 0x1140)],
  label('main'),
  [halfLoad(A, IO, 6), compare(A, 160), jump('main', EQUAL)],
  label('wait'),
  [halfLoad(A, IO, 6), compare(A, 160), jump('wait', NOT_EQUAL)],
  [halfLoad(A, KEYS, 0x30), instruction(0x01e0_0000 | (BUTTONS << 12) | A)], // a pressed button reads 0
  [test(BUTTONS, 16), add(X, X, 1, NOT_EQUAL), test(BUTTONS, 32), subtract(X, X, 1, NOT_EQUAL)],
  [test(BUTTONS, 128), add(Y, Y, 1, NOT_EQUAL), test(BUTTONS, 64), subtract(Y, Y, 1, NOT_EQUAL)],
  // A pressed just now: a point and a sound.
  [instruction(0x01c0_0000 | (BUTTONS << 16) | (A << 12) | BUTTONS_BEFORE)],
  [instruction(0x01a0_0000 | (BUTTONS_BEFORE << 12) | BUTTONS), test(A, 1), jump('drawn', EQUAL)],
  [add(POINTS, POINTS, 1), compare(POINTS, 100), move(POINTS, 0, EQUAL)],
  [byteStore(POINTS, SAVE, 1), byteStore(POINTS, RAM, 0)],
  [halfSet(0x60, 8), halfSet(0x62, 0xf380), halfSet(0x64, 0x8783)],
  label('drawn'),
  [set(B, SPRITES), and(D, Y, 0xff), halfStore(D, B, 0), and(D, X, 0xff), three(0x38)(D, D, (9 << 8) | 1)],
  [halfStore(D, B, 2), move(D, FIGURE_TILE), halfStore(D, B, 4)],
  [instruction(0x01a0_0000 | (A << 12) | POINTS), move(C, 0)],
  label('ten'),
  [compare(A, 10), subtract(A, A, 10, NOT_LESS), add(C, C, 1, NOT_LESS), jump('ten', NOT_LESS)],
  [digitSprite(1, C), digitSprite(2, A), jump('main')],
]

const halves = (values: Iterable<number>) => Buffer.from(Uint16Array.from(values).buffer)

/** A cartridge with battery memory: a figure that follows the pad, and a point with a sound for button A. */
export function gbaGame(title: string, seed: number): Buffer {
  const background = BACKGROUNDS[seed % BACKGROUNDS.length]!
  // Fills up to sixteen colours, 32 bytes, so that the offsets and lengths of the colour copies in
  // `program` hold.
  const palette = (...colours: number[]) => [background, ...colours, ...Array<number>(15 - colours.length).fill(WHITE)]
  const parts = {
    colours: halves([...palette(WHITE), ...palette(BLACK, ORANGE, SKIN), ...palette(WHITE)]),
    // Two pixels a byte, the left one in its low half.
    tiles: Buffer.from(
      tilesDraw().flatMap((pixels) =>
        Array.from({ length: 32 }, (_, at) => pixels[at * 2]! | (pixels[at * 2 + 1]! << 4)),
      ),
    ),
    map: halves(screenDraw(title, { columns: 30, rows: 20, mapColumns: 32 })),
  }
  let at = CARTRIDGE + DATA_START
  // Hands out addresses one after another, so the calls must follow the order in which the parts
  // are joined at the end. The colours take 96 bytes from 0x0800_0600, which puts the tiles at
  // 0x0800_0660.
  const place = ({ length }: Buffer) => {
    at += length
    return { at: at - length, length }
  }
  // Origin 0 is enough here, because branches are relative and data addresses arrive complete.
  const code = codeCreate(
    0,
    program({ colours: place(parts.colours), tiles: place(parts.tiles), map: place(parts.map) }),
  )
  if (CODE_START + code.length > DATA_START) throw new Error('The code reaches into the data')
  const head = Buffer.alloc(DATA_START)
  // The branch counts from two instructions ahead: 8 + 0x2e * 4 = 0xc0, which is `CODE_START`.
  head.writeUInt32LE(0xea00_002e) // to the code
  head.write(
    title
      .toUpperCase()
      .replace(/[^A-Z0-9 ]/g, '')
      .slice(0, 12),
    0xa0,
    'ascii',
  )
  head.write('AVNE00', 0xac, 'ascii')
  head[0xb2] = 0x96
  // The header's check byte, which needs all bytes from 0xa0 to 0xbc in place first. The buffer
  // keeps only the low eight bits of the negative sum.
  head[0xbd] = -(head.subarray(0xa0, 0xbd).reduce((sum, byte) => sum + byte, 0) + 0x19)
  code.copy(head, CODE_START)
  // By this text emulators know the kind of the battery memory.
  return Buffer.concat([head, parts.colours, parts.tiles, parts.map, Buffer.from('SRAM_V113\0\0\0')])
}

// Games that trackers follow: their memory tells of a run through the game whose name they bear. START goes to the next
// scene and writes its bytes, and walking out of the picture leads to the next room.
import { type Code, codeCreate, label, near, word } from './machineCode'
import { nesTilesPack } from './nesGame'
import { FIGURE_TILE, POINTS_LEFT, POINTS_TOP, screenDraw, tileOf } from './screenTiles'

/** Bytes of the console's memory, by address. All others of a scene are 0. */
export type Scene = Readonly<Record<number, number>>

export interface SceneGame {
  scenes: readonly Scene[]
  /** The byte that the picture shows as a number, such as the selected weapon. */
  shown: number
  /** What a way out of the picture adds to which byte. */
  sides?: Partial<Record<'left' | 'right' | 'up' | 'down', readonly [address: number, step: number]>>
  /** The bytes that tell how far the player is from the left and from the upper way out of the picture. */
  position?: readonly [x: number, y: number]
  /** Obeys the game's own list of picture updates: its address, and the byte whose highest bit asks for it. */
  updates?: { list: number; flags: number }
  /** More entries of the sprite table, from the sixth on. */
  sprites?: readonly (readonly [y: number, tile: number, look: number, x: number])[]
}

// No tracker looks into this page. Everything else belongs to the scenes.
export const SCENE_POINTS_ADDRESS = 0x0500
const POINTS = 0
const X = 1
const Y = 2
const PAD_BEFORE = 3
const PICTURES = 4
const PAD = 5
const ENTRY = 6
const START_BEFORE = 7
/** How far to the left and up the player can go. */
const LEFT = 8
const TOP = 24
/** A store instruction in memory, whose address can be changed. */
const STORE = 0x20
const variable = (place: number): Code[] => [(SCENE_POINTS_ADDRESS & 0xff) | place, SCENE_POINTS_ADDRESS >> 8]
const address = (value: number): Code[] => [value & 0xff, value >> 8]

const ORIGIN = 0x8000
const PROGRAM_LENGTH = 32_768
const PICTURE_WAIT: Code[] = [0x2c, 0x02, 0x20, 0x10, 0xfb]
const pictureAddress = (high: number): Code[] => [0xa9, high, 0x8d, 0x06, 0x20, 0xa9, 0, 0x8d, 0x06, 0x20]

/** A page of the program to the picture memory. */
const pageCopy = (name: string, from: string, page: number): Code[] => [
  [0xa2, 0],
  label(name),
  [0xbd, word(from, page * 256), 0x8d, 0x07, 0x20, 0xe8, 0xd0, near(name)],
]

const figureSprite = (sprite: number): Code[] => [
  [0xad, variable(Y), 0x18, 0x69, sprite < 2 ? 0 : 8, 0x8d, sprite * 4, 0x02],
  [0xad, variable(X), 0x18, 0x69, (sprite % 2) * 8, 0x8d, sprite * 4 + 3, 0x02],
]

/** A direction of the pad, whose bit is the next of the accumulator: one step, or out of the picture. */
function step(name: string, place: number, isForward: boolean, edge: number, other: number, side?: readonly number[]) {
  const [at = 0, change = 0] = side ?? []
  const leave: Code[] = side
    ? [0xad, address(at), 0x18, 0x69, change & 0xff, 0x8d, address(at), 0xa9, other, 0x8d, variable(place)]
    : []
  return [
    [0x4a, 0x48, 0x90, near(name)],
    [0xad, variable(place), 0xc9, edge, 0xf0, near(`${name}Out`), isForward ? 0xee : 0xce, variable(place)],
    [0x4c, word(name)],
    label(`${name}Out`),
    leave,
    label(name),
    0x68,
  ]
}

const digits = (name: string, sprite: number): Code[] => [
  [0xa2, 0],
  label(name),
  [0xc9, 10, 0x90, 6, 0xe9, 10, 0xe8, 0x4c, word(name)],
  [0x18, 0x69, tileOf('0'), 0x8d, sprite * 4 + 5, 0x02, 0x8a, 0x18, 0x69, tileOf('0'), 0x8d, sprite * 4 + 1, 0x02],
]

function program(title: string, { scenes, shown, sides = {}, position, updates, sprites = [] }: SceneGame): Code[] {
  const entries = scenes.flatMap((scene) => [
    ...Object.entries(scene).map(([at, value]) => ({ at: Number(at), value })),
    { at: 0xff00, value: 0 }, // the end of the scene
  ])
  if (entries.length > 255) throw new Error(`${title} has more bytes than its table can hold`)
  const spriteTable = [
    ...[0, 1, 2, 3].map((quarter) => [0, FIGURE_TILE + quarter, 0, 0]),
    ...[0, 8].map((x) => [POINTS_TOP - 1, tileOf('0'), 1, POINTS_LEFT + x]),
    ...[0, 8].map((x) => [POINTS_TOP + 15, tileOf('0'), 1, POINTS_LEFT + x]),
    ...sprites,
  ]
  return [
    label('start'),
    [0x78, 0xd8, 0xa2, 0xff, 0x9a, 0xe8, 0x8e, 0x00, 0x20, 0x8e, 0x01, 0x20],
    PICTURE_WAIT,
    PICTURE_WAIT,
    // The tiles go into picture memory, where the game can change them.
    pictureAddress(0),
    [0, 1, 2, 3, 4, 5].map((page) => pageCopy(`tiles${page}`, 'tiles', page)),
    pictureAddress(0x3f),
    [0xa2, 0],
    label('colour'),
    [0xbd, word('colours'), 0x8d, 0x07, 0x20, 0xe8, 0xe0, 32, 0xd0, near('colour')],
    pictureAddress(0x20),
    [0, 1, 2, 3].map((page) => pageCopy(`screen${page}`, 'screen', page)),
    [0xa9, 0xff, 0xa2, 0],
    label('sprite'),
    [0x9d, 0x00, 0x02, 0xe8, 0xd0, near('sprite')],
    label('used'),
    [0xbd, word('sprites'), 0x9d, 0x00, 0x02, 0xe8, 0xe0, spriteTable.length * 4, 0xd0, near('used')],
    // STA and RTS, with the address to come between them.
    [0xa9, 0x8d, 0x8d, variable(STORE), 0xa9, 0x60, 0x8d, variable(STORE + 3)],
    // One more start, as in the other games of the demo library.
    [0xae, 0x00, 0x60, 0xe8, 0xd0, near('counted'), 0x8e, 0x01, 0x60, 0xe8],
    label('counted'),
    [0x8e, 0x00, 0x60, 0xad, 0x01, 0x60, 0x8d, variable(POINTS)],
    [0xa9, 120, 0x8d, variable(X), 0xa9, 160, 0x8d, variable(Y)],
    [
      0xa9,
      0,
      0x8d,
      variable(PAD_BEFORE),
      0x8d,
      variable(ENTRY),
      0x8d,
      variable(START_BEFORE),
      0xa9,
      1,
      0x8d,
      0x15,
      0x40,
    ],
    [0xa9, 0x80, 0x8d, 0x00, 0x20, 0xa9, 0x1e, 0x8d, 0x01, 0x20],
    label('main'),
    [0xad, variable(PICTURES)],
    label('wait'),
    [0xcd, variable(PICTURES), 0xf0, near('wait')],
    // The pad, one button after another, A first.
    [0xa9, 1, 0x8d, 0x16, 0x40, 0xa9, 0, 0x8d, 0x16, 0x40, 0xa2, 8],
    label('button'),
    [0xad, 0x16, 0x40, 0x4a, 0x2e, variable(PAD), 0xca, 0xd0, near('button')],
    [0xad, variable(PAD)],
    step('right', X, true, 240, LEFT, sides.right),
    step('left', X, false, LEFT, 240, sides.left),
    step('down', Y, true, 208, TOP, sides.down),
    step('up', Y, false, TOP, 208, sides.up),
    // START pressed just now: the next scene.
    [
      0x29,
      1,
      0xcd,
      variable(START_BEFORE),
      0x8d,
      variable(START_BEFORE),
      0xf0,
      near('sceneKept'),
      0x4a,
      0x90,
      near('sceneKept'),
    ],
    [0x20, word('sceneNext')],
    label('sceneKept'),
    // A pressed just now: a point and a sound.
    [0xad, variable(PAD_BEFORE), 0x49, 0xff, 0x2d, variable(PAD), 0x10, near('drawn')],
    [0xee, variable(POINTS), 0xad, variable(POINTS), 0xc9, 100, 0xd0, near('kept'), 0xa9, 0, 0x8d, variable(POINTS)],
    label('kept'),
    [0x8d, 0x01, 0x60],
    [0xa9, 0x85, 0x8d, 0x00, 0x40, 0xa9, 8, 0x8d, 0x01, 0x40, 0xa9, 0x7e, 0x8d, 0x02, 0x40, 0xa9, 8, 0x8d, 0x03, 0x40],
    label('drawn'),
    [0xad, variable(PAD), 0x8d, variable(PAD_BEFORE)],
    position?.map((at, axis) => [0xad, variable([X, Y][axis]!), 0x38, 0xe9, [LEFT, TOP][axis]!, 0x8d, address(at)]) ??
      [],
    [0, 1, 2, 3].map(figureSprite),
    [0xad, variable(POINTS)],
    digits('pointsTen', 4),
    [0xad, address(shown)],
    digits('shownTen', 6),
    [0x4c, word('main')],

    // All pages that scenes write to are emptied first: 0, 3, 4, 6 and 7.
    label('sceneNext'),
    [0xa9, 0, 0xaa],
    label('empty'),
    [0x95, 0, ...[3, 4, 6, 7].flatMap((page) => [0x9d, 0, page]), 0xe8, 0xd0, near('empty')],
    [0xae, variable(ENTRY)],
    label('entry'),
    [0xbd, word('entryHigh'), 0x30, near('sceneEnd'), 0x8d, variable(STORE + 2)],
    [0xbd, word('entryLow'), 0x8d, variable(STORE + 1), 0xbd, word('entryValue'), 0x20, variable(STORE)],
    [0xe8, 0x4c, word('entry')],
    label('sceneEnd'),
    [0xe8, 0xe0, entries.length, 0xd0, near('sceneSet'), 0xa2, 0],
    label('sceneSet'),
    [0x8e, variable(ENTRY), 0x60],

    label('picture'),
    [0x48, 0x8a, 0x48, 0x98, 0x48],
    updates ? updateListObey(updates) : [],
    [0xa9, 0, 0x8d, 0x03, 0x20, 0x8d, 0x05, 0x20, 0x8d, 0x05, 0x20, 0xa9, 2, 0x8d, 0x14, 0x40],
    [0xa9, 0x80, 0x8d, 0x00, 0x20, 0xee, variable(PICTURES), 0x68, 0xa8, 0x68, 0xaa, 0x68, 0x40],

    label('colours'),
    [0, 1, 2, 3].map(() => [0x0c, 0x30, 0x10, 0x20]),
    // The figure's colours, those of the digits, and two for the icons of items.
    [0x0c, 0x0f, 0x27, 0x36, 0x0c, 0x30, 0x10, 0x20, 0x0c, 0x07, 0x27, 0x38, 0x0c, 0x01, 0x11, 0x31],
    label('sprites'),
    spriteTable,
    label('entryLow'),
    entries.map(({ at }) => at & 0xff),
    label('entryHigh'),
    entries.map(({ at }) => at >> 8),
    label('entryValue'),
    entries.map(({ value }) => value),
    label('screen'),
    screenDraw(title, { columns: 32, rows: 30, mapColumns: 32, hasScenes: true }),
    Array<number>(64).fill(0),
    label('tiles'),
    nesTilesPack().subarray(0, 6 * 256),
  ]
}

/** Each entry is an address in the picture memory, a number of bytes and the bytes; 128 ends the list. */
const updateListObey = ({ list, flags }: NonNullable<SceneGame['updates']>): Code[] => [
  [0xad, address(flags), 0x10, near('updated'), 0x29, 0x7f, 0x8d, address(flags), 0xa2, 0],
  label('update'),
  [0xbd, address(list), 0x30, near('updated'), 0x8d, 0x06, 0x20, 0xe8],
  [0xbd, address(list), 0x8d, 0x06, 0x20, 0xe8, 0xbd, address(list), 0xa8, 0xe8],
  label('updateByte'),
  [0xbd, address(list), 0x8d, 0x07, 0x20, 0xe8, 0x88, 0xd0, near('updateByte'), 0x4c, word('update')],
  label('updated'),
]

/** A cartridge with battery memory and changeable tiles. */
export function nesSceneGame(title: string, game: SceneGame): Buffer {
  const header = Buffer.from([0x4e, 0x45, 0x53, 0x1a, 2, 0, 0x02, 0, 0, 0, 0, 0, 0, 0, 0, 0])
  const code = codeCreate(ORIGIN, [...program(title, game), [word('picture'), word('start'), word('start')]])
  const cartridge = Buffer.alloc(PROGRAM_LENGTH)
  code.copy(cartridge, 0, 0, code.length - 6)
  code.copy(cartridge, PROGRAM_LENGTH - 6, code.length - 6)
  return Buffer.concat([header, cartridge])
}

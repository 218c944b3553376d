import type { SceneTableGame, TableScene } from '../sceneTable'

const SHOP = 7
const OVERWORLD = 9
const DUNGEON = 11
const BATTLE = 13
const HEALTHY = 0x01
const POISONED = 0x81
const POISONED_AND_CURSED = 0xc1
const ALIS = 0x400
const MYAU = 0x410
const ODIN = 0x420
const NOAH = 0x430

interface Member {
  status?: number
  /** What is left, and how much there can be. */
  hp: [number, number]
  tp?: [number, number]
  experience?: number
  level: number
  attack: number
  defense: number
}

const member = ({ status = HEALTHY, hp, tp = [0, 0], experience = 0, level, attack, defense }: Member): number[] => [
  ...[status, hp[0], tp[0], experience & 0xff, experience >> 8, level, hp[1], tp[1], attack, defense],
  ...[1, 1, 1],
]

const TILES: Record<string, number> = { _: 1, '.': 0, U: 2, D: 3, d: 4, k: 5, m: 6, i: 8, e: 12 }
/** A floor of 16 × 16 tiles; what no row names is wall. */
const floor = (firstRow: number, ...rows: string[]): number[] => {
  const tiles = Array<number>(256).fill(TILES._!)
  for (const [row, letters] of rows.entries())
    for (const [column, letter] of [...letters].entries()) tiles[(firstRow + row) * 16 + column] = TILES[letter]!
  return tiles
}

const beginner: TableScene = { [ALIS]: member({ hp: [14, 16], experience: 12, level: 1, attack: 8, defense: 6 }) }
const party: TableScene = {
  [ALIS]: member({ hp: [12, 16], tp: [30, 38], level: 6, attack: 42, defense: 28 }),
  [MYAU]: member({ hp: [40, 40], level: 5, attack: 35, defense: 30 }),
  [ODIN]: member({ hp: [55, 55], level: 4, attack: 38, defense: 25 }),
  [NOAH]: member({ status: POISONED_AND_CURSED, hp: [35, 35], tp: [60, 60], level: 7, attack: 22, defense: 20 }),
  1248: [0x68, 0x10],
}
/** A long corridor: its stairs and its door are more than four steps away from the middle. */
const corridor = floor(8, '_U............d_')
const POSITION = 0x30c
const FLOOR = 0x30d
const inDungeon = { 514: DUNGEON, 776: 4, 777: 4 }

/** The code that reads the encounter rates knows them by this address of the processor. */
const RATES_ADDRESS = 0x8400
const RATES_CODE = 0x8000
const RATES = 0xc000 + RATES_ADDRESS - 0x8000
const FLOORS = 61
/** One for each floor, in the first of four bytes. */
const rates = Array.from({ length: FLOORS }, (_, at) => [[7, 12, 1][at] ?? 7, 0, 0, 0]).flat()

// biome-ignore format: a table
export const phantasyStar: SceneTableGame = {
  scenes: [
    // Alis alone on Palma.
    { ...beginner, 514: OVERWORLD },
    // In battle: 10 experience and 20 meseta to win.
    { ...beginner, 514: BATTLE, 720: [10, 0], 733: [20, 0], 742: 3 },
    // In the middle of the corridor on floor 8, then below it on floor 7.
    { ...beginner, ...inDungeon, [POSITION]: 0x87, [FLOOR]: 8, 2816: corridor },
    { ...beginner, ...inDungeon, [POSITION]: 0x87, [FLOOR]: 7, 2816: corridor },
    // On Motavia, Alis without life and Myau poisoned.
    {
      ...party,
      [ALIS]: member({ status: POISONED, hp: [0, 34], tp: [0, 32], level: 5, attack: 38, defense: 26 }),
      [MYAU]: member({ status: POISONED, hp: [18, 38], level: 5, attack: 32, defense: 28 }),
      514: OVERWORLD, 776: 1, 777: 1,
    },
    // All four walk past stairs in Medusa Tower, to a door.
    ...[0x3a, 0x4a, 0x5a].map((position) => ({
      ...party, ...inDungeon, 778: 2, [POSITION]: position, [FLOOR]: 3,
      2816: floor(3, '_____......U____', '______.___._____', '______e___d_____', '__________._____'),
    })),
    // In a town of Motavia, where Odin tries on an axe; on the flight to Dezoris; and landed in a town of it.
    {
      ...party, [ODIN]: member({ hp: [55, 55], level: 4, attack: 44, defense: 24 }),
      514: SHOP, 776: 5, 777: 7,
    },
    { ...party, 514: OVERWORLD, 776: 3, 777: 3 },
    { ...party, 514: OVERWORLD, 776: 6, 777: 17 },
  ],
  shown: [
    { label: 'EXP', at: 0x2d0, length: 2 },
    { label: 'MESETA', at: 0x2dd, length: 2 },
    ...[0, 1, 2].map((at) => ({ label: `RATE ${at + 1}`, at: RATES + 4 * at, isOfFile: true })),
  ],
  contents: {
    [RATES_CODE]: [
      0xed,
      0xb0,
      0x3a,
      0x0d,
      0xc3,
      0x87,
      0x87,
      0x6f,
      0x26,
      0x00,
      0x11,
      RATES_ADDRESS & 0xff,
      RATES_ADDRESS >> 8,
    ],
    [RATES]: rates,
  },
  length: 0x10000,
}

// The demo library's games that a tracker follows. Each scene is a point of the run; the first one is reached with START.
import type { SystemCodeType } from '../../common/enumerations'
import { nesSceneGame, type SceneGame } from './nesSceneGame'
import { type SceneTableGame, sceneTableFile } from './sceneTable'
import { golvellius } from './sceneTables/golvellius'
import { phantasyStar } from './sceneTables/phantasyStar'
import { spellCaster } from './sceneTables/spellCaster'

// biome-ignore format: a table
const nesGames: Readonly<Record<string, SceneGame>> = {
  Rygar: {
    scenes: [
      { 28: 1, 202: 7, 203: 7, 200: 40, 195: 2, 205: 1, 198: 50 },
      { 28: 1, 202: 14, 203: 9, 200: 10, 201: 1, 195: 4, 205: 5, 198: 0xb6, 199: 3, 192: 0xe0 },
      { 28: 1, 202: 24, 203: 22, 201: 16, 195: 8, 205: 10, 198: 0xc4, 199: 9, 192: 0xf0, 193: 0xf0 },
    ],
    shown: 0xcb,
  },
  "Castlevania II: Simon's Quest": {
    scenes: [
      // The first town at noon, with the leather whip and some hearts.
      { 24: 5, 49: 3, 139: 0, 72: 0x40, 70: 0x12, 133: 0x30, 134: 0x12, 131: 0, 76: 2 },
      // A minute before dawn of the third day: silver knife, holy water, rib and heart, the blue crystal.
      {
        24: 5, 49: 2, 139: 2, 72: 0x56, 73: 0x02, 70: 0x30, 71: 0x01, 133: 0x59, 134: 0x05, 131: 2, 1076: 2,
        74: 0x0b, 144: 2, 145: 0x43, 79: 1, 146: 1, 76: 5, 77: 3,
      },
      // The same, a minute later.
      {
        24: 5, 49: 2, 139: 2, 72: 0x56, 73: 0x02, 70: 0x30, 71: 0x01, 133: 0x00, 134: 0x06, 131: 2, 1076: 2,
        74: 0x0b, 144: 2, 145: 0x43, 79: 1, 146: 1, 76: 5, 77: 3,
      },
      // Before the castle on the ninth day, at night.
      {
        24: 5, 49: 5, 139: 6, 72: 0x99, 73: 0x09, 70: 0x50, 71: 0x08, 133: 0x40, 134: 0x21, 131: 9, 1076: 4,
        74: 0x7f, 144: 6, 145: 0x7f, 79: 5, 146: 3, 76: 8, 77: 8,
      },
    ],
    shown: 0x4f,
  },
  'Metal Gear': {
    scenes: [
      // Building 1, second rank, with nothing.
      { 16: 5, 48: 1, 110: 2, 109: 8 },
      // Wounded, with a ration in hand, and the binoculars, two cards and a gun with silencer.
      {
        16: 5, 48: 0x1e, 110: 2, 109: 3, 58: 25, 59: 1, 120: 0x13,
        112: 0x91, 117: 0x03, 118: 0x05, 121: 24, 125: 80, 151: 6,
      },
      // Seen by the guards in Building 3.
      {
        16: 5, 48: 0x70, 110: 4, 109: 11, 58: 11, 59: 6, 120: 0x42, 156: 0xf0,
        112: 0xff, 117: 0x7f, 118: 0xff, 119: 0x7f, 121: 40, 125: 99, 126: 12, 127: 6, 151: 17,
      },
    ],
    shown: 0x3a,
    sides: { left: [48, -1], right: [48, 1], up: [48, -8], down: [48, 8] },
    position: [0x35, 0x36],
  },
  Metroid: {
    scenes: [
      // Brinstar, with the morph ball and a missile container.
      {
        80: 5, 79: 8, 73: 3, 262: 0x00, 263: 0x03,
        26743: 0, 26744: 0x10, 26745: 4, 26746: 5, 26749: 0x20, 27016: 0x03,
      },
      // Norfair, for which there is only the map of the whole game.
      {
        80: 20, 79: 17, 73: 3, 116: 17, 262: 0x40, 263: 0x07,
        26743: 2, 26744: 0x97, 26745: 22, 26746: 45, 26750: 6, 27017: 0x47, 27019: 0x13,
      },
      // Tourian, with everything.
      {
        80: 4, 79: 2, 73: 3, 116: 19, 262: 0x90, 263: 0x09,
        26743: 6, 26744: 0xff, 26745: 120, 26746: 150, 26750: 28, 26747: 0x82, 26748: 0x82,
      },
    ],
    shown: 0x50,
    sides: { left: [80, -1], right: [80, 1], up: [79, -1], down: [79, 1] },
  },
  'The Legend of Zelda': {
    scenes: [
      // The first screen of the overworld, with sword, boomerang and bombs.
      { 18: 5, 235: 0x77, 1623: 3, 1652: 1, 1624: 4, 1660: 8 },
      // Further on, with two levels done.
      {
        18: 5, 235: 0x34, 1623: 2, 1653: 1, 1624: 7, 1660: 12, 1649: 3, 1626: 1, 1625: 1,
        1627: 1, 1630: 1, 1637: 1, 1632: 1, 1622: 2, 1634: 1,
      },
      // In the third level, with its map and compass: ten rooms, and the way to the Triforce.
      {
        18: 5, 16: 3, 235: 0x7a, 1623: 2, 1653: 1, 1624: 7, 1660: 12, 1649: 3, 1639: 4, 1640: 4,
        27563: 0, 27566: 0x3b, 27569: 3, 27590: 0x1f, 27591: 0x13, 27592: 0x18,
        1913: 0x20, 1897: 0x20,
      },
    ],
    shown: 0x656,
    sides: { left: [0xeb, -1], right: [0xeb, 1], up: [0xeb, -16], down: [0xeb, 16] },
  },
  'The Battle of Olympus': {
    scenes: [
      // Arcadia's neighbour with nothing but the club.
      { 240: 0x01, 239: 0x10, 74: 0x0e, 223: 1 },
      // Club and sword, two sacred items, the first fragment.
      { 240: 0x35, 241: 0x46, 242: 0x80, 239: 0x20, 74: 0x1a, 223: 3, 224: 7, 225: 4, 226: 12, 111: 4 },
      // Everything, before the last fight.
      {
        240: 0xff, 241: 0xff, 242: 0xf3, 243: 0x11, 244: 0x02,
        239: 0x38, 74: 0x30, 223: 9, 224: 9, 225: 8, 110: 3, 111: 8,
      },
      // The title screen's music: no game in progress.
      { 240: 0x01, 239: 0x10, 74: 0x0e, 223: 1, 245: 0x10 },
    ],
    shown: 0x6e,
    sides: { left: [0xdf, -1], right: [0xdf, 1] },
    updates: { list: 0x0730, flags: 0x22 },
    // The icon of the weapon, upper left. Entries 8 to 11 are those of the sacred item.
    sprites: [
      ...Array.from({ length: 4 }, () => [0xf0, 0x6c, 3, 0] as const),
      ...[0, 1, 2, 3].map((quarter) => [0x33 + 8 * (quarter >> 1), 0x68 + quarter, 3, 16 + 8 * (quarter & 1)] as const),
    ],
  },
}

const masterSystemGames: Readonly<Record<string, SceneTableGame>> = {
  'Golvellius: Valley of Doom': golvellius,
  'Phantasy Star': phantasyStar,
  SpellCaster: spellCaster,
}

interface TrackedGame {
  systemCode: SystemCodeType
  title: string
  /** Of its file. */
  ending: string
  scenes: SceneGame | SceneTableGame
  fileCreate(): Buffer
}

/** For a console that the test card stands in for. */
const sceneTableGames = (
  systemCode: SystemCodeType,
  ending: string,
  games: Readonly<Record<string, SceneTableGame>>,
): TrackedGame[] =>
  Object.entries(games).map(([title, game]) => ({
    systemCode,
    title,
    ending,
    scenes: game,
    fileCreate: () => sceneTableFile(game),
  }))

export const trackedGames: readonly TrackedGame[] = [
  ...Object.entries(nesGames).map(
    ([title, game]): TrackedGame => ({
      systemCode: 'NES',
      title,
      ending: 'nes',
      scenes: game,
      fileCreate: () => nesSceneGame(title, game),
    }),
  ),
  ...sceneTableGames('SMS', 'sms', masterSystemGames),
]

export const isTrackedGame = (game: Pick<TrackedGame, 'systemCode' | 'title'>): boolean =>
  trackedGames.some(({ systemCode, title }) => systemCode === game.systemCode && title === game.title)

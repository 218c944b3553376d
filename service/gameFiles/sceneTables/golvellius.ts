import type { SceneTableGame } from '../sceneTable'

const SCREEN = 0x80d
/** The Long Sword, a purse for 1,000 and 250 in it. */
const start = { 2074: 3, 2105: 1, 2111: [0, 0, 0x25, 0, 0x01, 0], 2120: 1 }

// biome-ignore format: a table
export const golvellius: SceneTableGame = {
  scenes: [
    // Three screens of the Meadow.
    { ...start, [SCREEN]: 86 },
    { ...start, [SCREEN]: 99 },
    { ...start, [SCREEN]: 100 },
    // On the Beach, where the Aqua Boots are sold: before buying them, and after.
    { ...start, [SCREEN]: 93 },
    { ...start, [SCREEN]: 93, 2071: 0x40 },
    // More gold than the purse holds, and then bytes that are no decimal number.
    { ...start, [SCREEN]: 93, 2111: [0x12, 0x34, 0x56, 0, 0x01, 0] },
    { ...start, [SCREEN]: 93, 2111: [0x12, 0x1a, 0x56, 0, 0x01, 0] },
    // Half way, in Fosbos Swamp: three bosses beaten.
    {
      [SCREEN]: 150, 2074: 4, 2105: 0x09, 2110: 3, 2111: [0, 0x11, 0, 0, 0x20, 0],
      2117: 0x07, 2118: 0x0b, 2119: 0x03, 2120: 3, 2121: 1, 2122: 2,
    },
    // Before the last boss, with everything.
    {
      [SCREEN]: 45, 2071: 0xc0, 2074: 3, 2105: 0x19, 2110: 3, 2111: [0, 0x20, 0, 0, 0x80, 0],
      2117: 0x7f, 2118: 0x0f, 2119: 0x7f, 2120: 7, 2121: 3,
    },
    // The player has lost.
    { ...start, [SCREEN]: 45, 2050: 19 },
  ],
  shown: [
    { label: 'SCREEN', at: SCREEN },
    { label: 'GOLD', at: 0x83f, length: 3, isHex: true },
  ],
}

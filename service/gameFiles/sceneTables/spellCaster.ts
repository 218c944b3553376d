import type { SceneTableGame } from '../sceneTable'

const ADVENTURE = 8
const ACTION = 9

// biome-ignore format: a table
export const spellCaster: SceneTableGame = {
  scenes: [
    // The first spell is chosen, and there is no energy for it.
    { 33: ACTION, 37: [0x25, 0x01], 41: 1 },
    // Izumo: the first weapon and bracers, the charm and both fake swords.
    { 33: ACTION, 37: [0x53, 0, 0x54, 0], 41: 1, 50: 1, 54: 1, 736: [1, 1, 1] },
    // At the shrine of Kashima, where nothing can be cast.
    {
      33: ADVENTURE, 37: [0x95, 0, 0x89, 0], 41: 4, 50: [1, 1], 54: [1, 1],
      517: 17, 736: [1, 1, 1, 1],
    },
    // Dannoura, in the middle of a spell: the game still has the last one's sparks to draw.
    {
      33: ACTION, 37: [0x71, 0x01, 0x88, 0x05], 41: 3, 50: [1, 1, 1], 54: [1, 1, 1],
      517: 30, 736: [0, 0, 0, 1, 1, 1], 275: 8, 299: 2, 832: 5, 864: 6,
    },
    // The Underworld, with everything.
    {
      33: ACTION, 37: [0x19, 0x02, 0x24, 0], 41: 6, 50: [1, 1, 1, 1], 54: [1, 1, 1, 1],
      517: 80, 736: [0, 0, 0, 1, 1, 1, 1, 1],
    },
    // The strength is no decimal number, as while the game loads: no game in progress.
    { 33: ACTION, 37: [0x2a, 0x01], 41: 1 },
  ],
  shown: [
    { label: 'SPELL', at: 0x29 },
    { label: 'PAD', at: 0x04, isHex: true },
    { label: 'SPARKS', at: 0x113 },
  ],
}

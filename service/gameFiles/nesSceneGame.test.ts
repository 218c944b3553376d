/*
 * Runs generated cartridges in the emulated console and checks the memory that trackers would
 * read. Each test starts a fresh machine, holds buttons for a number of pictures and then looks at
 * the same live memory array.
 */
import { expect, test } from 'vitest'
import type { ButtonName } from '../webCores/Machine'
import { nesMachine } from '../webCores/machines/nes'
import { nesSceneGame, SCENE_POINTS_ADDRESS, type SceneGame } from './nesSceneGame'

function gameStart(game: SceneGame) {
  const machine = nesMachine({
    coreTitle: 'NES',
    systems: [],
    binary: new Uint8Array(),
    memoryTake: (length) => new Uint8Array(length),
    onSound: () => {},
  })
  machine.gameLoad({ name: 'a.nes', bytes: new Uint8Array(nesSceneGame('A Game', game)), save: null, discs: [] })
  const frames = (count: number, ...buttons: ButtonName[]) => {
    for (let frame = 0; frame < count; frame++) machine.frame([new Set(buttons), new Set()] as never, null as never)
  }
  // Gives the program time to finish its setup and reach the loop that reads the pad.
  frames(20)
  return {
    memory: machine.memoryGet!(2)!,
    frames,
    // The release matters: the game reacts only to a button that was up before, so a second press
    // would otherwise go unnoticed.
    press(button: ButtonName) {
      frames(4, button)
      frames(4)
    },
  }
}

const games: SceneGame = {
  scenes: [{ 16: 7, 1623: 3 }, { 16: 8 }],
  shown: 0x10,
  sides: { right: [0x50, 1], left: [0x50, -1], down: [0x4f, 16] },
  position: [0x35, 0x36],
  updates: { list: 0x730, flags: 0x22 },
}

test('START goes from scene to scene, and round again', () => {
  const { memory, press } = gameStart(games)
  // As the console starts: no tracker takes it for a game in progress.
  expect([memory[0x10], memory[0xf0]]).toEqual([0xff, 0xff])
  const scenes = [1, 2, 3].map(() => {
    press('start')
    return [memory[0x10], memory[0x657], memory[0xf0]]
  })
  expect(scenes).toEqual([
    [7, 3, 0],
    [8, 0, 0],
    [7, 3, 0],
  ])
})

test('a way out of the picture leads to the next room, and A scores a point', () => {
  const { memory, press, frames } = gameStart(games)
  press('start')
  // From 120, 120 steps reach the edge at 240, the next one leaves, and the rest walk on from the
  // left side.
  frames(130, 'right')
  expect([memory[0x50], memory[0x4f]]).toEqual([1, 0])
  expect([memory[0x35]! < 30, memory[0x36]]).toEqual([true, 136])
  frames(60, 'down')
  expect([memory[0x50], memory[0x4f]]).toEqual([1, 16])
  press('a')
  expect(memory[SCENE_POINTS_ADDRESS]).toBe(1)
})

test('what stands in the list of picture updates is drawn once', () => {
  const { memory, press, frames } = gameStart(games)
  press('start')
  // Address 0x0680, two bytes, then the end mark. START comes first, because a new scene empties
  // this page.
  memory.set([0x06, 0x80, 2, 0xaa, 0x55, 0x80], 0x730)
  memory[0x22] = 0x80
  frames(2)
  expect(memory[0x22]).toBe(0)
})

/*
 * Builds one small table of two scenes and runs it through the test card machine, once as a plain
 * file and once inside a zip. The checks follow the console's memory through button presses, a
 * saved state and its return.
 */
import { expect, test } from 'vitest'
import { zipCreate } from '../archives/zipCreate'
import type { ButtonName } from '../webCores/Machine'
import { testCardMachine } from '../webCores/machines/testCard'
import { sceneTableFile } from './sceneTable'

const file = sceneTableFile({
  scenes: [{ 33: 9, 736: [1, 2, 3] }, { 33: 8 }],
  shown: [
    { label: 'SPELL', at: 0x21 },
    { label: 'RATE', at: 0x4000, isOfFile: true },
  ],
  contents: { 16384: [7, 12] },
})

test.each([
  ['a.sms', file],
  ['a.zip', zipCreate({ 'readme.txt': Buffer.from('hello'), 'A Game.sms': file })],
])('START goes from scene to scene of %s, and a state keeps its own', async (name, bytes) => {
  // Both systems accept zip, so that ending alone doesn't tell them apart; the .sms entry beside
  // the readme does.
  const systems = ['GENESIS', 'SMS'].map((code) => ({ code, title: code, endings: [code.toLowerCase(), 'zip'] }))
  const machine = await testCardMachine({
    coreTitle: 'A Core',
    systems,
    binary: new Uint8Array(),
    memoryTake: (length) => new Uint8Array(length),
    onSound: () => {},
  })
  machine.gameLoad({ name, bytes: new Uint8Array(bytes), save: null, discs: [] })
  // Fetched once, so every later check also relies on the machine changing this same array in
  // place.
  const memory = machine.memoryGet!(2)!
  const scene = () => [memory[0x21], ...memory.subarray(0x2e0, 0x2e3)]
  const press = (...buttons: ButtonName[]) => {
    machine.frame([new Set(buttons)], null)
    // The empty frame releases the buttons, so that two calls in a row are two presses, not one
    // held.
    machine.frame([new Set()], null)
  }
  expect([memory.length, machine.memoryGet!(3)!.length]).toEqual([8192, 16_384])
  expect(memory.every((byte) => byte === 0)).toBe(true)
  press('a')
  press('start')
  expect(scene()).toEqual([9, 1, 2, 3])
  const state = structuredClone(machine.stateSave())
  press('start')
  // The second scene names only byte 33, so the zeros show that 1, 2, 3 from the first were
  // cleared.
  expect(scene()).toEqual([8, 0, 0, 0])
  machine.stateLoad(state)
  expect(scene()).toEqual([9, 1, 2, 3])
  press('start')
  press('start')
  // From the restored first scene, two presses lead to the second and round to the first; had the
  // place in the table stayed at the second, they would end on 8.
  expect(scene()).toEqual([9, 1, 2, 3])
})

/*
 * Checks the decoding, the test for a running game and the preview's figures, with an emulator
 * whose memory holds just the given bytes.
 */
import { expect, test } from 'vitest'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { rygarDecode, rygarIsLive, rygarLastMissing, rygarPreviewState } from './rygarState'

/**
 * Decimal addresses: 192 is $C0. The upper half of 0xd0 is 13 = 1 + 4 + 8, which leaves out the
 * flute's bit 2.
 */
const PLAYING = { 28: 1, 202: 7, 203: 7, 200: 40, 192: 0xf0, 193: 0xd0 }
const decode = (bytes: Record<number, number>) => rygarDecode(memoryEmulatorCreate(bytes).emulator)!

test('the memory tells of his items, and of the way to the next segment', () => {
  const state = decode(PLAYING)
  expect(state.topRowItems).toEqual(['Grappling Hook', 'Wind Pulley', 'Crossbow'])
  expect(state.bottomRowItems).toEqual(['Life Potion', 'Coat of Arms', "Indora's Armor"])
  expect([rygarIsLive(state), rygarLastMissing(state)]).toEqual([true, 8])
  expect(rygarLastMissing(decode({ ...PLAYING, 202: 24 }))).toBeNull()
})

// Each case breaks one rule: no play hint, maxHp below 2, mind above 8, hp above 25.
test.each<Record<number, number>>([{ 28: 0 }, { 202: 1 }, { 195: 9 }, { 203: 30 }])(
  '%j is no game in progress',
  (bytes) => {
    expect(rygarIsLive(decode({ ...PLAYING, ...bytes }))).toBe(false)
  },
)

test('the preview at 45 percent', () => {
  const fields = { tone: 950, last: 2, attackAssailCount: 5, hp: 10, maxHp: 14, mind: 3 }
  expect(rygarPreviewState(45)).toMatchObject(fields)
})

/*
 * Checks decoding, clock arithmetic and preview without a real core: a fake emulator is filled
 * from a map of addresses to bytes, and the other functions are pure.
 */
import { expect, test } from 'vitest'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { halfDayShare, isDay, minuteDistance, moonProgress, nightFactor, skyGradient } from './cv2Clock'
import { CV2_RELICS, cv2Crystal, cv2Decode, cv2IsPlaying, cv2PreviewState, placesOwned } from './cv2State'

test('the memory tells of relics, crystal and counters, and whether a game is in progress', () => {
  // 0x43 is 0100 0011 in binary: the two lowest bits are relics 1 and 2, and bits 5 and 6 hold 2,
  // which is blue. Bytes 72 and 73 are low byte first, so they read 0x0256.
  const state = cv2Decode(memoryEmulatorCreate({ 24: 5, 72: 0x56, 73: 0x02, 145: 0x43 }).emulator)!
  expect(state).toMatchObject({ gameMode: 5, hearts: 0x0256 })
  expect([placesOwned(state.bodyParts, CV2_RELICS), cv2Crystal(state), cv2IsPlaying(state)]).toEqual([
    [1, 2],
    'Blue',
    true,
  ])
  expect(cv2IsPlaying({ ...state, gameMode: 4 })).toBe(false)
})

test('the clock goes round at midnight, and day turns into night at 18:00', () => {
  expect([minuteDistance(1439, 0), minuteDistance(0, 1439), minuteDistance(0, 720)]).toEqual([1, -1, 720])
  expect([359, 360, 1079, 1080].map(isDay)).toEqual([false, true, true, false])
  // Midnight is halfway from 18:00 to 6:00, and 6:00 is halfway through the fade from 5:00 to
  // 7:00.
  expect([halfDayShare(0), halfDayShare(720), moonProgress(0), nightFactor(360)]).toEqual([0.5, 0.5, 0.5, 0.5])
  // The last moment of the day has to round to midnight's colour, or the sky would jump when the
  // clock wraps.
  expect([skyGradient(0), skyGradient(1439.999)].map((sky) => sky.includes('rgb(10,6,32)'))).toEqual([true, true])
})

test('the preview holds more the further the game is', () => {
  const relicsAt = (progress: number) => placesOwned(cv2PreviewState(progress).bodyParts, CV2_RELICS).length
  expect([relicsAt(0), relicsAt(100)]).toEqual([0, 5])
  expect(cv2PreviewState(62)).toMatchObject({ level: 4, hearts: 0x0713, whip: 3 })
})

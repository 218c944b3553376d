/*
 * Steps the petals through made-up times, without a canvas or a real clock. Each step moves the
 * petals before it reads their poses, as the falls are random and only their bounds can be
 * checked.
 */
import { expect, test } from 'vitest'
import { petalIsAwaited, petalPoseGet, petalsCreate, petalsMove } from './petalsFall'

const area = { width: 800, height: 600 }

test('when the shower ends, petals in the air land, and those that have not begun never fall', () => {
  const petals = petalsCreate(256, 7)
  const posesAt = (now: number, isGoingOn: boolean) => {
    petalsMove(petals, now, isGoingOn, area)
    return petals.flatMap(({ fall }) => (fall ? (petalPoseGet(fall, now) ?? []) : []))
  }
  expect(posesAt(0, true).length).toBeLessThan(3)
  const inTheAir = posesAt(2, true).length
  expect(inTheAir).toBeGreaterThan(10)
  // Petal number `at` starts no sooner than 0.05 * at seconds, so by 2 only numbers 0 to 40 can
  // have begun, 41 at most.
  expect(inTheAir).toBeLessThan(42)
  expect(posesAt(2.1, false)).toHaveLength(inTheAir)
  // The longest fall with its rest takes 8 * 1.8 = 14.4 seconds, so all have ended well before 30.
  expect(posesAt(30, false)).toEqual([])
  expect(petals.some(petalIsAwaited)).toBe(false)
  expect(posesAt(31, true)).toEqual([])
})

test('a petal falls from above the area to below it, again and again', () => {
  const petals = petalsCreate(1, 1)
  const heights: number[] = []
  for (let now = 0; now < 60; now += 0.1) {
    petalsMove(petals, now, true, area)
    const pose = petals[0]!.fall && petalPoseGet(petals[0]!.fall, now)
    if (pose) heights.push(pose.y)
  }
  // Within a fall the height only grows, so a smaller value than the one before marks a new fall.
  const starts = heights.filter((y, at) => at === 0 || y < heights[at - 1]!)
  expect(starts.length).toBeGreaterThanOrEqual(3)
  expect(Math.max(...starts)).toBeLessThan(0)
  expect(Math.max(...heights)).toBeGreaterThan(620)
})

/*
 * Checks how stars and points are drawn from a set's stages, which sets reach the board, and what
 * opens the show. The sets are built by one helper that fills in the fields these functions read.
 */
import { expect, test } from 'vitest'
import type { AchievementCatalogItem, ChallengeSet } from '../../../common/records'
import { setStarSummary, victoryAchievedSetsBuild, victorySetCardsBuild, victoryUnlockedView } from './victorySets'

/**
 * Each number in stars makes one stage with two challenges of the given points, so two stages of
 * 100 points total 400. The default group has to be the campaign's, or the set is left out.
 */
const setCreate = (title: string, stars: number[] = [], points: number | null = null, groupSlug = 'summit-trials') =>
  ({
    id: `id of ${title}`,
    title,
    slug: title,
    groupSlug,
    urlThumb: `${title}.png`,
    stages: stars.map((_, at) => ({ id: String(at), challenges: [{ points }, { points }] })),
    progressByStageId: Object.fromEntries(
      stars.map((bestStars, at) => [at, { bestStars, isRainbow: bestStars === 3 }]),
    ),
  }) as unknown as ChallengeSet

test('a set has the stars of its weakest stage, and none while a stage is open', () => {
  expect(setStarSummary(setCreate('a', [3, 2, 3]))).toEqual({ stars: 2, isRainbow: false })
  expect(setStarSummary(setCreate('a', [3, 3]))).toEqual({ stars: 3, isRainbow: true })
  expect(setStarSummary(setCreate('a', [3, 0]))).toEqual({ stars: 0, isRainbow: false })
  // Without stages the minimum would be 3 and the rainbow true, so this case needs its own answer.
  expect(setStarSummary(undefined)).toEqual({ stars: 0, isRainbow: false })
})

test('the board has the sets with stars, in the order of the song', () => {
  const sets = [
    setCreate('Kettle Song', [3, 3], 100),
    setCreate('One More Coin', [1]),
    setCreate('Paper Moon', [0]),
    setCreate('Lost by Ten', [3], 100, 'another'),
  ]
  const setById = (id: string) => sets.find((set) => set.id === id)
  const board = victoryAchievedSetsBuild(sets, setById)
  expect(board.map(({ title, stars, xp }) => [title, stars, xp])).toEqual([
    ['One More Coin', 1, 150],
    ['Kettle Song', 3, 400],
  ])
  // The preview keeps all 27 titles. The tenth has no set here, so it gets full stars and the
  // placeholder at 9 % 8 = 1, which is 120.
  const preview = victoryAchievedSetsBuild(sets, setById, true)
  expect(preview).toHaveLength(27)
  expect(preview[9]).toMatchObject({ stars: 3, isRainbow: true, xp: 120 })
  expect(victorySetCardsBuild(sets)[1]).toMatchObject({ id: 'id of Kettle Song', urlThumb: 'Kettle Song.png' })
})

test('one of the two achievements opens the show', () => {
  const item = (code: string, unlocked: boolean) => ({ code, unlocked }) as AchievementCatalogItem
  const rainbow = 'CHALLENGE_SET_RAINBOW_RUNNER_SEPTEMBER_2026'
  // An unlocked achievement and a matching code do not count unless they belong to the same item.
  expect(victoryUnlockedView([item(rainbow, false), item('OTHER', true)], false)).toBe(false)
  expect(victoryUnlockedView([item(rainbow, true)], false)).toBe(true)
  expect(victoryUnlockedView([], true)).toBe(true)
})

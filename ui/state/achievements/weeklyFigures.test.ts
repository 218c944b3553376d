import { expect, test, vi } from 'vitest'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { accountStoresClear } from '../account/accountStores'
import { weeklyFiguresLoader } from './weeklyFigures'

/**
 * The last item has no points: it adds 0 to the sum but still counts as an unlock, hence 15 points
 * from 3 unlocks.
 */
const items = [{ points: 10, source: 'RETRO_ACHIEVEMENTS' }, { points: 5, source: 'VANTOR' }, { source: 'VANTOR' }]
const game = (numAwarded: number, highestAwardKind: string | null = null) => ({
  numAwarded,
  numAwardedHardcore: 0,
  maxPossible: 100,
  highestAwardKind,
})

const figuresLoad = (apiVantor: IpcAnswers['apiVantor']) => {
  accountStoresClear()
  ipcStandIn({
    apiVantor: {
      accountAchievementsRecentGet: () => ({ items }) as never,
      raWeeklyHubGet: () => ({ games: [] }) as never,
      ...apiVantor,
    },
  })
  return weeklyFiguresLoader.load()
}

test('the week counts the unlocks of RetroAchievements once, and games from 75 % on', async () => {
  const noCredentials = () => ({ noCredentials: true as const })
  expect(
    await figuresLoad({ raUserRecentAchievements: noCredentials, raUserCompletionProgress: noCredentials }),
  ).toEqual({ pointsThisWeek: 15, achievementsThisWeek: 3, gamesNearCompletion: 0 })

  // 74 is just below the limit, 75 on it, and the game at 90 already has an award, so one remains.
  // The two unlocks given below replace the RETRO_ACHIEVEMENTS item: 10 + 10 + 5 + 0 = 25 points
  // from 4 unlocks.
  const results = [game(74), game(75), game(90, 'beaten-softcore')]
  expect(
    await figuresLoad({
      raUserRecentAchievements: () => [{ points: 10 }, { points: 10 }] as never,
      raUserCompletionProgress: () => ({ results, total: 3 }) as never,
    }),
  ).toEqual({ pointsThisWeek: 25, achievementsThisWeek: 4, gamesNearCompletion: 1 })
})

test('a refusal is not a week without points', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The refusal arrives as an ordinary value, not as a rejected promise, so the load has to turn
  // it into an error.
  const refused = () => ({ statusCode: 500, message: 'Down' })
  await expect(figuresLoad({ raUserRecentAchievements: refused, raUserCompletionProgress: refused })).rejects.toThrow()
})

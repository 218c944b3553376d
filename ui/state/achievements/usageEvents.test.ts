import { afterEach, expect, test, vi } from 'vitest'
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import { answerLater } from '../../testing/answerLater'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { accountStoresClear } from '../account/accountStores'
import { usageEventRecord } from './usageEvents'

const event = { uid: 'library-search', source: UsageEventSource.APP, event: UsageEventType.LIBRARY_SEARCH }

afterEach(() => void vi.useRealTimers())

test('a burst of events costs one evaluation, and none when the player has signed out meanwhile', async () => {
  vi.useFakeTimers()
  const late = answerLater<null>()
  const core = ipcStandIn({
    apiBase: { eventCreate: () => null },
    apiVantor: { accountAchievementsEvaluate: () => null },
  })
  const evaluations = () => core.callsOf('apiVantor', 'accountAchievementsEvaluate').length
  // The events come at 0, 300 and 600 ms, and each starts the 400 ms anew. The loop ends at 900,
  // so the evaluation is due 100 ms later.
  for (let count = 0; count < 3; count++) {
    await usageEventRecord(event)
    await vi.advanceTimersByTimeAsync(300)
  }
  expect(evaluations()).toBe(0)
  await vi.advanceTimersByTimeAsync(100)
  expect(evaluations()).toBe(1)

  // One timer runs and another event still awaits its answer when the stores are cleared. Neither
  // may lead to a second evaluation.
  await usageEventRecord(event)
  core.answersAdd({ apiBase: { eventCreate: late.answer } })
  const recorded = usageEventRecord(event)
  accountStoresClear()
  late.resolve(null)
  await recorded
  await vi.advanceTimersByTimeAsync(1000)
  expect(evaluations()).toBe(1)
})

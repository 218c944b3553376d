// What the player does is recorded by the service, which gives him achievements for it.
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { UsageEvent } from '../../../common/records'
import { accountGuard, accountStoreRegister } from '../account/accountStores'

const EVALUATION_DELAY_MS = 400

let evaluationTimer: ReturnType<typeof setTimeout> | undefined

/** Has the service look for newly earned achievements; a burst of requests costs one evaluation. */
export function achievementsEvaluationSchedule(): void {
  clearTimeout(evaluationTimer)
  evaluationTimer = setTimeout(() => {
    ipc.apiVantor.accountAchievementsEvaluate().catch((error) => {
      console.error('[UsageEvents] The achievements could not be evaluated:', error)
    })
  }, EVALUATION_DELAY_MS)
}

accountStoreRegister(() => clearTimeout(evaluationTimer))

/** Rejects when the event cannot be sent. No screen waits for it, so its callers let that pass. */
export async function usageEventRecord(event: UsageEvent): Promise<void> {
  const isCurrentAccount = accountGuard()
  await ipc.apiBase.eventCreate(event)
  if (isCurrentAccount()) achievementsEvaluationSchedule()
}

/** For the steps to the previous and the next game. */
export function navButtonsUsageRecord(): void {
  usageEventRecord({ uid: 'game-navigation', source: UsageEventSource.APP, event: UsageEventType.NAV_BUTTONS }).catch(
    (error) => console.error('[UsageEvents] The step to another game could not be recorded:', error),
  )
}

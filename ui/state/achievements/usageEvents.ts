// What the player does is recorded by the service, which gives him achievements for it.
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { UsageEvent } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { answerWithin } from '../loader/answerWithin'
import { ensureUnlockBaselineSeeded, unlocksPoll } from './AchievementsStore'

const EVALUATION_DELAY_MS = 400

let evaluationTimer: ReturnType<typeof setTimeout> | undefined

/** Has the service look for newly earned achievements, and shows them to the player. */
export async function achievementsEvaluateNow(): Promise<void> {
  clearTimeout(evaluationTimer)
  const isCurrentAccount = accountGuard()
  await ensureUnlockBaselineSeeded()
  if (!isCurrentAccount()) return
  try {
    const answer = await answerWithin(ipc.apiVantor.accountAchievementsEvaluate())
    if (isServiceFailure(answer)) throw new Error('The service refused.')
  } catch (error) {
    // The service may have evaluated them, and only its answer was lost.
    console.error('[UsageEvents] The achievements could not be evaluated:', error)
  }
  // A poll that began before the evaluation has ended may not know what it has unlocked.
  if (isCurrentAccount()) await unlocksPoll({ force: true })
}

/** Evaluates the achievements 400 ms after the last call, so that a burst of events costs one evaluation. */
export function achievementsEvaluationSchedule(): void {
  clearTimeout(evaluationTimer)
  evaluationTimer = setTimeout(() => void achievementsEvaluateNow(), EVALUATION_DELAY_MS)
}

accountStoreRegister(() => clearTimeout(evaluationTimer))

/** Rejects when the event cannot be sent. No screen waits for it, so its callers let that pass. */
export async function usageEventRecord(event: UsageEvent): Promise<void> {
  const isCurrentAccount = accountGuard()
  await ensureUnlockBaselineSeeded()
  if (!isCurrentAccount()) return
  await ipc.apiBase.eventCreate(event)
  if (isCurrentAccount()) achievementsEvaluationSchedule()
}

/** Records that the player used the buttons for the previous or next game. */
export function navButtonsUsageRecord(): void {
  usageEventRecord({ uid: 'game-navigation', source: UsageEventSource.APP, event: UsageEventType.NAV_BUTTONS }).catch(
    (error) => console.error('[UsageEvents] The step to another game could not be recorded:', error),
  )
}

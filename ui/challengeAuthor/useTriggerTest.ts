/*
 * Runs a draft's triggers inside the emulator core and reports the outcome as a status.
 * `testStart` prepares the runtime and sets the status to testing, which starts a poll on each
 * animation frame until one trigger has fired. The status is kept together with its draft object,
 * so it reads as idle as soon as another draft is passed in. A result leaves the runtime in place
 * until `testEnd`, or until the emulator or draft changes.
 */
import { useEffect, useState } from 'react'
import type { ChallengeDraft } from '../../common/records'
import { CHALLENGE_RA_CONSOLE_ID } from '../state/challenges/challengeRules'
import type { Corvane } from '../webEmulator/runtime/Corvane'
import {
  ChallengeTriggerState,
  challengeAdd,
  challengeRuntimeDestroy,
  challengeRuntimeInit,
  challengeRuntimeProbe,
  challengeRuntimeReset,
  challengeStateGet,
} from '../webEmulator/runtime/challengeRuntimeBridge'

export type TestStatus = 'idle' | 'testing' | 'success' | 'failed'

/** Trigger numbers that no played challenge uses. */
const SUCCESS = 101
const FAIL = 102

/** Lets the running game judge the triggers of a draft. The test ends with another draft or game. */
export function useTriggerTest(emulator: Corvane | null, draft: ChallengeDraft | null) {
  const [test, setTest] = useState<{ draft: ChallengeDraft; status: TestStatus } | null>(null)
  const testStatus = test && test.draft === draft ? test.status : 'idle'

  // biome-ignore lint/correctness/useExhaustiveDependencies: the triggers belong to one draft.
  useEffect(() => {
    // The cleanup holds the emulator of its own render, so the runtime is destroyed on the old
    // core and not on its successor.
    if (emulator) return () => void challengeRuntimeDestroy(emulator)
  }, [emulator, draft])

  useEffect(() => {
    if (testStatus !== 'testing' || !draft) return
    const hasFired = (index: number) => challengeStateGet(emulator, index) === ChallengeTriggerState.TRIGGERED
    let frameId = requestAnimationFrame(function onFrame() {
      // Success is asked first and wins when both triggers have fired by the same frame.
      if (hasFired(SUCCESS)) return setTest({ draft, status: 'success' })
      if (hasFired(FAIL)) return setTest({ draft, status: 'failed' })
      frameId = requestAnimationFrame(onFrame)
    })
    // Only the latest request is pending, because `frameId` is renewed with each frame.
    return () => cancelAnimationFrame(frameId)
  }, [emulator, draft, testStatus])

  const testEnd = () => {
    challengeRuntimeReset(emulator)
    challengeRuntimeDestroy(emulator)
    setTest(null)
  }
  const triggerAdd = (index: number, definition: string, name: string) => {
    const added = challengeAdd(emulator, index, definition)
    if (!added?.ok) throw new Error(`${name} trigger parse failed (${added?.code ?? 'unavailable'}).`)
  }
  /** Throws an error whose text the author can read. `stateLoad` brings the game to the starting point. */
  async function testStart(draft: ChallengeDraft, stateLoad: () => Promise<boolean>) {
    try {
      if (!challengeRuntimeProbe(emulator).available)
        throw new Error('The installed core does not expose the challenge runtime.')
      // The state is loaded before the runtime is initialized and the triggers are added, so they
      // judge the game from the starting point on.
      if (!(await stateLoad())) throw new Error('Could not load the attached state.')
      if (!challengeRuntimeInit(emulator, CHALLENGE_RA_CONSOLE_ID))
        throw new Error('Could not initialize the NES challenge runtime.')
      triggerAdd(SUCCESS, draft.successTrigger, 'Success')
      // The fail trigger is optional; without it a test ends by success or by hand.
      if (draft.failTrigger) triggerAdd(FAIL, draft.failTrigger, 'Fail')
      // Set last, so that polling begins only once the triggers are registered.
      setTest({ draft, status: 'testing' })
    } catch (error) {
      // A start that breaks off halfway leaves no runtime behind, and the status was not touched
      // yet.
      challengeRuntimeDestroy(emulator)
      throw error
    }
  }
  return { testStatus, testStart, testEnd }
}

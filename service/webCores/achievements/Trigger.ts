import { Achievement } from '@cruncheevos/core'
import { ConditionSet, DefinitionRefused, REFUSAL } from './ConditionSet'
import type { GameMemory } from './GameMemory'

/** The numbers that `_cmd_challenge_state` returns. */
export const TRIGGER_STATE = {
  INACTIVE: 0,
  /** The conditions were true from the start, and have to be false once before the trigger counts. */
  WAITING: 1,
  ACTIVE: 2,
  PAUSED: 3,
  RESET: 4,
  TRIGGERED: 5,
  PRIMED: 6,
}

const UNNAMED = { id: 1, title: '-', description: '-', points: 0, badge: '00000', author: '-' }

export interface TriggerPast {
  state: number
  hits: number[]
}

/** The conditions of an achievement or a challenge, which trigger once. */
export class Trigger {
  state = TRIGGER_STATE.WAITING
  measured = 0
  private readonly conditions: ConditionSet

  /** Throws a `DefinitionRefused`. */
  constructor(definition: string, memory: GameMemory) {
    this.conditions = new ConditionSet(
      definitionRead(definition, (conditions) => new Achievement({ ...UNNAMED, conditions })),
      memory,
    )
  }

  get goal(): number {
    return this.conditions.goal
  }

  /** Returns whether it triggers in this frame. */
  frameJudge(): boolean {
    if (this.state === TRIGGER_STATE.TRIGGERED) return false
    const { isTrue, isPaused, isPrimed, isReset, measured } = this.conditions.test()
    this.measured = measured ?? 0
    if (this.state === TRIGGER_STATE.WAITING && isTrue) {
      this.conditions.hits = []
      return false
    }
    const hasHits = isReset && this.conditions.hits.some(Boolean)
    if (isReset) this.conditions.hits = []
    if (hasHits) this.state = TRIGGER_STATE.RESET
    else if (isTrue) this.state = TRIGGER_STATE.TRIGGERED
    else if (isPaused) this.state = TRIGGER_STATE.PAUSED
    else this.state = isPrimed ? TRIGGER_STATE.PRIMED : TRIGGER_STATE.ACTIVE
    return isTrue
  }

  /** For a restarted game, and for a loaded state without data of this trigger. */
  reset() {
    this.past = { state: TRIGGER_STATE.WAITING, hits: [] }
  }

  get past(): TriggerPast {
    return { state: this.state, hits: this.conditions.hits }
  }
  /** Loading a state does not undo a trigger. */
  set past({ state, hits }: TriggerPast) {
    if (this.state === TRIGGER_STATE.TRIGGERED) return
    this.state = state === TRIGGER_STATE.TRIGGERED ? TRIGGER_STATE.WAITING : state
    this.conditions.hits = hits
  }
}

/** Older definitions write "(3)" for a hit count that is ".3." today, which is the only one that the package reads. */
const HITS_IN_BRACKETS = /\((\d+)\)/g

/** A definition that the package cannot parse is refused with the package's own message. */
export function definitionRead<Conditions>(
  definition: string,
  read: (definition: string) => { conditions: Conditions },
): Conditions {
  try {
    return read(definition.replace(HITS_IN_BRACKETS, '.$1.')).conditions
  } catch (error) {
    throw new DefinitionRefused(REFUSAL.UNREADABLE, (error as Error).message)
  }
}

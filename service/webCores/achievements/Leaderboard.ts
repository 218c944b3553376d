/*
 * Splits a definition into four condition sets and tests all of them in every frame, whatever the
 * state, so that their hit counts stay right. The results move the attempt from waiting to ready
 * to running and back to waiting. The memory has to be updated before each `frameJudge`.
 */
import { Leaderboard as Definition } from '@cruncheevos/core'
import { ConditionSet } from './ConditionSet'
import type { GameMemory } from './GameMemory'
import { definitionRead } from './Trigger'

const UNNAMED = { id: 1, title: '-', description: '-', type: 'VALUE', lowerIsBetter: false } as const
/**
 * Saved hits are stored in this order, so changing it would give them to the wrong sets.
 */
const PARTS = ['start', 'cancel', 'submit', 'value'] as const

type Event = 'started' | 'cancelled' | 'submitted'

export interface LeaderboardPast {
  state: Leaderboard['state']
  hits: number[][]
}

/** A leaderboard attempt: conditions start, cancel and submit it, and a value is measured meanwhile. */
export class Leaderboard {
  value = 0
  /** While `waiting`, the start condition has to be false once before an attempt can start. */
  private state: 'waiting' | 'ready' | 'running' = 'waiting'
  private readonly sets: Record<(typeof PARTS)[number], ConditionSet>

  /** Throws a `DefinitionRefused`. */
  constructor(definition: string, memory: GameMemory) {
    const conditions = definitionRead(definition, (conditions) => new Definition({ ...UNNAMED, conditions }))
    // In the value part, a measured comparison without a hit target yields its hit count: `M:1=1`
    // counts frames. A part without conditions refuses the whole definition.
    const setOf = (part: (typeof PARTS)[number]) => new ConditionSet(conditions[part], memory, part === 'value')
    this.sets = { start: setOf('start'), cancel: setOf('cancel'), submit: setOf('submit'), value: setOf('value') }
  }

  frameJudge(): Event | null {
    const { sets } = this
    const [hasStarted, isCancelled, isSubmitted] = [sets.start, sets.cancel, sets.submit].map((set) => {
      const { isTrue, isReset } = set.test()
      if (isReset) set.hits = []
      return isTrue
    })
    const { measured, isReset } = sets.value.test()
    if (isReset) sets.value.hits = []
    this.value = measured ?? 0
    if (this.state === 'running') {
      if (!isCancelled && !isSubmitted) return null
      this.state = 'waiting'
      // Cancelling wins when both are true in one frame.
      return isCancelled ? 'cancelled' : 'submitted'
    }
    if (!hasStarted) this.state = 'ready'
    if (this.state === 'waiting' || !hasStarted || isCancelled) return null
    // The value is measured from the start of the attempt on.
    sets.value.hits = []
    // An attempt that is submitted in its starting frame never runs, and reports only the
    // submission.
    this.state = isSubmitted ? 'waiting' : 'running'
    return isSubmitted ? 'submitted' : 'started'
  }

  reset() {
    this.past = { state: 'waiting', hits: [] }
  }
  get past(): LeaderboardPast {
    return { state: this.state, hits: PARTS.map((part) => this.sets[part].hits) }
  }
  set past({ state, hits }: LeaderboardPast) {
    this.state = state
    for (const [at, part] of PARTS.entries()) this.sets[part].hits = hits[at] ?? []
  }
}

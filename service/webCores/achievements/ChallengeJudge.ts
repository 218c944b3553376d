import type { MemoryPart } from '../Machine'
import { DefinitionRefused, REFUSAL } from './ConditionSet'
import { GameMemory } from './GameMemory'
import { TRIGGER_STATE, Trigger } from './Trigger'

/** Evaluates the triggers of challenges, which the program registers under numbers. */
export class ChallengeJudge {
  private memory: GameMemory | null = null
  private readonly triggers = new Map<number, Trigger>()

  constructor(private readonly memoryGet: (() => MemoryPart[]) | undefined) {}

  /** Returns false when the console's memory cannot be read. */
  start(): boolean {
    this.reset()
    return this.memory !== null
  }
  end() {
    this.triggers.clear()
    this.memory = null
  }
  /** Removes all triggers and the previous memory values, which do not fit a loaded state. */
  reset() {
    this.triggers.clear()
    this.memory = this.memoryGet ? new GameMemory(this.memoryGet) : null
  }

  /** Returns 0, or the `REFUSAL` code of the definition. */
  add(index: number, definition: string): number {
    if (!this.memory) return REFUSAL.NO_SUCH_MEMORY
    try {
      this.triggers.set(index, new Trigger(definition, this.memory))
      return 0
    } catch (error) {
      if (error instanceof DefinitionRefused) return error.code
      throw error
    }
  }

  frameJudge() {
    if (!this.triggers.size) return
    this.memory?.update()
    for (const trigger of this.triggers.values()) trigger.frameJudge()
  }

  stateGet = (index: number) => this.triggers.get(index)?.state ?? TRIGGER_STATE.INACTIVE
  measuredGet = (index: number) => this.triggers.get(index)?.measured ?? 0
  goalGet = (index: number) => this.triggers.get(index)?.goal ?? 0
}

import type { MemoryPart } from '../Machine'
import { DefinitionRefused, REFUSAL } from './ConditionSet'
import { GameMemory } from './GameMemory'
import { TRIGGER_STATE, Trigger } from './Trigger'

/** Judges triggers that the program itself hands over, each under a number. */
export class ChallengeJudge {
  private memory: GameMemory | null = null
  private readonly triggers = new Map<number, Trigger>()

  constructor(private readonly memoryGet: (() => MemoryPart[]) | undefined) {}

  /** False for a console whose memory cannot be seen. */
  start(): boolean {
    this.reset()
    return this.memory !== null
  }
  end() {
    this.triggers.clear()
    this.memory = null
  }
  /** No trigger is left, and what was seen of the memory is forgotten: a state was loaded. */
  reset() {
    this.triggers.clear()
    this.memory = this.memoryGet ? new GameMemory(this.memoryGet) : null
  }

  /** Answers 0, or why the definition was refused. */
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

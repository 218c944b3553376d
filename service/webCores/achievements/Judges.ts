/*
 * Runs two independent judges on the same game memory after each frame. The challenge judge exists
 * from the start, but has nothing to do until the program adds triggers through the exported
 * functions. Achievements exist only once `gameStart` has found them enabled and the memory
 * readable; until then, the calls meant for them do nothing.
 */
import type { Heap } from '../Heap'
import type { Machine } from '../Machine'
import type { Settings } from '../settings'
import { Achievements } from './Achievements'
import { ChallengeJudge } from './ChallengeJudge'
import { gameHash, textHash } from './gameHash'

/** Looks at the game's memory after every frame: for the achievements of the site, and for the program's challenges. */
export class Judges {
  private readonly challenges: ChallengeJudge
  private achievements: Achievements | null = null

  constructor(private readonly machine: Machine) {
    this.challenges = new ChallengeJudge(machine.judgedMemoryGet)
  }

  get isHardcore(): boolean {
    return this.achievements?.isHardcore ?? false
  }

  gameStart(settings: Settings, bytes: Uint8Array, print: (line: string) => void) {
    const { judgedMemoryGet } = this.machine
    if (settings.cheevos_enable !== 'true' || !judgedMemoryGet) return
    this.achievements = new Achievements({
      settings,
      memoryGet: judgedMemoryGet,
      gameHashGet: () => gameHash(bytes),
      textHashGet: textHash,
      print,
    })
  }

  frameJudge() {
    this.achievements?.frameJudge()
    this.challenges.frameJudge()
  }
  reset() {
    // Challenge triggers stay as they are here; the program clears them through
    // `_cmd_challenge_reset`.
    this.achievements?.reset()
  }
  stateSave = () => this.achievements?.past ?? null
  stateLoad(past: ReturnType<Judges['stateSave']>) {
    if (this.achievements) this.achievements.past = past
  }
  close() {
    this.achievements?.close()
    this.challenges.end()
  }

  /** The core's functions for challenges. The definition of a trigger lies in the heap. */
  exportsGet(heapGet: () => Heap) {
    const { challenges } = this
    return {
      _cmd_challenge_init: () => Number(challenges.start()),
      _cmd_challenge_add(index: number, address: number) {
        const { bytes } = heapGet()
        // The text runs from `address` up to the next zero byte, which is not part of the
        // definition.
        return challenges.add(index, new TextDecoder().decode(bytes.slice(address, bytes.indexOf(0, address))))
      },
      // `reset` and `end` are methods that would lose `this` if passed on bare; the three getters
      // are arrow functions and keep it.
      _cmd_challenge_reset: () => challenges.reset(),
      _cmd_challenge_state: challenges.stateGet,
      _cmd_challenge_measured: challenges.measuredGet,
      _cmd_challenge_measured_target: challenges.goalGet,
      _cmd_challenge_destroy: () => challenges.end(),
    }
  }
}

// Challenges are judged inside the core: it evaluates their triggers after every frame. No function here throws. They
// return false or null when no core runs, when it cannot judge challenges, and when it fails.
import { coreModuleOf } from './CoreModule'
import type { Corvane } from './Corvane'

/** The core's answers for a trigger. One that has fired stays `TRIGGERED` until the next reset. */
export const ChallengeTriggerState = {
  INACTIVE: 0,
  WAITING: 1,
  ACTIVE: 2,
  PAUSED: 3,
  RESET: 4,
  TRIGGERED: 5,
  PRIMED: 6,
  DISABLED: 7,
} as const
export type ChallengeTriggerState = (typeof ChallengeTriggerState)[keyof typeof ChallengeTriggerState]

type Emulator = Pick<Corvane, 'getEmscriptenModule'> | null | undefined
type Command = `_cmd_${string}`

const COMMANDS: Command[] = [
  '_cmd_challenge_init',
  '_cmd_challenge_add',
  '_cmd_challenge_reset',
  '_cmd_challenge_state',
  '_cmd_challenge_measured',
  '_cmd_challenge_measured_target',
  '_cmd_challenge_destroy',
  '_cmd_get_frame_count',
]

const moduleOf = (emulator: Emulator) => (emulator ? coreModuleOf(emulator) : null)
const isIndex = (value: unknown): value is number => Number.isInteger(value) && (value as number) >= 0

/** Undefined when the core lacks the command or fails. */
function commandCall(emulator: Emulator, command: Command, ...values: number[]): { answer: unknown } | undefined {
  const act = moduleOf(emulator)?.[command]
  if (typeof act !== 'function') return undefined
  try {
    return { answer: act(...values) }
  } catch (error) {
    console.error(`[Challenge] The core failed in ${command}:`, error)
    return undefined
  }
}

/** Whether the running core can judge challenges. */
export function challengeRuntimeProbe(emulator: Emulator): { available: boolean } {
  const module = moduleOf(emulator)
  const isThere = (value: unknown) => typeof value === 'function'
  return {
    available:
      module !== null &&
      COMMANDS.every((command) => isThere(module[command])) &&
      isThere(module.stringToNewUTF8) &&
      isThere(module._free),
  }
}

/** Prepares the core for the memory of a console, which is given by its RetroAchievements id. */
export const challengeRuntimeInit = (emulator: Emulator, consoleId: number): boolean =>
  isIndex(consoleId) && Boolean(commandCall(emulator, '_cmd_challenge_init', consoleId)?.answer)

/**
 * Registers a trigger, written as RetroAchievements does, under a number of the caller's choice. `code` is 0, or tells
 * why the core refuses the definition.
 */
export function challengeAdd(
  emulator: Emulator,
  index: number,
  definition: string,
): { ok: boolean; code: number } | null {
  const module = moduleOf(emulator)
  if (!module?._cmd_challenge_add || !module.stringToNewUTF8 || !module._free) return null
  if (!isIndex(index) || typeof definition !== 'string') return null
  let address = 0
  try {
    address = module.stringToNewUTF8(definition)
  } catch (error) {
    console.error('[Challenge] The core has no memory for a trigger:', error)
  }
  if (!Number.isInteger(address) || address <= 0) return null
  const code = commandCall(emulator, '_cmd_challenge_add', index, address)?.answer
  try {
    module._free(address)
  } catch {} // The core has taken the definition by now.
  return Number.isInteger(code) ? { ok: code === 0, code: code as number } : null
}

/** Removes all triggers. */
export const challengeRuntimeReset = (emulator: Emulator): boolean =>
  commandCall(emulator, '_cmd_challenge_reset') !== undefined

export function challengeStateGet(emulator: Emulator, index: number): ChallengeTriggerState | null {
  const state = isIndex(index) ? commandCall(emulator, '_cmd_challenge_state', index)?.answer : null
  return isIndex(state) && state <= ChallengeTriggerState.DISABLED ? (state as ChallengeTriggerState) : null
}

export const challengeRuntimeDestroy = (emulator: Emulator): boolean =>
  commandCall(emulator, '_cmd_challenge_destroy') !== undefined

/** How many frames the core has emulated. Loading a state does not set the count back, so measure differences. */
export function frameCountGet(emulator: Emulator): number | null {
  const count = commandCall(emulator, '_cmd_get_frame_count')?.answer
  return typeof count === 'number' && Number.isFinite(count) && count >= 0 ? count : null
}

// Raises what the party wins in a battle while it is fought. Nothing is written in hardcore mode.
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { clampU16, ramReadU8, ramReadU16, ramWriteU16 } from '../../webEmulator/memory/memoryAccess'
import { stateLoadWatchCreate } from '../../webEmulator/memory/stateLoadWatch'
import { phantasyStar1Difficulty } from './phantasyStar1Difficulty'

const GAME_MODE = 0x202
const ENEMY = 0x2e6
const EXPERIENCE = 0x2d0
const MESETA = 0x2dd

export const phantasyStar1IsDungeonMode = (mode: number | null): boolean => mode === 10 || mode === 11

interface RewardMemory {
  isStateLoaded: (emulator: MemoryEmulator) => boolean
  enemy: number | null
  /** What was last written, by the place of the reward. */
  written: Map<number, number>
  /** Enemy, experience and meseta of every battle whose rewards were raised. */
  raised: Set<string>
}
/** Shared by all that look into the same game, so that none of them raises a reward again. */
const memories = new WeakMap<MemoryEmulator, RewardMemory>()

function memoryOf(emulator: MemoryEmulator): RewardMemory {
  const held = memories.get(emulator)
  if (held) return held
  const memory = { isStateLoaded: stateLoadWatchCreate(), enemy: null, written: new Map(), raised: new Set<string>() }
  memories.set(emulator, memory)
  return memory
}

export function phantasyStar1ScaleRewards(emulator: MemoryEmulator): void {
  const { xpMultiplier, mesetaMultiplier } = phantasyStar1Difficulty()
  if (xpMultiplier === 1 && mesetaMultiplier === 1) return
  const memory = memoryOf(emulator)
  const { written, raised } = memory
  const isStateLoaded = memory.isStateLoaded(emulator)
  const enemy = ramReadU8(emulator, ENEMY)
  if (enemy !== memory.enemy) written.clear()
  memory.enemy = enemy
  if (phantasyStar1IsDungeonMode(ramReadU8(emulator, GAME_MODE))) {
    written.clear()
    return
  }

  const rewards = [EXPERIENCE, MESETA]
  const battleGet = () => [enemy, ...rewards.map((address) => ramReadU16(emulator, address))]
  // A state that was saved in battle holds rewards that are raised already, and so does a battle that is over and into
  // which the player has rewound the game. No battle begins with both values of one that was raised, since they are not
  // raised by the same factor.
  if (isStateLoaded || raised.has(String(battleGet()))) {
    for (const address of rewards) written.set(address, ramReadU16(emulator, address) ?? 0)
    return
  }
  const isExperienceRaised = rewardScale(emulator, written, EXPERIENCE, xpMultiplier)
  const isMesetaRaised = rewardScale(emulator, written, MESETA, mesetaMultiplier)
  const isRaised = isExperienceRaised || isMesetaRaised
  if (isRaised && rewards.every((address) => written.has(address))) raised.add(String(battleGet()))
}

/** Returns whether it has changed the reward. */
function rewardScale(emulator: MemoryEmulator, written: Map<number, number>, address: number, multiplier: number) {
  const reward = multiplier === 1 ? null : ramReadU16(emulator, address)
  if (!reward) written.delete(address)
  if (!reward || reward === written.get(address)) return false
  const raised = clampU16(Math.round(reward * multiplier))
  if (!ramWriteU16(emulator, address, raised)) return false
  written.set(address, raised)
  return true
}

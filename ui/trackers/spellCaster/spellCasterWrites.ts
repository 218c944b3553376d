// What the tracker changes in the running game: the chosen spell, and the buttons that cast it.
import { CoreMemoryId, type MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { ramReadU8, ramWrite, ramWriteU8 } from '../../webEmulator/memory/memoryAccess'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { delay } from '../../webEmulator/runtime/delay'
import { spellIconTiles } from './spellCasterIcons'
import { ADDRESS, spellCasterIsAction } from './spellCasterState'

/** In the video memory. */
const ICON = 0x580
/** While one of these is 8, a spell is still being drawn. Another one may only follow when all four are cleared. */
const DRAWING = [0x113, 0x12b]
const IS_DRAWING = 8
const DRAWN = [0x340, 0x360, ...DRAWING]

/** Chooses a spell in the game. Returns false when its memory cannot be written. */
export function spellCasterWriteSpell(emulator: MemoryEmulator, id: number, isClearedFirst: boolean): boolean {
  const isInAction = spellCasterIsAction(ramReadU8(emulator, ADDRESS.mode))
  if (isClearedFirst && isInAction && DRAWING.some((address) => ramReadU8(emulator, address) === IS_DRAWING))
    for (const address of DRAWN) ramWriteU8(emulator, address, 0)
  if (!ramWriteU8(emulator, ADDRESS.selectedSpell, id)) return false
  const tiles = spellIconTiles[id]
  // A core that hides its video memory goes on showing the last spell's icon.
  if (tiles) ramWrite(emulator, ICON, tiles, CoreMemoryId.VIDEO_RAM)
  return true
}

/** The game's own byte for the pad: button 1, and button 1 with "down". */
const PAD = 0x04
const STEPS = [
  { pad: 0x10, button: 'b', lengthMs: 150 },
  { pad: 0x12, button: 'down', lengthMs: 200 },
]
const HOLD_EVERY_MS = 16

const casting = new WeakSet<Corvane>()

/** Casts a spell as a player does: button 1, then "down" with it. Does nothing while the last cast is under way. */
export async function spellCasterCastSequence(emulator: Corvane, id: number): Promise<void> {
  if (casting.has(emulator)) return
  casting.add(emulator)
  let hold: ReturnType<typeof setInterval> | undefined
  try {
    spellCasterWriteSpell(emulator, id, false)
    for (const { pad, button, lengthMs } of STEPS) {
      const padWrite = () => ramWriteU8(emulator, PAD, pad)
      clearInterval(hold)
      hold = setInterval(padWrite, HOLD_EVERY_MS)
      padWrite()
      emulator.pressDown(button)
      await delay(lengthMs)
    }
  } catch (error) {
    console.warn('[SpellCaster] The spell was not cast:', error)
  } finally {
    clearInterval(hold)
    casting.delete(emulator)
    buttonsRelease(emulator)
  }
}

/** The last one first. */
function buttonsRelease(emulator: Corvane) {
  for (const { button } of [...STEPS].reverse()) emulator.pressUp(button)
  ramWriteU8(emulator, PAD, 0)
}

import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { useChoiceShown } from '../kit/useMemoryChoice'
import { useTrackerActions } from '../kit/useTrackerInput'
import { type SpellCasterState, spellCasterIsAction } from './spellCasterState'
import { SPELLCASTER_SPELLS } from './spellCasterTables'
import { spellCasterCastSequence, spellCasterWriteSpell } from './spellCasterWrites'

interface SpellOptions {
  /** Null in a preview, where a spell is only shown as chosen. */
  emulator: MemoryEmulator | null
  enabled: boolean
  state: SpellCasterState | null
}

/** With "no spell", which is 0. */
const CHOICES = SPELLCASTER_SPELLS.length + 1

/** Kane's spell, chosen beside the game or with the shoulder buttons, and cast with one press. */
export function useSpellCasterSpells({ emulator, enabled, state }: SpellOptions) {
  const [selectedSpell, show] = useChoiceShown(state?.selectedSpell ?? 0)

  const selectSpell = (id: number) => {
    if (!enabled || id === selectedSpell || id < 0 || id >= CHOICES) return
    if (emulator && !spellCasterWriteSpell(emulator, id, true)) return
    show(id)
  }
  const cycleSpell = (step = 1) => selectSpell((selectedSpell + step + CHOICES) % CHOICES)
  const castSpell = () => {
    if (!enabled || !emulator || !spellCasterIsAction(state?.mode) || selectedSpell === 0) return
    // The session hands over the whole emulator, of which trackers usually need only the memory.
    void spellCasterCastSequence(emulator as Corvane, selectedSpell)
  }
  useTrackerActions(
    enabled ? { tabPrev: () => cycleSpell(-1), tabNext: () => cycleSpell(), filterOpen: castSpell } : null,
  )
  return { selectedSpell, cycleSpell, selectSpell, castSpell }
}

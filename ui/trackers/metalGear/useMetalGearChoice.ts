/*
 * Lets the player choose weapon, equipment and key card from the panel and use the chosen item, by
 * clicks or controller buttons. The snapshot decides what is owned, the lists of owned ids limit
 * each choice, and accepted choices go through `useMemoryChoice` to the two selection bytes. Using
 * a ration changes memory directly, while other usable items are used by pressing the console's A
 * button.
 */
import { useRef } from 'react'
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { ramReadU8, ramWriteU8 } from '../../webEmulator/memory/memoryAccess'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { cycleNextId } from '../kit/cycleNextId'
import { useMemoryChoice } from '../kit/useMemoryChoice'
import { useTrackerActions, useTrackerInput } from '../kit/useTrackerInput'
import { ADDRESS, isItemOwned, isWeaponOwned, type MetalGearState, metalGearRank } from './metalGearState'
import { METAL_GEAR_CARDS, METAL_GEAR_EQUIPMENT, METAL_GEAR_WEAPONS, RATION } from './metalGearTables'

interface MetalGearChoiceOptions {
  /** Null in a preview, where a choice is only shown. */
  emulator: MemoryEmulator | null
  canChoose: boolean
  state: MetalGearState | null
}

/** Weapon, equipment and key card, chosen beside the game or with the shoulder buttons. */
export function useMetalGearChoice({ emulator, canChoose, state }: MetalGearChoiceOptions) {
  const [weapon, setWeapon] = useMemoryChoice({
    emulator,
    address: ADDRESS.selectedWeapon,
    polled: state?.selectedWeapon ?? 0,
  })
  // Equipment and cards share this one byte, so choosing a card replaces the equipment and the
  // other way round.
  const [item, setItem] = useMemoryChoice({
    emulator,
    address: ADDRESS.selectedItem,
    polled: state?.selectedItem ?? 0,
  })
  // A ref, because it has to block a second press at once and nothing on screen depends on it.
  const isPressing = useRef(false)

  const owned = (ids: number[]) => (state ? ids.filter((id) => isItemOwned(state, id)) : [])
  const weapons = METAL_GEAR_WEAPONS.flatMap(({ id }) => (state && isWeaponOwned(state, id) ? id : []))
  // Id 0 is added by hand, so that cycling can also reach empty hands.
  const equipment = [0, ...owned(METAL_GEAR_EQUIPMENT.map(({ id }) => id))]
  const cards = owned(METAL_GEAR_CARDS)

  const select = (ids: number[], set: (id: number) => void) => (id: number | undefined) => {
    // The one gate for clicks and cycling alike: nothing passes that is not owned or comes while
    // choosing is off.
    if (canChoose && id !== undefined && ids.includes(id)) set(id)
  }
  const selectWeapon = select(weapons, setWeapon)
  const selectEquipment = select(equipment, setItem)
  const selectCard = select(cards, setItem)
  const cycleWeapon = () => selectWeapon(cycleNextId(weapons, weapon, 1))
  const cycleEquipment = () => selectEquipment(cycleNextId(equipment, item, 1))
  const cycleCard = () => selectCard(cycleNextId(cards, item, 1))

  const canUse =
    canChoose &&
    equipment.includes(item) &&
    METAL_GEAR_EQUIPMENT.some(({ id, isUsable }) => id === item && isUsable === true)
  const use = () => {
    if (!canUse || !emulator || !state) return
    if (item === RATION) {
      rationUse(emulator, state)
      return
    }
    if (isPressing.current) return
    isPressing.current = true
    // The session hands over the whole emulator, of which trackers usually need only the memory.
    void (emulator as Corvane).press('a').finally(() => {
      isPressing.current = false
    })
  }

  useTrackerActions(canChoose ? { tabNext: cycleWeapon, tabPrev: cycleEquipment, pagePrev: cycleCard } : null)
  useTrackerInput((action, device, isRepeat) => {
    // The X key is the console's own A button, and belongs to the game.
    if (action !== 'sortOpen' || !canUse || device === 'keyboard') return false
    // A held button is still claimed but acts once, so it does not eat one ration after another.
    if (!isRepeat) use()
    return true
  })
  return {
    weapon,
    item,
    canUse,
    use,
    selectWeapon,
    selectEquipment,
    selectCard,
    cycleWeapon,
    cycleEquipment,
    cycleCard,
  }
}

/** Eats a ration, as the game's own menu does. Returns whether there was one. */
export function rationUse(emulator: MemoryEmulator, { rations, maxHealth, rank }: MetalGearState): boolean {
  // The byte is read afresh, as the snapshot may be older than the memory.
  const byte = rations > 0 ? ramReadU8(emulator, ADDRESS.rations) : null
  if (byte === null) return false
  // Only the lower half counts down: 0x53 becomes 0x52, and the upper half stays as the game left
  // it.
  const left = (byte & 0xf0) | Math.max(0, (byte & 15) - 1)
  // The ration is taken first, and health is filled only if that write succeeded.
  return (
    ramWriteU8(emulator, ADDRESS.rations, left) &&
    ramWriteU8(emulator, ADDRESS.health, maxHealth ?? metalGearRank(rank).life)
  )
}

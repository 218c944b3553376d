import { useCallback, useEffect, useEffectEvent, useRef } from 'react'
import { SystemCodeType } from '../../../common/enumerations'
import { useGamepad } from '../../input/GamepadProvider'
import type { InputAction, InputDevice } from '../../input/InputBus'
import { GamepadButton } from '../../input/inputConfig'

interface QuickSaveOptions {
  systemCode: string | undefined
  enabled: boolean
  onSave(): unknown
  onOpenStates(): void
}

const { L3, R2 } = GamepadButton
/** An analogue trigger counts as pressed from this value on. */
const HELD_FROM = 0.5

/**
 * Buttons that save a state or open the list of states while a game runs. PlayStation games use R2 themselves, so there
 * L3 and R2 together save, and L3 alone opens the list when it is released.
 */
export function useQuickSaveChord({ systemCode, enabled, onSave, onOpenStates }: QuickSaveOptions) {
  const { getGamepadState } = useGamepad()
  const usesChord = systemCode === SystemCodeType.PS1
  /** What the current press of L3 has done so far. */
  const press = useRef<'none' | 'armed' | 'saved'>('none')

  const isHeld = useCallback(
    (button: number) =>
      getGamepadState().some(
        ({ buttons, buttonValues }) => buttons[button] || (buttonValues[button] ?? 0) >= HELD_FROM,
      ),
    [getGamepadState],
  )
  const chordSave = () => {
    press.current = 'saved'
    onSave()
  }
  const onChord = useEffectEvent(chordSave)
  const onStatesWanted = useEffectEvent(onOpenStates)

  useEffect(() => {
    if (!enabled || !usesChord) return
    let frameId = requestAnimationFrame(function onFrame() {
      frameId = requestAnimationFrame(onFrame)
      if (isHeld(L3)) {
        if (press.current === 'armed' && isHeld(R2)) onChord()
        return
      }
      const isStatesWanted = press.current === 'armed'
      press.current = 'none'
      if (isStatesWanted) onStatesWanted()
    })
    return () => {
      cancelAnimationFrame(frameId)
      press.current = 'none'
    }
  }, [enabled, usesChord, isHeld])

  /** Call it for the first action of a press: a held button saves once. Returns whether the action was used. */
  const handleQuickSaveAction = (action: InputAction, device: InputDevice): boolean => {
    if (!enabled || (action !== 'statesOpen' && action !== 'pageNext')) return false
    if (!usesChord || device === 'keyboard') {
      if (action === 'statesOpen') onOpenStates()
      else onSave()
      return true
    }
    if (isHeld(action === 'statesOpen' ? R2 : L3)) chordSave()
    else if (action === 'pageNext') return false
    else press.current = 'armed'
    return true
  }
  return { handleQuickSaveAction, usesChord, saveButtons: usesChord ? [L3, R2] : [R2] }
}

import { type RefObject, useRef } from 'react'
import { focusPress } from '../../input/focusSteering'
import { itemStep } from './panelItems'
import { usePanelInput } from './usePanelInput'

/** The input of a panel whose buttons stand in a row. Returns the ref for that row. */
export function useItemRow(onBack: () => void): RefObject<HTMLDivElement | null> {
  const ref = useRef<HTMLDivElement>(null)
  const previous = () => itemStep(ref.current, -1)
  const next = () => itemStep(ref.current, 1)
  usePanelInput({
    moveLeft: previous,
    moveUp: previous,
    moveRight: next,
    moveDown: next,
    confirm: focusPress,
    audioPlayerToggle: onBack,
  })
  return ref
}

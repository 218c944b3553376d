import { autoUpdate, flip, offset, shift, useFloating } from '@floating-ui/react'
import type { KeyboardEvent, RefObject } from 'react'
import { createPortal } from 'react-dom'
import type { Game, Id } from '../../../common/records'
import { useTopLayer } from '../../input/useTopLayer'
import { useFocusInside } from '../../kit/useFocusInside'
import { CollectionPicker } from './CollectionPicker'

interface CollectionPickerPopoverProps {
  gameId: Id
  game?: Game
  isOpen: boolean
  /** Asks the owner to close it. */
  onClose: () => void
  anchorRef: RefObject<HTMLElement | null>
}

const GAP = 6
const WINDOW_MARGIN = 8

/** Lets the player say in which of his collections a game is. */
export function CollectionPickerPopover({ isOpen, ...popover }: CollectionPickerPopoverProps) {
  return isOpen && createPortal(<PopoverPanel {...popover} />, document.body)
}

function PopoverPanel({ gameId, game, onClose, anchorRef }: Omit<CollectionPickerPopoverProps, 'isOpen'>) {
  const { refs, floatingStyles } = useFloating({
    open: true,
    placement: 'left-start',
    strategy: 'fixed',
    elements: { reference: anchorRef.current },
    middleware: [offset(GAP), flip(), shift({ padding: WINDOW_MARGIN })],
    whileElementsMounted: autoUpdate,
  })
  const focusRef = useFocusInside()
  useTopLayer([refs.floating, anchorRef], true, onClose)

  return (
    <div
      ref={(element) => {
        refs.setFloating(element)
        focusRef.current = element
      }}
      role="dialog"
      aria-label="Add to collection"
      tabIndex={-1}
      data-collection-picker-popover
      className="kit-context-menu w-63 p-1 outline-none"
      style={floatingStyles}
      onClick={(event) => event.stopPropagation()}
      onMouseDown={(event) => event.stopPropagation()}
      onKeyDown={keyTake}
    >
      <CollectionPicker gameId={gameId} game={game} onClose={onClose} />
    </div>
  )
}

/**
 * In React's tree the card that opened the popover stands above it, and would open its game on Enter and Space. Arrow
 * keys go on to the window, where they move the focus.
 */
function keyTake(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' && event.key !== ' ') return
  event.stopPropagation()
  if (!(event.target instanceof HTMLButtonElement) || event.repeat) return
  event.preventDefault()
  event.target.click()
}

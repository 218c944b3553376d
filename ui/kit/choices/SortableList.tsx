/*
 * Draws the items in the order the owner gives and reports a new order when one is dropped on
 * another's place. The list keeps no order of its own, so a move lasts only if the owner passes
 * the new order back. Since dnd-kit's own return of the focus is switched off, a layout effect
 * here takes care of it after a drag by keys.
 */
import {
  closestCenter,
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import {
  arrayMove,
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable'
import { GripVertical } from 'lucide-react'
import { type ReactNode, useLayoutEffect, useRef } from 'react'

interface SortableListProps {
  ariaLabel: string
  order: readonly string[]
  renderItem: (id: string) => ReactNode
  onChange: (order: string[]) => void
}

/** Items that the player puts into another order: by dragging, or with Enter, the arrow keys and Enter again. */
export function SortableList({ ariaLabel, order, renderItem, onChange }: SortableListProps) {
  const sensors = useSensors(
    useSensor(PointerSensor),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  )
  // An item that has changed its place has the focus again, but a player with a gamepad would not see it.
  const dropped = useRef<HTMLElement | null>(null)
  // Without a dependency list this runs after each render of the list. The blur comes first
  // because focusing an element that already has the focus does nothing. Clearing the ref keeps
  // later renders from taking the focus again.
  useLayoutEffect(() => {
    dropped.current?.blur()
    dropped.current?.focus({ focusVisible: true } as FocusOptions)
    dropped.current = null
  })
  const onDragEnd = ({ active, over, activatorEvent }: DragEndEvent) => {
    // For a drag by keys this is the element on which the drag was started; drags by pointer leave
    // the focus alone.
    if (activatorEvent instanceof KeyboardEvent) dropped.current = activatorEvent.target as HTMLElement
    // A drop outside any item, or on the item's own place, changes nothing and is not reported.
    if (!over || over.id === active.id) return
    // With the order a, b, c, dropping a on c moves index 0 to index 2 and reports b, c, a.
    onChange(arrayMove([...order], order.indexOf(String(active.id)), order.indexOf(String(over.id))))
  }
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      onDragEnd={onDragEnd}
      accessibility={{ restoreFocus: false }}
    >
      <SortableContext items={[...order]} strategy={verticalListSortingStrategy}>
        <ul aria-label={ariaLabel} className="flex flex-col gap-1.5">
          {order.map((id) => (
            <SortableItem key={id} id={id}>
              {renderItem(id)}
            </SortableItem>
          ))}
        </ul>
      </SortableContext>
    </DndContext>
  )
}

function SortableItem({ id, children }: { id: string; children: ReactNode }) {
  // Only the vertical part of the transform is used below, so a dragged item stays in its column.
  const { setNodeRef, attributes, listeners, transform, transition, isDragging } = useSortable({ id })
  return (
    <li>
      <button
        ref={setNodeRef}
        type="button"
        {...attributes}
        {...listeners}
        data-held={isDragging || undefined}
        className="kit-sortable"
        style={{ transform: transform ? `translateY(${transform.y}px)` : undefined, transition }}
      >
        <GripVertical size={15} aria-hidden />
        {children}
      </button>
    </li>
  )
}

import { useLiveState } from './useLiveState'

/**
 * The selected entry of a list, as `useLiveState` has its value. In a list that has become shorter it is the last entry. A
 * list that is loading has no entries yet: the place is kept, and the player comes back to his entry.
 */
export function useSelectedIndex(count: number, initialIndex: number | (() => number) = 0) {
  const [held, select, heldGet] = useLiveState(initialIndex)
  const limit = (index: number) => (count > 0 ? Math.min(index, count - 1) : index)
  return [limit(held), select, () => limit(heldGet())] as const
}

/*
 * Lists the collections that a game can be put in, with the favorites first and the custom ones
 * after a divider, then offers to make a new one or to go to the settings. The records come from
 * the shared store, which is asked to load on each mount. This component decides which row is
 * being renamed or deleted, while the rows only report what was pressed. A hook on the outer
 * element keeps the focus inside as rows and fields come and go.
 */
import { FolderPlus, Plus, Settings2 } from 'lucide-react'
import { type FocusEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import type { Game, Id } from '../../../common/records'
import { Spinner } from '../../kit/Spinner'
import { customCollections, favoritesCollection } from '../../state/collections/collectionRecords'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CollectionCreateForm } from './CollectionCreateForm'
import { CustomCollectionRow, FavoritesRow } from './CollectionPickerRows'
import { useUserCollectionsStore } from './UserCollectionsStore'

const SETTINGS_PAGE = '/settings/collections/'

interface CollectionPickerProps {
  gameId: Id
  game?: Game
  onClose: () => void
}

export function CollectionPicker({ gameId, game, onClose }: CollectionPickerProps) {
  const collections = useUserCollectionsStore((state) => state.collections)
  const isLoading = useUserCollectionsStore((state) => state.loading)
  const [isCreating, setIsCreating] = useState(false)
  /** One row at a time is renamed, and one asks whether to delete its collection. */
  const [renamedId, setRenamedId] = useState<Id | null>(null)
  const [deletedId, setDeletedId] = useState<Id | null>(null)
  const { navigate } = useHistoryNavigate()
  const focusKept = useFocusKept()

  // The void makes the effect return undefined, as React would take a returned promise for a
  // cleanup function.
  useEffect(() => void useUserCollectionsStore.getState().loadUserCollections(), [])

  // Before the first load there may be no favorites record, so its row is conditional. Collections
  // of other kinds, such as a DISCOVERY one, get no row.
  const favorites = favoritesCollection(collections)
  const customs = customCollections(collections)
  return (
    <div {...focusKept}>
      <h2 className="flex items-center gap-2 px-2 py-2 text-2xs font-bold tracking-widest text-steel uppercase">
        <FolderPlus size={14} aria-hidden />
        Add to
      </h2>
      <div className="max-h-53 overflow-y-auto">
        {favorites && <FavoritesRow gameId={gameId} collection={favorites} />}
        {customs.length > 0 && <PickerDivider />}
        {customs.map((collection) => (
          <CustomCollectionRow
            key={collection.id}
            collection={collection}
            gameId={gameId}
            game={game}
            mode={deletedId === collection.id ? 'delete' : renamedId === collection.id ? 'rename' : 'choose'}
            onRename={() => {
              // Each handler sets both ids, so at most one row of the list is out of its 'choose'
              // mode.
              setRenamedId(collection.id)
              setDeletedId(null)
            }}
            onDelete={() => {
              // Also reached from a row that is being renamed, which then turns from the name
              // field to the question.
              setRenamedId(null)
              setDeletedId(collection.id)
            }}
            onModeEnd={() => {
              setRenamedId(null)
              setDeletedId(null)
            }}
          />
        ))}
        {isLoading && collections.length === 0 && <Spinner size={20} className="py-4" />}
      </div>
      <PickerDivider />
      {isCreating ? (
        <CollectionCreateForm gameId={gameId} game={game} onEnd={() => setIsCreating(false)} />
      ) : (
        <PickerAction icon={<Plus size={16} aria-hidden />} onClick={() => setIsCreating(true)}>
          New collection
        </PickerAction>
      )}
      <PickerAction
        icon={<Settings2 size={16} aria-hidden />}
        onClick={() => {
          // The open state belongs to the parent, so it has to be told apart from the change of
          // page.
          onClose()
          navigate(SETTINGS_PAGE)
        }}
      >
        Manage collections
      </PickerAction>
    </div>
  )
}

/**
 * Moves the focus on when the element that had it is removed, such as a name field or a deleted row: arrow keys start
 * from the element that has the focus.
 */
function useFocusKept() {
  const ref = useRef<HTMLDivElement>(null)
  // The height at which the focus last was. It is noted in advance, because a removed element can
  // no longer be measured.
  const focusTop = useRef(0)
  // Has no dependency list, so it checks after each render of the picker, whatever took the
  // element away.
  useEffect(() => {
    // Browsers fall back to the body when the focused element is removed. If anything else has the
    // focus, it is left there.
    if (document.activeElement !== document.body) return
    // Only the height counts. With the lost element at 100, a button at 110 (10 away) beats one at
    // 70 (30 away).
    const distance = (button: Element) => Math.abs(button.getBoundingClientRect().top - focusTop.current)
    // The small buttons beside a row have titles.
    const buttons = [...(ref.current?.querySelectorAll('button:not([title])') ?? [])] as HTMLElement[]
    // With no button in the list, nearest is undefined and both calls below are skipped.
    const [nearest] = buttons.sort((a, b) => distance(a) - distance(b))
    // Focusing without a scroll leaves the movement to scrollIntoView, which with 'nearest' moves
    // the list no further than needed.
    nearest?.focus({ preventScroll: true })
    nearest?.scrollIntoView({ block: 'nearest' })
  })
  // React's focus event bubbles, so this one handler on the outer element hears of each control
  // inside.
  const onFocus = (event: FocusEvent) => {
    focusTop.current = event.target.getBoundingClientRect().top
  }
  return { ref, onFocus }
}

const PickerDivider = () => <hr className="my-1 border-elevated" />

interface PickerActionProps {
  icon: ReactNode
  onClick: () => void
  children: ReactNode
}

const PickerAction = ({ icon, onClick, children }: PickerActionProps) => (
  <button
    type="button"
    className="flex h-9 w-full items-center gap-2 rounded px-2 text-compact text-primary hover:bg-elevated hover:text-bright focus-visible:-outline-offset-2"
    onClick={onClick}
  >
    {icon}
    {children}
  </button>
)

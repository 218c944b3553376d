import { Check, Pencil, Star, Trash2, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { Game, Id, UserCollection } from '../../../common/records'
import { useFavoritesStore } from '../../game/FavoritesStore'
import { InlineQuestion } from '../../kit/dialog/InlineQuestion'
import { useCloseOnce } from '../../kit/useCloseOnce'
import {
  collectionGamesStay,
  collectionHasGame,
  collectionItemCount,
  collectionLabel,
} from '../../state/collections/collectionRecords'
import { PickerButton, PickerInput } from './CollectionPickerControls'
import { membershipKey, useUserCollectionsStore } from './UserCollectionsStore'

interface MembershipButtonProps {
  collection: UserCollection
  isChecked: boolean
  isPending: boolean
  icon?: ReactNode
  onToggle: () => void
}

function MembershipButton({ collection, isChecked, isPending, icon, onToggle }: MembershipButtonProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: it is pressed and steered as the buttons beside it.
    <button
      type="button"
      role="checkbox"
      aria-checked={isChecked}
      disabled={isPending}
      className="flex h-9 w-full min-w-0 items-center gap-2 rounded px-2 text-left text-compact text-primary hover:bg-elevated hover:text-bright focus-visible:-outline-offset-2 disabled:opacity-60"
      onClick={onToggle}
    >
      <span className="kit-check-accent" aria-hidden>
        {isChecked && <Check size={12} strokeWidth={3} />}
      </span>
      {icon}
      <span className="min-w-0 flex-1 truncate">{collectionLabel(collection)}</span>
      <span className="text-xs text-steel tabular-nums">{collectionItemCount(collection)}</span>
    </button>
  )
}

/** Marks the game as a favourite, as the star on its card does. */
export function FavoritesRow({ gameId, collection }: { gameId: Id; collection: UserCollection }) {
  const isFavorite = useFavoritesStore((state) => state.favorites[gameId] ?? false)
  const isPending = useFavoritesStore((state) => state.pending[gameId] ?? false)
  return (
    <MembershipButton
      collection={collection}
      isChecked={isFavorite}
      isPending={isPending}
      icon={<Star size={14} aria-hidden className="shrink-0 text-accent" fill={isFavorite ? 'currentColor' : 'none'} />}
      onToggle={() => void useFavoritesStore.getState().toggleFavorite(gameId)}
    />
  )
}

interface CustomCollectionRowProps {
  collection: UserCollection
  gameId: Id
  game?: Game
  mode: 'choose' | 'rename' | 'delete'
  onRename: () => void
  onDelete: () => void
  onModeEnd: () => void
}

export function CustomCollectionRow({ mode, ...row }: CustomCollectionRowProps) {
  const { collection, gameId, game, onRename, onDelete, onModeEnd } = row
  const isPending = useUserCollectionsStore((state) => state.pendingGameIds[membershipKey(collection.id, gameId)])
  if (mode === 'rename') return <RenameRow collection={collection} onDelete={onDelete} onEnd={onModeEnd} />
  if (mode === 'delete') return <DeleteRow collection={collection} onEnd={onModeEnd} />
  return (
    <div className="group relative flex items-center">
      <MembershipButton
        collection={collection}
        isChecked={collectionHasGame(collection, gameId)}
        isPending={isPending ?? false}
        onToggle={() => void useUserCollectionsStore.getState().toggleGameInCollection(collection, gameId, game)}
      />
      {/* Shown with the focus in the row as well: without a mouse it is reached by one step to the right. */}
      <PickerButton
        title="Rename or delete"
        className="hidden group-focus-within:flex group-hover:flex"
        onClick={onRename}
      >
        <Pencil size={14} />
      </PickerButton>
    </div>
  )
}

interface RenameRowProps {
  collection: UserCollection
  onDelete: () => void
  onEnd: () => void
}

function RenameRow({ collection, onDelete, onEnd }: RenameRowProps) {
  const [title, setTitle] = useState(collectionLabel(collection))
  const endIfOpen = useCloseOnce(onEnd)
  const save = async () => {
    if (await useUserCollectionsStore.getState().renameUserCollection(collection.id, title)) endIfOpen()
  }
  return (
    <div className="flex items-center gap-1 p-1">
      <PickerInput value={title} label="Name" onChange={setTitle} onEnter={save} onEscape={onEnd} />
      <PickerButton title="Save" onClick={save}>
        <Check size={14} />
      </PickerButton>
      <PickerButton title="Cancel" onClick={onEnd}>
        <X size={14} />
      </PickerButton>
      <PickerButton title="Delete collection" className="hover:text-danger" onClick={onDelete}>
        <Trash2 size={14} />
      </PickerButton>
    </div>
  )
}

function DeleteRow({ collection, onEnd }: { collection: UserCollection; onEnd: () => void }) {
  const isPending = useUserCollectionsStore((state) => state.pendingCollectionIds[collection.id] ?? false)
  const endIfOpen = useCloseOnce(onEnd)
  const confirm = async () => {
    if (await useUserCollectionsStore.getState().deleteUserCollection(collection.id)) endIfOpen()
  }
  return (
    <InlineQuestion
      label="Delete this collection?"
      className="m-1 rounded border border-danger/40 bg-danger/10 p-2 text-xs"
      onCancel={onEnd}
    >
      <p className="wrap-anywhere">
        Delete <b className="text-bright">{collectionLabel(collection)}</b>? {collectionGamesStay(collection)}
      </p>
      <div className="mt-2 flex gap-2">
        <button
          type="button"
          disabled={isPending}
          className="h-7 rounded bg-danger px-3 font-medium text-white disabled:opacity-60"
          onClick={confirm}
        >
          Delete
        </button>
        <button type="button" className="h-7 rounded px-3 font-medium text-bright hover:bg-elevated" onClick={onEnd}>
          Cancel
        </button>
      </div>
    </InlineQuestion>
  )
}

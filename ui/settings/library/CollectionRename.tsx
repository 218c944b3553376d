import { Check, X } from 'lucide-react'
import { type FormEvent, useId, useState } from 'react'
import type { UserCollection } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { useCloseOnce } from '../../kit/useCloseOnce'
import { useUserCollectionsStore } from '../../library/userCollections/UserCollectionsStore'
import { collectionLabel } from '../../state/collections/collectionRecords'
import { useBusyAction } from '../../state/loader/useBusyAction'

interface CollectionRenameProps {
  collection: UserCollection
  onClose: () => void
}

/** In the place of a collection's row. Stays when the service refuses the new title, which the store tells. */
export function CollectionRename({ collection, onClose }: CollectionRenameProps) {
  const id = useId()
  const [title, setTitle] = useState(collectionLabel(collection))
  const [isSaving, run] = useBusyAction()
  const closeIfOpen = useCloseOnce(onClose)
  const save = (event: FormEvent) => {
    event.preventDefault()
    void run(async () => {
      if (await useUserCollectionsStore.getState().renameUserCollection(collection.id, title)) closeIfOpen()
    })
  }
  return (
    // Escape leaves the field, as "Cancel" does.
    <form
      className="flex items-center gap-3 px-5 py-6"
      onSubmit={save}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return
        event.stopPropagation()
        onClose()
      }}
    >
      <label htmlFor={id} className="sr-only">
        Title
      </label>
      <input
        id={id}
        // biome-ignore lint/a11y/noAutofocus: the player has just asked to type here.
        autoFocus
        className="kit-search-input max-w-md flex-1"
        value={title}
        disabled={isSaving}
        onChange={(event) => setTitle(event.target.value)}
      />
      <IconButton type="submit" label="Save" isActive disabled={isSaving}>
        <Check size={17} aria-hidden />
      </IconButton>
      <IconButton label="Cancel" disabled={isSaving} onClick={onClose}>
        <X size={17} aria-hidden />
      </IconButton>
    </form>
  )
}

import type { UserCollection } from '../../../common/records'
import { DangerButton, SecondaryButton } from '../../kit/ComponentKit'
import { InlineQuestion } from '../../kit/dialog/InlineQuestion'
import { useCloseOnce } from '../../kit/useCloseOnce'
import { useUserCollectionsStore } from '../../library/userCollections/UserCollectionsStore'
import { collectionGamesStay, collectionLabel } from '../../state/collections/collectionRecords'

interface CollectionDeleteProps {
  collection: UserCollection
  onClose: () => void
}

/** The question before a collection is deleted, in the place of its row. Stays when the service refuses. */
export function CollectionDelete({ collection, onClose }: CollectionDeleteProps) {
  const { pendingCollectionIds, deleteUserCollection } = useUserCollectionsStore()
  const isDeleting = pendingCollectionIds[collection.id] === true
  const closeIfOpen = useCloseOnce(onClose)
  const confirm = async () => {
    if (await deleteUserCollection(collection.id)) closeIfOpen()
  }
  return (
    <InlineQuestion
      label="Delete this collection?"
      className="flex flex-wrap items-center gap-4 bg-red-500/10 px-5 py-5"
      onCancel={onClose}
    >
      <p className="wrap-anywhere min-w-0 flex-1 text-compact">
        Delete <strong className="text-bright">{collectionLabel(collection)}</strong>? {collectionGamesStay(collection)}
      </p>
      <DangerButton className="w-auto px-6" disabled={isDeleting} onClick={confirm}>
        Delete
      </DangerButton>
      <SecondaryButton className="w-auto px-6" onClick={onClose}>
        Cancel
      </SecondaryButton>
    </InlineQuestion>
  )
}

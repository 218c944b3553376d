import { Compass, Eye, EyeOff, Folder, LibraryBig, Pencil, Star, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { Id, UserCollection } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Spinner } from '../../kit/Spinner'
import { useUserCollectionsStore } from '../../library/userCollections/UserCollectionsStore'
import { collectionItemCount, collectionLabel, customCollections } from '../../state/collections/collectionRecords'
import { SERVICE_SILENT } from '../../state/loader/channelErrors'
import { useAnswerWait } from '../../state/loader/useAnswerWait'
import { CollectionDelete } from './CollectionDelete'
import { CollectionGamesPanel } from './CollectionGamesPanel'
import { CollectionRename } from './CollectionRename'

const KINDS = {
  FAVORITES: { icon: Star, text: 'Pinned · synced with the star on game cards' },
  DISCOVERY: { icon: Compass, text: 'System managed' },
  CUSTOM: { icon: Folder, text: 'Custom collection' },
} as const

/** What is being done with one collection. Never with two at once. */
type Work = { id: Id; kind: 'view' | 'rename' | 'delete' } | null

/** The player's own lists of games. */
export function CollectionsSettingsPage() {
  const { collections, loaded, failure, retry } = useCollectionsLoad()
  const [work, setWork] = useState<Work>(null)
  const custom = customCollections(collections)
  const ordered = [...collections.filter((collection) => !custom.includes(collection)), ...custom]
  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader
        variant="accent"
        title="Collections"
        description="Rename or delete your custom game lists. Favorites and Discovery are managed automatically."
      />
      {collections.length === 0 &&
        (failure ? (
          <LoadFailure title="Your collections could not be loaded." text={failure} onRetry={retry} />
        ) : loaded ? (
          <EmptyState
            picture={<LibraryBig size={40} aria-hidden />}
            title="No collections yet."
            text="Add games to a collection from any game card in your library."
          />
        ) : (
          <p className="flex items-center gap-3 text-compact text-steel">
            <Spinner size={18} />
            Loading collections…
          </p>
        ))}
      <ul className="flex max-w-5xl flex-col gap-3">
        {ordered.map((collection) => {
          const kind = work?.id === collection.id ? work.kind : null
          const close = () => setWork(null)
          return (
            <li key={collection.id} className="kit-card overflow-hidden">
              {kind === 'rename' ? (
                <CollectionRename collection={collection} onClose={close} />
              ) : kind === 'delete' ? (
                <CollectionDelete collection={collection} onClose={close} />
              ) : (
                <CollectionRow
                  collection={collection}
                  isOpen={kind === 'view'}
                  onWork={(next) => setWork(next === kind ? null : { id: collection.id, kind: next })}
                />
              )}
              {kind === 'view' && <CollectionGamesPanel collection={collection} onFailure={close} />}
            </li>
          )
        })}
      </ul>
    </PageCanvas>
  )
}

/** Asks for the player's collections anew, and once more when the service is back. */
function useCollectionsLoad() {
  const { collections, loaded, error, loadUserCollections } = useUserCollectionsStore()
  const [attempt, setAttempt] = useState(0)
  useEffect(() => void loadUserCollections(true), [loadUserCollections])
  const retry = () => {
    setAttempt(attempt + 1)
    void loadUserCollections(true)
  }
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting: !loaded && error === undefined,
    hasFailed: error !== undefined,
    attempt: String(attempt),
    onBack: () => {
      if (error !== undefined || isLate) retry()
    },
  })
  return { collections, loaded, failure: error ?? (isGivenUp ? SERVICE_SILENT : undefined), retry }
}

interface CollectionRowProps {
  collection: UserCollection
  isOpen: boolean
  onWork: (kind: 'view' | 'rename' | 'delete') => void
}

function CollectionRow({ collection, isOpen, onWork }: CollectionRowProps) {
  const { icon: Icon, text } = KINDS[collection.kind as keyof typeof KINDS] ?? KINDS.CUSTOM
  const title = collectionLabel(collection)
  const ViewIcon = isOpen ? EyeOff : Eye
  return (
    <div className="flex flex-wrap items-center gap-5 px-5 py-4">
      <span
        className={`flex size-14 shrink-0 items-center justify-center rounded-xl bg-elevated ${collection.kind === 'FAVORITES' ? 'text-amber-400' : 'text-steel'}`}
      >
        <Icon size={22} aria-hidden />
      </span>
      <div className="w-56 min-w-0">
        <h2 title={title} className="truncate font-bold text-bright">
          {title}
        </h2>
        <p className="mt-0.5 text-steel text-xs">{text}</p>
      </div>
      <div className="min-w-0 flex-1">
        <p className="font-bold text-hint text-micro uppercase tracking-[0.14em]">Games</p>
        <p className="mt-0.5 text-compact">{collectionItemCount(collection)} in collection</p>
      </div>
      <div className="flex gap-1">
        <IconButton
          label={isOpen ? 'Hide games' : 'View games'}
          isActive={isOpen}
          aria-expanded={isOpen}
          onClick={() => onWork('view')}
        >
          <ViewIcon size={17} aria-hidden />
        </IconButton>
        {collection.kind === 'CUSTOM' && (
          <>
            <IconButton label="Rename" onClick={() => onWork('rename')}>
              <Pencil size={16} aria-hidden />
            </IconButton>
            <IconButton label="Delete" className="hover:text-red-400!" onClick={() => onWork('delete')}>
              <Trash2 size={16} aria-hidden />
            </IconButton>
          </>
        )}
      </div>
    </div>
  )
}

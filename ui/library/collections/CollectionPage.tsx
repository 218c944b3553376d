/*
 * Shows one collection named by the address and lets the player open its games. The id, the scope
 * and a starting tab go to the load hook, while the collection and the active tab are read from
 * the shared page store. From these the page chooses between spinner, notices and games. A change
 * of tab goes to the store and to the screen's memory, and a click on a game leaves the shown
 * order in the game details store before the address changes.
 */
import { useCallback, useMemo } from 'react'
import { useSearchParams } from 'react-router'
import type { Id } from '../../../common/records'
import { gamePageUrl } from '../../game/gamePageUrl'
import { ActionButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { PageHeader } from '../../kit/PageHeader'
import { PixelPicture } from '../../kit/PixelPicture'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { type CollectionTab, useCollectionPageStore } from '../../state/collections/CollectionPageStore'
import type { CollectionView } from '../../state/collections/CollectionView'
import { type CollectionScope, useCollectionPageLoad } from '../../state/collections/useCollectionPageLoad'
import { type CollectionNavContext, useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useScreenMemory } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { LibraryPage } from '../LibraryPage'
import { CollectionGames } from './CollectionGames'

/**
 * The keys double as the accepted values of `tab` in the address, so a tab added here can be
 * linked to at once.
 */
const tabs: { key: CollectionTab; label: string }[] = [
  { key: 'grid', label: 'Grid' },
  { key: 'timeline', label: 'Timeline' },
]

/** Under this name the page keeps the chosen view for the player's return. */
const TAB_LEFT = 'tab'

/** One collection, curated or the player's own. */
export function CollectionPage() {
  // The address decides what is loaded, so a link or a step in the history is enough to reopen the
  // same collection.
  const [query] = useSearchParams()
  const id = query.get('id')
  // Whatever is not exactly 'user', a missing scope included, counts as 'discover'.
  const scope: CollectionScope = query.get('scope') === 'user' ? 'user' : 'discover'
  const memory = useScreenMemory()
  // An unknown value finds no tab and gives undefined. The remembered tab goes before this one,
  // and null is left when there is neither: with `tab=grid` in the address and 'timeline' in
  // memory, the timeline is asked for.
  const tabOfAddress = tabs.find(({ key }) => key === query.get('tab'))?.key
  // biome-ignore lint/correctness/useExhaustiveDependencies: what the player chooses now loads nothing anew.
  const tab = useMemo(() => memory.get<CollectionTab>(TAB_LEFT) ?? tabOfAddress ?? null, [memory])
  // Because `tab` is worked out once per screen memory, a later click on a tab does not change
  // what this hook is given.
  const { isLoading, retry } = useCollectionPageLoad({ id, scope, tab })
  const collection = useCollectionPageStore((state) => state.collection)
  const gameOpen = useGameOpen(id, scope)

  return (
    <LibraryPage header={<CollectionHeader collection={collection} />}>
      {isLoading ? (
        <Spinner isLate className="h-full" />
      ) : !id ? (
        <EmptyState
          picture={<PixelPicture name="cartridge" />}
          title="Select a collection"
          text="Choose a collection from the dashboard to view its games."
        />
      ) : collection ? (
        <CollectionGames collection={collection} onGameClick={gameOpen} />
      ) : (
        <EmptyState
          picture={<PixelPicture name="lens" />}
          title="Collection not found"
          text="The collection may have been removed or is unavailable."
          action={<ActionButton onClick={retry}>Try again</ActionButton>}
        />
      )}
    </LibraryPage>
  )
}

/**
 * Reads the active tab from the store rather than from the page's starting tab, which stays as it
 * was when the player switches.
 */
function CollectionHeader({ collection }: { collection: CollectionView | null }) {
  const memory = useScreenMemory()
  const activeTab = useCollectionPageStore((state) => state.activeTab)
  const tabChange = (tab: CollectionTab) => {
    // The store turns the view now; the memory below serves the next time this screen is opened.
    useCollectionPageStore.getState().setCollectionPageTab(tab)
    memory.set(TAB_LEFT, tab)
  }
  // The hooks above have to run before this return, since React needs the same hooks in the same
  // order on each render.
  if (!collection) return null
  const { name, description } = collection
  return (
    <>
      <PageHeader
        variant="accent"
        title={name}
        subTitle={description && <span className="line-clamp-2 max-w-3xl">{description}</span>}
      />
      <Tabs tabsStripOnly tabSize="compact" tabs={tabs} activeTab={activeTab} onTabChange={tabChange} />
    </>
  )
}

/** Opens a game so that its page goes on to the next one in the order shown here. */
function useGameOpen(collectionId: Id | null, scope: CollectionScope) {
  const { navigate } = useHistoryNavigate()
  return useCallback(
    (gameId: Id, systemCode: string, orderedGames: CollectionNavContext['orderedGames']) => {
      // Without a collection id no order is handed over and the game opens at its plain address.
      // With one, the context is stored before navigating, so the game page finds it there when it
      // appears.
      if (collectionId)
        useGameDetailsStore
          .getState()
          .setCollectionNavContext({ type: 'collection', collectionId, orderedGames, anchorGameId: gameId })
      // An empty id would come through `&&` as an empty string, which the `|| null` below turns
      // into null.
      const collection = collectionId && { collectionId, collectionScope: scope, collectionAnchorId: gameId }
      navigate(gamePageUrl({ id: gameId, systemCode }, collection || null))
    },
    [collectionId, scope, navigate],
  )
}
